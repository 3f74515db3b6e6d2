#include "Classes/Cutscenes/CSPlayer.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Cutscenes/CSResourcesPreloader.h"
#include "Classes/Cutscenes/Nodes/QVCSPage.h"
#include "Classes/Cutscenes/Nodes/QVCSParams.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogHistory.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Nodes/Animations/QVRandomActionsController.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Text.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"

#include <cfloat>

using engine::Node;
using engine::RefPtr;

namespace {

// Pages are drawn for 16:9, and shrink to the width of a 4:3 screen.
constexpr float narrowScreenScale = 0.74963397f;
constexpr int pausedLevels = 10;

const SessionNode<CSPlayer> cutscenePlayer{"CUTSCENE"};

RefPtr<Node> blackBackground() {
    const auto background = engine::Layout::create();
    background->setName("background");
    background->setBackground(engine::Layout::Background::Solid);
    background->setBackgroundColor({0, 0, 0});
    background->setContentSize(engine::Stage::get().screen().getDesignSize() * 4);
    background->setAnchorPoint({0.5f, 0.5f});
    background->setRelativePosition({0.5f, 0.5f});
    return background;
}

} // namespace

CSPlayer::CSPlayer() : AudioProvider(AudioManager::getInstance()) {
    StoryLine::getInstance().pushDistributeSPHandlerToChain(this);
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->addMainGuiListener(this);
}

CSPlayer::~CSPlayer() {
    playerListeners_.each([this](CSPlayerListener& listener) { listener.onCSDestroyed(getName()); });
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) {
        hud->delMainGuiListener(this);
        hud->onCSDestroyed(getName());
    }
    setResLoader(nullptr);
    StoryLine::getInstance().removeDistributeSPHandlerFromChain(this);
}

void CSPlayer::onNodeSetup() {
    applyParams();
    sendMetric(eMetricType::CS_START);
    setVisible(false);
    preparePagesConstructInfo();
    createPlayerUI();
    addChild(blackBackground());
    if (!GameDirector::getInstance().getAdaptiveScreenRatio()) setScale(narrowScreenScale);
    mainRAC_ = NodeHelper::getChild<QVRandomActionsController>("main_rac", this);
}

void CSPlayer::applyParams() {
    params_ = NodeHelper::getChild<QVCSParams>("params", this);
    if (!params_) return;
    casualGroupID_ = params_->getCasualGroupID();
    if (!casualGroupID_.empty()) cacheCasualSoundGroup(casualGroupID_);
    for (const std::string& ambient : engine::split(params_->getAmbientsForCache(), '|'))
        if (!ambient.empty()) cacheAmbient(ambient);
    episodeID_ = params_->getComicEpisodeID();
    if (episodeID_.empty()) episodeID_ = PlayerProfile::getInstance().getCurrentChapterID();
}

void CSPlayer::setParent(Node* parent) {
    BGDView::setParent(parent);
    if (!parent) return;
    setAnchorPoint({0.5f, 0.5f});
    setPosition(parent->getContentSize().toVec() / 2);
}

void CSPlayer::setEaseInEnable(bool enabled) {
    easeIn_ = enabled;
    if (!enabled) setVisible(true);
}

void CSPlayer::setEaseOutDuration(float seconds) {
    if (seconds > FLT_EPSILON) easeOutDuration_ = seconds;
}

void CSPlayer::setResLoader(CSResourcesPreloader* preloader) {
    if (preloader_) preloader_->delCSResourcesPreloaderListener(this);
    preloader_ = preloader;
    if (preloader_) preloader_->addCSResourcesPreloaderListener(this);
}

void CSPlayer::onCSResourcesPreloaderDestructed() { preloader_ = nullptr; }

bool CSPlayer::needToReplaceAmbience() const { return params_ && params_->getReplaceAmbiance(); }

std::string CSPlayer::getCSBranchID() const { return params_ && !params_->getComicBranchID().empty() ? params_->getComicBranchID() : "SINGLE"; }

// --- The beginning

void CSPlayer::run(CSResourcesPreloader* preloader) {
    const RefPtr<CSPlayer> alive(this);
    setResLoader(preloader);
    tell(&CSPlayerListener::onCSStarted);
    runPlayerShowAnimation();
    if (GuiManager::getInstance().isAskingToQuit()) onQuitGameWindowStartOpening();
}

void CSPlayer::runPlayerShowAnimation() {
    if (state_ != State::Created) return;
    state_ = State::Opening;
    playTransitionSound(&QVCSParams::getStartSoundID);
    setVisible(true);
    if (easeIn_) {
        setCascadeOpacity(true);
        setOpacity(0);
        runAction(engine::fadeIn(fadeTime));
    }
    after((easeIn_ ? fadeTime : 0) + DataManager::getInstance().getGameMainInfo().delayBeforeCsStart, [this] {
        if (state_ == State::Opening) showNextPage();
    });
}

// --- The end

void CSPlayer::skip() {
    if (state_ == State::Skipping || state_ == State::Hiding) return;
    state_ = State::Skipping;
    skipShown_ = false;
    stopAllActionsByTag(TAG_AUTO_PLAY);
    sendMetric(eMetricType::CS_SKIP);

    double longest = 0;
    while (Node* frame = getNextFrame()) {
        const auto* show = dynamic_cast<engine::FiniteTimeAction*>(BGameManager::getInstance()->getBGDManager()->playActionTrack(frame, "show"));
        if (!show) frame->setVisible(true);
        else if (show->getDuration() < engine::FiniteTimeAction::endless) longest = std::max(longest, show->getDuration());
    }
    after(static_cast<float>(longest), [this] { runPageHideAnimation(); });
}

void CSPlayer::runPageHideAnimation() {
    state_ = State::Hiding;
    stopAllActionsByTag(TAG_AUTO_PLAY);
    if (activeButton_ && activeButton_->isVisible()) {
        activeButton_->stopAllActions();
        activeButton_->runAction(engine::fadeOut(fadeTime));
    }
    if (!page_.node) return runPlayerHideAnimation();
    // Not a tint: what lies on something with a colour of its own wouldn't take that.
    const auto darkness = blackBackground();
    darkness->setOpacity(0);
    addChild(darkness, page_.node->getLocalZ());
    darkness->runAction(engine::sequence(engine::fadeIn(fadeTime), engine::call([this] {
        page_.node->setVisible(false);
        runPlayerHideAnimation();
    }), engine::removeSelf()));
}

void CSPlayer::runPlayerHideAnimation() {
    const RefPtr<CSPlayer> alive(this);
    DialogHistory::getInstance().notifyCSEnded(getName());
    tell(&CSPlayerListener::onCSFinishShowLastPage);
    if (easeOut_) fadeOutSounds();
    BGameManager::getInstance()->getBGDManager()->playActionTrack(this, "last_sound");
    if (fadeOutSoundMode_ == FOSM_ON_HIDE_START) playFadeOutTransitionSound();
    if (!easeOut_) return onPlayerHideAnimationFinish();
    setCascadeOpacity(true);
    runAction(engine::sequence(engine::fadeOut(easeOutDuration_), engine::call([this] { onPlayerHideAnimationFinish(); })));
}

void CSPlayer::onPlayerHideAnimationFinish() {
    // Whoever hears of the end may open the next scene at once, and remove the player with the old one.
    const RefPtr<CSPlayer> alive(this);
    sendMetric(eMetricType::CS_END);
    setVisible(false);
    tell(&CSPlayerListener::onCSEnded);

    if (params_ && params_->getStopCollageOnCSEnd()) stopMusicCollage();
    for (const CSSoundTrack& track : std::exchange(soundTracks_, {})) stopSound(track.getSoundID());
    stopAllActiveVO();
    if (fadeOutSoundMode_ == FOSM_ON_HIDE_FINISH) playFadeOutTransitionSound();
    dropPage();
    removeFromParent();
}

void CSPlayer::playFadeOutTransitionSound() {
    playTransitionSound(&QVCSParams::getFinishSoundID);
    distributeStoryPoint(endTransitionPoint());
}

// --- Under the question whether to quit, the page stands still

void CSPlayer::onQuitGameWindowStartOpening() {
    pause();
    SceneHelper::recursiveApplyFuncForNodes(this, &Node::pause, pausedLevels);
    pauseAllSounds();
}

void CSPlayer::onQuitGameWindowStartClosing() {
    resume();
    SceneHelper::recursiveApplyFuncForNodes(this, &Node::resume, pausedLevels);
    resumeAllSounds();
}

// --- Shared steps

void CSPlayer::tell(void (CSPlayerListener::*event)(const std::string&)) {
    playerListeners_.each([&](CSPlayerListener& listener) { (listener.*event)(getName()); });
}

void CSPlayer::sendMetric(eMetricType type, BValue::Map parameters) const {
    parameters.insert({{"cs_id", getName()}, {"cs_branch_id", getCSBranchID()}, {"cs_episode_id", episodeID_}});
    MetricEventsManager::getInstance().reportEvent(type, parameters);
}

bool CSPlayer::playNodeActionTrack(Node* node, const std::string& track, eActionTag tag) {
    engine::Action* action = node ? BGameManager::getInstance()->getBGDManager()->playActionTrack(node, track) : nullptr;
    if (!action) return false;
    action->setTag(tag);
    node->setNodeExtListener(this);
    return true;
}

void CSPlayer::after(float seconds, std::function<void()> step, int tag) {
    runAction(engine::sequence(engine::delay(seconds), engine::call(std::move(step))))->setTag(tag);
}

void CSPlayer::onNodeExtActionTrackCompleted(NodeExt* extension, const std::string& track) {
    auto* node = dynamic_cast<Node*>(extension);
    if (!node) return;
    if (track == "show" && node == getCurrentFrame()) onFrameFinishShowed();
    else if (track == "show_anim" && node == getCurrentBubble()) onBubbleShowAnimEnded();
    else if (track == "show_delay") showNextBubble();
    else if (track == "button_to_normal") onButtonReleased(node);
}

void CSPlayer::onNodeExtCallStrAction(NodeExt*, const std::string& text) {
    if (text == "skip_lock") skipShown_ = pressedInside_ = false;
    else if (text == "clicks_lock" || text == "clicks_unlock") clicksLocked_ = text == "clicks_lock";
    else if (text == "hold_enable" || text == "hold_disable") holdEnabled_ = text == "hold_enable";
    else if (text == "new_frame_start" && state_ == State::FrameDone && !DataManager::getInstance().getComicsAutoPlayEnable()) showNextFrame();
}
