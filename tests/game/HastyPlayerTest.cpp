// A text locks nothing while it shows. These players act, or walk off, before it has ended.

#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "tests/game/GameTest.h"

namespace {

struct HastyPlayerTest : GameTest {
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }

    // The text is the first thing that the room shows after these points.
    testing::AssertionResult leaveUnder(const std::string& text, const char* scene, const char* chapter, std::initializer_list<const char*> points,
                                        const std::string& next) {
        reach(points);
        profile().setSceneUnlock(next, true);
        player().ignoring.insert("texts");
        if (!open(scene, chapter)) return testing::AssertionFailure();
        const auto left = play("expect " + text + "@START\ngo " + next);
        player().ignoring.erase("texts");
        return left;
    }
};

TEST_F(HastyPlayerTest, noWayShutsBehindThePlayer) {
    options.storyJump = "CH22";
    ASSERT_TRUE(start());
    ASSERT_TRUE(leaveUnder("BB_22_16", "POOL_PATIO", "CH22", {"LETTER_FROM_DOOR@TAKEN"}, "FOYER"));
    EXPECT_TRUE(profile().isSceneUnlock("FOYER"));
    ASSERT_TRUE(leaveUnder("BB_37_08", "CREATIVE_HUB", "CH37", {"DLG_CH37_D05@END"}, "HALLWAY"));
    EXPECT_TRUE(profile().isSceneUnlock("HALLWAY"));
}

// Behind it is the door to her own room, which would take the tap.
TEST_F(HastyPlayerTest, theEnvelopeOpensUnderTheTextThatPointsItOut) {
    options.storyJump = "CH22";
    ASSERT_TRUE(start());
    reach({"TT_CH22_01@END", "BB_22_13@END"});
    player().ignoring.insert("texts");
    ASSERT_TRUE(open("POOL_PATIO", "CH22"));
    ASSERT_TRUE(play("expect BB_22_15@START"));
    ASSERT_NE(sight::find("cr_cu_letter_on_door"), nullptr);
    EXPECT_TRUE(play("tap cr_cu_letter_on_door\nswipe cr_first_stripe\nswipe cr_second_stripe\nexpect BB_22_16@END"));
    EXPECT_EQ(sight::find("cr_cu_letter_on_door"), nullptr);
}

TEST_F(HastyPlayerTest, theNextChapterBeginsUnderTheLastOnesText) {
    options.storyJump = "CH26";
    ASSERT_TRUE(start());
    const struct {
        const char *text, *scene, *chapter, *point, *way, *next;
    } ends[] = {
        {"BB_26_08", "CAVE_ROOM", "CH26", "TV_REMOTE@TAKEN", "COURTYARD", "CH27"},
        {"BB_35_10", "KITCHEN", "CH35", "ELECTROLYTE_DRINK@TAKEN", "BASEMENT_HALL", "CH36"},
    };
    for (const auto& end : ends) {
        ASSERT_TRUE(leaveUnder(end.text, end.scene, end.chapter, {end.point}, end.way));
        EXPECT_EQ(profile().getCurrentChapterID(), end.next);
        EXPECT_TRUE(StoryLine::getInstance().isPointReached(end.text + std::string("@END")));
    }
}

TEST_F(HastyPlayerTest, theComicOnTheWayUpPlaysThoughTheTextBeforeItWasCutShort) {
    options.storyJump = "CH15";
    ASSERT_TRUE(start());
    ASSERT_TRUE(leaveUnder("BB_15_08", "UNDERWATER", "CH15", {"CLASSIFIED_FILE@TAKEN"}, "BOATHOUSE"));
    EXPECT_TRUE(play("expect CS_PROJ_RAVODAVU_NOTE@END"));
}

// It would end unheard in the garden, and the drinks stay out of reach.
TEST_F(HastyPlayerTest, theSecondOfTwoTextsWaitsForThePlayersReturn) {
    options.storyJump = "CH35";
    ASSERT_TRUE(start());
    reach({"CS_GARDEN_1@END", "DLG_CH35_D10@END", "BB_35_02@END", "JANETS_DIARY@TAKEN"});
    player().ignoring.insert("texts");
    ASSERT_TRUE(open("SAFARI", "CH35"));
    ASSERT_TRUE(play("go GARDEN"));
    player().ignoring.erase("texts");
    EXPECT_TRUE(play("go SAFARI\nexpect BB_35_04@END\ntap cr_cu_drinks"));
}

// The necklace comes out while the arrival's texts still show.
TEST_F(HastyPlayerTest, theNecklaceIsRemarkedOnAndCanBeMended) {
    options.storyJump = "CH2";
    ASSERT_TRUE(start());
    reach({"DLG_CH2_D3@END", "DLG_CH2_D5@END"});
    ASSERT_TRUE(open("AQUA_ROOM", "CH2_NIGHT"));
    player().ignoring.insert("texts");
    ASSERT_TRUE(play("tap cr_cu_jewelry_purse\nswipe cr_open_purse\ntap cr_take_necklace_out"));
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("BB_2_20@END"));
    player().ignoring.erase("texts");
    EXPECT_TRUE(play("expect BB_2_21@END"));
}

} // namespace
