#include "tests/game/GameTest.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/ListedAchievement.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/LoadingTasks.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Director/Scenes/LoadingScreen.h"
#include "Classes/Director/Scenes/StartLoadingScene.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/host/Application.h"
#include "engine/host/Platform.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "tools/game-server/GameServer.h"

using gameserver::Fault;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::vector<std::string> openedRooms;

class Landing : public LCSessionLogic {
    void onSessionLogicInited(const std::string& sceneID, const BValue::Map& params) override {
        LCSessionLogic::onSessionLogicInited(sceneID, params);
        openedRooms.push_back(sceneID);
    }
};

const SceneLogic<Landing> landing{"TEST_LANDING", {"DEFAULT"}};
const SceneLogic<Landing> stairs{"TEST_STAIRS", {"DEFAULT"}};

GameDirector& director() { return GameDirector::getInstance(); }
PlayerProfile& profile() { return PlayerProfile::getInstance(); }
BProfileManager& device() { return *BGameManager::getInstance()->getProfileManager(); }
bool isReached(const char* point) { return StoryLine::getInstance().isPointReached(point); }
LoadingScreen* loadingScreen() { return director().getLoadingScene() ? director().getLoadingScene()->getLoadingScreen() : nullptr; }
bool isPrompting() { return loadingScreen() && loadingScreen()->isWaitingForTap(); }
bool isIn(GameScene::OpeningState state) { return director().getGameScene()->getOpeningState() == state; }

std::string textOf(const std::string& name) {
    const auto* label = dynamic_cast<engine::Label*>(sight::find(name));
    return label ? label->getString() : "";
}

// Has the player's data come once more after each of the loading tasks, when the next has just begun.
struct Interrupter : TasksPoolListener, GameDirectorListener {
    void onTaskCompleted(const std::string& name) override {
        if (tasks.insert(name).second) director().onPlayerDataLoaded();
    }
    void onAllGameDataLoaded() override { ++dataLoads; }

    std::set<std::string> tasks;
    int dataLoads = 0;
};

class DirectorTest : public GameTest {
protected:
    void askServer() { director().getServerCommunicator()->forceSendRequest({}, {}); }
    void give(const std::string& point) {
        game().server().service().addPoint(point);
        askServer();
        pass(3);
    }
};

// Leaves the game for a moment when the awards are known, and what the player has of them isn't.
struct Leaver : TasksPoolListener {
    void onTaskCompleted(const std::string& name) override {
        if (name != LoadingTasks::configs) return;
        profile().savePlayerLastSessionStartTime(director().getCurrentTime() - 10);
        director().onBeforeLostFocus();
        director().onLostFocus();
        director().onGainFocus();
    }
};

// --- Starting and ending

TEST_F(DirectorTest, nothingReachesTheServerBeforeThePlayerConsents) {
    options.device = {"alerts=1"}; // reads the policy, again and again
    launch();
    pass(3);
    EXPECT_EQ(director().getState(), GameDirector::State::AwaitingConsent);
    EXPECT_TRUE(game().server().journal().empty());
}

TEST_F(DirectorTest, theDataLoadsOnceHoweverOftenThePlayerArrives) {
    launch();
    Interrupter interrupter;
    director().addListener(&interrupter);
    TasksPool::getInstance().addListener(&interrupter);
    ASSERT_TRUE(start());
    EXPECT_EQ(interrupter.tasks.size(), 4u);
    EXPECT_EQ(interrupter.dataLoads, 1);
    EXPECT_EQ(sight::sceneID(), "TEST_START");
}

TEST_F(DirectorTest, whatHappensJustBeforeTheWindowClosesIsThereAtTheNextStart) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start("TEST_LANDING"));
        InventorySystem::getInstance().setEnergy(12345, eEnergyOperationType::SET_BY_DEBUG);
        StoryLine::getInstance().notifyStoryPointReached("TEST_LAST@END");
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(sight::sceneID(), "TEST_LANDING");
    EXPECT_TRUE(isReached("TEST_LAST@END"));
    EXPECT_EQ(InventorySystem::getInstance().getEnergy(), 12345);
}

TEST_F(DirectorTest, whoLeavesWhileTheGameLoadsKeepsHisDaysInARowAndTheBonusForHisAbsence) {
    options.energy = 300; // too much to grow by itself
    const auto daysInARow = [] {
        const auto& stages = dynamic_cast<ListedAchievement&>(*AchievementsManager::getInstance().getAchievementObject("ACH_DAYS_ROW")).getStages();
        return std::ranges::max(stages, {}, [](const sStageInfo& stage) { return stage.actual.progress; }).actual.progress;
    };
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        for (int day = 2; day <= 4; ++day) AchievementsManager::getInstance().achieve("ACH_DAYS_ROW");
        ASSERT_EQ(daysInARow(), 4);
        constexpr int day = 24 * 60 * 60;
        profile().setIntToTag("STATIC_VAR", "FIRST_PLAY_TIME", static_cast<int>(director().getCurrentTime()) - day);
        director().onSessionEnd(director().getCurrentTime() - 5 * day);
    });
    launch();
    Leaver leaver;
    TasksPool::getInstance().addListener(&leaver);
    ASSERT_TRUE(start());
    EXPECT_EQ(daysInARow(), 5);
    EXPECT_EQ(InventorySystem::getInstance().getEnergy(), 300 + 40);
}

// Before the server's next answer: by then he may have spent some energy, and no longer be due.
TEST_F(DirectorTest, whoReturnsToTheOpenGameFindsTheBonusForHisAbsence) {
    options.energy = 300;
    ASSERT_TRUE(start());
    profile().savePlayerLastSessionStartTime(director().getCurrentTime() - 60); // left in the second of its start, it wouldn't end
    director().onBeforeLostFocus();
    director().onLostFocus();
    constexpr int day = 24 * 60 * 60;
    profile().savePlayerLastSessionStartTime(director().getCurrentTime() - 5 * day - 60);
    profile().savePlayerLastSessionFinishTime(director().getCurrentTime() - 5 * day);
    game().setWaitsForServer(false);
    director().onGainFocus();
    game().step();
    EXPECT_EQ(InventorySystem::getInstance().getEnergy(), 300 + 40);
    EXPECT_TRUE(game().passUntil([] { return sight::find("complete_btn"); }, 5));
}

TEST_F(DirectorTest, aRoomOrModeThatOnlyANewerVersionKnowsGivesWayToTheChaptersFirst) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        profile().saveLastVisitScene("ROOM_OF_TOMORROW");
        profile().setSceneMode("TEST_START", "MODE_OF_TOMORROW");
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(sight::sceneID(), "TEST_START");
}

TEST_F(DirectorTest, quittingByTheBackKeyEndsTheGameAndKeepsTheProgress) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        StoryLine::getInstance().notifyStoryPointReached("TEST_LAST@END");
        player().ignoring.insert("WND_QUIT_GAME");
        player().pressBackKey();
        pass(1);
        EXPECT_GT(GuiManager::getInstance().findWindow("WND_QUIT_GAME")->getLocalZ(), sight::find("UI_SCENE")->getLocalZ());
        picture("quit");
        ASSERT_TRUE(did(player().tap("btn_yes")));
        pass(1);
        EXPECT_TRUE(game().hasEnded());
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(isReached("TEST_LAST@END"));
}

TEST_F(DirectorTest, theHeadphonesNoticeGivesWayToTheLoadingScreen) {
    launch();
    device().setBool("SHOW_EARPHONES_B", true);
    ASSERT_TRUE(game().passUntil([] { return director().getState() == GameDirector::State::PlayerLoaded; }));
    EXPECT_TRUE(sight::find("headphones"));
    picture("headphones");
    ASSERT_TRUE(start());
}

TEST_F(DirectorTest, inTheBackgroundTimeStandsAndTheProgressLeaves) {
    ASSERT_TRUE(start());
    StoryLine::getInstance().notifyStoryPointReached("TEST_AWAY@END");
    game().setWaitsForServer(false);
    game().application().onLosingFocus();
    game().application().goToBackground();
    const double stopped = engine::Stage::get().time();
    const auto hasArrived = [&] { return std::ranges::any_of(game().server().journal(), [](auto& e) { return e.request.dump().find("TEST_AWAY") != std::string::npos; }); };
    for (int frame = 0; frame < 5000 && !hasArrived(); ++frame, usleep(1000)) game().step();
    EXPECT_TRUE(hasArrived());
    EXPECT_EQ(engine::Stage::get().time(), stopped);

    game().application().comeToForeground();
    game().application().onActive();
    game().setWaitsForServer(true);
    pass(1);
    EXPECT_TRUE(play("tap btn_menu"));
}

TEST_F(DirectorTest, anotherLanguageLoadsAnewEvenInTheMiddleOfADialog) {
    ASSERT_TRUE(start("TEST_LANDING"));
    StoryLine::getInstance().notifyStoryPointReached("TEST_KEPT@END");
    sight::session()->createDialog("DLG_TEST_LANDING")->play();
    pass(1);
    DialogElementsContainer* dialogs = director().getGameScene()->getDialogElementsContainer();
    ASSERT_TRUE(dialogs->getDialogNode());

    director().onGameLanguageChanged(BStringManager::getStringFromLanguageType(LanguageType::KOREAN));
    ASSERT_TRUE(game().passUntil(isPrompting));
    EXPECT_EQ(textOf("progress_label"), "화면을 눌러 계속하기");
    ASSERT_TRUE(start());
    EXPECT_EQ(sight::sceneID(), "TEST_LANDING");
    EXPECT_TRUE(isReached("TEST_KEPT@END"));
    EXPECT_EQ(device().getString("CURRENT_LANGUAGE", ""), "kr");
}

// --- Scenes

TEST_F(DirectorTest, aSceneThatIsAskedForWhileAnotherFadesInFollowsItAndWhileOneFadesOutIsRefused) {
    ASSERT_TRUE(start());
    EXPECT_GT(director().openGameScene("TEST_LANDING", "DEFAULT", true), 0);
    EXPECT_EQ(director().openGameScene("TEST_START", "DEFAULT", true), 0);
    ASSERT_TRUE(game().passUntil([] { return isIn(GameScene::OpeningState::FadingIn); }));
    director().openGameScene("TEST_STAIRS", "DEFAULT", true);
    pass(5);
    EXPECT_THAT(openedRooms, ElementsAre("TEST_LANDING", "TEST_STAIRS"));
    EXPECT_EQ(sight::sceneID(), "TEST_STAIRS");
}

TEST_F(DirectorTest, anOpeningThatIsBrokenOffLeavesNothingBehindForTheNext) {
    ASSERT_TRUE(start());
    using enum GameScene::OpeningState;
    for (const auto state : {FadingToBlack, Settling, FadingIn}) {
        SCOPED_TRACE(static_cast<int>(state));
        director().openGameScene("TEST_LANDING", "DEFAULT", true);
        ASSERT_TRUE(game().passUntil([&] { return isIn(state); }));
        director().closeCurrentScene();
        pass(2);
        EXPECT_FALSE(sight::session());
        ASSERT_TRUE(open("TEST_STAIRS"));
        EXPECT_TRUE(did(player().settle()));
    }
}

TEST_F(DirectorTest, viewsThatAreSeldomNeededComeAndGoOnRequest) {
    ASSERT_TRUE(start());
    ViewsLoader& views = ViewsLoader::getInstance();
    const std::vector<std::string> ids{"TEST_SEASON_VIEW", "TEST_COLLECTIBLE_VIEW", "TEST_MEMORY_VIEW", "TEST_UNLISTED_COMIC"};
    const auto loaded = [&] {
        std::string marks;
        for (const std::string& id : ids) marks += BGameManager::getInstance()->getBGDManager()->isViewInfoExists(id) ? '+' : '-';
        return marks;
    };
    EXPECT_EQ(loaded(), "----");
    for (const std::string& id : ids) views.preloadViewExternal(id);
    EXPECT_EQ(loaded(), "-++-");
    views.loadRequiredView(ids[0]);
    views.loadCutsceneView(ids[3]);
    views.unloadAllCollectionCU();
    views.reloadCutscenesViews();
    EXPECT_EQ(loaded(), "+-++");
    StoryLine::getInstance().addStoryPoint(ids[3] + "@END");
    views.reloadCutscenesViews();
    views.unloadViewExternal(ids[2]);
    EXPECT_EQ(loaded(), "+---");
}

// --- Trouble with the server

struct Trouble {
    Fault fault;
    int status = 503;
};

class ServerTroubleTest : public DirectorTest, public testing::WithParamInterface<Trouble> {};

TEST_P(ServerTroubleTest, coversTheRoomUntilItIsOverAndLosesNothing) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        StoryLine::getInstance().notifyStoryPointReached("TEST_OFFLINE@END");
        const bool gone = GetParam().fault == Fault::Offline;
        if (gone) game().server().stop();
        else game().server().inject(GetParam().fault, -1, {{"status", GetParam().status}});
        askServer();
        ASSERT_TRUE(game().passUntil([] { return sight::find("lock_layer/lbl_question"); }, 90));
        EXPECT_THAT(textOf("lbl_question"), testing::Not(HasSubstr("%")));
        EXPECT_TRUE(sight::session()->isLocksExists());
        picture("server-trouble");

        if (gone) game().server().start();
        game().server().clearFaults();
        ASSERT_TRUE(game().passUntil([] { return !sight::find("lock_layer/lbl_question"); }, 90));
        ASSERT_TRUE(start());
        takeErrors();
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(isReached("TEST_OFFLINE@END"));
}

INSTANTIATE_TEST_SUITE_P(Faults, ServerTroubleTest, 
                         testing::Values(Trouble{Fault::Offline}, Trouble{Fault::Unavailable}, Trouble{Fault::Unavailable, 500}, Trouble{Fault::ConnectionReset},
                                         Trouble{Fault::BrokenJson}, Trouble{Fault::WrongHash}));

TEST_F(DirectorTest, aStartWithoutTheServerSaysSoAndGoesOnWhenItIsBack) {
    options.beforeLaunch = [](gameserver::GameServer& server) { server.stop(); };
    launch();
    ASSERT_TRUE(did(player().await("the error", [] { return loadingScreen() && loadingScreen()->isErrorShowing(); })));
    for (int frame = 0; frame < 60; ++frame) game().step();
    picture("start-offline");
    EXPECT_TRUE(sight::find("error_lbl") || sight::find("lbl_question"));
    EXPECT_FALSE(sight::find("loadingbar"));
    game().server().start();
    EXPECT_TRUE(start());
    takeErrors();
}

TEST_F(DirectorTest, whatWasPlayedOfflineOutlastsAStartInAHotelsNetwork) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        game().server().stop();
        reach({"TEST_OFFLINE@END"});
    });
    const std::pair<Fault, gameserver::Json> strangers[] = {{Fault::Unavailable, {{"status", 200}}},
                                                            {Fault::Refusal, {{"command", "open-session"}, {"code", 17}, {"domain", "basic"}}}};
    for (const auto& [fault, detail] : strangers)
        inAnEarlierLife([&] {
            options.beforeLaunch = [&](gameserver::GameServer& server) { server.inject(fault, -1, detail); };
            launch();
            ASSERT_TRUE(game().passUntil([] { return sight::find("lbl_question"); }, 60)) << "the player has to read of it";
            EXPECT_THAT(textOf("lbl_question"), HasSubstr("answer"));
            pass(1);
            player().tapAt(sight::middleOf(*sight::find("btn_contact_us")));
            pass(30);
            EXPECT_THAT(engine::platform::openedUrls(), testing::SizeIs(1));
            takeErrors();
        });
    ASSERT_TRUE(start());
    EXPECT_TRUE(isReached("TEST_OFFLINE@END"));
}

TEST_F(DirectorTest, thePromptComesBackAfterEveryKindOfError) {
    launch();
    ASSERT_TRUE(game().passUntil(isPrompting));
    for (const eServerSessionError error : {SSE_NO_CONNECTION, SSE_MAINTENANCE}) {
        SCOPED_TRACE(error);
        loadingScreen()->showError(error, "", 42);
        for (int frame = 0; frame < 90; ++frame) game().step();
        EXPECT_FALSE(isPrompting());
        EXPECT_THAT(textOf(error == SSE_MAINTENANCE ? "lbl_question" : "error_lbl"), HasSubstr(error == SSE_MAINTENANCE ? "server" : "(42)"));
        picture("loading-error-" + std::to_string(error));
        loadingScreen()->hideError();
        for (int frame = 0; frame < 60; ++frame) game().step();
        EXPECT_TRUE(isPrompting());
        EXPECT_FALSE(sight::find("lbl_question") || sight::find("error_lbl"));
    }
}

// --- Story jumps and points

TEST_F(DirectorTest, aStartAtAChapterOutlastsRefusalsAndARestart) {
    inAnEarlierLife([&] {
        options.storyJump = "TEST_UPSTAIRS";
        options.beforeLaunch = [](auto& server) { server.inject(Fault::CommandRejected, 2, {{"command", "reset_for_sj"}}); };
        ASSERT_TRUE(start());
        EXPECT_EQ(sight::sceneID(), "TEST_STAIRS");
        takeErrors();
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(sight::sceneID(), "TEST_STAIRS");
    EXPECT_EQ(profile().getCurrentChapterID(), "TEST_UPSTAIRS");
    EXPECT_EQ(InventorySystem::getInstance().getItemCount("TEST_CANDLE"), 1);
    EXPECT_GT(InventorySystem::getInstance().getEnergy(), 0);
}

TEST_F(DirectorTest, aSaveThatNamesNoGamePartBecomesTheStartOfItsChapter) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        InventorySystem::getInstance().setEnergy(12345, eEnergyOperationType::SET_BY_DEBUG);
        profile().setCurrentChapter("TEST_UPSTAIRS");
        profile().setCurrentGamePart("");
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(sight::sceneID(), "TEST_STAIRS");
    EXPECT_EQ(InventorySystem::getInstance().getEnergy(), 12345);
    EXPECT_FALSE(profile().isNeedToRestoreIncompatibleProgress());
}

TEST_F(DirectorTest, pointsAreCarriedOutOnceAndNoneBlocksTheNext) {
    ASSERT_TRUE(start());
    InventorySystem& inventory = InventorySystem::getInstance();
    const int energy = inventory.getEnergy();
    for (const char* point : {"energy:0", "121:1", "chp:NOWHERE@", "reseed-7:1", "energy:5", "hints_set:9"}) give(point);
    EXPECT_EQ(device().getString("HO_seed", ""), "");
    give("seed-42:1");
    pass(100);
    EXPECT_EQ(inventory.getEnergy(), energy + 5);
    EXPECT_EQ(inventory.getHintsAmount(), 9);
    EXPECT_EQ(device().getString("HO_seed", ""), "42");
    EXPECT_EQ(sight::sceneID(), "TEST_START");
}

TEST_F(DirectorTest, aJumpThatTheServerOrdersAndThenRefusesWaitsForTheNextStart) {
    const std::string jump = "chp:TEST_UPSTAIRS@AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA";
    inAnEarlierLife([&] {
        ASSERT_TRUE(start("TEST_LANDING"));
        game().server().inject(Fault::CommandRejected, 1, {{"command", "reset_for_sj"}});
        give(jump);
        ASSERT_TRUE(start());
        EXPECT_THAT(openedRooms, ElementsAre("TEST_LANDING", "TEST_LANDING"));
        EXPECT_EQ(profile().getCurrentChapterID(), "CH0");
        takeErrors();
    });
    ASSERT_TRUE(start());
    EXPECT_TRUE(did(player().await("the jump", [] { return sight::sceneID() == "TEST_STAIRS"; })));
}

TEST_F(DirectorTest, theLettersOfAJumpChooseItsAnswers) {
    ASSERT_TRUE(start());
    sChapterChoicesInfo first{.choicesID = 1}, second{.choicesID = 2}, third{.choicesID = 3, .autoRestore = true};
    first.variantA = {.storyPoints = {"1A"}, .items = {"-X", "+X", "X"}, .nextChoicesID = 2};
    first.variantB = {.storyPoints = {"+1B", "-OLD"}, .nextChoicesID = 3};
    second.variantA = {.storyPoints = {"2A"}};
    second.variantB = {.storyPoints = {"2B"}};
    third.variantA = {.storyPoints = {"3A@CHOICE"}};
    third.variantB = {.storyPoints = {"3B"}};
    sStoryJumpInfo& known = DataManager::getInstance().pickupStoryJumpInfo("J");
    known.earlierChoices = {{first, second}, {third}};
    known.storyPointsToAdd = {"OLD"};
    known.items = {"X", "X"};

    const struct { const char* text; bool restore, valid; std::string letters; std::set<std::string> points; size_t items; } cases[] = {
        {"J@ABA", false, true, "ABA", {"OLD", "1A", "2B", "3A@CHOICE"}, 3},
        {"J@BABA", false, true, "BSB", {"1B", "3B"}, 2},
        {"J@Aa", false, false, "Aa", {"OLD", "1A", "2B", "3A@CHOICE"}, 3},
        {"J@AAA", true, true, "AAB", {"OLD", "1A", "2A", "3B"}, 3},
        {"J", false, false, "", {}, 0},
        {"K@AAA", false, false, "", {}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        const sStoryJumpInfo jump = GameDirector::getStoryJumpInfoFromString(c.text, '@', c.restore);
        EXPECT_EQ(GameDirector::isStoryJumpStringValid(c.text), c.valid);
        EXPECT_EQ(std::string(jump.chosenVariants.begin(), jump.chosenVariants.end()), c.letters);
        EXPECT_EQ(jump.storyPointsToAdd, c.points);
        EXPECT_EQ(jump.items.size(), c.items);
    }
}

} // namespace
