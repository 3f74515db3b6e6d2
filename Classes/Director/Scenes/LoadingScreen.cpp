#include "Classes/Director/Scenes/LoadingScreen.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/Windows/ErrorPopupWindow.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Server/ServerCommunicator.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Protocols.h"
#include "engine/scene/Stage.h"

#include <climits>

using engine::Node;

namespace {

constexpr const char* soundGroup = "LOADING";
constexpr const char* errorPopupID = "WND_ERROR_POPUP";

// What the screen waits for, by name.
constexpr const char* afterTap = "after_tap";
constexpr const char* popupTurn = "popup_turn";
constexpr const char* errorEnd = "error_end";

BGDManager& descriptions() { return *BGameManager::getInstance()->getBGDManager(); }

void fadeFromBlack(Node* blackout) {
    if (!blackout) return;
    blackout->stopAllActions();
    blackout->setOpacity(255);
    blackout->runAction(engine::fadeOut(1));
}

const SessionView<LoadingScreen> loadingScreenView{ViewKey::RootName, "LOADING_SCREEN"};

} // namespace

LoadingScreen::LoadingScreen() : ServerErrorViewer(6), AudioProvider(AudioManager::getInstance()) { cacheCasualSoundGroup(soundGroup); }

LoadingScreen::~LoadingScreen() {
    errorPopup_ = nullptr;
    GameDirector::getInstance().delErrorViewer(this);
    stopLoadingScreenCollage();
    GameScene::runActiveMusicTrigger();
}

void LoadingScreen::onNodeSetup() {
    UIAdaptiveView::onNodeSetup();
    const int type = PlayerProfile::getInstance().getCurrentLoadingScreenTypeLocal();
    if (type == LST_STORY) setupFirstStoryLoading();
    if (type == LST_EXPLORATION) setupFirstExplorationLoading();

    descriptions().playActionTrack(getChildByName("loadingbar"), "loading");
    descriptions().playActionTrack(getChildByName("progress_label"), "blink");
    descriptions().playActionTrack(getChildByName("continued_label"), "show");
    setSpinerVisible(true);
    setNarrativeFinishTextVisible(false);
    setTapState(TapState::Idle);
    setCascadeOpacity(true);
    loadViewer_.setProgressNode(getChildByName("dlc_progress"));
    loadViewer_.addDlcLoadViewerListener(this);
    GameDirector::getInstance().addErrorViewer(this);
    fadeFromBlack(getChildByName("blackout"));
}

// --- The picture

void LoadingScreen::setupFirstStoryLoading() {
    if (Node* picture = createLoadingScreenNode("screen_story_1", false)) {
        if (Node* lightning = picture->getChildByName("backgroung_lightning")) {
            lightning->setNodeExtListener(this);
            descriptions().playActionTrack(lightning, "light");
        }
        runLoadingScreenCollage("LOOP_MT");
    }
    createLoadingScreenNode("ui_right_story_1", true);
}

void LoadingScreen::setupFirstExplorationLoading() {
    if (Node* picture = createLoadingScreenNode("screen_exploration_1", false)) {
        if ((explorationAnimation_ = NodeHelper::getChild<BSpineAnimation>("anim_exp", picture))) {
            explorationAnimation_->setBSpineAnimationListener(this);
            explorationAnimation_->playTrack("action_1", SLM_ONCE);
        }
        runLoadingScreenCollage("LOOP_EXP_LOADING");
    }
    createLoadingScreenNode("ui_right_exploration_1", true);
}

Node* LoadingScreen::createLoadingScreenNode(const std::string& name, bool adapt) {
    const sBGDNodeInfo* info = descriptions().getNodeInfo("LOADING_SCREEN", name, GuiManager::getUISkinAdaptive());
    const auto node = info ? SceneHelper::createNodeWithInfo(*info, this) : nullptr;
    if (node) node->setVisible(true);
    if (node && adapt) adaptChildren(this);
    return getChildByName(name); // adapting may have taken it apart
}

void LoadingScreen::onNodeExtCallStrAction(engine::NodeExt*, const std::string& action) {
    if (action == "THUNDER_1" || action == "THUNDER_2") playCasualSound(soundGroup, action);
}

void LoadingScreen::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    if (track != "action_1" || !explorationAnimation_) return;
    explorationAnimation_->setBSpineAnimationListener(nullptr);
    explorationAnimation_->playTrack("idle_1", SLM_LOOP);
}

void LoadingScreen::showChild(const std::string& name, bool visible) {
    if (Node* child = getChildByName(name)) child->setVisible(visible);
}

void LoadingScreen::setSpinerVisible(bool wanted) {
    spinnerWanted_ = wanted;
    showChild("loadingbar", wanted && !errorShown_);
}

void LoadingScreen::setNarrativeFinishTextVisible(bool wanted) {
    narrativeTextWanted_ = wanted;
    showChild("continued_label", wanted && !errorShown_);
}

void LoadingScreen::hideScreen() { runAction(engine::sequence(engine::fadeOut(0.2), engine::removeSelf())); }

void LoadingScreen::onDLCLoadViewDlcGroupsFinishloading() {
    if (std::exchange(removeAfterLoad_, false)) hideScreen();
}

// --- The prompt

void LoadingScreen::setTapState(TapState state) {
    tapState_ = state;
    showChild("progress_label", isWaitingForTap());
    engine::EventDispatcher& events = engine::Stage::get().events();
    events.remove(std::exchange(tapListener_, nullptr).get());
    if (!isWaitingForTap()) return;

    tapListener_ = engine::TouchListener::create();
    tapListener_->setSwallowing(true);
    tapListener_->onBegan = [this](engine::Touch&, engine::Event&) {
        anyTapReceived();
        return true;
    };
    events.add(tapListener_, *this);
}

void LoadingScreen::runTapToContinueLogic() { setTapState(errorShown_ ? TapState::PausedByError : TapState::Waiting); }

void LoadingScreen::stopTapToContinueLogic() {
    setTapState(TapState::Idle);
    if (!isScheduled(afterTap)) return;
    unschedule(afterTap);
    fadeFromBlack(getChildByName("blackout"));
}

void LoadingScreen::pauseTapToContinueLogic() {
    if (tapState_ == TapState::Waiting) setTapState(TapState::PausedByError);
}

void LoadingScreen::resumeTapToContinueLogic() {
    if (tapState_ == TapState::PausedByError) runTapToContinueLogic();
}

void LoadingScreen::anyTapReceived() {
    constexpr double fadeTime = 0.5;
    setTapState(TapState::Idle);
    GameDirector::getInstance().onAfterGainFocus();
    if (!listener_) return;
    if (Node* blackout = getChildByName("blackout")) {
        blackout->stopAllActions();
        blackout->runAction(engine::fadeIn(fadeTime));
    }
    scheduleOnce(afterTap, fadeTime, [this](float) {
        const engine::RefPtr<Node> alive(this);
        listener_->onLoadingScreenAnyTapLogicFinish();
    });
}

// --- Trouble with the server

std::string LoadingScreen::getErrorStrByError(eServerSessionError error, unsigned code) {
    static const std::map<eServerSessionError, std::string> keys = {
        {SSE_UNKNOWN, "TT_QUESTION_ERROR_UNKNOWN"},
        {SSE_FORCED_UPDATE, "TT_QUESTION_ERROR_GAME_VERSION"},
        {SSE_PROGRESS_ROLLED_BACK, "TT_QUESTION_ERROR_GAME_ROLLBACK"},
        {SSE_NO_CONNECTION, "TT_QUESTION_ERROR_NO_CONNECTION"},
        {SSE_ACTIVE_ON_OTHER_DEVICE, "TT_QUESTION_ERROR_OTHER_DEVICE"},
        {SSE_BANNED, "TT_QUESTION_ERROR_BANNED"},
        {SSE_MAINTENANCE, "TT_QUESTION_ERROR_MAINTENANCE"},
        {SSE_TIME_OUT, "TT_QUESTION_ERROR_TIMEOUT"},
    };
    if (!keys.contains(error)) return {};
    return BStringManager::fillText(BGameManager::getInstance()->getStringManager()->getString(keys.at(error)), {std::to_string(code)});
}

void LoadingScreen::onShowError(eServerSessionError error, const std::string&, unsigned code) {
    unschedule(errorEnd);
    setErrorShown(true);
    pauseTapToContinueLogic();

    const bool hasPopup = error == SSE_MAINTENANCE || error == SSE_TIME_OUT;
    if (hasPopup) showServerNotRespondErrorPopup();
    else closeErrorPopup();
    showChild("error_lbl", !hasPopup);
    showChild("error_icon", !hasPopup);
    for (const char* path : {"error_lbl", "error_lbl|shadow"})
        if (auto* label = NodeHelper::getChild<engine::LabelProtocol>(path, this)) label->setString(getErrorStrByError(error, code));
}

void LoadingScreen::onHideError() {
    // The next trouble has begun already, and nobody need tell of its end.
    ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator();
    if (server && server->isErrorExist()) return scheduleOnce(errorEnd, 1, [this](float) { onHideError(); });

    setErrorShown(false);
    showChild("error_lbl", false);
    showChild("error_icon", false);
    scheduleOnce(errorEnd, closeErrorPopup(), [this](float) { resumeTapToContinueLogic(); });
}

void LoadingScreen::setErrorShown(bool shown) {
    errorShown_ = shown;
    setSpinerVisible(spinnerWanted_);
    setNarrativeFinishTextVisible(narrativeTextWanted_);
}

void LoadingScreen::showServerNotRespondErrorPopup() {
    if (errorPopup_) return;
    if (GameDirector::getInstance().isLoadingViews()) return scheduleOnce(popupTurn, 0.1, [this](float) { showServerNotRespondErrorPopup(); });

    DataManager& data = DataManager::getInstance();
    if (!data.getWindowInfo(errorPopupID)) data.loadSingleWindowInfo("data/windows/wnd_error_popup.json");
    ViewsLoader::getInstance().loadCustomView(errorPopupID);
    const sWindowInfo* info = data.getWindowInfo(errorPopupID);
    sBGDViewInfo* view = descriptions().getViewInfo(errorPopupID);
    const auto popup = info && view ? GuiClasses::construct<ErrorPopupWindow>(*info) : nullptr;
    if (!popup) return;

    cacheSpecSound(SSG_GUI, "GUI_TAP");
    addChild(popup, INT_MAX);
    descriptions().getFactory()->setupNodeInstanceFromInfo(popup.get(), view->nodeInfo, "SERVER_NOT_RESPOND");
    popup->setAnchorPoint({0.5f, 0.5f});
    popup->setPosition(getContentSize().toVec() / 2);
    popup->setCascadeOpacity(true);
    popup->open({});
    errorPopup_ = popup;
}

float LoadingScreen::closeErrorPopup() {
    unschedule(popupTurn);
    ErrorPopupWindow* popup = std::exchange(errorPopup_, nullptr).get();
    if (!popup) return 0;
    popup->stopAllActions(); // it may still be opening
    popup->close({});
    popup->runAction(engine::sequence(engine::delay(popup->getCloseTime()), engine::removeSelf()));
    return popup->getCloseTime();
}
