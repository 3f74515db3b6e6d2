#include "Classes/Director/GameDirector.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/MusicTriggersManager.h"
#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Debug/TestScene.h"
#include "Classes/Director/HelperUtils.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Director/Scenes/StartLoadingScene.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/MemoriesMusicTriggersManager.h"
#include "Classes/Metrics/ReportingEventsManager.h"
#include "Classes/Offers/Advertisment.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Server/VXNCommunicator.h"
#include "Classes/Settings/PrivacyPolicyProvider.h"
#include "Classes/Settings/PushNotificationsManager.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "adsystem/AdSystem.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/scenes/BSceneManager.h"
#include "corvel/social/BGameService.h"
#include "engine/core/Log.h"
#include "engine/host/JavaMachine.h"
#include "engine/scene/Stage.h"

namespace {

// The next two are for a player whom a newer version, on another device, has left in a room, a mode or even a chapter that this one doesn't know.
std::string knownModeOf(const std::string& sceneID, const std::string& savedMode) {
    DataManager& data = DataManager::getInstance();
    const sSceneInfo* scene = data.getSceneInfo(sceneID);
    if (!scene || scene->modes.empty() || savedMode.empty() || scene->modes.contains(savedMode)) return savedMode;
    const sStoryJumpInfo* chapter = data.getStoryJumpInfo(PlayerProfile::getInstance().getCurrentChapterID());
    const auto* states = chapter ? findById(chapter->scenesStates, sceneID) : nullptr;
    const sSceneStoryJumpState* usual = states ? data.getActualStateForScene(*states) : nullptr;
    return usual && scene->modes.contains(usual->mode) ? usual->mode : scene->modes.begin()->first;
}

std::string firstSceneOfChapter() {
    DataManager& data = DataManager::getInstance();
    const sStoryJumpInfo* chapter = data.getStoryJumpInfo(PlayerProfile::getInstance().getCurrentChapterID());
    const sGamePartInfo* story = data.getGamePartInfo("STORY_1");
    if (!chapter && story) chapter = data.getStoryJumpInfo(story->startChapter);
    return chapter ? chapter->startScene : "";
}

} // namespace

GameDirectorListener::~GameDirectorListener() { GameDirector::getInstance().delListener(this); }

GameDirector::GameDirector() {
    engine::log("GameDirector created!");
    TasksPool::getInstance().addListener(this);
}

GameDirector::~GameDirector() = default;

GameDirector& GameDirector::getInstance() {
    static auto* const instance = new GameDirector; // other singletons call on it while they go
    return *instance;
}

int64_t GameDirector::getCurrentTime() const { return communicator_ ? communicator_->getCurrentTime() : 0; }

// --- From the launch to the player's data

void GameDirector::startGame(const StartSettings& settings) {
    settings_ = settings;
    registerScenes();
    engine::Stage::get().scheduler().post([this] {
        adsystem::AdSystem::SetUp();
        loadGameDataBeforeUpdateBalance();
        loadLocalProgress();
        initManagers();
        startGameProcess();
    });
}

void GameDirector::registerScenes() {
    BSceneManager& scenes = *BGameManager::getInstance()->getSceneManager();
    scenes.registerScene("game", GameScene::create);
    scenes.registerScene("loading", StartLoadingScene::create);
    scenes.registerScene("test", TestScene::create);
}

void GameDirector::initManagers() {
    ReportingEventsManager::getInstance().init();
    // These join lists of listeners as they are made, which the loading thread, their first user, must not.
    TutorialsSystem::getInstance();
    QuestsManager::getInstance();
    InterestPointsManager::getInstance();
    MessagesManager::getInstance();
    MusicTriggersManager::getInstance();
    MemoriesManager::getInstance();
    MemoriesMusicTriggersManager::getInstance();
    StoryLine::getInstance().createDistributeHandlersChain();
    KeyboardManager::getInstance().init();
    ServerStateHandler::init();
    communicator_ = std::make_unique<ServerCommunicator>();
}

// The numbered lines tell from a device's log how far a start has come.
void GameDirector::startGameProcess() {
    if (!privacyProvider_) privacyProvider_ = std::make_unique<PrivacyPolicyProvider>();
    engine::log("GD 2");
    if (!privacyProvider_->isAcceptComplete()) {
        engine::log("GD 4");
        state_ = State::AwaitingConsent;
        privacyProvider_->addPrivacyPolicyProviderListener(this);
        privacyProvider_->runAcceptLogic();
        return;
    }
    engine::log("GD 3");
    engine::Stage::get().scheduler().post([this] { privacyProvider_ = nullptr; }); // it may be the caller

    engine::log("GD 5");
    openLoadingScene();
    state_ = State::Authorising;
    AutherizationManager& authorisation = AutherizationManager::getInstance();
    authorisation.setAutherizationManagerListener(this);
    BGameService& service = BGameService::getInstance();
    service.addListener(&authorisation);
    authorisation.init({.signIn = [&service](bool silent) { silent ? service.authentificatePlayer() : service.showGamePlayerLoginView(); },
                        .requestPushNotificationPermissions = requestPushNotificationPermissions});
    if (authorisation.isLoginNeeded()) return authorisation.loginGooglePlay(true);
    onGameCenterAutherizationComplete(*authorisation.getGameCenterInfo());
}

void GameDirector::onPrivacyPolicyAccept() {
    if (state_ == State::AwaitingConsent) startGameProcess();
}

void GameDirector::onGameCenterAutherizationComplete(const sGCAutherizationInfo& info) {
    if (state_ != State::Authorising) return;
    createServerCommunicator();
    state_ = State::OpeningSession;
    communicator_->startCommunicateWithGCInfo(info.playerId, info.playerName);
}

void GameDirector::createServerCommunicator() {
    auto link = std::make_unique<VXNCommunicator>();
    link->setServerType(DataManager::getInstance().getGameMainInfo().serverToConnect);
    if (settings_.server) link->setServerAddress(settings_.server->host, settings_.server->port);
    link->init();
    link->setServerCommunicatorListener(this);
    communicator_ = std::move(link);
    saveGameLanguage();
}

void GameDirector::onPlayerDataLoaded() {
    if (state_ == State::OpeningSession) state_ = State::PlayerLoaded;
    if (state_ == State::PlayerLoaded) runLoadingLogic();
    onSessionStart(getCurrentTime());

    const std::string language = dataHelper::getVXNLanguageCodeFromLanguageType(BGameManager::getInstance()->getStringManager()->getLanguageType());
    Advertisment& ads = Advertisment::getInstance();
    ads.initParams(language);
    ads.init(language);
    ads.initAdsystemListeners();
}

void GameDirector::startSession() {
    if (!loadingScene_) return;
    loadingScene_->runStartLogic();
    loadingScene_->runLoadingLogic();
}

void GameDirector::startSessionWithEarphonesScreen() {
    if (loadingScene_) loadingScene_->runHeadphonesLogic();
}

void GameDirector::requestPushNotificationPermissions() {
    engine::java::call(HelperUtils::activityClass, "requestPushNotificationPermissions", "()V");
}

// --- The end

void GameDirector::closeGame() {
    recheckSessionTimeOnLostFocus();
    if (communicator_ && GuiManager::getInstance().getSWIDState() == SWIDS_NONE) communicator_->onPause();
    engine::Stage::get().scheduler().schedule(this, "CLOSE_GAME", [](float) { engine::Stage::get().end(); }, {.times = 1, .delay = 0.3});
}

void GameDirector::shutDown() {
    constexpr float longestWait = 10;
    TasksPool::getInstance().stop();
    DlcGroupsManager::getInstance().stopProcessing();
    if (!communicator_) return;
    InventorySystem::getInstance().onBeforeLostFocus();
    recheckSessionTimeOnLostFocus();
    if (gameScene_) gameScene_->onBeforeLostFocus();
    PushNotificationsManager::getInstance().setupNotificationsTimers();
    communicator_->finishSending(longestWait);
    BGameManager::getInstance()->getProfileManager()->flushData();

    closeSession();
    GuiManager::getInstance().cleanupManager();
    Advertisment::getInstance().shutDown();
    gameScene_ = nullptr;
    loadingScene_ = nullptr;
    privacyProvider_ = nullptr;
    communicator_->setServerCommunicatorListener(nullptr);
    std::exchange(communicator_, std::make_unique<ServerCommunicator>()).reset();
}

// --- Scenes

// At once, not with the next frame.
void GameDirector::switchToScene(const std::string& name) {
    BSceneManager& scenes = *BGameManager::getInstance()->getSceneManager();
    gameScene_ = nullptr;
    loadingScene_ = nullptr;
    openingNewScene_ = true;
    scenes.openScene(name);
    openingNewScene_ = false;
    scenes.update(1.0f / 60);
    gameScene_ = dynamic_cast<GameScene*>(scenes.getCurrentScene());
    loadingScene_ = dynamic_cast<StartLoadingScene*>(scenes.getCurrentScene());
}

void GameDirector::openLoadingScene() {
    if (loadingScene_) return;
    closeSession();
    if (gameScene_) GuiManager::getInstance().cleanupManager(); // the HUD goes with its scene
    switchToScene("loading");
}

void GameDirector::runLoadingLogic() {
    openLoadingScene();
    if (loadingScene_) loadingScene_->runLoadingLogic();
}

void GameDirector::openBaseScene() {
    if (!gameScene_) switchToScene("game");
}

void GameDirector::openLastVisitedStoryScene() {
    openBaseScene();
    MemoriesManager& memories = MemoriesManager::getInstance();
    const std::string &memory = memories.getCurrentMemID(), &act = memories.getCurrentActID();
    // The HUD, which counts finished acts, missed an end that a quest still held back when the game was closed.
    if (memories.isCurrentlyInMemories() && memories.isMemActStateReached(memory, act, "END")) memories.saveCompletedMemoryAct(memory, act);
    if (memories.isCurrentlyInMemories() && !memories.isMemOpenedInCurrentGameSession()) return memories.returnToStory(true);
    const std::string scene = PlayerProfile::getInstance().loadLastVisitScene();
    if (DataManager::getInstance().getSceneInfo(scene)) openGameScene(scene, "", false);
    else if (!memories.isCurrentlyInMemories()) openGameScene(firstSceneOfChapter(), "", false);
    else openGameScene(memories.getStartSceneID(memory, act), memories.getStartSceneMode(memory, act), false); // the act had only begun
}

float GameDirector::openGameScene(const std::string& sceneID, const std::string& modeID, bool closeAnimated) {
    if (!gameScene_) return 0;
    // Copies: the ids may belong to the session that goes.
    const std::string scene = sceneID, saved = PlayerProfile::getInstance().getSceneMode(sceneID), mode = modeID.empty() ? saved : modeID;
    const float seconds = gameScene_->openSessionScene(scene, mode == saved ? knownModeOf(scene, saved) : mode, closeAnimated);
    updateDaysInRowAchievement();
    return seconds;
}

void GameDirector::closeCurrentScene() {
    if (gameScene_) gameScene_->closeCurrentSession(true);
}

void GameDirector::closeSession() {
    if (gameScene_) gameScene_->closeCurrentSession();
}

bool GameDirector::isGameSceneReadyToOpenNewScene() const { return gameScene_ && gameScene_->isSceneReadyToOpenNewScene(); }
