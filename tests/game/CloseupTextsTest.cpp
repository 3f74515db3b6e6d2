// A text doesn't keep the player from closing a close-up, though in chapters 9 to 11 the next step waits for its end.

#include "Classes/Story/StoryLine.h"
#include "tests/game/GameTest.h"

namespace {

class CloseupTextsTest : public GameTest {
protected:
    [[nodiscard]] bool arrive(const std::string& chapter, std::initializer_list<const char*> points, const std::string& scene) {
        options.storyJump = chapter;
        if (!start() || !did(player().settle())) return false;
        reach(points);
        return open(scene, chapter) && did(player().settle());
    }

    testing::AssertionResult closeDuring(const std::string& text) {
        const auto isReached = [&](const char* state) { return StoryLine::getInstance().isPointReached(text + state); };
        player().ignoring.insert("texts");
        const bool closed = player().await(text, [&] { return isReached("@START"); }) && player().closeCloseup() &&
                            player().await("the room", [] { return !sight::isInCloseup(); });
        player().ignoring.erase("texts");
        if (!closed) return did(false);
        if (isReached("@END")) return testing::AssertionFailure() << text << " ended before the close-up was closed";
        return play("expect " + text + "@END");
    }
};

TEST_F(CloseupTextsTest, aTableclothCanStillBeTaken) {
    ASSERT_TRUE(arrive("CH9", {"DLG_CH9_D08_02@END"}, "BASEMENT_HALL"));
    ASSERT_TRUE(play("tap cr_cu_tablecloth cr_button cr_door"));
    ASSERT_TRUE(closeDuring("BB_9_14"));
    EXPECT_TRUE(play("tap cr_cu_tablecloth cr_red\nexpect item RED_TABLECLOTH"));
}

TEST_F(CloseupTextsTest, theFlowerCanStillBeGluedAndItsPageTaken) {
    ASSERT_TRUE(arrive("CH9", {"DLG_CH9_D05@END", "SKETCHBOOK@TAKEN"}, "GREENHOUSE"));
    ASSERT_TRUE(play("expect DLG_CH9_D06@END"));
    StoryLine::getInstance().notifyStoryPointReached("SKETCHBOOK@USED");
    ASSERT_TRUE(play("tap cr_cu_sketchbook cr_cover"));
    ASSERT_TRUE(closeDuring("BB_9_16"));
    ASSERT_TRUE(play("tap cr_cu_sketchbook"));
    for (const std::string piece : {"petal_1", "petal_2", "petal_3", "leaf_2", "leaf_1"}) ASSERT_TRUE(did(player().drag("cri_" + piece, "spot_" + piece)));
    ASSERT_TRUE(closeDuring("BB_9_19"));
    EXPECT_TRUE(play("tap cr_cu_sketchbook cr_take\nexpect item MIRACULUS_SKETCH"));
}

TEST_F(CloseupTextsTest, katStillSpeaksOfTheDivingGear) {
    ASSERT_TRUE(arrive("CH10", {"DLG_CH10_D7@END", "SEARCH_WRECKAGE@CHOICE"}, "BOATHOUSE"));
    ASSERT_TRUE(play("tap cr_cu_scuba_gear cr_whole_balloon"));
    ASSERT_TRUE(closeDuring("BB_10_19"));
    ASSERT_TRUE(play("expect DLG_CH10_D11@END"));
    StoryLine::getInstance().notifyStoryPointReached("SCUBA_VALVE@USED");
    ASSERT_TRUE(play("tap cr_cu_scuba_gear"));
    ASSERT_TRUE(closeDuring("BB_10_24"));
    EXPECT_TRUE(play("expect DLG_CH10_D16@END"));
}

TEST_F(CloseupTextsTest, razoreStillLeadsIntoTheJungle) {
    ASSERT_TRUE(arrive("CH11", {"BB_11_08@END"}, "BACKYARD"));
    ASSERT_TRUE(play("tap CHAR_RAZORE cr_shears\nuse GARDEN_SHEARS on cr_shears_consumer"));
    ASSERT_TRUE(closeDuring("BB_11_14"));
    EXPECT_TRUE(play("expect DLG_CH11_D07@END"));
}

} // namespace
