/*
 * Timers, finds and finished pages change here what the panels ask for. Blitz warns on some panels
 * when blitzAnimTime is left on replaceTimer, and gives them new objects when it runs out. Luck
 * goes through three timers in turn: luckyStartTimer, luckySetTimer, which picks the panel, and
 * luckyPanelTimer, which ends the offer. In a sequence, replaceAllPanels turns the whole page once
 * it is worked off. A find can call off a warning or win the bonus in between, so
 * replacingPanelIndices_ and luckyPanelIndex_ say which panels are still meant.
 */
#include "Classes/HiddenObjects/Modes/HOSessionModeWords.h"

#include "Classes/Gui/NodeHelper.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/MemorySessionTimer.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Random.h"
#include "engine/text/Label.h"

using namespace sessions;

namespace {

MemoriesProgress& progress() { return MemoriesManager::getInstance().getMemoriesProgress(); }

// The candidates must not be empty. What is drawn is removed, so a second draw cannot give it
// again.
template <class T> T drawFrom(std::vector<T>& candidates) {
    const auto drawn = candidates.begin() + engine::randomInt(0, static_cast<int>(candidates.size()) - 1);
    const T value = *drawn;
    candidates.erase(drawn);
    return value;
}

} // namespace

void HOSessionModeWords::onTimerTick(float, SimpleTimer* timer) {
    // The time left is rounded, since a tick rarely falls on a whole second: with a blitzAnimTime
    // of 5, a tick at 5.3 starts the warning. It has to be a whole number to match at all.
    if (!timer || timer->getID() != replaceTimer || std::round(timer->getTimeLeft()) != getModifierSetings().blitzAnimTime) return;
    chooseReplacingPanelsIndices();
    runPanelTimerExpiringAnimation();
}

void HOSessionModeWords::onTimerCountdownFinish(SimpleTimer* timer) {
    const std::string id = timer ? timer->getID() : "";
    if (id == replaceTimer) replaceChosenPanels();
    else if (id == luckyStartTimer) randomLuckyPanel();
    else if (id == luckySetTimer) checkAllLuckyPanels();
    else if (id == luckyPanelTimer) onLuckyTimerFinished();
}

void HOSessionModeWords::onSessionStateChanged(bool paused) {
    // A panel found during its warning has left this list, so its stopped skeletons do not start
    // again when the session goes on.
    for (const int index : replacingPanelIndices_)
        if (const sUIPanel* panel = getPanelByIndex(index)) pauseSkeletons(*panel, blitzSkeletons, paused);
    if (const sUIPanel* panel = getPanelByIndex(luckyPanelIndex_)) pauseSkeletons(*panel, luckySkeletons, paused);
    for (const std::string& timer : {replaceTimer, luckyStartTimer, luckySetTimer, luckyPanelTimer}) updateTimerState(timer, paused);
}

// --- Blitz: some panels give a warning, and then ask for something else.

void HOSessionModeWords::chooseReplacingPanelsIndices() {
    if (!isModifierActive(HOGM_BLITZ)) return;
    std::vector<int> candidates;
    for (const sUIPanel& panel : panels_) {
        const bool mayGo = isGHObjExists(panel.objectName) ? !isGHOTaken(panel.objectName) && !isLucky(panel)
                                                           : getObjectSets().contains(panel.objectName) && canReplaceMultiObjectPanels();
        if (mayGo && panel.currentAnimation == NONE) candidates.push_back(panel.panelIndex);
    }
    replacingPanelIndices_.clear();
    for (int left = isModifierActive(HOGM_DOUBLE_TIME) ? 1 : getAvailableReplacingObjectsCount(); left > 0 && !candidates.empty(); --left)
        replacingPanelIndices_.push_back(drawFrom(candidates));
}

void HOSessionModeWords::runPanelTimerExpiringAnimation() {
    if (replacingPanelIndices_.empty()) return;
    const auto isBusy = [this](int index) {
        const sUIPanel* panel = getPanelByIndex(index);
        return !panel || panel->objectName.empty() || !panel->isIdle() || isAnyInFlight(panel->objectName);
    };
    // One busy panel puts off the whole round. isBusy also holds for a panel that is gone, so the
    // pointers below need no test.
    if (std::ranges::any_of(replacingPanelIndices_, isBusy)) return resetTimer(replaceTimer);
    replacementArmed_ = true;
    for (const int index : replacingPanelIndices_) runAnimationOnPanel(*getPanelByIndex(index), {BLITZ_START_FADE});
}

void HOSessionModeWords::checkReplacingPanel(const sUIPanel& panel) {
    // Only a warning under way can be called off. Off the list, the panel is passed over by
    // replaceChosenPanels and keeps the object that follows its find.
    if (replacementArmed_ && std::erase(replacingPanelIndices_, panel.panelIndex) > 0) pauseSkeletons(panel, blitzSkeletons, true);
}

void HOSessionModeWords::replaceChosenPanels() {
    replacementArmed_ = false;
    // They are free again only afterwards, so that no two panels just swap.
    Objects replaced;
    for (const int index : std::exchange(replacingPanelIndices_, {})) {
        sUIPanel* panel = getPanelByIndex(index);
        if (!panel || panel->objectName.empty()) continue;
        const sGHObjInfo* next = getObjectInfoForReplace();
        // With nothing to give, the panel keeps its object and only the warning is put back.
        if (!next) {
            playSkeletons(*panel, blitzSkeletons, "idle_1");
            continue;
        }
        for (const sGHObjInfo* old : getMembers(panel->objectName)) {
            // Preset keeps the old object from being given to the next panel in this loop, while
            // it can no longer be taken.
            setGHOPreSeted(old->info.id, true);
            setGHOGatherable(old->info.id, false);
            replaced.push_back(old);
        }
        // The new one is claimed with its whole set, so the next panel draws something else.
        for (const sGHObjInfo* member : getMembers(listedAs(*next))) setGHOPreSeted(member->info.id, true);
        setGHORecordedByInfo(*next);
        setGHObjNameForUIPanel(*panel, next->info.id);
        onPanelReplaced(*panel);
        runAnimationOnPanel(*panel, {BLITZ_SWITCH});
    }
    for (const sGHObjInfo* old : replaced) setGHOPreSeted(old->info.id, false);
    resetTimer(replaceTimer);
}

// --- Luck: once in a round, one panel promises a bonus for a while.

void HOSessionModeWords::randomLuckyPanel() {
    // The delay lies between 1 and one below the maximum: 1 to 9 for 10. A maximum of 0 or 1 gives
    // 1.
    if (!getSpawnerInfo().empty()) setupTimer(luckySetTimer, engine::randomInt(1, std::max(1, static_cast<int>(progress().getLuckyMaxSessionDelay()) - 1)));
}

bool HOSessionModeWords::checkCanShowLuckyAnim() const {
    const MemorySessionTimer* clock = hud() ? hud()->getMemoryTimer() : nullptr;
    const BValue::Map spawner = getSpawnerInfo();
    if (luckyShown_ || !clock || !spawner.contains("timer") || !progress().getCurrentLevelInfo()) return false;
    // Luck may start only early on: of a timer of 120, with delays of 10 and 20, more than 90 must
    // be left.
    const float latest = std::trunc(numberIn(spawner, "timer")) - std::trunc(progress().getLuckyStartDelay()) - std::trunc(progress().getLuckyMaxSessionDelay());
    return clock->getCurrentTimeLeft() > std::max(latest, 0.0f);
}

void HOSessionModeWords::checkAllLuckyPanels() {
    if (!checkCanShowLuckyAnim()) return;
    const bool inSequence = isModifierActive(HOGM_SEQUENCE);
    std::vector<sUIPanel*> candidates;
    for (sUIPanel& panel : panels_)
        if (!panel.objectName.empty() && (inSequence || panel.currentAnimation == NONE)) candidates.push_back(&panel);
    // In a sequence it is the second panel in use, busy or not, since its animation can wait in
    // the queue. One panel alone gets none.
    if (inSequence && candidates.size() > 1) setLuckyPanel(*candidates[1]);
    else if (!inSequence && !candidates.empty()) setLuckyPanel(*drawFrom(candidates));
}

void HOSessionModeWords::setLuckyPanel(sUIPanel& panel) {
    if (!isLuckyModifierEnable() || isBonusShardsPending()) return;
    luckyShown_ = true;
    luckyPanelIndex_ = panel.panelIndex;
    runAnimationOnPanel(panel, {LUCKY_START});
}

void HOSessionModeWords::onLuckyObjectTaken(const sUIPanel& panel) {
    setBonusShardsPending();
    // The timer must not take the bonus back while the object flies. luckyPanelIndex_ stays until
    // the landing, which plays the reward from it.
    stopTimer(luckyPanelTimer);
    pauseSkeletons(panel, luckySkeletons, true);
    progress().onLuckyItemTaken();
}

void HOSessionModeWords::playLuckyReceiveAnimation(const sUIPanel& panel) {
    engine::Node* bar = hud() ? hud()->getHidenListBar() : nullptr;
    if (const auto place = NodeHelper::getGraphPoint(bar, "LUCKY_ANIM_POS_" + std::to_string(panel.panelIndex + 1)))
        hud()->runLuckyAnimation(bar->convertToWorldSpace(*place));
}

void HOSessionModeWords::onLuckyTimerFinished() {
    stopTimer(luckyPanelTimer);
    disableLuckyModifier();
    if (const sUIPanel* panel = getPanelByIndex(std::exchange(luckyPanelIndex_, -1))) playSkeletons(*panel, luckySkeletons, "idle_2");
}

// --- Sequence: the panels are worked off in order, and turn together like a page.

void HOSessionModeWords::replaceAllPanels() {
    if (hud()) hud()->lockGuiElement(MGE_BTN_HO_MEM_HINT);
    // This moves saved names between panels, so it comes before the loop asks which panel has one.
    centralizePanels();
    for (sUIPanel& panel : panels_) {
        if (getSavedObject(panel)) runAnimationOnPanel(panel, {SEQUENCE_ALL_SWITCH, UPDATE_INFO});
        else runAnimationOnPanel(panel, {CLASSIC_FADEOUT});
    }
}

// The last two pairs go to the middle of the two rows.
void HOSessionModeWords::centralizePanels() {
    if (currentHOMode() != HOM_MEM_PAIRS || isModifierActive(HOGM_DOUBLE_TIME) || getRemainingItemsCount() / 2 != 2) return;
    const std::array central{getPanelByIndex(1), getPanelByIndex(4)};
    if (!central[0] || !central[1]) return;
    const auto isOuter = [&](const sUIPanel& panel) { return std::ranges::count(central, &panel) == 0; };

    int turn = 0;
    for (sUIPanel* panel : central) {
        // The giver is left with emptyPanelName, so the second central panel finds another one.
        const auto giver = std::ranges::find_if(panels_, [&](const sUIPanel& other) { return isOuter(other) && getSavedObject(other); });
        if (!getSavedObject(*panel) && giver != panels_.end()) {
            setGHObjNameForUIPanel(*panel, getGHObjNameForUIPanel(*giver));
            setGHObjNameForUIPanel(*giver, emptyPanelName);
        }
        // The two now have index 0 and 1 and show 1 and 2. isOuter goes by address, so the new
        // numbers do not disturb it.
        panel->panelIndex = turn++;
        if (auto* number = NodeHelper::getChild<engine::Label>("number", panel->panelNode.get())) number->setString(std::to_string(turn));
    }
    for (sUIPanel& panel : panels_) {
        if (!isOuter(panel)) continue;
        // -1 is an index getPanelByIndex never returns, which takes the panel out of play.
        panel.panelIndex = -1;
        panel.objectName.clear();
    }
}
