#include "Classes/Director/Scenes/GameScene.h"

#include "Classes/Audio/MusicTriggersManager.h"
#include "Classes/Cutscenes/Transitions/LoadDLCTransitionLogic.h"
#include "Classes/Cutscenes/Transitions/PlayCSTransitionLogic.h"
#include "Classes/Cutscenes/Transitions/PreloadSceneResTransitionLogic.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/MemoriesMusicTriggersManager.h"
#include "Classes/Memories/MemorySessionTimer.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/Resources/TexturesReserver.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/GameSessionFactory.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionSubstrate.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Protocols.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"

#include <algorithm>
#include <climits>

using engine::Node;
using engine::RefPtr;

namespace {

enum Layer {
    PreloadingLayer = INT_MIN,
    SessionLayer = 100,
    DialogsLayer = 1100,
    HudLayer = 1200,
    BlackoutLayer = 1300,
    CutsceneLayer = 1310,
    QuitWindowLayer = 1320,
    PacksLayer = 1400,
    AdsLayer = INT_MAX - 3,
    ErrorLayer = INT_MAX - 1,
};

constexpr int blackoutTag = 888, openingStepTag = 889;
constexpr float smoothFrame = 1.0f / 6; // any shorter one is
constexpr const char* errorPopupName = "lock_layer";
constexpr const char* errorLock = "SERVER_ERROR_POPUP";

ResConversionActionsDelegate& phases() { return ResourcesManageToolset::getInstance().getResConverstionActionsDelegate(); }
BGDManager& viewManager() { return *BGameManager::getInstance()->getBGDManager(); }
IMainSessionGui* mainGui() { return GuiManager::getInstance().getMainGui(); }
float sceneFadeTime() { return DataManager::getInstance().getGameMainInfo().sceneAppearanceTime; }

} // namespace

GameScene::GameScene() : ServerErrorViewer(10), keysLocker_(&KeyboardManager::getInstance()) {}

GameScene::~GameScene() {
    phases().onGameSceneDestructed();
    GameDirector::getInstance().delErrorViewer(this);
    if (!session_) return;
    if (IMainSessionGui* hud = mainGui()) hud->ignoreLockersTrackerCallbacks(true);
    notifySceneClosed();
    removeSession();
}

void GameScene::onSceneInit(const BValue&) {
    substrate_ = SessionSubstrate::create();
    substrate_->setContentSize(getContentSize());
    addChild(substrate_, SessionLayer);
    viewManager().setFactory(new GameSessionFactory, true);

    const auto blackout = engine::Layout::create();
    blackout->setContentSize(getContentSize());
    blackout->setBackground(engine::Layout::Background::Solid);
    blackout->setOpacity(0);
    addCentred(blackout_ = blackout, BlackoutLayer);

    ViewsLoader& views = ViewsLoader::getInstance();
    if ((dialogs_ = engine::refCast<DialogElementsContainer>(views.createGUIView("DLG_ELEMENTS_CONTAINER")))) {
        addCentred(dialogs_, DialogsLayer);
        dialogs_->setVisible(false);
        dialogs_->setup();
    }
    if (viewManager().isViewInfoExists("AD_PROCESS_LAYER")) addCentred(views.createView("AD_PROCESS_LAYER", ""), AdsLayer);
    GameDirector::getInstance().addErrorViewer(this);

    const auto lockLayer = Node::create();
    touchLock_ = engine::TouchListener::create();
    touchLock_->onBegan = [](engine::Touch&, engine::Event&) { return true; };
    touchLock_->setSwallowing(true);
    engine::Stage::get().events().add(touchLock_, *lockLayer);
    unlockTouches();
    addToTopNode(lockLayer, 0);
}

void GameScene::onSceneOpen(const BValue& params) {
    BaseScene::onSceneOpen(params);
    stopCurrentlyPlayingMusicCollage();
    runActiveMusicTrigger();
}

void GameScene::runActiveMusicTrigger() {
    if (MemoriesManager::getInstance().isCurrentlyInMemories()) MemoriesMusicTriggersManager::getInstance().runActiveTrigger();
    else MusicTriggersManager::getInstance().runActiveTrigger();
}

// --- What lies on the scene

DialogElementsContainer* GameScene::getDialogElementsContainer() const { return dialogs_.get(); }

CSPlayer* GameScene::getCSPlayer() const {
    for (const auto& logic : transitionLogics_)
        if (const auto* cutscene = dynamic_cast<PlayCSTransitionLogic*>(logic.get())) return cutscene->getCSPlayer();
    return nullptr;
}

int GameScene::getElementZOrder(const std::string& name) {
    if (name == "UI_SCENE") return HudLayer;
    if (name == "DIALOG_LAYER") return DialogsLayer;
    return engine::lowerCase(name) == "wnd_quit_game" ? QuitWindowLayer : 0;
}

void GameScene::placeElementOnScene(RefPtr<Node> node) {
    if (!node) return;
    if (node->getParent()) BCommonHelper::changeParentNode(node.get(), this);
    else addChild(node);
    node->setLocalZ(getElementZOrder(node->getName()));
}

void GameScene::createMainGui() {
    if (mainGui()) return;
    GuiManager::getInstance().createMainGui();
    GuiManager::getInstance().placeMainGuiOnScene(this);
    IMainSessionGui* hud = mainGui();
    if (!hud || !dialogs_) return;
    hud->addMainGuiListener(dialogs_.get());
    hud->setDialogElementsContainer(dialogs_.get());
    dialogs_->onMainGuiCreated(hud);
    dialogs_->setVisible(true);
}

void GameScene::showSceneBlackout(float seconds) { fadeBlackout(0, 255, seconds); }
void GameScene::hideSceneBlackout(float seconds) { fadeBlackout(255, 0, seconds); }

void GameScene::fadeBlackout(uint8_t from, uint8_t to, float seconds) {
    blackout_->stopActionByTag(blackoutTag);
    blackout_->setOpacity(seconds > 0 ? from : to);
    if (seconds > 0) blackout_->runAction(engine::fadeTo(seconds, to))->setTag(blackoutTag);
}

// --- Leaving a session

float GameScene::openSessionScene(const std::string& sceneID, const std::string& modeID, bool animated) {
    // The script of a room may send the player on as soon as it is opened.
    if (state_ == OpeningState::Settling || state_ == OpeningState::FadingIn) waiting_ = {sceneID, modeID, animated};
    if (state_ != OpeningState::Idle) return 0;

    phases().onNewSceneStartOpening(sceneID, modeID);
    removeTransitionLogics();
    createTransitionLogics(sceneID, modeID);
    tellTransitionLogics(&TransitionLogicBase::onTransitionFadeInStart);
    const bool ambientSwitchesNow = mayAmbientSwitchNow(sceneID);
    opening_ = {sceneID, modeID, animated};
    PlayerProfile::getInstance().setCurrentLocationID(sceneID);
    applyAmbForNewSession(sceneID, modeID, ambientSwitchesNow);
    if (const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID)) sceneType_ = scene->type;

    const float seconds = animated ? closePrevSession() : 0;
    if (!animated) {
        showSceneBlackout(0); // or the new session would be seen before it fades in
        destroyPrevSession();
    }
    MusicTriggersManager::getInstance().updateTriggers();
    MemoriesMusicTriggersManager::getInstance().updateTriggers();
    return seconds;
}

bool GameScene::mayAmbientSwitchNow(const std::string& sceneID) const {
    SessionLogic* logic = session_ ? session_->getSessionLogic() : nullptr;
    if (logic && !logic->switchAbientThrowScenesTransitions(opening_.sceneID, sceneID)) return false;
    return !mainGui() || mainGui()->getCurrentlyRunningTransitionID().empty();
}

float GameScene::closePrevSession() {
    constexpr float lastFrame = 0.017f;
    state_ = OpeningState::FadingToBlack;
    // A finger may be moving it.
    if (session_) session_->setParallaxerLocked("SCENE_TRANSITION_LOCK", true);
    const float hudSeconds = GuiManager::getInstance().animateSceneClosing(sceneType_);
    const float seconds = hudSeconds > 0 ? hudSeconds : sceneFadeTime();
    showSceneBlackout(seconds);
    runOpeningStep(engine::sequence(engine::delay(seconds + lastFrame), engine::call([this] { destroyPrevSession(); })));
    return seconds;
}

// A forced close calls these off.
void GameScene::runOpeningStep(RefPtr<engine::FiniteTimeAction> step) {
    step->setTag(openingStepTag);
    runAction(step);
}

void GameScene::destroyPrevSession() {
    tellTransitionLogics(&TransitionLogicBase::onTransitionFadeInFinish);
    phases().onTransitionFadeInFinish();
    state_ = OpeningState::Destroying;
    if (dialogs_) dialogs_->reset();
    InterestPointsManager::getInstance().interruptHintToInventoryPanel();
    if (session_) {
        TutorialsSystem::getInstance().interruptActiveTutorials();
        notifySceneClosed();
        removeSession();
    }
    stopSpecSound(SSG_HO_ITEMS, "HOS_SPARKLE");
    state_ = OpeningState::AwaitingLogics;
    onTransitionLogicFinished();
}

void GameScene::notifySceneClosed() {
    if (sessionFactory_ && !opening_.sceneID.empty()) sessionFactory_->onSceneClosed(opening_.sceneID);
    TutorialsSystem::getInstance().notifyTutorial(TutorialsSystem::TN_SCENE_CLOSED);
}

void GameScene::removeSession() {
    if (const RefPtr<GameSession> session = std::exchange(session_, nullptr)) session->removeFromParent();
    removeSessionFacotry();
    TexturesReserver::removeUnusedTextures();
}

void GameScene::closeCurrentSession() {
    stopAllActionsByTag(openingStepTag);
    removeTransitionLogics();
    phases().onCurrentSceneForciblyClosed();
    if (dialogs_) dialogs_->reset();
    if (session_) TutorialsSystem::getInstance().interruptActiveTutorials();
    removeSession();
    hideSceneBlackout(0);
    state_ = OpeningState::Idle;
    opening_ = {};
    waiting_ = std::nullopt;
    sceneType_ = ST_LOCATION;
    stabilizer_ = std::nullopt;
}

void GameScene::closeCurrentSession(bool forbidNewSessions) {
    notifySceneClosed();
    closeCurrentSession();
    if (auto* factory = dynamic_cast<GameSessionFactory*>(viewManager().getFactory())) factory->setSessionCreationEnabled(!forbidNewSessions);
}

// --- In the dark

void GameScene::createTransitionLogics(const std::string& sceneID, const std::string& modeID) {
    const auto add = [this](const RefPtr<TransitionLogicBase>& logic, Layer layer) {
        logic->setContentSize(getContentSize());
        logic->setTransitionLogicListener(this);
        addCentred(logic, layer);
        transitionLogics_.push_back(logic);
    };
    PreloadSceneResTransitionLogic::Checkers checkers;
    if (const auto packs = LoadDLCTransitionLogic::create(sceneID, modeID)) {
        add(packs, PacksLayer);
        checkers.push_back(packs.get());
    }
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
    if (scene && scene->type == ST_LOCATION) {
        createMainGui();
        if (const auto cutscene = PlayCSTransitionLogic::create(sceneID, modeID)) {
            cutscene->setPlayCSTransitionLogicListener(&KeyboardManager::getInstance());
            add(cutscene, CutsceneLayer);
            checkers.push_back(cutscene.get());
        }
    }
    if (const auto preloading = PreloadSceneResTransitionLogic::create(sceneID, modeID, checkers)) add(preloading, PreloadingLayer);
    std::ranges::stable_sort(transitionLogics_, std::greater(), [](const auto& logic) { return logic->getExecutionPriotiry(); });
}

void GameScene::tellTransitionLogics(void (TransitionLogicBase::*event)()) {
    for (const auto& logic : std::vector(transitionLogics_)) (logic.get()->*event)();
}

void GameScene::removeTransitionLogics() {
    for (const auto& logic : std::exchange(transitionLogics_, {})) {
        logic->setTransitionLogicListener(nullptr);
        logic->onBeforeDeletingLogic();
        logic->removeFromParent();
    }
}

// Up to the first that isn't finished at once.
bool GameScene::runTransitionLogics() {
    for (const auto& logic : std::vector(transitionLogics_)) {
        if (!logic->isLogicFinish()) logic->runLogic();
        if (!logic->isLogicFinish()) return false;
    }
    return true;
}

void GameScene::onTransitionLogicFinished() {
    if (state_ != OpeningState::AwaitingLogics) return;
    // A logic that reports from within its run has had the session opened already.
    if (runTransitionLogics() && state_ == OpeningState::AwaitingLogics) openNewSession();
}

// --- The new session

void GameScene::createSessionFactory() {
    removeSessionFacotry();
    sessionFactory_ = std::make_unique<GameSessionFactory>();
    viewManager().setFactory(sessionFactory_.get(), false);
}

void GameScene::removeSessionFacotry() {
    if (!sessionFactory_) return;
    viewManager().setFactory(new GameSessionFactory, true);
    sessionFactory_ = nullptr;
}

void GameScene::openNewSession() {
    state_ = OpeningState::Settling;
    createSessionFactory();
    setSceneParams(BValue::Map{{"scene", opening_.sceneID}, {"mode", opening_.modeID}});
    if (sceneType_ != ST_CUSTOM) createMainGui();
    else GuiManager::getInstance().cleanupManager();

    if ((session_ = createGameSceneSession(opening_.sceneID, opening_.modeID))) {
        session_->setSubstrate(substrate_.get());
        substrate_->placeNodeOnSubstrate(session_, SZO_SESSION);
        session_->addUniqueTouchLock("WAIT_FOR_SCENE_APPEARANCE");
        if (dialogs_) {
            session_->setDialogElementsContainer(dialogs_.get());
            dialogs_->setGameSession(session_.get());
        }
        showErrorPopup();
    } else {
        engine::logError("[GameScene::openNewSession] no session for \"%s\" in \"%s\"", opening_.sceneID.c_str(), opening_.modeID.c_str());
    }
    runPerformanceStabilizerDelay();
}

RefPtr<GameSession> GameScene::createGameSceneSession(const std::string& sceneID, const std::string& modeID) {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
    const sSceneModeInfo* mode = scene ? findById(scene->modes, modeID) : nullptr;
    if (!mode || !mode->logicFactory) return nullptr;

    phases().onBeforeCreateSceneLogic();
    std::unique_ptr<SessionLogic> logic(mode->logicFactory(scene, mode));
    sessionFactory_->setGameSessionLogic(logic.get());
    phases().onBeforeCreateOpeningSession();
    ViewsLoader::getInstance().loadSceneView(sceneID, mode->viewID, mode->skinID);
    const auto session = engine::refCast<GameSession>(ViewsLoader::getInstance().createView(mode->viewID, mode->skinID));
    if (session) {
        logic.release(); // the session's by now
        session->setAnchorPoint({0.5f, 0.5f});
        session->setPosition(getContentSize().toVec() / 2);
        session->setup(scene, mode);
    } else {
        sessionFactory_->setGameSessionLogic(nullptr);
    }
    phases().onAfterOpeningSessionCreated();
    return session;
}

// The first frames of a heavy scene stutter; they pass in the dark.
void GameScene::runPerformanceStabilizerDelay() {
    if (state_ == OpeningState::Settling) stabilizer_ = {.smoothSeconds = smoothFrame, .slowSeconds = 5};
}

void GameScene::update(float seconds) {
    BaseScene::update(seconds);
    if (!stabilizer_) return;
    float& left = seconds < smoothFrame ? stabilizer_->smoothSeconds : stabilizer_->slowSeconds;
    left -= seconds;
    if (left <= 0) performanceStabilizerDelayFinish();
}

void GameScene::performanceStabilizerDelayFinish() {
    stabilizer_ = std::nullopt;
    state_ = OpeningState::FadingIn;
    onNewSessionStartOpen(session_ ? session_->getSessionLogic() : nullptr);
    phases().onStartFadeOut();
    tellTransitionLogics(&TransitionLogicBase::onTransitionFadeOutStart);

    const auto reveal = [this] {
        notifySceneOpen();
        GuiManager::getInstance().animateSceneAppearance(sceneType_);
        GuiManager::getInstance().closeOpenSavedWindows();
        hideSceneBlackout(sceneFadeTime());
    };
    runOpeningStep(engine::sequence(engine::delay(0.1), engine::call(reveal), engine::delay(sceneFadeTime()),
                                    engine::call([this] { onOpeningNewSessionFinish(); })));
}

void GameScene::notifySceneOpen() {
    if (sessionFactory_) sessionFactory_->onSceneOpen();
}

void GameScene::onOpeningNewSessionFinish() {
    phases().onFinishFadeOut();
    tellTransitionLogics(&TransitionLogicBase::onTransitionFadeOutFinish);
    removeTransitionLogics();
    state_ = OpeningState::Idle;
    if (const auto next = std::exchange(waiting_, std::nullopt)) openSessionScene(next->sceneID, next->modeID, next->animated);
}

// --- The focus

void GameScene::onBeforeLostFocus() {
    if (sessionFactory_) sessionFactory_->onBeforeLostFocus();
    lockTouches();
}

void GameScene::onLostFocus() {
    if (sessionFactory_) sessionFactory_->onLostFocus();
}

void GameScene::onGainFocus() {
    if (sessionFactory_) sessionFactory_->onGainFocus();
}

void GameScene::onAfterGainFocus() {
    if (sessionFactory_) sessionFactory_->onAfterGainFocus();
    unlockTouches();
}

// --- Trouble with the server

std::string GameScene::getErrorViewSkin(eServerSessionError error) {
    constexpr const char* skins[] = {"UNKNOWN", "ERROR_VERSION", "GAME_ROLLBACK", "NO_CONNECTION", "OTHER_DEVICE",
                                     "PLAYER_BANNED", "SERVER_MAINTENANCE", "DEFAULT", "DEEP_LINK", "TIMEOUT"};
    return static_cast<size_t>(error) < std::size(skins) ? skins[error] : "DEFAULT";
}

void GameScene::onShowError(eServerSessionError error, const std::string&, unsigned code) {
    error_ = {error, code};
    showErrorPopup();
}

// Only over a session: between two it waits for the next.
void GameScene::showErrorPopup() {
    removeErrorPopup();
    if (!error_ || !session_) return;
    const auto [error, code] = *error_;
    if (const auto popup = ViewsLoader::getInstance().createView("WND_ERROR_POPUP", getErrorViewSkin(error))) {
        if (auto* question = NodeHelper::getChild<engine::LabelProtocol>("background|lbl_question", popup.get()))
            question->setString(BStringManager::fillText(question->getString(), {std::to_string(code)}));
        popup->setName(errorPopupName);
        addCentred(popup, ErrorLayer);
    }
    session_->addUniqueTouchLock(errorLock);
    keysLocker_.addUniqueLock(errorLock); // the session's own lock frees the back key while something pauses the session
    IMainSessionGui* hud = mainGui();
    if (!hud) return;
    if (sceneType_ == ST_MINIGAME) hud->pauseCurrentSession(errorLock); // a race would be lost
    if (MemorySessionTimer* timer = hud->getMemoryTimer()) timer->setHeldByError(true);
    hud->cancelInventoryItemDragging();
    hud->addGuiElementUniqueLock(MGE_BAR_INVENTORY, errorLock);
    hud->pauseAutoPlay();
}

void GameScene::removeErrorPopup() {
    if (Node* popup = getChildByName(errorPopupName)) popup->removeFromParent();
}

void GameScene::onHideError() {
    error_ = std::nullopt;
    removeErrorPopup();
    if (session_) session_->delUniqueTouchLock(errorLock);
    keysLocker_.delUniqueLock(errorLock);
    IMainSessionGui* hud = mainGui();
    if (!hud) return;
    hud->resumeCurrentSession(errorLock);
    hud->delGuiElementUniqueLock(MGE_BAR_INVENTORY, errorLock);
    hud->resumeAutoPlay();
    if (MemorySessionTimer* timer = hud->getMemoryTimer()) timer->setHeldByError(false);
}
