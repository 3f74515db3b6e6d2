/*
 * Each panel plays one animation at a time from its own queue, and the panels run side by side.
 * runAnimationOnPanel appends to the queue, proceedPanelsAnimations starts the front one wherever
 * nothing plays, and play picks the function for its type. Each of these closes with runToEnd,
 * which calls onPanelAnimationEnded to free the panel, look for the end of the round or the page,
 * and start what waits. An animation that never got to runToEnd would hold up its panel for good.
 */
#include "Classes/HiddenObjects/Modes/HOSessionModeWords.h"

#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Trace.h"

using namespace sessions;
using namespace engine;

namespace {

constexpr float longFlip = 0.45f, shortFlip = 0.225f, shrinkTime = 0.3f, growTime = 0.39f, fadeTime = 0.39f;
constexpr float blitzTrackLength = 15;
const Curve easeIn{Ease::PowerIn, 3};

} // namespace

std::string HOSessionModeWords::getStringFromAnimationType(ePanelAnimationType type) {
    constexpr std::array names{"NONE", "REMOVE_ITEM_LABEL", "CLASSIC_ITEM_RECEIVED", "SEQUENCE_ITEM_RECEIVED", "LUCKY_START", "LUCKY_RECEIVE",
                               "SEQUENCE_ALL_SWITCH", "BLITZ_START_FADE", "BLITZ_SWITCH", "UPDATE_INFO", "CLASSIC_FADEOUT"};
    return static_cast<size_t>(type) < names.size() ? names[type] : "";
}

// --- The queue

void HOSessionModeWords::runAnimationOnPanel(sUIPanel& panel, std::initializer_list<ePanelAnimationType> types) {
    panel.animationQueue.insert(panel.animationQueue.end(), types);
    proceedPanelsAnimations();
}

void HOSessionModeWords::proceedPanelsAnimations() {
    for (sUIPanel& panel : panels_) {
        if (panel.currentAnimation != NONE || panel.animationQueue.empty()) continue;
        // It is marked before play is called, so that a further pass over the panels cannot start
        // a second one here.
        panel.currentAnimation = panel.animationQueue.front();
        panel.animationQueue.pop_front();
        trace("TEST_TEST: ANIMATION WILL PLAY: %s", getStringFromAnimationType(panel.currentAnimation).c_str());
        play(panel, panel.currentAnimation);
    }
}

// The steps hold the count of stops as it was at their start. stopPanelAnimations ends only the
// actions of the panel's own node, so a shrinking label may run on: if it began at 3 and the count
// is now 4, its end is ignored and cannot finish a newer animation.
void HOSessionModeWords::runToEnd(sUIPanel& panel, Node& node, Step steps) {
    node.runAction(sequence(std::move(steps), call([this, &panel, stops = panel.stops] {
        if (panel.stops == stops) onPanelAnimationEnded(panel);
    })));
}

void HOSessionModeWords::onPanelAnimationEnded(sUIPanel& panel) {
    // The panel is freed first, because completeIfAtRest and canShowNextPanels both want idle
    // panels.
    if (std::exchange(panel.currentAnimation, NONE) == UPDATE_INFO && hud()) hud()->unlockGuiElement(MGE_BTN_HO_MEM_HINT);
    if (completeIfAtRest()) return;
    const auto isDark = [](const sUIPanel& each) { return each.inactiveBackground->isVisible(); };
    if (isModifierActive(HOGM_SEQUENCE) && canShowNextPanels() && std::ranges::all_of(panels_, isDark)) replaceAllPanels();
    proceedPanelsAnimations();
}

void HOSessionModeWords::stopPanelAnimations(sUIPanel& panel, bool resetSkeletons) {
    panel.panelNode->stopAllActions();
    // A flip may be cut off halfway, say at 45 degrees, which would leave the panel askew.
    panel.panelNode->setTilt(0);
    panel.currentAnimation = NONE;
    panel.animationQueue.clear();
    ++panel.stops;
    if (!resetSkeletons) return;
    playSkeletons(panel, blitzSkeletons, "idle_1");
    playSkeletons(panel, luckySkeletons, "idle_2");
}

// --- The animations. One that has nothing to play ends with the next frame.

void HOSessionModeWords::play(sUIPanel& panel, ePanelAnimationType type) {
    switch (type) {
    case REMOVE_ITEM_LABEL: return playLabelRemoveAnimation(panel);
    case CLASSIC_ITEM_RECEIVED: return playClassicReceiveAnimation(panel);
    case SEQUENCE_ITEM_RECEIVED: return flip(panel, shortFlip, [&panel] { panel.inactiveBackground->setVisible(true); });
    case LUCKY_START: return playLuckyStartAnimation(panel);
    case SEQUENCE_ALL_SWITCH: panel.inactiveBackground->setVisible(true); return flip(panel, shortFlip, [] {});
    case BLITZ_START_FADE: return playBlitzStartAnimation(panel);
    case BLITZ_SWITCH: return playBlitzSwitchAnimation(panel);
    case UPDATE_INFO: return playChangeContentAnimation(panel);
    case CLASSIC_FADEOUT: return playClassicFadeoutAnimation(panel);
    // NONE comes here too. Some functions below use it as their way out, so that the end is still
    // reported and the queue moves on.
    default: return runToEnd(panel, *panel.panelNode, delay(0));
    }
}

void HOSessionModeWords::flip(sUIPanel& panel, float seconds, std::function<void()> edgeOn) {
    const auto turnOver = call([&panel, edgeOn = std::move(edgeOn)] {
        panel.panelNode->setTilt(-90);
        playSkeletons(panel, blitzSkeletons, "idle_1");
        edgeOn();
    });
    runToEnd(panel, *panel.panelNode, sequence(eased(easeIn, tiltTo(seconds * 0.75f, 90)), turnOver, tiltTo(seconds * 0.25f, 0)));
}

void HOSessionModeWords::playLabelRemoveAnimation(sUIPanel& panel) {
    for (Node* face : panel.faces()) {
        face->stopAllActions();
        face->setScale(1);
        const auto shrink = eased(Ease::BackIn, scaleTo(shrinkTime, 0));
        // Just the first face reports the end; two reports would free the panel twice and cut into
        // the next animation.
        if (face == panel.faces().front()) runToEnd(panel, *face, shrink);
        else face->runAction(shrink);
    }
}

void HOSessionModeWords::playClassicReceiveAnimation(sUIPanel& panel) {
    if (!getSavedObject(panel)) return play(panel, NONE);
    setGHORecordedByInfo(*getSavedObject(panel));
    flip(panel, longFlip, [this, &panel] {
        // It is looked up again, as the saved name may have changed since the flip began.
        const sGHObjInfo* next = getSavedObject(panel);
        if (next && next->recorded && !HiddenObject::isInDebug()) updatePanelAndObjWithInfo(panel, *next);
    });
}

void HOSessionModeWords::playChangeContentAnimation(sUIPanel& panel) {
    const sGHObjInfo* next = getSavedObject(panel);
    // The last of its set has landed while it was turning.
    if (!next) return playClassicFadeoutAnimation(panel);
    setGHORecordedByInfo(*next);
    if (!HiddenObject::isInDebug()) updatePanelAndObjWithInfo(panel, *next);
    updateGatherablePanel(panel);
    if (MemoriesManager::getInstance().isCurrentlyInMemoriesHO()) showBackground(panel, true);

    for (Node* face : panel.faces()) {
        face->setOpacity(255);
        const auto grow = eased(Ease::BackOut, scaleTo(growTime, 1));
        if (face == panel.faces().front()) runToEnd(panel, *face, grow);
        else if (currentHOMode() == HOM_MEM_SILHOUETTES) face->runAction(grow);
    }
}

void HOSessionModeWords::playClassicFadeoutAnimation(sUIPanel& panel) { runToEnd(panel, *panel.panelNode, eased(easeIn, fadeOut(fadeTime))); }

void HOSessionModeWords::playLuckyStartAnimation(sUIPanel& panel) {
    MemoriesProgress& progress = MemoriesManager::getInstance().getMemoriesProgress();
    BSpineAnimation* glow = panel.skeleton(luckySkeletons.front());
    // The first call finds out whether the track can play. Then the track is stretched to the
    // bonus time: 6 seconds of track for a bonus of 12 run at 0.5. Without it the animation ends
    // at once, but the timer starts all the same.
    const bool plays = glow && glow->playTrack("action_1", SLM_ONCE);
    const float seconds = plays ? std::max(progress.getBonusDuration(), 0.0f) : 0;
    if (plays) {
        playSkeletons(panel, luckySkeletons, "action_1", seconds > 0 ? glow->getMaxTrackTime() / seconds : 1);
        progress.procLuckyQueue();
    }
    runToEnd(panel, *panel.panelNode, delay(seconds));
    setupTimer(luckyPanelTimer);
}

void HOSessionModeWords::playBlitzStartAnimation(sUIPanel& panel) {
    if (!panel.skeleton(blitzSkeletons.front())) return play(panel, NONE);
    // The track is fitted to the warning time: at 5 seconds it runs at 15 / 5 = 3, and with no
    // time set at its own speed.
    const float seconds = getModifierSetings().blitzAnimTime > 0 ? getModifierSetings().blitzAnimTime : blitzTrackLength;
    playSkeletons(panel, blitzSkeletons, "action_1", blitzTrackLength / seconds);
    runToEnd(panel, *panel.panelNode, delay(seconds));
}

void HOSessionModeWords::playBlitzSwitchAnimation(sUIPanel& panel) {
    if (const sGHObjInfo* next = getSavedObject(panel)) {
        setGHORecordedByInfo(*next);
        // The new object is shown before the turn, not halfway through. One that is taken by now
        // leaves the panel as it is.
        if (!next->taken) updatePanelAndObjWithInfo(panel, *next);
        if (!next->taken) updateGatherablePanel(panel);
    }
    flip(panel, longFlip, [] {});
}

// --- A panel's skeletons, where it has them

void HOSessionModeWords::playSkeletons(const sUIPanel& panel, const Names& skeletons, const std::string& track, float timeScale) {
    for (const std::string& name : skeletons)
        if (BSpineAnimation* skeleton = panel.skeleton(name)) {
            // A skeleton may still be paused, or run at the speed of its last track.
            skeleton->setTimeScale(timeScale);
            skeleton->resumeAnimation();
            skeleton->playTrack(track, SLM_ONCE);
        }
}

void HOSessionModeWords::pauseSkeletons(const sUIPanel& panel, const Names& skeletons, bool paused) {
    for (const std::string& name : skeletons)
        if (BSpineAnimation* skeleton = panel.skeleton(name)) skeleton->setAnimationPaused(paused);
}
