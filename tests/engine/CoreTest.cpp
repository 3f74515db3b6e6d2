#include "engine/core/ListenerList.h"
#include "engine/core/Random.h"
#include "engine/core/RefCounted.h"
#include "engine/core/Text.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Thing : RefCounted {
    static inline int alive = 0;
    Thing() { ++alive; }
    ~Thing() override {
        --alive;
        if (onGone) onGone(this);
    }
    bool init() { return true; }
    void (*onGone)(Thing*) = nullptr;
};

TEST(References, objectsLiveAsLongAsSomebodyHoldsThem) {
    WeakPtr<Thing> weak;
    {
        auto first = make<Thing>();
        weak = first;
        EXPECT_EQ(first->referenceCount(), 1);
        first->retain();
        first->releaseLater();
    }
    EXPECT_TRUE(weak);
    releaseDeferred();
    EXPECT_FALSE(weak);
    EXPECT_EQ(Thing::alive, 0);
}

TEST(References, aDestructorMayHandItsObjectAround) {
    auto thing = make<Thing>();
    thing->onGone = [](Thing* self) { RefPtr<Thing> again(self); };
    thing = nullptr;
    EXPECT_EQ(Thing::alive, 0);
}

struct Hearer {
    std::function<void()> heard;
};

TEST(Listeners, mayComeAndGoWhileTheyAreCalled) {
    ListenerList<Hearer> list;
    int first = 0, second = 0, late = 0;
    Hearer a, b, c{[&] { ++late; }};
    a.heard = [&] { ++first; list.remove(&a); list.remove(&b); list.add(&c); };
    b.heard = [&] { ++second; };
    list.add(&a);
    list.add(&b);
    EXPECT_FALSE(list.add(&a));
    for (int round = 0; round < 2; ++round) list.each([](Hearer& h) { h.heard(); });
    EXPECT_EQ(first, 1);
    EXPECT_EQ(second, 0);
    EXPECT_EQ(late, 1);
}

TEST(Listeners, mayDestroyTheListThatCallsThem) {
    auto list = std::make_unique<ListenerList<Hearer>>();
    Hearer a{[&] { list.reset(); }}, b{[] { FAIL(); }};
    list->add(&a);
    list->add(&b);
    list->each([](Hearer& h) { h.heard(); });
    EXPECT_FALSE(list);
}

TEST(Text, damagedUtf8IsReplacedAndSoundTextSurvives) {
    const std::string sound = "a\u00e9\u0416\ud55c\U0001F600";
    EXPECT_EQ(utf8FromUtf32(utf32FromUtf8(sound)), sound);
    for (const char* broken : {"\x80", "\xC3", "\xE0\x80\x80", "\xED\xA0\x80", "\xF5"})
        EXPECT_EQ(utf32FromUtf8(broken).front(), U'\uFFFD') << broken;
}

TEST(Text, numbersIgnoreTheLocaleAndWhatFollows) {
    const struct { const char* text; double number; } cases[] = {
        {"12", 12}, {" +1.5 px", 1.5}, {"-3e2", -300}, {"pine", 7}, {"", 7}, {"1,5", 1}, {"inf", 7},
    };
    for (const auto& c : cases) EXPECT_EQ(toDouble(c.text, 7), c.number) << c.text;
    EXPECT_EQ(toInt("99999999999", 7), 7);
}

TEST(Random, seedsRepeatAndRealNumbersStayBelowTheirEnd) {
    seedRandom(5);
    const int first = randomInt(0, 1000000);
    for (int i = 0; i < 100000; ++i) {
        const float f = randomFloat(2, 3);
        ASSERT_TRUE(f >= 2 && f < 3);
    }
    seedRandom(5);
    EXPECT_EQ(randomInt(0, 1000000), first);
}

} // namespace
