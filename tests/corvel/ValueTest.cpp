/*
 * Checks BValue, a holder for numbers, texts, pairs, colours and containers: how it is read as
 * another kind, copied, compared, described and sent through JSON. The tests fix exact texts and
 * limits, so a change in formatting or rounding shows here.
 */
#include "corvel/value/BJsonHelper.h"

#include <gtest/gtest.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

using engine::Color3;
using engine::Color4F;
using engine::Size;
using engine::Vec2;

namespace {

TEST(Value, readsAsWhateverIsAskedFor) {
    // A pair reads as a number by its length, so (3, 4) gives 5, while a size gives its width and
    // a colour its first part. FALSE is true, because the texts false and 0 are matched by their
    // exact letters. A number in a text is cut after seven decimals: 1.123456789 gives 1.1234567,
    // where rounding would end in 8.
    const struct { BValue value; int asInt; double asDouble; bool asBool; const char* text; } cases[] = {
        {BValue(), 0, 0, false, ""},
        {BValue(static_cast<unsigned char>(65)), 65, 65, true, "A"},
        {BValue(-12), -12, -12, true, "-12"},
        {BValue(1.5f), 1, 1.5, true, "1.5000000"},
        {BValue(0.5), 0, 0.5, true, "0.5000000000000000"},
        {BValue(0.5L), 0, 0.5, true, "0.5000000000000000"},
        {BValue(true), 1, 1, true, "true"},
        {BValue("12.25px"), 12, 12.25, true, "12.25px"},
        {BValue("1.123456789"), 1, 1.1234567, true, "1.123456789"},
        {BValue("false"), 0, 0, false, "false"},
        {BValue("0"), 0, 0, false, "0"},
        {BValue(""), 0, 0, true, ""},
        {BValue("FALSE"), 0, 0, true, "FALSE"},
        {BValue(static_cast<const char*>(nullptr)), 0, 0, true, ""},
        {BValue(Vec2(3, 4)), 5, 5, true, "3.0000000,4.0000000"},
        {BValue(Size(3, 4)), 3, 3, true, "3.0000000,4.0000000"},
        {BValue(Color3{255, 0, 10}), 255, 255, true, "255,0,10"},
        {BValue(BValue::Vector{1}), 0, 0, false, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        EXPECT_EQ(c.value.getInt(), c.asInt);
        EXPECT_DOUBLE_EQ(c.value.getDouble(), c.asDouble);
        EXPECT_EQ(c.value.getBool(), c.asBool);
        EXPECT_EQ(c.value.getString(), c.text);
    }
}

TEST(Value, textsBecomePairsAndColours) {
    // A pair needs two numbers, and a third is ignored. Missing parts of a colour are 0, so three
    // numbers leave alpha at 0, whereas a map, which holds no colour, gives opaque black.
    EXPECT_EQ(BValue("5").getVec2(), Vec2());
    EXPECT_EQ(BValue("1,2,3").getVec2(), Vec2(1, 2));
    EXPECT_EQ(BValue("7").getColor3B(), (Color3{7, 0, 0}));
    EXPECT_EQ(BValue("1,0,0").getColor4F(), Color4F(1, 0, 0, 0));
    EXPECT_EQ(BValue("").getColor4F(), Color4F(0, 0, 0, 1));
    EXPECT_EQ(BValue(BValue::Map()).getColor4F(), Color4F(0, 0, 0, 1));
}

TEST(Value, copiesAreDeepAndMovesLeaveNothing) {
    BValue map(BValue::Map{{"a", BValue::Vector{1, 2}}});
    BValue copy = map;
    copy.getValueMap()["a"].getValueVector()[0] = 7;
    EXPECT_EQ(map.at("a").getValueVector()[0].getInt(), 1);
    // The temporary copies the vector before the assignment drops the map that holds it.
    map = BValue(map.at("a")); // out of its own inside
    EXPECT_TRUE(map.checkType(BValue::VECTOR));
    const BValue moved = std::move(map);
    EXPECT_TRUE(map.checkType(BValue::NONE));
    // reset with false keeps the contents when the type already fits; clearWithType empties them.
    copy.reset(BValue::MAP, false);
    EXPECT_EQ(copy.getValueMap().size(), 1u);
    copy.clearWithType(BValue::MAP);
    EXPECT_TRUE(copy.getValueMap().empty());
}

TEST(Value, theDescriptionIsFixedToTheLetter) {
    EXPECT_EQ(BValue(3).getDescription(), "\n3.0000000\n");
    EXPECT_EQ(BValue(BValue::Map()).getDescription(), "\n{\n}\n");
    EXPECT_EQ(BValue(BValue::Map{{"a", BValue::Vector{1}}}).getDescription(), "\n{\n\ta: \n\t[\n\t\t0: 1.0000000\n\t]\n}\n");
}

TEST(Value, equalityForgivesRoundingButNotKinds) {
    // A difference of 0.0000005 counts as equal and one of 0.00001 does not. An int and a double
    // differ even when both are 1.
    EXPECT_EQ(BValue(0.1f), BValue(0.1000005f));
    EXPECT_NE(BValue(1), BValue(1.0));
    EXPECT_NE(BValue(0.1), BValue(0.10001));
    EXPECT_EQ(BValue(BValue::UnMap{{"a", 1}, {"b", 2}}), BValue(BValue::UnMap{{"b", 2}, {"a", 1}}));
}

TEST(Value, formattedTextIsCutWhereItsRoomEnds) {
    BValue value(5);
    // The format asks for 200000 characters. The text is cut, and the call still reports success.
    EXPECT_TRUE(value.initWithFormat("%0*d", 200000, 1));
    EXPECT_EQ(value.getString().size(), 102399u);
}

TEST(Value, goesThroughJsonAndBack) {
    // The column back is needed because kinds can change: an empty element is dropped, an integer
    // key becomes a text and a float returns as a double. Colours and pairs are saved as texts
    // with a mark in front, so a text that starts with such a mark, like !abc, is read as that
    // kind.
    const struct { BValue value; const char* json; BValue back; } cases[] = {
        {BValue(BValue::Vector{1, BValue(), 2}), "[1,2]", BValue(BValue::Vector{1, 2})},
        {BValue(BValue::IntMap{{7, true}}), "{\"7\":true}", BValue(BValue::Map{{"7", true}})},
        {BValue(Color3{255, 128, 0}), "\"<255,128,0\"", BValue(Color3{255, 128, 0})},
        {BValue(Vec2(12, -3.5f)), "\"?12.0000000,-3.5000000\"", BValue(Vec2(12, -3.5f))},
        {BValue(0.1f), "0.10000000149011612", BValue(0.10000000149011612)},
        {BValue("!abc"), "\"!abc\"", BValue(Size())},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.json);
        rapidjson::Document document;
        rapidjson::Value json;
        ASSERT_TRUE(BJsonHelper::saveBValueToJsonValue(json, c.value, document.GetAllocator()));
        rapidjson::StringBuffer buffer;
        rapidjson::Writer writer(buffer);
        json.Accept(writer);
        EXPECT_STREQ(buffer.GetString(), c.json);
        BValue back;
        BJsonHelper::parseBValueFromJsonValue(document.Parse(c.json), back);
        EXPECT_EQ(back, c.back);
    }
    rapidjson::Document document;
    BValue value;
    // The null does not replace the earlier a. 4294967301 is 2 to the 32nd plus 5, and the low 32
    // bits remain.
    BJsonHelper::parseBValueFromJsonValue(document.Parse("{\"a\":1,\"a\":null,\"b\":4294967301}"), value);
    EXPECT_EQ(value, BValue(BValue::Map{{"a", 1}, {"b", 5}}));
}

} // namespace
