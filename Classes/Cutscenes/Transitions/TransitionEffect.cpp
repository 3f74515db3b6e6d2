#include "Classes/Cutscenes/Transitions/TransitionEffect.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Protocols.h"

using engine::Node;

namespace {

constexpr int frozenLevels = 10;

const SessionView<TransitionEffect> transitionEffect{ViewKey::RootName, "TRANSITION_EFFECT"};

} // namespace

TransitionEffect::TransitionEffect() : AudioProvider(AudioManager::getInstance()) {
    StoryLine::getInstance().pushDistributeSPHandlerToChain(this);
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->addMainGuiListener(this);
}

TransitionEffect::~TransitionEffect() {
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->delMainGuiListener(this);
    StoryLine::getInstance().removeDistributeSPHandlerFromChain(this);
}

void TransitionEffect::runTransitionEffect(const sTransitionEffectInfo& info) {
    const engine::RefPtr<Node> alive(this);
    info_ = info;
    const sTransitionEffectInfo::sSwitchValue next = info_.switchValues.empty() ? sTransitionEffectInfo::sSwitchValue() : info_.switchValues.front();
    setHeaderLabels("big_header", info_.labelDayOfWeek, next.labelDayOfWeek);
    setHeaderLabels("mid_header", info_.labelTimesOfDay, next.labelTimesOfDay);
    if (hasClock()) setUpClock();
    else setLabelText("centered_header|clipper|current", BGameManager::getInstance()->getStringManager()->getString(info_.labelTimeText));
    if (!info_.startSound.empty()) cacheSpecSound(SSG_TRANSITIONS, info_.startSound);

    fadeIn();
    if (GuiManager::getInstance().isAskingToQuit()) onQuitGameWindowStartOpening();
    StoryLine::getInstance().notifyStoryPointReached(info_.id + "@START");
    StoryLine::getInstance().notifyStoryPointReached(info_.id + "@END");
}

void TransitionEffect::fadeIn() {
    const auto onCovered = [this] { noticeAfter(info_.delayBeforeAnimation, "delay_before_animation"); };
    if (info_.delayBeforeSound != 0) runAction(engine::sequence(engine::delay(info_.delayBeforeSound), engine::call([this] { playStartSound(); })));
    Node* background = getChildByName("background");
    if (!background) return onCovered();
    background->setOpacity(0);
    background->runAction(engine::sequence(engine::fadeIn(info_.fadeInTime), engine::call(onCovered)));
}

void TransitionEffect::onNodeExtActionTrackCompleted(NodeExt* extension, const std::string& track) {
    auto* node = dynamic_cast<Node*>(extension);
    if (!node) return;
    node->clearNodeExtListener();
    // Whoever hears of the card may remove it.
    const engine::RefPtr<Node> alive(this);
    onStep(node == this ? std::string() : node->getName(), track);
}

void TransitionEffect::onStep(const std::string& header, const std::string& step) {
    const auto tell = [this](auto event) {
        if (effectListener_) (effectListener_->*event)(info_.id);
    };
    if (step == "delay_before_animation") {
        playHeaderTrack(hasClock() ? "big_header" : "centered_header", "show");
        if (info_.delayBeforeSound == 0) playStartSound();
    } else if (step == "show" && header == "big_header") {
        playHeaderTrack("mid_header", "show");
    } else if (step == "show" && header == "mid_header") {
        playHeaderTrack("small_header", "show");
    } else if (step == "show") {
        tell(&TransitionEffectListener::onTransitionEffectShowFinish);
        if (hasClock()) rollClock();
        else noticeAfter(info_.delayAfterAnimation, "delay_after_animation");
    } else if (step == "increase_time") {
        noticeAfter(info_.delayAfterAnimation, "delay_after_animation");
    } else if (step == "delay_after_animation" && hasClock()) {
        tell(&TransitionEffectListener::onTransitionEffectHideBegin);
        for (const char* hidden : {"big_header", "mid_header", "small_header"}) playHeaderTrack(hidden, "hide");
        fadeOut();
    } else if (step == "delay_after_animation") {
        playHeaderTrack("centered_header", "hide");
    } else if (step == "hide" && header == "centered_header") {
        tell(&TransitionEffectListener::onTransitionEffectHideBegin);
        fadeOut();
        noticeAfter(info_.fadeOutTime, "faded_out");
    } else if (step == "faded_out" || (step == "hide" && header == "small_header")) {
        distributeStoryPoint(info_.id + "@END");
        tell(&TransitionEffectListener::onTransitionEffectFinish);
    }
}

void TransitionEffect::fadeOut() {
    if (Node* background = getChildByName("background")) background->runAction(engine::fadeOut(info_.fadeOutTime));
}

void TransitionEffect::playHeaderTrack(const std::string& header, const std::string& track) {
    Node* node = getChildByName(header);
    if (node && BGameManager::getInstance()->getBGDManager()->playActionTrack(node, track)) return node->setNodeExtListener(this);
    runAction(engine::call([this, header, track] {
        const engine::RefPtr<Node> alive(this);
        onStep(header, track);
    }));
}

void TransitionEffect::noticeAfter(float seconds, const std::string& notice) {
    runAction(engine::sequence(engine::delay(seconds), engine::call([this, notice] { onNodeExtActionTrackCompleted(this, notice); })));
}

void TransitionEffect::setLabelText(const std::string& path, const std::string& text) {
    if (auto* label = NodeHelper::getChild<engine::LabelProtocol>(path, this)) label->setString(text);
}

void TransitionEffect::setHeaderLabels(const std::string& header, const std::string& currentID, const std::string& nextID) {
    const BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    setLabelText(header + "|clipper|convar|current", strings.getString(currentID));
    setLabelText(header + "|clipper|convar|next", strings.getString(nextID));
}

void TransitionEffect::playStartSound() {
    if (!info_.startSound.empty()) playSpecSound(SSG_TRANSITIONS, info_.startSound);
}

void TransitionEffect::onQuitGameWindowStartOpening() {
    pause();
    SceneHelper::recursiveApplyFuncForNodes(this, &Node::pause, frozenLevels);
    pauseAllSounds();
}

void TransitionEffect::onQuitGameWindowStartClosing() {
    resume();
    SceneHelper::recursiveApplyFuncForNodes(this, &Node::resume, frozenLevels);
    resumeAllSounds();
}
