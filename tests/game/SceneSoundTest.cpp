#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/AudioSlider.h"
#include "Classes/Audio/MusicTriggersManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "corvel/audio/BSoundManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/scene/Stage.h"
#include "tests/game/GameTest.h"

namespace {

class SceneSoundTest : public GameTest {
protected:
    static AudioManager& audio() { return *AudioManager::getInstance(); }
    static std::string ambient() { return audio().getCurrentAmbient() + (audio().getAmbientVolume() == audio().getAmbientStartVolume() ? "" : " fading"); }
};

TEST_F(SceneSoundTest, theAmbientFollowsTheStoryAndComesBackWithItsLocation) {
    ASSERT_TRUE(start("TEST_SHORE"));
    pass(1);
    EXPECT_EQ(ambient(), "TEST_COMIC_SHORE");
    ASSERT_TRUE(open("TEST_START"));
    pass(1);
    EXPECT_EQ(audio().getCurrentAmbient(), "");
    ASSERT_TRUE(open("TEST_SHORE"));
    pass(1);
    EXPECT_EQ(ambient(), "TEST_COMIC_SHORE");

    reach({"TEST_STORM@START"});
    pass(0.25);
    EXPECT_EQ(ambient(), "TEST_COMIC_SHORE fading");
    pass(0.5);
    EXPECT_EQ(ambient(), "TEST_COMIC_STORM fading");
    reach({"TEST_CALM"});
    pass(0.5);
    EXPECT_EQ(ambient(), "TEST_COMIC_STORM") << "a point before it in the list came and went";
    reach({"TEST_STORM@END"});
    EXPECT_EQ(ambient(), "TEST_COMIC_SHORE");
}

TEST_F(SceneSoundTest, aSwitchDoesNotFollowThePlayerToTheNextLocation) {
    ASSERT_TRUE(start("TEST_SHORE"));
    reach({"TEST_STORM@START"});
    ASSERT_TRUE(open("TEST_START"));
    pass(2);
    EXPECT_EQ(audio().getCurrentAmbient(), "");
}

// Whoever closed the game in that comic sees it again on the way back, without a title card before it.
TEST_F(SceneSoundTest, noBirdsSingUnderTheComicThatOpensAMemory) {
    const auto playsComic = [this] {
        player().ignoring = {"comics"};
        MemoriesManager::getInstance().playMemoryAct("MEM_DIRUZO", "ACT_1", true);
        const bool plays = game().passUntil([] { return sight::find("CS_MEM_DIRUZO_PERSPECTIVE"); });
        pass(2);
        EXPECT_EQ(audio().getCurrentAmbient(), "");
        return plays;
    };
    options.storyJump = "CH40";
    inAnEarlierLife([&] { ASSERT_TRUE(start() && playsComic()); });
    options.storyJump.clear();
    ASSERT_TRUE(start() && playsComic());
    player().ignoring.clear();
    ASSERT_TRUE(play("expect BB_M_05_01@END\nwait 1"));
    EXPECT_EQ(ambient(), "BIRDS");
}

TEST_F(SceneSoundTest, aHabitIsHeardFromItsPointOnUntilTheScriptStopsIt) {
    const auto isHeard = [](const std::string& file) { return BGameManager::getInstance()->getSoundManager()->isSoundPlaying("sounds/" + file + ".ogg"); };
    options.storyJump = "CH5";
    ASSERT_TRUE(start());
    ASSERT_TRUE(open("STARSHIP", "CH5"));
    pass(1);
    EXPECT_FALSE(isHeard("yawns"));
    reach({"DLG_CH5_D12@END"});
    ASSERT_TRUE(play("wait 1"));
    EXPECT_TRUE(isHeard("yawns"));

    for (const char* point : {"DLG_CH5_D1@END", "CS_ZIVUZ_SEIZURE@END", "DETOX_RECIPE@TAKEN", "BB_5_33@END", "BB_5_34@END", "BB_5_10@END", "CHARCOAL_MIXTURE@TAKEN",
                              "DLG_CH5_D10@END", "CHARCOAL_MIXTURE@USED"})
        reach({point});
    ASSERT_TRUE(open("MASTER_SUITE", "CH5"));
    EXPECT_FALSE(isHeard("yawns"));
    ASSERT_TRUE(play("tap cr_cu_parrot_cage"));
    pass(1);
    EXPECT_TRUE(isHeard("squawks"));
    ASSERT_TRUE(play("tap cr_hide_cage_1 cr_hide_cage_2 cr_cage"));
    EXPECT_FALSE(isHeard("squawks"));
}

TEST_F(SceneSoundTest, theFirstTriggerInProgressHasTheMusic) {
    ASSERT_TRUE(start());
    MusicTriggersManager& triggers = MusicTriggersManager::getInstance();
    triggers.resetProgress();
    triggers.loadMusicTriggersConfig("data/configs/test_music_triggers.json");
    triggers.loadProgress();
    // The pieces are told apart by their volumes.
    for (const auto& [point, volume] : {std::pair{"TEST_CHASE@START", 90}, {"TEST_CHASE@END", 40}, {"TEST_HOME", 0}}) {
        reach({point});
        pass(5);
        EXPECT_EQ(audio().getMusicVolume(), volume) << point;
    }
}

TEST_F(SceneSoundTest, aSliderLeapsFromSilenceToItsLeastVolume) {
    ASSERT_TRUE(start());
    const auto view = ViewsLoader::getInstance().createView("TEST_SLIDER", "");
    engine::Stage::get().runningScene()->addChild(view, 100000);
    auto& slider = *NodeHelper::getChild<AudioSlider>("music_bar", view.get());
    slider.setAdditionalPercent(20, 0);
    const auto volumeAfterTapAt = [&](float way) {
        player().tapAt(slider.convertToWorldSpace({50 + way, 50}));
        return audio().getGlobalMusicVolume();
    };
    EXPECT_EQ(volumeAfterTapAt(500), 100);
    slider.setEnableSoundLogic(true);
    for (const auto& [way, volume] : {std::pair{10.f, 20}, {505.f, 60}, {3.f, 0}, {1040.f, 100}}) EXPECT_EQ(volumeAfterTapAt(way), volume) << way;
}

} // namespace
