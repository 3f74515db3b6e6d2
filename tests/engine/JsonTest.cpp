/*
 * Checks that JSON text, comments included, becomes engine values, and that damaged text gives no
 * value at all.
 */
#include "engine/core/Json.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Json, becomesValues) {
    const auto value = valueFromJson(R"({"list": [1, -2.5, "\u0416", true, null, {}], /* why */ "map": {"a": {"b": 3}}})");
    ASSERT_TRUE(value);
    const Value& v = *value;
    EXPECT_EQ(v["list"], Value(Value::List{1, -2.5, "\u0416", true, {}, Value::Map{}}));
    EXPECT_EQ(v["map"]["a"]["b"].asInt(), 3);
    // Looking into a missing member gives null again, so lookups can be chained without checks.
    EXPECT_TRUE(v["none"]["at all"].isNull());
}

TEST(Json, damagedTextGivesNothing) {
    // 1e999 exceeds a double; 100000 open brackets would exhaust the stack of a parser that
    // recurses without limit.
    for (const std::string& text : {std::string(), std::string("{"), std::string("[1,]"), std::string("1 2"),
                                    std::string("\"\xff\""), std::string("[1e999]"), std::string(100000, '[')})
        EXPECT_FALSE(valueFromJson(text)) << text.substr(0, 20);
}

} // namespace
