#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/HiddenAchievement.h"
#include "Classes/Audio/AudioManager.h"
#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/MemoriesMusicTriggersManager.h"
#include "Classes/Memories/MemorySessionTimer.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/SceneTools/NodeCloner.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/text/Label.h"
#include "tests/game/GameTest.h"
#include "tools/game-server/GameServer.h"

using namespace memoryWindows;
using testing::ElementsAre;

namespace {

StoryLine& story() { return StoryLine::getInstance(); }

// Digging ends any act.
class RememberedRoom : public LCSessionLogic {
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        if (sceneID != "TEST_SHED") return;
        setCatcherEnabled("cr_dig", true);
        setCatcherEnabled("cr_trowel", !story().isPointReached("TEST_TROWEL@TAKEN"));
    }

    void onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) override {
        if (catcher->getName() == "cr_dig") story().notifyStoryPointReached(end());
    }

    void onStoryPointReached(const std::string& point) override {
        LCSessionLogic::onStoryPointReached(point);
        if (point == end()) runAfter(0.1f, [] { memories().finishMemoriesAct(); });
    }

    static std::string end() { return MemoriesManager::actStateKey("MEM_Q", memories().getCurrentActID(), "END"); }
};

const SceneLogic<RememberedRoom> glade{"TEST_GLADE", {"MEM_Q_TEST"}}, shed{"TEST_SHED", {"MEM_Q_TEST", "MEM_Q_TEST_NIGHT"}};

class Memories : public GameTest {
protected:
    static bool isOpen(const std::string& id) { return windows().isWindowOpen(id); }
    testing::AssertionResult opens(const std::string& id) { return did(player().await(id, [&] { return isOpen(id); }) && player().settle()); }

    static std::string textOf(const std::string& name) {
        const auto* label = dynamic_cast<engine::Label*>(sight::find(name));
        return label ? label->getString() : "(not to be seen)";
    }

    // With every window left to the test.
    bool begin() {
        if (!start()) return false;
        player().ignoring = {"windows", "memories-menu", "memories-round"};
        return true;
    }

    // As somebody who knows the menu, and can pay for Q's first act.
    bool beginWithShards() {
        if (!begin()) return false;
        for (const std::string& lesson : {menuTutorial, actsTutorial}) tutorials().setTutorialCompleted(lesson, true);
        story().notifyStoryPointReached("TEST_RECALLED@END");
        memories().addShownMemoryPopupID("MEM_Q");
        inventory().addShards(5, eShardsOperationType::RECEIVED_FROM_PACK);
        return true;
    }

    void recall() {
        story().notifyStoryPointReached("TEST_RECALLED@END");
        hud()->showMemoriesStoryPopup();
    }

    // For a player who has been there before, and has yet to learn only these.
    bool beginOnMap(const std::set<std::string>& lessons = {}) {
        if (!begin()) return false;
        for (const char* id : {"BEFORE_HO", "HO_OPEN", "HO_OPEN_END", "HO_TIME_BOOST", "TICKETS", "AFTER_HO", "INFO", "HO_NEW_ZONE"})
            if (!lessons.contains(id)) tutorials().setTutorialCompleted(std::string("MEMORIES_") + id, true);
        profile().setBoolToTag("STATIC_VAR", "show_cloud_action", false);
        story().notifyStoryPointReached("TEST_RECALLED@END");
        memories().addShownMemoryPopupID("MEM_Q");
        return play("tap btn_menu btn_memories_menu background/btn_play") && opens(mapWindow);
    }

    testing::AssertionResult winRound() {
        if (auto begun = play("expect scene HO_MEMORIES\nwait"); !begun) return begun;
        player().isCalledAway = [] { return progress().getPendingHOResult() != HOR_NONE; };
        (void)play("search");
        player().isCalledAway = nullptr;
        return did(player().await("the result", [] { return sight::find("btn_claim"); }) && player().settle());
    }

    // The player follows the lesson as far as this step.
    void reachStep(const std::string& id, int step) {
        const auto isThere = [&] { return isTutorialRunning(id) && tutorials().getRunningTutorial()->getCurrentStep() >= step; };
        ASSERT_TRUE(did(player().await(id + " " + std::to_string(step), isThere)));
        pass(0.9);
        picture(id + "-" + std::to_string(step));
    }
};

TEST_F(Memories, thePopupLeadsThroughTheLessonsToARoundWhoseShardsBuyAnAct) {
    ASSERT_TRUE(begin());
    recall();
    ASSERT_TRUE(opens("MEM_Q_POPUP"));
    picture("memories-popup");
    ASSERT_TRUE(play("back\ntap btn_continue"));
    for (const auto& [lesson, step] : {std::pair(menuTutorial, 1), {menuTutorial, 2}, {menuTutorial, 3}, {menuTutorial, 4}, {roundTutorial, 1}, {roundTutorial, 2}}) {
        reachStep(lesson, step);
        if (lesson == menuTutorial && step > 1) EXPECT_EQ(dynamic_cast<engine::Widget&>(*sight::find("background/btn_play")).isBright(), step == 4);
    }
    reachStep("MEMORIES_HO_OPEN_END", 1);
    ASSERT_TRUE(winRound());
    picture("memories-won");
    EXPECT_EQ(inventory().getTickets(), 3);

    const int shards = progress().isLuckyItemTaken() ? 7 : 5;
    ASSERT_TRUE(play("tap btn_claim\nwait\ntap btn_back"));
    EXPECT_EQ(std::pair(inventory().getShards(), progress().getCurrentXPCount()), std::pair(shards, 60));
    reachStep(actsTutorial, 1);
    ASSERT_TRUE(play("wait\ntap MEM_Q/cr_info_button\nexpect sight MEM_Q/pct_info_layer"));
    ASSERT_TRUE(play("tap MEM_Q/act_1/btn_buy\nwait 1"));
    picture("memories-menu");
    EXPECT_EQ(inventory().getShards(), shards - 5);
    ASSERT_TRUE(play("tap MEM_Q/act_2/btn_buy"));
    EXPECT_TRUE(opens("WND_NO_SHARDS"));
    EXPECT_THAT(memories().getPurchasedActs("MEM_Q"), ElementsAre("ACT_1"));
}

TEST_F(Memories, theFirstLessonFindsTheListAtItsBeginning) {
    ASSERT_TRUE(begin());
    ASSERT_TRUE(play("tap btn_menu btn_memories_menu\nwait"));
    const engine::Vec2 middle = sight::middleOf(*sight::find("mem_scroll"));
    player().slide(std::array{middle + engine::Vec2(500, 0), middle - engine::Vec2(700, 0)}, 0.1);
    pass(2);
    picture("memories-scrolled");
    ASSERT_TRUE(play("tap btn_play\nwait"));
    recall();
    ASSERT_TRUE(opens("MEM_Q_POPUP"));
    ASSERT_TRUE(play("tap btn_continue"));
    reachStep(menuTutorial, 3);
}

TEST_F(Memories, theFirstLessonGoesWithTheMenu) {
    ASSERT_TRUE(begin());
    story().notifyStoryPointReached("TEST_RECALLED@END");
    memories().addShownMemoryPopupID("MEM_Q");
    AdsManager::getInstance().handleDeeplink("tollmere://shop");
    ASSERT_TRUE(opens(storeWindow));
    for (int press = 0; press < 2; ++press) {
        player().pressBackKey();
        pass(1.5);
    }
    ASSERT_TRUE(play("tap btn_menu"));
    reachStep(menuTutorial, 2);
}

TEST_F(Memories, theFirstLessonGoesOnWhereTheStoreLedToTheMenu) {
    ASSERT_TRUE(begin());
    story().notifyStoryPointReached("TEST_RECALLED@END");
    memories().addShownMemoryPopupID("MEM_Q");
    AdsManager::getInstance().handleDeeplink("tollmere://shop");
    ASSERT_TRUE(opens(storeWindow));
    ASSERT_TRUE(play("tap btn_memories_menu"));
    ASSERT_TRUE(game().passUntil([] { return isOpen("WND_MEMORIES_MENU"); }));
    player().tapAt(sight::middleOf(*sight::find("MEM_Q"))); // before the lesson asks for it
    reachStep(menuTutorial, 4);
}

TEST_F(Memories, anActIsLeftAndTakenUpAgainAndTheStoryStaysAsItWas) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        inventory().addItem("LOCKER_KEY", {});
        recall();
        ASSERT_TRUE(play("memory MEM_Q"));
        picture("memories-card");
        EXPECT_EQ(textOf("act_number/current"), "Act 1");
        ASSERT_TRUE(play("expect scene TEST_GLADE\nexpect item TEST_SEEDS\ngo TEST_SHED\nhint cr_trowel\ntap cr_trowel\nexpect item TEST_TROWEL\nwait"));
        picture("memories-room");
        EXPECT_EQ(inventory().getItemCount("LOCKER_KEY"), 0);
        player().memory.clear();
        ASSERT_TRUE(play("mind WND_PAUSE\ntap btn_menu btn_exit\nexpect scene TEST_START\nwait"));
        EXPECT_EQ(inventory().getItemsVec().size(), 1u);
        EXPECT_FALSE(story().isPointReached("TEST_TROWEL@TAKEN"));
        ASSERT_TRUE(play("forget WND_PAUSE\nmemory MEM_Q\nexpect scene TEST_SHED\nwait 2"));
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(sight::sceneID(), "TEST_START");
    ASSERT_TRUE(play("memory MEM_Q\nexpect scene TEST_SHED\nexpect item TEST_TROWEL\nwait"));
    EXPECT_FALSE(sight::find("cr_trowel") && sight::takesTouches(*sight::find("cr_trowel")));
    ASSERT_TRUE(play("tap cr_dig\nexpect Q_ACT_2_START\nwait"));
    EXPECT_EQ(profile().getSceneMode("TEST_SHED"), "MEM_Q_TEST_NIGHT");
    EXPECT_THAT(inventory().getItemsVec(), testing::IsEmpty());

    player().ignoring = {"windows", "memories-menu", "memories-round"};
    ASSERT_TRUE(play("tap cr_dig"));
    ASSERT_TRUE(game().passUntil([] { return memories().isMemTransitionRunning(); }));
    pass(2);
    EXPECT_EQ(textOf("act_ending/current"), "End of act 2");
    ASSERT_TRUE(opens(menuWindow));
    EXPECT_EQ(std::pair(sight::sceneID(), profile().getCurrentChapterID()), std::pair(std::string("TEST_START"), std::string("CH0")));
    EXPECT_THAT(inventory().getItemsVec(), ElementsAre(testing::Pair("LOCKER_KEY", 1)));
    EXPECT_EQ(static_cast<HiddenAchievement*>(AchievementsManager::getInstance().getAchievementObject("ACH_MEM_Q"))->getActualState(), ACH_FULFILLED);

    // A finished act begins afresh.
    memories().playMemoryAct("MEM_Q", "ACT_1", false);
    windows().addCloseOverWindowsTogetherAction({}, "");
    EXPECT_TRUE(play("expect scene TEST_GLADE\ngo TEST_SHED\ntap cr_trowel\nexpect item TEST_TROWEL"));
}

TEST_F(Memories, anActEndsAlsoWhereTheGameWasClosedBeforeAQuestLetGoOfItsEnd) {
    const auto playToTheWait = [&] {
        ASSERT_TRUE(start());
        memories().playMemoryAct("MEM_BIRD", "ACT_1", true);
        ASSERT_TRUE(play("expect DLG_MEM2_D1@END"));
        memories().setMemSaveValue("DELAY_POINTS", BValue::Vector{BValue("BIRD_ACT_1_END")});
    };
    inAnEarlierLife(playToTheWait);
    ASSERT_TRUE(start());
    EXPECT_TRUE(memories().checkIsActCompleted("MEM_BIRD", "ACT_1"));

    playToTheWait();
    memories().returnToStory(true);
    ASSERT_TRUE(play("expect scene TEST_START\nwait"));
    memories().playMemoryAct("MEM_BIRD", "ACT_1", true);
    EXPECT_TRUE(play("expect scene TERRACE\nexpect scene TEST_START"));
}

TEST_F(Memories, aReloadUnderATitleCardLetsTheStoryGoOn) {
    ASSERT_TRUE(begin());
    story().notifyStoryPointReached("TEST_RECALLED@END");
    memories().playMemoryAct("MEM_Q", "ACT_1", true);
    ASSERT_TRUE(memories().isMemTransitionRunning());
    GameDirector::getInstance().getServerCommunicator()->reloadPlayer();
    ASSERT_TRUE(game().passUntil([] { return GameDirector::getInstance().isLoadingSceneOpened(); }));
    ASSERT_TRUE(start());
    EXPECT_FALSE(memories().isMemTransitionRunning());
}

TEST_F(Memories, noQuestOfTheStoryBeginsInAnAct) {
    ASSERT_TRUE(start());
    reach({"TEST_ERRAND"});
    EXPECT_NE(QuestsManager::getInstance().getActiveQuestID(), "");
    memories().playMemoryAct("MEM_Q", "ACT_2", true);
    ASSERT_TRUE(play("expect scene TEST_SHED\nwait"));
    reach({"TEST_NIGHTFALL"});
    EXPECT_EQ(QuestsManager::getInstance().getActiveQuestID(), "");
}

TEST_F(Memories, whoGoesOutBeforeTheKnockFindsTheStoryWaitingIndoors) {
    ASSERT_TRUE(start());
    memories().playMemoryAct("MEM_DIRUZO", "ACT_3", true);
    ASSERT_TRUE(play("expect scene GOTHIC_ROOM") && open("POOL_PATIO", "MEM_DIRUZO_N"));
    ASSERT_TRUE(play("expect DLG_MEM5_D10@END") && open("GOTHIC_ROOM", "MEM_DIRUZO_N"));
    EXPECT_TRUE(play("expect DLG_MEM5_D11@END"));
}

TEST_F(Memories, aMoveThatTheStoryOwesWaitsUntilThePlayerIsBack) {
    ASSERT_TRUE(start());
    TranstionCSManager& ways = TranstionCSManager::getInstance();
    ways.addTransitionCS("TEST_SHORE", "DEFAULT", "CS_TEST_ARRIVAL", TranstionCSManager::TT_MANDATORY);
    ways.addTransitionCS("TEST_SHED", "MEM_Q_TEST", "CS_TEST_VOICES", TranstionCSManager::TT_OPTIONAL);
    tutorials().terminateTutorial("NO_ENERGY");
    inventory().setEnergy(0, eEnergyOperationType::PAY_FOR_CUTSCENE);
    ASSERT_FALSE(ways.transitionTo("TEST_SHORE", "DEFAULT"));

    memories().playMemoryAct("MEM_Q", "ACT_1", true);
    ASSERT_TRUE(play("expect scene TEST_GLADE\ngo TEST_SHED\ntap cr_trowel\nexpect item TEST_TROWEL"));
    memories().returnToStory(true);
    EXPECT_EQ(ways.getLastNotCompleteTransition().sceneID, "TEST_SHORE");
}

TEST_F(Memories, eachPlaceOfAnActHasItsMusicAndTheStorysComesBack) {
    // The pieces are told apart by their volumes.
    const auto volume = [this] { return pass(5), AudioManager::getInstance()->getMusicVolume(); };
    constexpr int storys = 75;
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        MemoriesMusicTriggersManager::getInstance().loadMusicTriggersConfig("data/configs/test_mem_music_triggers.json");
        story().notifyStoryPointReached("DLG_CH4_D1@END");
        EXPECT_EQ(volume(), storys);
        recall();
        ASSERT_TRUE(play("memory MEM_Q\nexpect scene TEST_GLADE\nwait"));
        EXPECT_EQ(volume(), 90);
        ASSERT_TRUE(play("go TEST_SHED\nwait"));
        EXPECT_EQ(volume(), 90) << "it goes on where no other begins";
        story().notifyStoryPointReached("TEST_CALM_FALLS");
        EXPECT_EQ(volume(), 40);
        player().memory.clear();
        ASSERT_TRUE(play("mind WND_PAUSE\ntap btn_menu btn_exit\nexpect scene TEST_START\nwait"));
        EXPECT_EQ(volume(), storys);
        ASSERT_TRUE(play("forget WND_PAUSE\nmemory MEM_Q\nexpect scene TEST_SHED\nwait"));
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(volume(), storys);
}

TEST_F(Memories, whoTapsAnActsPriceTwiceIsntTakenIntoItYet) {
    ASSERT_TRUE(beginWithShards());
    ASSERT_TRUE(play("tap btn_menu btn_memories_menu\nwait\ntap MEM_Q\nwait 1"));
    player().tapsTwice = true;
    ASSERT_TRUE(play("tap MEM_Q/act_1/btn_buy"));
    pass(3);
    EXPECT_THAT(memories().getPurchasedActs("MEM_Q"), ElementsAre("ACT_1"));
    EXPECT_FALSE(memories().isCurrentlyInMemories());
}

TEST_F(Memories, theMenuStandsOpenAtTheMemoryThatThePlayerComesFrom) {
    ASSERT_TRUE(beginWithShards());
    inventory().purchaseMemoryAct("MEM_Q", "ACT_1", false);
    memories().playMemoryAct("MEM_Q", "ACT_1", false);
    ASSERT_TRUE(play("expect scene TEST_GLADE\nwait"));
    memories().returnToStory(false);
    ASSERT_TRUE(opens(menuWindow));
    EXPECT_TRUE(play("wait 2\ntap MEM_Q/act_1\nexpect scene TEST_GLADE"));
}

TEST_F(Memories, insideAnActTheMapLeadsBackToThePauseMenuAlone) {
    ASSERT_TRUE(beginOnMap());
    ASSERT_TRUE(play("tap btn_back"));
    ASSERT_TRUE(opens(menuWindow));
    memories().playMemoryAct("MEM_Q", "ACT_1", true);
    windows().addCloseOverWindowsTogetherAction({}, "");
    ASSERT_TRUE(play("expect scene TEST_GLADE\nwait"));
    windows().openMemoriesMap();
    ASSERT_TRUE(opens(mapWindow) && play("tap btn_back"));
    ASSERT_TRUE(opens("WND_PAUSE"));
    EXPECT_FALSE(isOpen(menuWindow)) << "every memory would be locked";
}

TEST_F(Memories, stripsMakeRoomForEachOtherAndTheListReachesTheLastMemory) {
    ASSERT_TRUE(begin());
    for (const std::string& lesson : {menuTutorial, actsTutorial}) tutorials().setTutorialCompleted(lesson, true);
    for (const char* point : {"TEST_RECALLED@END", "DLG_CH12_D04@END", "DLG_CH20_D19@END", "DLG_CH38_D12@END"}) story().notifyStoryPointReached(point);
    memories().addShownMemoryPopupID("MEM_Q");
    ASSERT_TRUE(play("tap btn_menu btn_memories_menu\nwait"));
    const auto places = [] {
        std::vector<int> xs;
        for (const char* id : {"MEM_Q", "MEM_BIRD", "MEM_RAZORE", "MEM_ZOD"}) xs.push_back(static_cast<int>(std::lround(sight::find(id)->getPositionX())));
        return xs;
    };
    const auto tap = [&](const char* id) {
        auto* card = static_cast<engine::Widget*>(sight::find(id));
        for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) player().touch(phase, sight::middleOf(*card));
        pass(2);
    };
    tap("MEM_BIRD");
    EXPECT_THAT(places(), ElementsAre(0, 550, 1980, 2530));
    tap("MEM_RAZORE");
    EXPECT_THAT(places(), ElementsAre(0, 550, 1100, 2530));
    ASSERT_TRUE(play("slide mem_scroll 0.4,0.5 0.7,0.5\nwait 2"));
    tap("MEM_BIRD");
    EXPECT_THAT(places(), ElementsAre(0, 550, 1980, 2530));
    tap("MEM_BIRD");
    EXPECT_THAT(places(), ElementsAre(0, 550, 1100, 1650));
    tap("MEM_ZOD"); // locked
    EXPECT_FALSE(sight::find("MEM_ZOD/clipper"));

    player().ignoring.clear();
    player().isCalledAway = [] { return memories().isAllMemoryActsPurchased("MEM_DIRUZO"); };
    (void)play("memory MEM_DIRUZO");
    picture("memories-last");
    EXPECT_TRUE(memories().isAllMemoryActsPurchased("MEM_DIRUZO"));
}

TEST_F(Memories, aRoundIsSavedPausedAndGivenUpAndPaysOnce) {
    ASSERT_TRUE(beginOnMap({"HO_TIME_BOOST"}));
    picture("memories-map");
    ASSERT_TRUE(play("tap btn_action_ticket btn_start\nexpect scene HO_MEMORIES\nwait"));
    EXPECT_EQ(inventory().getTickets(), 2);
    const auto timeLeft = [] { return HOMemories::getCurrent()->getSessionTimeLeft(); };
    hud()->getMemoryTimer()->setTimer(9);
    reachStep("MEMORIES_HO_TIME_BOOST", 1);
    ASSERT_TRUE(play("wait 2"));
    EXPECT_GT(timeLeft(), 20);
    inventory().setTimeBoosters(1, eTimeBoosterOperationType::RECEIVED_FROM_POINT);

    const auto runOut = [&](const std::string& popup) {
        hud()->getMemoryTimer()->setTimer(1);
        return opens(popup);
    };
    ASSERT_TRUE(runOut("MEM_HO_POPUP_TIME_UP_BOOSTER"));
    picture("memories-time-up");
    ASSERT_TRUE(play("tap btn_use\nwait 2\ntap btn_pause\nwait"));
    const int paused = timeLeft();
    ASSERT_TRUE(play("wait 3"));
    EXPECT_EQ(timeLeft(), paused);
    ASSERT_TRUE(play("tap btn_resume\nwait 2"));
    EXPECT_THAT(timeLeft(), testing::AllOf(testing::Lt(paused), testing::Gt(10)));

    ASSERT_TRUE(runOut("MEM_HO_POPUP_TIME_UP_GO_SHOP"));
    ASSERT_TRUE(play("tap btn_goshop"));
    ASSERT_TRUE(opens(storeWindow));
    picture("memories-store-in-round");
    ASSERT_TRUE(play("back\nwait\ntap btn_watch_ad"));
    ASSERT_TRUE(did(player().await("more time", [&] { return timeLeft() == 28; })));

    ASSERT_TRUE(play("tap btn_pause btn_give_up"));
    ASSERT_TRUE(opens("MEM_HO_POPUP_LOST"));
    ASSERT_TRUE(play("tap btn_watch_ad"));
    ASSERT_TRUE(opens("MEM_HO_POPUP_LOST_AFTER_AD"));
    picture("memories-lost");
    EXPECT_EQ(textOf("rewards/lbl_shards"), "2");
    const engine::Vec2 claim = sight::middleOf(*sight::find("btn_claim"));
    for (int tap = 0; tap < 12; ++tap) player().tapAt(claim);
    ASSERT_TRUE(play("wait\ntap btn_shards"));
    EXPECT_EQ(std::pair(inventory().getShards(), progress().getCurrentXPCount()), std::pair(2, 15));
    ASSERT_TRUE(opens(storeWindow));
    picture("memories-store");
    EXPECT_TRUE(play("tap btn_back\nwait\ntap btn_level\nwait"));
    EXPECT_EQ(textOf("frame/lbl_xp"), "Experience: 15 of 100");
}

TEST_F(Memories, aShardThatIsConfirmedLateLandsOnTheCounter) {
    options.device = {"ads.reward.server="};
    ASSERT_TRUE(beginOnMap());
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::SHARDS);
    const auto layerGoes = [&](double seconds) { return game().passUntil([] { return !sight::find("AD_PROCESS_LAYER"); }, seconds); };
    ASSERT_TRUE(layerGoes(70));
    ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator();
    ASSERT_TRUE(game().server().service().rewardVideo(server->getPlayerID()));
    server->forceSendRequest({}, {});
    ASSERT_TRUE(game().passUntil([] { return sight::find("AD_PROCESS_LAYER"); }, 5));
    ASSERT_TRUE(play("wait 4"));
    ASSERT_TRUE(layerGoes(10));
    EXPECT_EQ(inventory().getShards(), 1);
    pass(1);
    picture("memories-late-shard");
    const auto& parts = sight::find("btn_shards")->getChildren();
    const auto face = std::ranges::find_if(parts, [](const auto& part) { return dynamic_cast<NodeCloner*>(part.get()) != nullptr; });
    ASSERT_NE(face, parts.end());
    EXPECT_EQ(NodeHelper::getChild<engine::Label>("lbl_energy", static_cast<NodeCloner&>(**face).getTarget())->getString(), "1");
}

TEST_F(Memories, whatWaitsForTheEndOfARoundKeepsNoRewardBack) {
    ASSERT_TRUE(beginOnMap() && play("tap btn_action_ticket btn_start\nexpect scene HO_MEMORIES\nwait"));
    AdsManager::getInstance().handleDeeplink("tollmere://shop");
    windows().pushStartingWindowToQueue(std::make_shared<sStartingWindowShowData>(sStartingWindowShowData{sight::hud(), SWT_ACCOUNT_WELCOME}));
    pass(5);
    EXPECT_THAT(windows().getOpennedWindows(), testing::IsEmpty());
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::HINTS);
    EXPECT_TRUE(game().passUntil([] { return sight::find("complete_btn"); }, 10));
    player().ignoring = {"WND_PAUSE", storeWindow};
    EXPECT_TRUE(opens(storeWindow));
}

TEST_F(Memories, aHintSpoilsOnlyItsOwnRoundForTheEagleEye) {
    ASSERT_TRUE(beginOnMap());
    const auto* eagleEye = static_cast<ListedAchievement*>(AchievementsManager::getInstance().getAchievementObject("ACH_HO_NO_HINT"));
    for (const bool hinted : {true, false}) {
        ASSERT_TRUE(play("tap btn_action_ticket btn_start\nexpect scene HO_MEMORIES\nwait"));
        if (hinted) ASSERT_TRUE(play("tap btn_ho_mem_hint\nwait 2"));
        ASSERT_TRUE(winRound());
        EXPECT_EQ(eagleEye->getStages()[0].actual.progress, hinted ? 0 : 1);
        ASSERT_TRUE(play("tap btn_claim\nwait"));
    }
}

TEST_F(Memories, theStoresSandClockFillsWithThreeVideosAndGivesOneBooster) {
    ASSERT_TRUE(beginOnMap());
    inventory().setTimeBoosters(0, eTimeBoosterOperationType::RECEIVED_FROM_POINT);
    ASSERT_TRUE(play("tap btn_time_boost") && opens(storeWindow));
    for (int video = 1; video <= 3; ++video) {
        EXPECT_EQ(inventory().getTimeBoosters(), 0);
        ASSERT_TRUE(play("wait 2"));
        if (video == 3) picture("memories-sand-clock");
        ASSERT_TRUE(play("tap ad_offer_3/btn_action"));
        ASSERT_TRUE(did(player().await("the token to land", [] { return !sight::find("AD_PROCESS_LAYER"); })));
    }
    ASSERT_TRUE(play("wait 4"));
    EXPECT_EQ(inventory().getTimeBoosters(), 1);
}

TEST_F(Memories, eachOfTwoLevelsHasItsPopupOverARestartAndWhatIsNewIsDrawn) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(beginOnMap({"INFO", "HO_NEW_ZONE"}));
        inventory().modifyExp(95, eProgressExperienceOperationType::RECEIVE_FROM_MEMORY_HO);
        const_cast<sMemoryLevelInfo*>(progress().getLevelInfo(1))->winXP = 120;
        progress().setPendingHOResult(HOR_WON);
        windows().addOpenWndAction("MEM_HO_POPUP_COMPLETED");
        const_cast<BValue&>(windows().getWindow(modifierLevelPopup)->getWindowParams()) = BValue::Map{{"rewards_distance", 60.0}};
        ASSERT_TRUE(play("tap btn_claim"));
        reachStep(infoTutorial, 1);
        const engine::Node &first = *sight::find("rewards_v1"), &second = *sight::find("rewards_v2");
        EXPECT_FLOAT_EQ(first.getBoundingBox().minX() + second.getBoundingBox().maxX(), 1200 - 60) << "the empty third has its distance, too";
        for (const int step : {4, 5}) reachStep(infoTutorial, step);
        ASSERT_TRUE(play("wait\ntap wnd_mem_info/btn_close btn_claim"));
        ASSERT_TRUE(opens(modeLevelPopup));
        EXPECT_EQ(inventory().getKeys(), 1);
        pass(2);
    });
    ASSERT_TRUE(begin());
    const int hints = inventory().getHintsAmount();
    ASSERT_TRUE(play("tap btn_menu btn_memories_menu background/btn_play"));
    ASSERT_TRUE(opens(modeLevelPopup));
    EXPECT_EQ(textOf("frame/lbl_level"), "3");
    ASSERT_TRUE(play("tap btn_claim"));
    for (const int step : {1, 3, 5}) reachStep(zoneTutorial, step);
    ASSERT_TRUE(play("wait\ntap btn_back\nwait"));
    EXPECT_EQ(std::tuple(inventory().getHintsAmount() - hints, inventory().getKeys(), memories().getNotReceivedLevel()), std::tuple(1, 0, 0));

    ASSERT_TRUE(play("tap btn_action_ticket\nwait 4"));
    picture("memories-slots");
    EXPECT_TRUE(sight::find("modifier/mirror") && sight::find("mode/silhouettes") && sight::find("zone_2_3_6_7"));
    const int energy = inventory().getEnergy();
    ASSERT_TRUE(play("tap mode/btn_reroll\nwait 2"));
    EXPECT_EQ(energy - inventory().getEnergy(), inventory().getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_SLOT_MACHINE_REROLL));
    EXPECT_LT(inventory().getEnergy(), energy);
}

TEST_F(Memories, theDrawLiesOnTopAgainOnceAnOfferHasPaidForAnother) {
    options.energy = 1;
    ASSERT_TRUE(beginOnMap());
    progress().unlockNewRewards({MR_PAIRS});
    tutorials().setTutorialCompleted("NO_ENERGY", true);
    DlcGroupsManager::getInstance().saveDLCGroupAsRequired("DLC1"); // there are offers from chapter 3 on
    ASSERT_TRUE(play("tap btn_action_ticket\nwait 4\ntap mode/btn_reroll start_window/btn_action\nwait 1"));
    EXPECT_GT(windows().findWindow(slotMachineWindow)->getLocalZ(), hud()->getGuiElement(MGE_BTN_ENERGY)->getLocalZ());
    EXPECT_TRUE(play("tap mode/btn_reroll"));
}

TEST_F(Memories, aBoughtZoneIsDrawnKeptOverARestartAndPlayedInMirroredPairs) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(beginOnMap({"TICKETS"}));
        inventory().addMemoryKeys(3, eMemoryKeysOperationType::MEMORIES_INITIAL_REWARD);
        inventory().addMemoryTickets(-2, eMemoryTicketOperationType::ENTER_HO);
        progress().unlockNewRewards({MR_PAIRS, MR_MIRROR});
        ASSERT_TRUE(play("tap btn_key\nwait 1"));
        EXPECT_FALSE(sight::find("btn_action_1"));
        ASSERT_TRUE(play("tap btn_action_2_3\nwait 1\ntap btn_action_5_9\nwait 1\ntap btn_action_1"));
        ASSERT_TRUE(opens("WND_MEMORIES_MAP_KEY_SCREEN"));
        ASSERT_TRUE(play("tap btn_close\nwait"));
        picture("memories-zones");
        EXPECT_EQ(hud()->getGuiElement(MGE_BTN_ENERGY)->getOpacity(), 0);
        EXPECT_TRUE(memories().areTemplatesPurchased({2, 3, 5, 6, 7, 9, 10, 11}, true));
        ASSERT_TRUE(play("back\nwait 1"));
        EXPECT_EQ(hud()->getGuiElement(MGE_BTN_ENERGY)->getOpacity(), 255);
        ASSERT_TRUE(play("tap btn_action_ticket"));
        ASSERT_TRUE(did(player().await("the slots", [] { return isOpen(slotMachineWindow); })));
    });
    // Twice the game has ended before the bars that were paid for had landed.
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        ASSERT_TRUE(play("tap btn_menu btn_memories_menu background/btn_play"));
        ASSERT_TRUE(opens(slotMachineWindow));
        EXPECT_TRUE(sight::find("zone_5_6_9_10"));
        MemoriesManager::saveNewUnlockedContent("ZONE", "zone_2_3_6_7");
        ASSERT_TRUE(play("tap zone/btn_reroll"));
    });
    ASSERT_TRUE(begin());
    ASSERT_TRUE(play("tap btn_menu btn_memories_menu background/btn_play"));
    ASSERT_TRUE(opens(slotMachineWindow));
    EXPECT_EQ(inventory().getTickets(), 0);
    const int energy = inventory().getEnergy();
    ASSERT_TRUE(play("tap btn_start\nexpect scene HO_MEMORIES"));
    EXPECT_THAT(memories().getCurrentZoneTemplate(), ElementsAre(2, 3, 6, 7));
    EXPECT_THAT(memories().getCurrentHoModifiers(), ElementsAre(HOGM_MIRROR));
    EXPECT_EQ(GameDirector::getInstance().getCurrentHOMode(), HOM_MEM_PAIRS);
    ASSERT_TRUE(winRound());
    EXPECT_EQ(inventory().getEnergy(), energy);

    ASSERT_TRUE(play("tap btn_claim"));
    for (const int step : {1, 2}) reachStep(ticketsTutorial, step);
    ASSERT_TRUE(play("wait\ntap btn_action_energy"));
    EXPECT_TRUE(opens(slotMachineWindow));
    EXPECT_EQ(energy - inventory().getEnergy(), inventory().getHOEnterEnergyPrice());
    EXPECT_LT(inventory().getEnergy(), energy);
}

TEST_F(Memories, aPlayerWhoOnlyWantsTheStoryGetsPastPopupAndLessons) {
    ASSERT_TRUE(start());
    recall();
    ASSERT_TRUE(play("wait 1\nmind WND_PAUSE\ntap btn_menu"));
    ASSERT_TRUE(did(player().await("the lesson", [] { return isTutorialRunning(menuTutorial); })));
    ASSERT_TRUE(play("forget WND_PAUSE\nwait 20\nexpect scene TEST_START"));
    EXPECT_TRUE(tutorials().isTutorialCompleted(menuTutorial));
    EXPECT_THAT(windows().getOpennedWindows(), testing::IsEmpty());
    EXPECT_TRUE(play("mind WND_PAUSE\ntap btn_menu"));
}

} // namespace
