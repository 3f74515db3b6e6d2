/*
 * Takes the player through the frames of a page and the bubbles of each frame, by taps, voices or
 * auto-play. The current frame and bubble are the fronts of their queues and leave them only when
 * the player moves on. A frame goes from ShowingFrame to BubbleDue, then alternates with
 * ShowingBubble until it is FrameDone, and the next frame or page follows. Timers, voices and taps
 * all end in the same few methods, which check state_ because a call may come too late.
 */
#include "Classes/Cutscenes/CSPlayer.h"

#include "Classes/Cutscenes/Nodes/QVCSBubble.h"
#include "Classes/Cutscenes/Nodes/QVCSFrameParams.h"
#include "Classes/Cutscenes/Nodes/QVCSPage.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Metrics/MetricType.h"
#include "Classes/Nodes/Animations/QVRandomActionsController.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

#include <cmath>

using engine::Node;

namespace {

// The player's setting.
bool isAutoPlayOn() { return DataManager::getInstance().getComicsAutoPlayEnable(); }

// Windows hold it up.
bool isAutoPlayRunning() {
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    return hud && hud->isAutoPlayEnabled();
}

// Builds the track just to measure it, without running it. A missing track counts as 0, and a
// longer one than endless is cut to that.
float durationOfTrack(Node* node, const std::string& track) {
    const auto action = engine::refCast<engine::FiniteTimeAction>(BGameManager::getInstance()->getBGDManager()->createActionTrack(node, track));
    return action ? static_cast<float>(std::min(action->getDuration(), engine::FiniteTimeAction::endless)) : 0;
}

} // namespace

// --- Frames

Node* CSPlayer::getCurrentFrame() const { return page_.frames.empty() ? nullptr : page_.frames.front().node.get(); }

QVCSFrameParams* CSPlayer::getCurrentFrameParams() const { return NodeHelper::getChild<QVCSFrameParams>("params", getCurrentFrame()); }

Node* CSPlayer::getNextFrame() {
    if (!page_.frames.empty()) page_.frames.pop_front();
    return getCurrentFrame();
}

void CSPlayer::showFrame(Node& frame) {
    state_ = State::ShowingFrame;
    stopAllActionsByTag(TAG_BUBBLE_DELAY);
    // Has to come before updateFrameCounter, since getAutoPlayDelay looks for the voice of
    // frameCounter_ + 1.
    if (isAutoPlayOn()) setCSAutoPlayDelay(getAutoPlayDelay());
    // Sent before the frame's own sound track starts, so that it reaches only the tracks of what
    // came earlier.
    sendStopSoundMarkerToAllTracks(CSSSM_FRAME);
    BGameManager::getInstance()->getBGDManager()->playActionTrack(&frame, "sound");
    updateFrameCounter();
    processCurrentMainRACAction();
    // Without a "show" track the frame is simply switched on and counts as shown at once.
    if (playNodeActionTrack(&frame, "show", TAG_TRACK)) return;
    frame.setVisible(true);
    onFrameFinishShowed();
}

// From 4, AUTO goes to 5, and BY_FRAME_ID with the ID 9 goes to 9. The remaining type counts only
// while auto-play runs.
void CSPlayer::updateFrameCounter() {
    const QVCSFrameParams* params = getCurrentFrameParams();
    const auto type = params ? params->getFrameCounterUpdateType() : QVCSFrameParams::AUTO;
    if (type == QVCSFrameParams::BY_FRAME_ID) frameCounter_ = params->getFrameID();
    else if (type == QVCSFrameParams::AUTO || isAutoPlayRunning()) ++frameCounter_;
}

void CSPlayer::processCurrentMainRACAction() {
    const QVCSFrameParams* params = getCurrentFrameParams();
    if (!params || !mainRAC_) return;
    if (params->getMainRACAction() == QVCSFrameParams::RESUME) mainRAC_->resumeRandomActionsLogic();
    if (params->getMainRACAction() == QVCSFrameParams::STOP) mainRAC_->stopRandomActionsLogic();
    if (!params->getMainRACActionNodeName().empty()) mainRAC_->setFixedActionNode(params->getMainRACActionNodeName());
}

void CSPlayer::onFrameFinishShowed() {
    // Ignores an end that comes when the player has already moved on.
    if (state_ != State::ShowingFrame) return;
    Node* frame = getCurrentFrame();
    if (Node* languages = frame->getChildByName("languages")) {
        const LanguageType language = BGameManager::getInstance()->getStringManager()->getLanguageType();
        playNodeActionTrack(languages, BStringManager::getLanguageCodeFromLanguageType(language), TAG_TRACK);
    } else {
        playNodeActionTrack(frame, "action", TAG_TRACK);
    }

    // Set before showNextBubble, which brings a bubble only when one is due. If there is a delay,
    // a tap may call showNextBubble earlier and cancels the timer by its tag.
    state_ = State::BubbleDue;
    const QVCSFrameParams* params = getCurrentFrameParams();
    if (params && params->isUseFirstBubbleDelay()) after(params->getFirstBubbleDelay(), [this] { showNextBubble(); }, TAG_BUBBLE_DELAY);
    else showNextBubble();
    chooseActiveButton();
}

void CSPlayer::showNextFrame() {
    if (Node* frame = getNextFrame()) return showFrame(*frame);
    // Taps on the old page don't count towards bringing out the skip button on the next.
    tapTimes_.clear();
    showNextPage();
}

void CSPlayer::sendFrameContinueMetric() const {
    const QVCSFrameParams* params = getCurrentFrameParams();
    if (!params || params->isSendMetricsEnabled()) sendMetric(eMetricType::CS_CONTINUE, {{"frame_id", frameCounter_}});
}

// --- Bubbles

Node* CSPlayer::getCurrentBubble() const {
    return page_.frames.empty() || page_.frames.front().bubbles.empty() ? nullptr : page_.frames.front().bubbles.front().get();
}

// The bubble on show stays in the queue until switchBubble, so a size of 1 means that it is the
// last. With none left this is false.
bool CSPlayer::isLastBubble() const { return !page_.frames.empty() && page_.frames.front().bubbles.size() == 1; }

// What a tap does: it brings the bubble that is due, completes the one that is appearing, or goes on.
void CSPlayer::showNextBubble() {
    if (!isFrameShown()) return;
    stopAllActionsByTag(TAG_BUBBLE_DELAY);
    auto* bubble = dynamic_cast<QVCSBubble*>(getCurrentBubble());
    if (!bubble) {
        // A frame that never had bubbles comes here as BubbleDue: the first call only marks it
        // done, and the next one goes on. After a last bubble switchBubble has already set
        // FrameDone, so a single call is enough.
        if (std::exchange(state_, State::FrameDone) != State::FrameDone) return;
        sendFrameContinueMetric();
        return showNextFrame();
    }
    if (state_ == State::BubbleDue) return showBubble(*bubble);
    if (bubbleShown_) return switchBubble();
    // The stopped animation won't reach its end any more, so its result is set by hand and its end
    // is reported here.
    bubble->stopAllActionsByTag(TAG_BUBBLE_SHOW);
    bubble->setVisible(true);
    bubble->setOpacity(255);
    onBubbleShowAnimEnded();
}

void CSPlayer::showBubble(QVCSBubble& bubble) {
    state_ = State::ShowingBubble;
    bubbleShown_ = false;
    bubbleHasOwnDuration_ = bubble.isCustomDurationEnabled();
    // The last bubble gets no timer of its own, so it can't turn to the next frame by itself. The
    // timer runs on the bubble, where showNextBubble, which stops the player's actions, doesn't
    // reach it; switchBubble does.
    if (bubbleHasOwnDuration_ && !isLastBubble())
        bubble.runAction(engine::sequence(engine::delay(bubble.getCustomDuration()), engine::call([this] { switchBubble(); })))->setTag(TAG_BUBBLE_DELAY);
    playNodeActionTrack(&bubble, "show_anim", TAG_BUBBLE_SHOW);
}

void CSPlayer::onBubbleShowAnimEnded() {
    bubbleShown_ = true;
    // So that a hasty finger doesn't turn the page before its last words can be read.
    if (page_.frames.size() != 1 || !isLastBubble()) return;
    lastBubbleLocked_ = true;
    after(DataManager::getInstance().getGameMainInfo().lastBubbleLockTime, [this] { lastBubbleLocked_ = false; });
}

// The bubble stays on the screen.
void CSPlayer::switchBubble() {
    // The bubble's timer, its voice and a tap may all ask for the switch; one that comes outside
    // ShowingBubble is ignored.
    if (state_ != State::ShowingBubble) return;
    auto& bubbles = page_.frames.front().bubbles;
    bubbles.front()->stopAllActionsByTag(TAG_BUBBLE_DELAY);
    bubbles.pop_front();
    state_ = bubbles.empty() ? State::FrameDone : State::BubbleDue;
    showNextBubble();
}

// --- Auto-play

float CSPlayer::getAutoPlayDelay() const {
    const QVCSFrameParams* params = getCurrentFrameParams();
    const float beforeBubble = params && params->isUseFirstBubbleDelay() ? params->getFirstBubbleDelay() : 0;
    // The frame's own delay comes first, then its voice, then its action. With a bubble delay of
    // 0.5 and an own delay of 3 the result is 3.5.
    if (const float own = durationOfTrack(getCurrentFrame(), "local_frame_delay"); own > 0) return beforeBubble + own;

    const sGameMainInfo& tuning = DataManager::getInstance().getGameMainInfo();
    // With frameCounter_ at 4 this asks for the group "P5", the number the frame gets when it is
    // counted automatically.
    const float voice = getCasualSoundGroupDurationForCSPage(casualGroupID_, "P" + std::to_string(frameCounter_ + 1));
    if (voice > 0) return beforeBubble + voice + std::abs(tuning.globalComicsFrameDelayAfterVo);
    const float action = durationOfTrack(getCurrentFrame(), "action");
    // If maxComicLength is 10 and the delay without a voice 1, an action of 4 gives 5. One of 10
    // or more isn't waited out; the fixed delay replaces it.
    return beforeBubble + (action < tuning.maxComicLength ? action + tuning.globalComicsFrameDelayWithoutVo : tuning.globalComicsDelayForInfAnimation);
}

void CSPlayer::setCSAutoPlayDelay(float seconds) {
    // Kept for the further bubbles of the frame, which wait as long again.
    autoPlayDelay_ = seconds;
    autoPlayAfter(seconds);
}

void CSPlayer::autoPlayAfter(float seconds) {
    // One timer at a time: a new wait replaces the one that is running.
    stopAllActionsByTag(TAG_AUTO_PLAY);
    after(seconds, [this] { autoPlayShowNextFrame(); }, TAG_AUTO_PLAY);
}

void CSPlayer::autoPlayShowNextFrame() {
    // The timer is spent by now, so nothing happens until resumeAutoPlay or another event starts
    // it again.
    if (!isAutoPlayRunning()) return;
    // A frame without words may give way to the next while it is still coming.
    if (state_ == State::ShowingFrame && getCurrentBubble()) return autoPlayAfter(0);
    if (state_ != State::ShowingFrame && !isFrameShown()) return;

    // Moving on may take the player or the frame off the stage. Holding the frame also keeps its
    // address from being used for a new one, which the comparison at the end relies on.
    const engine::RefPtr<CSPlayer> alive(this);
    const engine::RefPtr<Node> frame = getCurrentFrame();
    sendFrameContinueMetric();
    // Empties the list of voices without reporting their end, which would move the player on a
    // second time.
    if (bubbleShown_) stopAllActiveVO();
    if (getCurrentBubble()) showNextBubble();
    else showNextFrame();
    // Further bubbles of the frame, which no voice will move on.
    if (isFrameShown() && frame == getCurrentFrame() && activeVoiceOvers_.empty()) autoPlayAfter(autoPlayDelay_);
}

void CSPlayer::resumeAutoPlay() {
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    // A pending timer or a speaking voice will move the player on, so a step here would be one too
    // many.
    const bool goesOnByItself = getActionByTag(TAG_AUTO_PLAY) || !activeVoiceOvers_.empty();
    if (hud && hud->isCSRunning() && isAutoPlayOn() && !goesOnByItself) autoPlayShowNextFrame();
}

void CSPlayer::onAllVoiceOversFinished() {
    // Such a bubble goes by its own timer, not by its voice.
    if (bubbleHasOwnDuration_) return;
    // The next bubble follows the voice even with auto-play off; only leaving the last one depends
    // on the setting. With no bubble at all switchBubble does nothing.
    if (!isLastBubble()) switchBubble();
    else if (isAutoPlayOn() && !getActionByTag(TAG_AUTO_PLAY)) autoPlayShowNextFrame();
    // The timer has run out while the voice spoke, and nothing else is left to move on.
    if (isAutoPlayOn() && isFrameShown() && !getActionByTag(TAG_AUTO_PLAY)) autoPlayAfter(autoPlayDelay_);
}
