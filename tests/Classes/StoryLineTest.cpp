#include "tests/Classes/StoryTest.h"

#include "Classes/Data/DataManager.h"

namespace {

class StoryLineTest : public StoryTest, private StoryLineListener {
protected:
    StoryLineTest() {
        story.addStoryLineListener(this);
        for (const char* chapter : {"CH1", "CH2", "CH10"}) DataManager::getInstance().pickupStoryJumpInfo(chapter);
        profile.setIntToTag("PLAYER", "RESTORE_SP_ITERATION", 1);
    }

    void onStoryPointReached(const std::string& point) override {
        heard += point + " ";
        if (const auto reaction = std::exchange(onNextPoint, nullptr)) reaction();
    }
    void onSotryPointRepeated(const std::string& point) override { heard += "again:" + point + " "; }

    void report(const char* chapter, std::initializer_list<const char*> points) {
        profile.setCurrentChapter(chapter);
        for (const char* point : points) story.notifyStoryPointReached(point);
    }
    void restart() {
        story.reset();
        heard.clear();
        story.loadProgress();
    }
    BValue::Map& saved() { return server.tags["STR_LN"]; }

    std::string heard;
    std::function<void()> onNextPoint;
};

TEST_F(StoryLineTest, theLatestChapterThatKnowsAnObjectDecides) {
    report("CH3", {"STICKER@TAKEN", "CAMERA@FULL_EMBLEM@END", "KAT@NOW@CHOICE", "LIGHTS_OUT"});
    report("CH12", {"STICKER@USED", "STICKER@TAKEN", ""});
    report("EXPLORATION", {"BIRDS@COLLECTED"});
    story.updateStoryPoints("CH20", {{"STICKER", "START"}, {"NUMBER", 7}});
    EXPECT_EQ(heard, "STICKER@TAKEN CAMERA@FULL_EMBLEM@END KAT@NOW@CHOICE LIGHTS_OUT STICKER@USED again:STICKER@TAKEN BIRDS@COLLECTED ");

    const struct { const char *chapter, *point; bool reached; } cases[] = {
        {"CH2", "STICKER@START", false}, {"CH3", "STICKER@START", true}, {"CH4", "STICKER@USED", false}, {"CH13", "STICKER@USED", true},
        {"CH13", "STICKER@FINISH", false}, {"CH20", "STICKER@TAKEN", false}, {"CH21", "STICKER@TAKEN", false}, {"CH21", "STICKER@ODD", true},
        {"", "STICKER@START", true}, {"", "STICKER@USED", false}, {"C", "CAMERA@FULL_EMBLEM@END", true}, {"CH5", "CAMERA@END", false},
        {"EXPLORATION", "CAMERA@FULL_EMBLEM@END", true}, {"EXPLORATION", "BIRDS@COLLECTED", true}, {"CH40", "BIRDS@START", false},
        {"CH1", "KAT@NOW@CHOICE", true}, {"CH1", "KAT@CHOICE", false}, {"CH1", "LIGHTS_OUT", true}, {"CH21", "NUMBER@ODD", false},
    };
    for (const auto& c : cases) {
        profile.setCurrentChapter(c.chapter);
        EXPECT_EQ(story.isPointReached(c.point), c.reached) << c.point << " in " << c.chapter;
    }
}

TEST_F(StoryLineTest, aClearedPointHidesEarlierChaptersAndAClearedChoiceResendsTheRest) {
    report("CH1", {"KEY@TAKEN", "PIN@CHOICE", "LIGHTS_OUT"});
    report("CH2", {"KEY@USED"});
    EXPECT_TRUE(story.resetStoryPoint("KEY@USED"));
    EXPECT_TRUE(story.resetStoryPoint("LIGHTS_OUT"));
    EXPECT_FALSE(story.resetStoryPoint("ROPE@USED"));
    EXPECT_EQ(server.asked, "");
    EXPECT_TRUE(story.resetStoryPoint("PIN@CHOICE"));
    EXPECT_EQ(server.asked, "resend STR_LN clear STR_LN ");

    restart();
    for (const char* point : {"KEY@START", "PIN@CHOICE", "LIGHTS_OUT"}) EXPECT_FALSE(story.isPointReached(point)) << point;
    profile.setCurrentChapter("CH1");
    EXPECT_TRUE(story.isPointReached("KEY@TAKEN"));
}

TEST_F(StoryLineTest, handlersAreAskedOnceEachByPriorityAndTheNewestFirst) {
    std::string asked;
    Holder cutscene(2), transition(3), laterCutscene(2), tutorials(1);
    for (const auto& [link, name] : {std::pair(&cutscene, 'c'), {&transition, 'x'}, {&laterCutscene, 'l'}, {&tutorials, 't'}, {&lastLink, 'q'}})
        link->onAsked = [&asked, letter = name] { asked += letter; };
    story.pushDistributeSPHandlerToChain(&cutscene);
    report("CH1", {"A@END"});
    story.removeDistributeSPHandlerFromChain(&transition);
    report("CH1", {"B@END"});
    EXPECT_EQ(asked, "xlctqlctq");
}

TEST_F(StoryLineTest, heldPointsCountForGoalsAndTravelOnInTheirOrder) {
    Holder tutorial(1, {"B@END"});
    auto room = std::make_unique<Holder>(4, std::set<std::string>{"A@END", "B@END", "C@END", "D@END", "E@END"});
    report("CH1", {"A@END", "B@END", "A@END", "C@END", "D@END"});
    EXPECT_FALSE(story.isPointReached("A@END"));
    EXPECT_TRUE(story.checkCondition("A@END"));

    room->distributeStoryPoint("C@END");
    // The first that is heard closes the room, and what the next gives rise to must not stay with it.
    onNextPoint = [&] {
        onNextPoint = [&] { story.notifyStoryPointReached("E@END"); };
        room.reset();
    };
    room->distributeAllStorypoints();
    EXPECT_EQ(heard, "C@END A@END D@END E@END ");
    tutorial.distributeAllStorypoints();
    EXPECT_EQ(heard, "C@END A@END D@END E@END B@END ");
}

TEST_F(StoryLineTest, whatWasHeldWhenTheGameStoppedIsReachedAtTheNextStart) {
    Holder cutscene(2, {"CS_1@END_TRANSITION"});
    report("CH2", {"CS_1@END", "CS_1@END_TRANSITION"});
    cutscene.cleanupDeistributeCallbacks();
    restart();
    EXPECT_EQ(heard, "CS_1@END_TRANSITION ");
    restart();
    EXPECT_EQ(heard, "");
    EXPECT_TRUE(story.isPointReached("CS_1@END_TRANSITION"));
}

TEST_F(StoryLineTest, listsOfOlderSavesBecomeMapsAndTheirStatesAreRepairedOnce) {
    server.tags["PLAYER"].erase("RESTORE_SP_ITERATION");
    saved()["CHOICES"] = BValue::Vector{"KAT_NOW@CHOICE", 5};
    saved()["GLOBALS"] = BValue::Map{{"0", "LIGHTS_OUT"}};
    saved()["CH1"] = BValue::Vector{"KEY@TAKEN", "KEY@USED", "ZIVUZ@BLOCK_ID17@END", "DLG_1@END"};
    restart();
    EXPECT_EQ(saved()["CH1"], BValue(BValue::Map{{"KEY", "TAKEN_ANIM"}, {"ZIVUZ@BLOCK_ID17", "PHONE_CLOSE"}, {"DLG_1", "END"}}));
    EXPECT_EQ(saved()["CHOICES"], BValue(BValue::Map{{"KAT_NOW", "CHOICE"}}));
    EXPECT_EQ(saved()["GLOBALS"], BValue(BValue::Vector{"LIGHTS_OUT"}));
    EXPECT_EQ(std::exchange(server.asked, ""), "resend STR_LN clear STR_LN ");

    report("CH2", {"ROPE@TAKEN"});
    restart();
    EXPECT_TRUE(story.isPointReached("KEY@TAKEN_ANIM"));
    EXPECT_FALSE(story.isPointReached("ROPE@TAKEN_ANIM"));
    EXPECT_EQ(server.asked, "");
}

TEST_F(StoryLineTest, theOldestSavesMoveIntoTheCurrentChapter) {
    profile.setCurrentChapter("CH10");
    saved() = {{"GROUPS_COUNT", 2}, {"0", BValue::Vector{"KEY@USED", "PIN@CHOICE"}}, {"1", BValue::Vector{"KEY@TAKEN"}}, {"DELAY_POINTS", BValue::Vector{"CS_1@END"}}};
    restart();
    EXPECT_EQ(heard, "");
    EXPECT_EQ(saved()["CH10"], BValue(BValue::Map{{"KEY", "USED"}, {"CS_1", "END"}}));
    EXPECT_EQ(saved()["GROUPS_COUNT"], BValue(0));
    EXPECT_EQ(saved()["1"], BValue::Null);
    EXPECT_TRUE(story.isPointReached("PIN@CHOICE"));
}

} // namespace
