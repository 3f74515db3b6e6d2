// Dead ends of chapters 34 and 36 that no walkthrough meets.

#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "tests/game/GameTest.h"

namespace {

class UnmaskingTest : public GameTest {
protected:
    [[nodiscard]] bool startIn(const char* chapter, const char* scene, std::initializer_list<const char*> points) {
        options.storyJump = chapter;
        if (!start() || !play("wait")) return false;
        reach(points);
        return open(scene, chapter) && play("wait");
    }

    static std::string trackOf(const char* name) {
        const auto* skeleton = dynamic_cast<const BSpineAnimation*>(sight::find(name));
        return skeleton ? skeleton->getCurTrackName() : "";
    }
};

TEST_F(UnmaskingTest, genieForgetsAnEarlyGrabWhenTheCloseupIsShut) {
    ASSERT_TRUE(startIn("CH34", "RAVODAVU_KEEP", {"DLG_CH34_D03@END", "DLG_CH34_D04@END", "DLG_CH34_D07@END"}));
    ASSERT_TRUE(play("tap cr_cu_genie_grasp"));
    for (const char* track : {"idle_2", "action_h_down"}) ASSERT_TRUE(did(player().await(track, [track] { return trackOf("anim_genie") == track; })));
    player().tapAt(sight::middleOf(*sight::find("cr_book")));
    ASSERT_EQ(trackOf("anim_genie"), "action_h_up");
    ASSERT_TRUE(play("close\ntap cr_cu_genie_grasp\npounce cr_book while anim_genie plays idle_2"));
    EXPECT_TRUE(play("expect item OLD_BOOK_NEW"));
}

TEST_F(UnmaskingTest, theShedOpensThoughTheDoorsTextEndedOutsideTheCloseup) {
    ASSERT_TRUE(startIn("CH36", "OVERLOOK", {"DLG_CH36_D04@END"}));
    player().ignoring.insert("texts");
    ASSERT_TRUE(play("tap cr_cu_wire_on_door cr_door_bbt"));
    ASSERT_TRUE(did(player().await("the text", [] { return sight::hud()->getBlackBar(); })));
    ASSERT_TRUE(did(player().closeCloseup()));
    ASSERT_FALSE(StoryLine::getInstance().isPointReached("BB_36_01@END"));
    player().ignoring.erase("texts");
    EXPECT_TRUE(play("expect BB_36_02@END\nexpect sight cr_ho_overlook"));
}

TEST_F(UnmaskingTest, zodKeepsNoddingAndTheHallsOwnRevealEndsTheChapter) {
    ASSERT_TRUE(startIn("CH36", "DINNING_HALL",
                        {"CS_BOTTOMS_UP@END", "TT_CH36_01@END", "DLG_CH36_D02@END", "DLG_CH36_D06@END", "DLG_CH36_D07@END", "CS_BLACKMAIL_AND_FOOTAGE@END",
                         "DLG_CH36_D08@END", "CS_RING_OF_POISON_36@END", "DLG_CH36_D09@END", "CS_RAZORES_DEATH@END", "DLG_CH36_D10@END",
                         "CS_THANK_YOU_ZOD_A@END", "DLG_CH36_D11@END"}));
    for (const char* track : {"action_1", "idle_2", "action_2", "idle_1", "action_1"})
        ASSERT_TRUE(did(player().await(track, [track] { return trackOf("CHAR_ZOD") == track; })));

    StoryLine::getInstance().notifyStoryPointReached("MG_COMPARE_HANDWRITING@END");
    ASSERT_TRUE(open("DINNING_HALL", "CH36"));
    EXPECT_TRUE(play("expect CS_THE_REVEAL@END\nexpect chapter CH37\nexpect scene ENTRANCE_HALL"));
}

} // namespace
