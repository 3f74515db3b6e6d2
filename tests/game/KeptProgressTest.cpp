// What a player has done or got stays his, and comes once, whatever the network or the phone does meanwhile.

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/HiddenAchievement.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemorySessionTimer.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/MiniGames/Arrangement/MGWordDrops.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Settings/PushNotificationsManager.h"
#include "Classes/Story/StoryLine.h"
#include "engine/files/Files.h"
#include "server-sdk/Manager.h"
#include "server-sdk/context/Settings.h"
#include "tests/engine/JavaMachineForTests.h"
#include "tests/game/OnlineTest.h"
#include "tests/game/OtherPhone.h"
#include "tools/walker/puzzles/Solver.h"

#include <fstream>

using gameserver::Fault;
using gameserver::Json;
using namespace memoryWindows;
using offerServices::serverTime;

namespace {

struct KeptProgress : OnlineTest {
    KeptProgress() { options.device = {"mailbox=" + (options.home / "players/mailbox").string()}; }

    static GameDirector& director() { return GameDirector::getInstance(); }
    static int deed() { return profile().getIntFromTag("GLOBAL", "deed", 0); }

    // On the account's pages, of which one leads to the other.
    bool asksForCode() { return visits(R"({"login": [{"hook": "login-with", "arguments": {"email": "ada@example.org"}}]})"); }
    bool entersCode() { return visits(R"({"login": [{"hook": "verify", "arguments": {"code": "@code"}}]})"); }
    bool signsIn() { return asksForCode() && entersCode(); }
    bool signsOut() { return visits(R"({"profile": [{"hook": "logout"}]})"); }
    bool visits(const char* pages) {
        std::ofstream(engine::Files::get().writableFolder() + "pages.json") << pages;
        link().showSablewrightIdView();
        return game().passUntil([] { return GuiManager::getInstance().getSWIDState() == SWIDS_NONE; });
    }
    bool jumpsTo(const char* chapter) {
        bool done = false;
        link().applyStoryJump(*DataManager::getInstance().getStoryJumpInfo(chapter), [&](bool) { done = true; });
        if (!game().passUntil([&] { return done; })) return false;
        pass(1);
        return true;
    }
    // Whose answer waits for the server to go on.
    bool asksForASession() {
        return game().passUntil([this] { return game().server().journal().back().name.starts_with("open-session"); });
    }
    // With all that leads to the memories left to the test.
    bool startRemembering() {
        if (!start()) return false;
        player().ignoring = {"windows", "memories-menu", "memories-round", "phone", "messages"};
        tutorials().setTutorialsEnabled(false);
        profile().setBoolToTag("STATIC_VAR", "show_cloud_action", false);
        reach({"TEST_RECALLED@END"});
        memories().addShownMemoryPopupID("MEM_Q");
        return inventory().purchaseMemoryAct("MEM_Q", "ACT_1", true);
    }
    OtherPhone playsOnAnotherPhone() {
        OtherPhone tablet(game().server().service());
        tablet.says("open-session", {{"did", "tablet"}, {"gid", "ada"}});
        tablet.says("save_flag", {{"id", 1}, {"data", {{"@FLAG@", "GLOBAL"}, {"deed", 2}}}});
        return tablet;
    }
    // For a reply that he can't pay.
    testing::AssertionResult leavesThePhoneForTheStore() {
        reach({"PHONE_BTN_UNLOCK"});
        inventory().setEnergy(1, eEnergyOperationType::SET_BY_DEBUG);
        hud()->getSessionLogic()->runAbonentPlayableBlock("TEST_MUM", "OARS");
        return play("tap chats_list/TEST_MUM\nexpect sight text_field\nwait\ntap text_field\nwait\nhold variant_tmp_btn 0.5\nwait\ntap btn_add_energy\nwait");
    }
    // The system ends the game in the background, without another word.
    [[noreturn]] static void leavesForGood() {
        director().onBeforeLostFocus();
        director().onLostFocus();
        std::_Exit(HasFailure());
    }
    const std::string toMap = "tap btn_memories_menu background/btn_play\nwait";
    const std::string toAct = "tap btn_memories_menu\nwait\ntap MEM_Q\nwait 1\ntap MEM_Q/act_1\nexpect scene TEST_GLADE\nwait";
    static bool isSignedIn() { return !link().getVXNManager()->GetSettings()->GetSablewrightIdentifier().empty(); }
};

class Leaving : public KeptProgress, public testing::WithParamInterface<const char*> {};

TEST_P(Leaving, keepsTheLastDeedsThoughTheServerIsOutOfReach) {
    const std::string trouble = GetParam();
    options.energy = 300; // too much to grow by itself
    inAnEarlierLife([&] {
        ASSERT_TRUE(start() && sends());
        if (trouble == "hotel") game().server().inject(Fault::Unavailable, -1, {{"status", 200}});
        else game().server().inject(Fault::ConnectionReset, -1);
        if (trouble != "unnoticed") {
            setJava("network", trouble == "hotel" ? "online" : "offline");
            link().forceSendRequest({}, {});
            game().setWaitsForServer(false);
            ASSERT_TRUE(game().passUntil([] { return link().isErrorExist(); }));
            pass(3);
        }
        profile().setIntToTag("GLOBAL", "deed", 1);
        ASSERT_TRUE(inventory().useEnergy(10, eEnergyOperationType::PAY_FOR_CUTSCENE));
        leavesForGood();
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(deed(), 1);
    EXPECT_EQ(inventory().getEnergy(), 290);
}

INSTANTIATE_TEST_SUITE_P(WithoutAConnection, Leaving, testing::Values("unnoticed", "noticed", "hotel"), [](const auto& info) { return std::string(info.param); });

// What he had played is kept on the phone meanwhile, which is nothing that failed.
TEST_F(KeptProgress, theSessionThatOpensWhileHeIsAwayStaysOpen) {
    using State = VXN::Context::Session::State;
    ASSERT_TRUE(start() && sends());
    VXN::Context::Session& session = *link().getVXNManager()->GetSession();
    game().server().inject(Fault::LateAnswer, 1, {{"command", "open-session"}});
    game().setWaitsForServer(false);
    session.Reopen(false);
    ASSERT_TRUE(asksForASession());
    ASSERT_EQ(session.GetState(), State::Connecting);
    profile().setIntToTag("GLOBAL", "deed", 1);
    const auto failures = std::make_shared<int>();
    session.GetOnStateChangeDispatcher().Register([failures](State state) { *failures += state == State::Failed; });
    director().onBeforeLostFocus();
    director().onLostFocus();
    director().onGainFocus();
    pass(1);
    game().server().resume();
    game().setWaitsForServer(true);
    pass(30);
    EXPECT_EQ(*failures, 0);
    EXPECT_TRUE(sends());
}

// The phone has closed the session meanwhile. The game hears of it in its first frame, and would go on with it in the next.
TEST_F(KeptProgress, whoOnlyGlancesAtTheGameGoesOnWhereHeWasLast) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start() && sends());
        profile().setIntToTag("GLOBAL", "deed", 1);
        director().onBeforeLostFocus();
        director().onLostFocus();
        ASSERT_TRUE(game().passUntil([&] { return game().server().journal().back().name.ends_with("close-session"); }));
        director().onGainFocus();
        ASSERT_TRUE(game().passUntil([] { return link().getVXNManager()->GetSession()->IsSuspended(); }));
        profile().setIntToTag("GLOBAL", "deed", 2);
        director().onBeforeLostFocus();
        director().onLostFocus();
        director().onGainFocus();
        pass(1);
        profile().setIntToTag("GLOBAL", "deed", 3);
        ASSERT_TRUE(sends());
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(deed(), 3);
}

// The answer to what he had played before is still awaited.
TEST_F(KeptProgress, whatHePlaysWhileTheSessionOpensCountsAfterTheRest) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start() && sends());
        const std::string id = link().getPlayerID();
        game().server().inject(Fault::Silence, -1);
        game().setWaitsForServer(false);
        profile().setIntToTag("GLOBAL", "deed", 1);
        link().forceSendRequest({}, {});
        VXN::Context::Session& session = *link().getVXNManager()->GetSession();
        session.Reopen(false);
        ASSERT_TRUE(game().passUntil([&] { return session.GetState() == VXN::Context::Session::State::Connecting; }));
        ASSERT_TRUE(game().passUntil([&] { return playerFile(id)["tags"]["GLOBAL"]["deed"] == 1; }, 60));
        profile().setIntToTag("GLOBAL", "deed", 2);
        leavesForGood();
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(deed(), 2);
    EXPECT_TRUE(game().server().journal().front().repeated) << "the server had carried it out";
}

// What he spends meanwhile tells the server an amount without the reward in it.
TEST_F(KeptProgress, aLateVideoPaysAPlayerWhoPlaysOnAndLetsTheNextGiftCome) {
    options.energy = 10;
    options.device.push_back("ads.reward.server=");
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        ASSERT_TRUE(game().passUntil([] { return AdsManager::getInstance().isEnergyAdAvailable(); }, 5));
        AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
        pass(10);
    });
    ASSERT_TRUE(start());
    ASSERT_TRUE(game().server().service().rewardVideo(link().getPlayerID()));
    game().server().service().addPoint("add_time_booster:1");
    ASSERT_TRUE(inventory().useEnergy(5, eEnergyOperationType::PAY_FOR_CUTSCENE));
    ASSERT_TRUE(game().passUntil([] { return sight::find("complete_btn"); }, 200));
    AdsManager::getInstance().receiveAd(AdsManager::rewardedVideo);
    EXPECT_EQ(inventory().getEnergy(), 25);
    EXPECT_TRUE(game().passUntil([] { return inventory().getTimeBoosters() == 1; }, 100));
}

TEST_F(KeptProgress, aGiftComesThoughARequestFailsWhileTheGameLoads) {
    inAnEarlierLife([&] { ASSERT_TRUE(start()); });
    options.beforeLaunch = [](gameserver::GameServer& server) {
        server.service().addPoint("add_time_booster:1");
        for (const char* command : {"request_player_settings", "refresh"}) server.inject(Fault::Refusal, 3, {{"command", command}, {"code", 77}});
    };
    ASSERT_TRUE(start());
    EXPECT_TRUE(game().passUntil([] { return inventory().getTimeBoosters() == 1; }, 200));
}

// The server closes for a moment, just when it should hear of the gift, and the game ends as soon as it has.
TEST_F(KeptProgress, aGiftComesOnceThoughTheGameEndsOnTheSpot) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start() && sends());
        const std::string id = link().getPlayerID();
        game().server().service().addPoint("add_time_booster:1");
        game().server().inject(Fault::Refusal, 1, {{"command", "monitoring_variable_op"}, {"code", 1029}, {"domain", "basic"}});
        link().forceSendRequest({}, {});
        game().setWaitsForServer(false);
        ASSERT_TRUE(game().passUntil([&] { return playerFile(id)["variables"]["TIME_BOOSTER"] == 1; }, 60));
        std::_Exit(HasFailure());
    });
    ASSERT_TRUE(start() && sends());
    pass(10);
    EXPECT_EQ(inventory().getTimeBoosters(), 1);
}

TEST_F(KeptProgress, whoReturnsFromAnotherPhoneGoesOnWhereHeWasThere) {
    ASSERT_TRUE(start());
    link().setPlayerGCInfo("ada", "Ada");
    ASSERT_TRUE(sends());
    OtherPhone tablet = playsOnAnotherPhone();

    profile().setIntToTag("GLOBAL", "deed", 1);
    link().forceSendRequest({}, {});
    pass(20);
    EXPECT_TRUE(link().isErrorExist()) << "the other phone lies open";
    tablet.says("close-session", Json::object());
    pass(60);
    ASSERT_TRUE(start());
    EXPECT_EQ(deed(), 2);
}

// The game saves by itself that an offer has ended, and gives him what he gets for his absence.
TEST_F(KeptProgress, whoOnlyLooksInHereKeepsWhatHePlayedOnAnotherPhone) {
    options.energy = 300;
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        link().setPlayerGCInfo("ada", "Ada");
        reach({"PHONE_BTN_UNLOCK", "CAMERA@TEST_SELFIE@END", "TEST_DAWN"}); // with two days in the journal
        const std::string yesterday = std::to_string(serverTime() - 86400);
        profile().setValueToTag("STATIC_VAR", "SPECIAL_OFFERS", BValue::Map{
            {"stage", 1}, {"il_ts", yesterday}, {"il_time", 86400.0f}, {"of_id", "STARTER_PACK"}, {"of_act_ts", yesterday}, {"of_state", 1}});
        ASSERT_TRUE(sends());
        director().onSessionEnd(serverTime() - 2 * 86400);
    });
    std::optional<OtherPhone> tablet;
    options.beforeLaunch = [&](gameserver::GameServer& server) {
        tablet.emplace(server.service()).says("open-session", {{"did", "tablet"}, {"gid", "ada"}});
        tablet->says("close-session", Json::object());
    };
    ASSERT_TRUE(start() && sends());
    EXPECT_EQ(inventory().getEnergy(), 300 + 20);
    EXPECT_EQ(tablet->says("save_flag", {{"id", 1}, {"data", {{"@FLAG@", "GLOBAL"}, {"deed", 1}}}})["status"], "ok");
}

// As after ten minutes in the background. Somebody who only asks for a login code is still himself.
TEST_F(KeptProgress, aSessionThatOpensAnewBringsWhatWasPlayedOnAnotherPhone) {
    ASSERT_TRUE(start());
    link().setPlayerGCInfo("ada", "Ada");
    ASSERT_TRUE(sends() && asksForCode());
    playsOnAnotherPhone().says("close-session", Json::object());
    link().getVXNManager()->GetSession()->Reopen(false);
    EXPECT_TRUE(game().passUntil([] { return deed() == 2; }, 60));
}

TEST_F(KeptProgress, whoIsToldThatHePlaysElsewhereGoesOnWithWhatHePlayedThere) {
    ASSERT_TRUE(start());
    game().server().inject(Fault::Refusal, 1, {{"code", 1010}, {"domain", "basic"}});
    game().server().service().answerWith("open-session", {{"ud", {{"GLOBAL", {{"deed", 2}}}}}});
    link().forceSendRequest({}, {});
    pass(60);
    ASSERT_TRUE(start());
    EXPECT_EQ(deed(), 2);
}

TEST_F(KeptProgress, aRoundThatWasLostIsPaidOnceThoughTheGameEndsUnderItsPopup) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(startRemembering() && play("tap btn_menu\n" + toMap + "\ntap btn_action_ticket btn_start\nexpect scene HO_MEMORIES\nwait"));
        hud()->getMemoryTimer()->setTimer(1);
        ASSERT_TRUE(game().passUntil([] { return windows().isWindowOpen("MEM_HO_POPUP_TIME_UP_GO_SHOP"); }) && sends());
        std::_Exit(HasFailure());
    });
    ASSERT_TRUE(startRemembering() && play("tap btn_menu\n" + toMap + "\ntap btn_claim\nwait"));
    const int tickets = inventory().getTickets();
    ASSERT_TRUE(play("tap btn_action_ticket btn_start\nexpect scene HO_MEMORIES"));
    EXPECT_EQ(inventory().getTickets(), tickets - 1);
}

TEST_F(KeptProgress, aRoundThatGoesOnWithABoosterIsNotLost) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(startRemembering());
        inventory().setTimeBoosters(1, eTimeBoosterOperationType::RECEIVED_FROM_PACK);
        ASSERT_TRUE(play("tap btn_menu\n" + toMap + "\ntap btn_action_ticket btn_start\nexpect scene HO_MEMORIES\nwait"));
        hud()->getMemoryTimer()->setTimer(1);
        ASSERT_TRUE(play("wait 3\ntap btn_use\nwait 3"));
        leavesForGood();
    });
    ASSERT_TRUE(startRemembering());
    EXPECT_EQ(memories().getMemoriesProgress().getPendingHOResult(), HOR_NONE);
    EXPECT_FALSE(MemoriesManager::isLastMemoriesHOSessionCompleted()) << "what the slot machine has drawn for him is still his";
}

TEST_F(KeptProgress, noPhoneLiesOverARound) {
    ASSERT_TRUE(startRemembering() && leavesThePhoneForTheStore());
    ASSERT_TRUE(play(toMap + "\ntap btn_action_ticket btn_start\nexpect scene HO_MEMORIES\nwait"));
    EXPECT_FALSE(sight::find("text_field"));
}

TEST_F(KeptProgress, noPhoneLiesOverAnAct) {
    ASSERT_TRUE(startRemembering() && leavesThePhoneForTheStore());
    ASSERT_TRUE(play(toAct));
    EXPECT_FALSE(sight::find("text_field"));
}

// From its energy he gets to the store, and so to the menu.
TEST_F(KeptProgress, aPuzzleIsAsItWasLeftForAMemory) {
    ASSERT_TRUE(startRemembering() && open("MG_WORD_DROPS"));
    const auto tile = [] { return *std::ranges::find(dynamic_cast<const MGWordDrops&>(*walker::openPuzzle()).getTiles(), false, &MGWordDrops::sTile::fixed); };
    tile().node->setPosition(tile().finalPoint);
    ASSERT_TRUE(play("tap btn_energy\n" + toAct));
    ASSERT_TRUE(play("tap btn_menu btn_exit\nwait") && open("MG_WORD_DROPS"));
    EXPECT_EQ(tile().node->getPosition(), tile().finalPoint);
}

TEST_F(KeptProgress, aJumpThatIsRefusedInAMemoryLeavesTheStorysHud) {
    ASSERT_TRUE(startRemembering());
    reach({"INVENTORY_BAR_UNLOCK"});
    inventory().addItem("LOCKER_KEY", {});
    ASSERT_TRUE(play("tap btn_menu\n" + toAct));
    game().server().inject(Fault::CommandRejected, 1, {{"command", "reset_for_sj"}});
    game().server().service().addPoint("chp:TEST_UPSTAIRS@" + std::string(60, 'A'));
    ASSERT_TRUE(sends() && play("expect scene TEST_START\nwait"));
    EXPECT_TRUE(hud()->isIntentoryItemInVisibleArea("LOCKER_KEY"));
    EXPECT_TRUE(play("tap btn_energy") && game().passUntil([] { return windows().isWindowOpen(storeWindow); }, 5));
    takeErrors();
}

TEST_F(KeptProgress, whatWasPlayedBeforeAForcedUpdateIsThereAfterIt) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start() && sends());
        game().server().inject(Fault::Refusal, -1, {{"code", 1006}, {"domain", "basic"}});
        profile().setIntToTag("GLOBAL", "deed", 1);
        link().forceSendRequest({}, {});
        pass(20);
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(deed(), 1);
}

TEST_F(KeptProgress, aSessionThatEndsDoesntSignThePlayerOut) {
    ASSERT_TRUE(start() && signsIn() && start());
    game().server().inject(Fault::Refusal, 1, {{"command", "sablewright-id-profile-get"}, {"code", 1000}, {"domain", "basic"}});
    link().queryGetPlayerProfileVXN();
    pass(20);
    ASSERT_TRUE(start());
    EXPECT_TRUE(isSignedIn());
}

TEST_F(KeptProgress, whoSignsOutAtOnceCanSignInAgain) {
    ASSERT_TRUE(start() && asksForCode());
    game().server().inject(Fault::LateAnswer, 1, {{"command", "open-session"}});
    game().setWaitsForServer(false);
    ASSERT_TRUE(entersCode() && signsOut() && asksForASession());
    game().server().resume();
    game().setWaitsForServer(true);
    pass(10);
    ASSERT_TRUE(start());
    EXPECT_FALSE(isSignedIn());
    EXPECT_FALSE(link().isSablewrightIDInited()) << "the settings would offer the profile";
}

TEST_F(KeptProgress, nothingOfAnAccountIsLeftForWhoeverPlaysNext) {
    ASSERT_TRUE(start() && signsIn() && start());
    const auto places = [] {
        std::string found;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(engine::Files::get().writableFolder())) {
            const std::string name = entry.path().filename();
            if (!entry.is_regular_file() || entry.path().string().find("/players/") != std::string::npos || name == "pages.json") continue;
            if (engine::Files::get().readText(entry.path().string()).find("ada@example.org") != std::string::npos) found += name + ' ';
        }
        return found;
    };
    ASSERT_TRUE(game().passUntil([&] { return !places().empty(); })) << "the settings show it";
    ASSERT_TRUE(signsOut());
    pass(10);
    ASSERT_TRUE(start());
    EXPECT_EQ(places(), "");
}

// He has seen no result, and plays on.
TEST_F(KeptProgress, aDeletionThatNeverLeftIsForgotten) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        profile().setIntToTag("GLOBAL", "deed", 1);
        link().requestPlayerDeactivation();
        ASSERT_TRUE(sends());
        const std::string token = playerFile(link().getPlayerID())["deactivationToken"];
        game().server().inject(Fault::ConnectionReset, -1);
        link().deactivatePlayer(token, [](bool) {});
        pass(5);
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(deed(), 1);
}

TEST_F(KeptProgress, aJumpInTheStoryLeavesHintsAndBoughtMemoriesToBePlayedAnew) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        inventory().setHintsAmount(15, eHintsOperationType::RECEIVED_FROM_PACK);
        ASSERT_TRUE(inventory().purchaseMemoryAct("MEM_Q", "ACT_1", true));
        memories().saveCompletedMemoryAct("MEM_Q", "ACT_1");
        ASSERT_TRUE(sends());
        ASSERT_TRUE(jumpsTo("TEST_LATER"));
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(inventory().getHintsAmount(), 15);
    EXPECT_TRUE(MemoriesManager::isMemActPurchased("MEM_Q", "ACT_1"));
    EXPECT_FALSE(MemoriesManager::checkIsActCompleted("MEM_Q", "ACT_1"));
}

TEST_F(KeptProgress, aJumpToTheBeginningHidesItsSecretsAgain) {
    ASSERT_TRUE(start());
    const auto& secret = dynamic_cast<HiddenAchievement&>(*AchievementsManager::getInstance().getAchievementObject("ACH_RUFFLED"));
    reach({"COURTYARD_GATE_OPENED"});
    ASSERT_TRUE(secret.isRevealed());
    ASSERT_TRUE(jumpsTo("CH0"));
    EXPECT_FALSE(secret.isRevealed());
}

// He played for forty minutes two days ago, and comes when the notification tells him to. In between he once left while the game loaded.
TEST_F(KeptProgress, whoFollowsTheNotificationFindsItsGift) {
    options.energy = 300; // too much to grow by itself
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        const int64_t began = serverTime() - 2 * 86400 - 60;
        profile().savePlayerLastSessionStartTime(began);
        director().onSessionEnd(began + 40 * 60);
        ASSERT_LE(inventory().getBonusPeriodTime("FIRST_BONUS"), serverTime());
        profile().savePlayerLastSessionStartTime(serverTime() - 86400);
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(inventory().getEnergy(), 300 + 20);
}

// To a game that is still open.
TEST_F(KeptProgress, whoComesBackToItIsToldOfTheNotificationsGift) {
    options.energy = 300;
    ASSERT_TRUE(start());
    player().ignoring = {"rewards"};
    director().onBeforeLostFocus();
    director().onLostFocus();
    profile().savePlayerLastSessionFinishTime(serverTime() - 2 * 86400);
    director().onGainFocus();
    link().getVXNManager()->GetSession()->Reopen(false);
    ASSERT_TRUE(game().passUntil([] { return inventory().getEnergy() == 300 + 20; }, 60));
    EXPECT_TRUE(game().passUntil([] { return sight::find("complete_btn"); }, 10));
}

// So it seems to a game that is still open here. The gift that it has for him goes with the rest when it hears of the other phone.
TEST_F(KeptProgress, whoPlayedOnAnotherPhoneHasntStayedAway) {
    options.energy = 300;
    ASSERT_TRUE(start());
    link().setPlayerGCInfo("ada", "Ada");
    ASSERT_TRUE(sends());
    director().onBeforeLostFocus();
    director().onLostFocus();
    ASSERT_TRUE(game().passUntil([&] { return game().server().journal().back().name.ends_with("close-session"); }));
    profile().savePlayerLastSessionFinishTime(serverTime() - 2 * 86400);
    playsOnAnotherPhone().says("close-session", Json::object());
    director().onGainFocus();
    ASSERT_TRUE(game().passUntil([] { return inventory().getEnergy() == 300 + 20; }));
    ASSERT_TRUE(game().passUntil([] { return deed() == 2; }, 60) && start());
    EXPECT_EQ(inventory().getEnergy(), 300);
    EXPECT_EQ(playerFile(link().getPlayerID())["variables"]["ENERGY"], 300);
}

TEST_F(KeptProgress, whoComesEveryDayHasntStayedAway) {
    options.energy = 300;
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        profile().savePlayerLastSessionStartTime(serverTime() - 86400 - 3000);
        director().onSessionEnd(serverTime() - 86400 - 300);
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(inventory().getEnergy(), 300);
}

// The second day a little earlier, the third a little later.
TEST_F(KeptProgress, threeDaysInARowAreThreeAtAnyHour) {
    ASSERT_TRUE(start());
    const auto daysInARow = [] { return dynamic_cast<ListedAchievement&>(*AchievementsManager::getInstance().getAchievementObject("ACH_DAYS_ROW")).getStages()[0].actual.progress; };
    ASSERT_EQ(daysInARow(), 1);
    const int64_t midnight = PushNotificationsManager::calculateMidnightTime(serverTime());
    for (const int64_t first : {midnight - 1, midnight - 2 * 86400}) {
        profile().setIntToTag("STATIC_VAR", "FIRST_PLAY_TIME", static_cast<int>(first));
        director().updateDaysInRowAchievement();
    }
    EXPECT_EQ(daysInARow(), 3);
}

// One counted days of 24 hours from the first, the next went by the calendar already.
TEST_F(KeptProgress, earlierVersionsDaysInARowGoOn) {
    ASSERT_TRUE(start());
    const auto daysInARow = [] { return dynamic_cast<ListedAchievement&>(*AchievementsManager::getInstance().getAchievementObject("ACH_DAYS_ROW")).getStages()[0].actual.progress; };
    ASSERT_EQ(daysInARow(), 1);
    const int64_t midnight = PushNotificationsManager::calculateMidnightTime(serverTime());
    profile().setIntToTag("STATIC_VAR", "FIRST_PLAY_TIME", static_cast<int>(midnight - 2 * 86400 - 1));
    for (const int yesterday : {2, 3}) { // at an earlier hour than the first
        profile().setIntToTag("ACHIEVEMENTS", "LAST_SAVED_DAY", yesterday);
        profile().setIntToTag("ACHIEVEMENTS", "LAST_DAY", 0);
        director().updateDaysInRowAchievement();
        EXPECT_EQ(daysInARow(), yesterday);
    }
}

} // namespace
