#include "Classes/Dialogs/DialogHistory.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "tests/game/GameTest.h"
#include "tools/walker/Album.h"

#include <fstream>

namespace {

class TestBoatshed : public LCSessionLogic {
public:
    inline static int strokes = 0;

private:
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        CharactersManager::getInstance().switchCharScene("CHAR_KAT", "BOATSHED", "TEST", "State1");
        StoryLine::getInstance().notifyStoryPointReached("INVENTORY_BAR_UNLOCK");
        for (const char* catcher : {"cr_locker", "cr_cu_chest", "cr_sea", "cr_gull", "cr_sail"}) setCatcherEnabled(catcher, true);
        enableCatcherGestures("cr_sail");
        setCUStateFunc("cu_chest", [this] {
            setCUCatcherEnabled("cr_lid", true);
            enableCUCatcherGestures("cr_lid");
        });
    }

    void onQVCharSATouched(const std::string&, const std::string&) override {
        if (isItemTaken("OARS")) return runCSPlayer("CS_TEST_OARS", true, true);
        runStoryDialog("DLG_TEST_OARS", 0);
    }

    void onCatcherGestureCompleted(QVCatcherNode*, eQVCatcherType, const std::string&, engine::Touch*, engine::Event*) override { ++strokes; }

    void onCloseupCatcherGestureCompleted(const std::string&, GameCloseup*, QVCatcherNode*, eQVCatcherType, const std::string&, engine::Touch*, engine::Event*) override {
        ++strokes;
        playCUNodeActionTrack("lid", "hide", false);
        setCUCatcherEnabled("cr_key", true);
    }

    void onInvItemConsumed(const std::string&, const engine::Vec2&) override { runSpineAnimation(getNode("anim_locker"), "action", false, true); }

    void onSpineAnimTrackEvent(const std::string&, const std::string&, const std::string& event) override { setCatcherEnabled("cr_oars", event == "unlocked"); }
};

const SceneLogic<TestBoatshed> boatshed{"BOATSHED", {"TEST"}};
const SceneLogic<LCSessionLogic> loft{"TEST_LOFT", {"DEFAULT"}};

class WalkerTest : public GameTest {};

TEST_F(WalkerTest, playsARoomThatASetDescribes) {
    ASSERT_TRUE(start("TEST_LOFT") && open("BOATSHED", "TEST"));
    picture("boatshed");
    player().answers = {"TEST_LEAVE"};
    ASSERT_TRUE(did(player().tap("CHAR_KAT")));
    pass(2);
    picture("boatshed-dialog");
    ASSERT_TRUE(did(player().tap("cr_sea") && player().tap("cr_cu_chest") && player().swipe("cr_lid")));
    picture("boatshed-chest");
    ASSERT_TRUE(did(player().tap("cr_key") && player().go("TEST_LOFT") && player().go("BOATSHED")));
    ASSERT_TRUE(did(player().use("LOCKER_KEY", "cr_locker") && player().tap("cr_oars") && player().tap("CHAR_KAT")));
    pass(3);
    picture("boatshed-comic");
    ASSERT_TRUE(did(player().settle()));
    for (const char* point : {"TEST_LEAVE@CHOICE", "LOCKER_KEY@USED", "CS_TEST_OARS@END"}) EXPECT_TRUE(StoryLine::getInstance().isPointReached(point)) << point;
    ASSERT_GT(DialogHistory::getInstance().getViewedSpeechesCount(), 0);
    EXPECT_EQ(DialogHistory::getInstance().getViewedSpeechInfo(0)->speech.text, "Row!") << "what a comic says can be read back";
}

TEST_F(WalkerTest, keepsAPictureOfEachTextThoughOthersPlayTheSame) {
    ASSERT_TRUE(start("BOATSHED", "TEST"));
    const walker::Home album;
    for (int walkers = 0; walkers < 2; ++walkers) player().habits.emplace_back(walker::Album(player(), album.path));
    ASSERT_TRUE(play("tap cr_sea\nwait\ntap CHAR_KAT\nwait"));
    reach({"OARS@TAKEN"});
    ASSERT_TRUE(play("tap CHAR_KAT\nwait"));

    std::vector<std::string> names, words;
    std::ifstream table(album.path / "texts.tsv");
    for (std::string name, text; std::getline(table, name, '\t') && std::getline(table, text); names.push_back(name), words.push_back(text))
        EXPECT_TRUE(std::filesystem::exists(album.path / name)) << name;
    EXPECT_THAT(names, testing::ElementsAre("BOATSHED@BB_TEST_SEA.png", "BOATSHED@DLG_TEST_OARS_0.png", "BOATSHED@DLG_TEST_OARS_0_choices.png", "BOATSHED@DLG_TEST_OARS_1.png",
                                            "BOATSHED@DLG_TEST_OARS_2.png", "BOATSHED@CS_TEST_OARS_1.png", "BOATSHED@CS_TEST_OARS_2.png"));
    EXPECT_THAT(words, testing::Contains("Row!"));
}

TEST_F(WalkerTest, aStrokeBeginsAnywhereOnAThingAndLeavesItInItsDirection) {
    ASSERT_TRUE(start("BOATSHED", "TEST") && did(player().tap("cr_cu_chest")));
    const struct { const char* upwards; int counted; } cases[] = {
        {"0.5,-0.04 0.5,1.2", 1}, {"0.9,0.1 0.9,1.2", 1}, {"0.5,0.5 0.6,1.2", 1}, {"0.1,0.9 0.1,1.6", 1},
        {"0.5,0.9 0.5,-0.3", 0}, {"0.9,0.9 -0.3,0.9", 0}, {"0.5,0.5 1.3,0.5", 0},
    };
    for (const auto& c : cases) {
        TestBoatshed::strokes = 0;
        ASSERT_TRUE(play(std::string("slide cr_lid ") + c.upwards));
        EXPECT_EQ(TestBoatshed::strokes, c.counted) << c.upwards;
    }
}

TEST_F(WalkerTest, aStrokeDoesNotTakeTheRoomAlong) {
    ASSERT_TRUE(start("BOATSHED", "TEST"));
    TestBoatshed::strokes = 0;
    ASSERT_TRUE(play("slide cr_sail 0.5,0.5 1.4,0.5"));
    EXPECT_EQ(TestBoatshed::strokes, 1);
}

TEST_F(WalkerTest, givesUpOnWhatCannotBeTouched) {
    ASSERT_TRUE(start("BOATSHED", "TEST"));
    player().patience = 2;
    EXPECT_FALSE(player().tap("cr_oars"));
    EXPECT_FALSE(player().use("LOCKER_KEY", "cr_locker"));
    EXPECT_FALSE(player().go("TEST_LOFT"));
    EXPECT_THAT(sight::describe(), testing::HasSubstr("shut exits: cr_to_test_loft"));
    sight::hud()->pauseSession("TEST");
    EXPECT_FALSE(player().tap("cr_sea"));
    player().patience = 5;
    player().insists = false;
    EXPECT_FALSE(player().tap("cr_sea"));
    EXPECT_THAT(player().complaint(), testing::HasSubstr("a tap on cr_sea came to nothing"));
}

} // namespace
