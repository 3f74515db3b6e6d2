#include "tests/Classes/StoryTest.h"

#include "Classes/Data/SceneInfo.h"
#include "Classes/Nodes/GameTypes.h"
#include "Classes/Nodes/Story/QVCharSAAnim.h"
#include "Classes/Nodes/Story/QVCharSASprite.h"
#include "Classes/Nodes/Story/QVStoryLineActionAnim.h"
#include "Classes/Nodes/Story/QVStoryLineActionTrack.h"
#include "Classes/Nodes/Story/QVStoryLineAnim.h"
#include "Classes/Nodes/Story/QVStoryLineBBT.h"
#include "Classes/Nodes/Story/QVStoryLineSprite.h"
#include "Classes/SceneTools/AnimTrackedLockModule.h"
#include "corvel/view/BGDManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/ui/Widget.h"

namespace {

class StoryNodesTest : public StoryTest {
protected:
    StoryNodesTest() {
        registerGameTypes(*views);
        views->updateAdapters();
        const auto floor = engine::Widget::create();
        floor->setContentSize({400, 400});
        floor->setTouchEnabled(true);
        floor->setClickCallback([this](engine::Widget&) { ++tapsBelow; });
        scene->addChild(floor, -1);
    }

    // From a view, over the left half of the screen.
    template <class T> T& build(const std::string& type, const std::string& params, const std::string& more = "") {
        write("views/room.json", R"({"view_id": "ROOM", "type_id": "BGDView", "name": "room", "children": {"nodes": {"it": {"name": "it", "custom_id": "BB_SEA", )" + more + R"(
            "creation": {"Texture": {"res_id": "GLOW"}, "Character Texture": {"res_id": "GLOW"}, "Atlas": {"res_id": "RAVEN_ATLAS"}, "Skeleton": {"res_id": "RAVEN"}},
            "type_id": ")" + type + R"(", "params": {"Node": {"anc_x": 0, "anc_y": 0, "cs_width": 100, "cs_height": 100}, )" + params + "}}}}}");
        views->loadSingleViewInfo(folder + "views/", "room.json", true);
        if (built) built->removeFromParent();
        built = views->createView("ROOM", "", scene.get());
        return dynamic_cast<T&>(*built->getChildByName("it"));
    }
    void tap(engine::Vec2 place = {50, 50}) {
        stage->events().touch(engine::TouchPhase::Began, 0, place);
        stage->events().touch(engine::TouchPhase::Ended, 0, place);
        frames(1);
    }

    // When it is built, after "A" and after "B": "x" gone for the visit, "-" away, "+" there.
    template <class T> std::string lifeOf(const std::string& type, const std::string& enable, const std::string& disable) {
        story.reset();
        story.addStoryPoint("PAST");
        T& node = build<T>(type, '"' + type + R"(": {"enable_sp": ")" + enable + R"(", "disable_sp": ")" + disable + "\"}");
        if constexpr (requires { node.checkTopicalityForStoryLine(); })
            if (!node.checkTopicalityForStoryLine()) return "x";
        if constexpr (requires { node.isWillBeTriggered(); })
            if (!node.isWillBeTriggered()) return "x";
        std::string life;
        for (const char* point : {"", "A", "B"}) {
            story.notifyStoryPointReached(point);
            if constexpr (std::is_same_v<T, QVStoryLineBBT>) life += node.isTouchEnabled() ? "+" : "-";
            else life += node.isVisible() ? "+" : "-";
        }
        return life;
    }

    engine::WeakPtr<engine::Node> built;
    int tapsBelow = 0;
};

TEST_F(StoryNodesTest, gatedNodesComeAndGoWithTheirGoals) {
    const struct { const char *enable, *disable, *textAndSprite, *anim, *actionTrack; } cases[] = {
        {"A", "B", "-+-", "-+-", "-+-"},
        {"PAST", "A & B", "++-", "++-", "++-"},
        {"A | B", "", "-++", "-++", "-++"},
        {"", "B", "x", "++-", "++-"},
        {"A", "PAST", "x", "x", "---"},
        {"B", "A", "---", "---", "---"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.enable) + " until " + c.disable);
        EXPECT_EQ(lifeOf<QVStoryLineBBT>("StoryLineBBT", c.enable, c.disable), c.textAndSprite);
        EXPECT_EQ(lifeOf<QVStoryLineSprite>("StoryLineSprite", c.enable, c.disable), c.textAndSprite);
        EXPECT_EQ(lifeOf<QVStoryLineAnim>("StoryLineAnim", c.enable, c.disable), c.anim);
        EXPECT_EQ(lifeOf<QVStoryLineActionAnim>("StoryLineActionAnim", c.enable, c.disable), c.anim);
        EXPECT_EQ(lifeOf<QVStoryLineActionTrack>("StoryLineActionTrack", c.enable, c.disable), c.actionTrack);
    }
}

TEST_F(StoryNodesTest, skeletonsAreHeldByTheirMiddleUnlessTheViewSaysWhere) {
    const BValue files = BValue::Map{{"Atlas", BValue::Map{{"res_id", "RAVEN_ATLAS"}}}, {"Skeleton", BValue::Map{{"res_id", "RAVEN"}}}};
    for (const char* type : {"StoryLineAnim", "StoryLineActionAnim"}) EXPECT_EQ(views->getAdapter(type)->createTarget(files)->getAnchorPoint(), engine::Vec2(0.5f, 0.5f)) << type;
}

TEST_F(StoryNodesTest, aTextShownOnceIsNotUsedUpWhileItIsLocked) {
    struct : QVStoryLineBBTListener {
        void onQVStoryLineBBTTriggered(QVStoryLineBBT*, const std::string& textID) override { shown += textID; }
        std::string shown;
    } room;
    auto& zone = build<QVStoryLineBBT>("StoryLineBBT", R"("DrawNode": {"dtype": 1}, "StoryLineBBT": {"enable_sp": "A", "show_once": true})");
    zone.checkTopicalityForStoryLine();
    zone.setQVStoryLineBBTListener(&room);
    zone.setCatcherNodeListener(nullptr);
    tap();
    story.notifyStoryPointReached("A");
    zone.setShowBBTLock(true);
    tap();
    EXPECT_EQ(room.shown, "");
    zone.setShowBBTLock(false);
    tap();
    story.notifyStoryPointReached("B");
    tap();
    EXPECT_EQ(room.shown, "BB_SEA");
}

TEST_F(StoryNodesTest, aTappedSkeletonActsOnceAndReportsBothEnds) {
    auto& raven = build<QVStoryLineActionAnim>("StoryLineActionAnim", R"("StoryLineActionAnim": {"start_track": "swing", "action_track": "caw",
        "final_track": "flap", "start_sp": "CAW@START", "finish_sp": "CAW@END", "loop_anim_seq": false, "dtype": 1, "dinfo": {"0^": 0.8, "1^": 0, "2^": 0.2, "3^": 1}})");
    tap({90, 50});
    EXPECT_EQ(raven.getCurTrackName(), "swing");
    tap();
    EXPECT_EQ(raven.getCurTrackName(), "caw");
    EXPECT_TRUE(story.isPointReached("CAW@START") && !story.isPointReached("CAW@END"));
    frames(4, 0.5);
    EXPECT_TRUE(story.isPointReached("CAW@END"));
    tap();
    EXPECT_EQ(raven.getCurTrackName(), "flap");
    EXPECT_EQ(tapsBelow, 3);
}

TEST_F(StoryNodesTest, anAnimationCutShortByTheNextPhaseGivesItsLockBack) {
    auto& raven = build<QVStoryLineActionAnim>("StoryLineActionAnim", R"("StoryLineActionAnim": {"action_track": "caw|swing", "final_track": "flap|_", "dtype": 1})");
    auto* lock = new AnimTrackedLockModule;
    lock->setTracksForLock({"swing"});
    raven.addNodeModule(GNM_SPINE_TRACK_LOCK, lock);
    tap();
    EXPECT_TRUE(lock->isLocksExist());
    frames(4, 0.5); // a caw is over long before a swing
    EXPECT_FALSE(lock->isLocksExist());
}

TEST_F(StoryNodesTest, aTappedPictureLetsTapsThroughWhileItIsAwayOrPlaying) {
    auto& bell = build<QVStoryLineActionTrack>("StoryLineActionTrack", R"("StoryLineActionTrack": {"enable_sp": "A", "action_track": "ring"})",
        R"("tracks": {"ring": [{"act_id": 1, "str_id": "DelayTime", "ol": -1, "params": {"FiniteTime": {"duration": 0.5}}}]},)");
    tap();
    EXPECT_EQ(tapsBelow, 1);
    story.notifyStoryPointReached("A");
    tap();
    tap();
    EXPECT_EQ(bell.getNumberOfRunningActions(), 1u);
    EXPECT_EQ(tapsBelow, 2);
    frames(40);
    tap();
    EXPECT_EQ(tapsBelow, 2);
}

TEST_F(StoryNodesTest, aTapOnACharacterStartsItsStoryOrElseAllTheRest) {
    struct : QVCharSAListener {
        bool onQVCharSAPlayStoryDialog(const std::string& id) override { return (heard += id + " ", id == "DLG_NEW"); }
        void onQVCharSAPlayIdleDialog(const std::string& id) override { heard += id + " "; }
        void onQVCharSAPlayIdleBBT(const std::string& id) override { heard += id + " "; }
        void onQVCharSATouched(const std::string& id, const std::string& state) override { heard += id + "/" + state; }
        std::string heard;
    } room;
    const struct { sCharacterLogicState state; const char* heard; } cases[] = {
        {{"", "", "DLG_NEW", false}, ""},
        {{"BB", "DLG_IDLE", "DLG_NEW", true}, "DLG_NEW "},
        {{"BB", "DLG_IDLE", "DLG_OLD", true}, "DLG_OLD DLG_IDLE BB CHAR_RAVEN/State1"},
    };
    for (const char* type : {"CharSAAnim", "CharSASprite"}) {
        auto& raven = build<QVCharSceneAvatar>(type, R"("CharSceneAvatar": {"char_state": "State1", "scene_mode": "CH1", "scene_id": "ATTIC", "char_id": "CHAR_RAVEN", "debug_info": true})",
                                               R"("polies": {"POLY": "0,0,0.6,0,0.6,1,0,1"},)");
        raven.setQVCharSAListener(&room);
        for (const auto& c : cases) {
            raven.setupLogicState(&c.state);
            tap({80, 50});
            tap();
            EXPECT_EQ(std::exchange(room.heard, ""), c.heard) << type;
        }
    }
}

} // namespace
