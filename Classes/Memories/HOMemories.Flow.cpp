#include "Classes/Memories/HOMemories.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/MemorySessionTimer.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/actions/Changes.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"

using namespace sessions;

namespace {

const std::string openingTutorial = "MEMORIES_HO_OPEN_END", boostTutorial = "MEMORIES_HO_TIME_BOOST";
const std::string tutorialsChecker = "tutorials_checker", sessionLock = "locker_ho";
constexpr int secondsForAVideo = 30, sessionLockZ = INT_MAX - 1000;
constexpr float barFadeTime = 0.35f, unblurTime = 0.3f;

MemoriesManager& memories() { return MemoriesManager::getInstance(); }
TutorialsSystem& tutorials() { return TutorialsSystem::getInstance(); }
MemorySessionTimer* timer() { return hud() ? hud()->getMemoryTimer() : nullptr; }

void reportRound(eMetricType type, BValue::Map params) {
    params.merge(memories().getDefaultMetricParams());
    MetricEventsManager::getInstance().reportEvent(type, params);
}

} // namespace

// --- The clock

void HOMemories::startTimer() {
    const BValue settings = memories().getCurrentItemSpawnerInfo();
    MemorySessionTimer* clock = timer();
    if (!clock || settings.at("timer").checkType(BValue::NONE)) return;
    clock->setVisible(true);
    clock->setupStartState();
    clock->setRedZoneTime(settings.at("timer_red").getInt());
    clock->setTimeBoost(settings.at("time_boost").getInt());
    clock->setTimeBoostAnimationTime(settings.at("time_boost_animation_time").getFloat());
    clock->setTimer(settings.at("timer").getInt());
    clock->activateTimer();
    clock->addOnEndCallback([this] { onTimerEndCallback(); });
}

// Without ending the round.
void HOMemories::stopTimer() {
    if (!timer()) return;
    timer()->clearOnEndCallback();
    timer()->clearOnTickCallback();
    timer()->stopTimer();
}

int HOMemories::getSessionTimeLeft() const { return timer() ? static_cast<int>(timer()->getCurrentTimeLeft()) : 0; }
int HOMemories::getSessionDuration() const { return BValue(memories().getCurrentItemSpawnerInfo()).at("timer").getInt() - getSessionTimeLeft(); }
int HOMemories::getFoundObjectsCount() const { return getSessionMode() ? getSessionMode()->getTakenObjectsCount() : -1; }
int HOMemories::getFinishStatus() const { return !getSessionMode() || getSessionMode()->getRemainingItemsCount() <= 0 ? 1 : getSessionTimeLeft() > 0 ? 6 : 0; }

// With the last item still in the air, the win follows by itself.
void HOMemories::onTimerEndCallback() {
    engine::Stage::get().events().cancelTouches(); // one on the last object would win under the popup
    setSessionLock(true);
    onPauseTurnOn();
    if (HOSessionModeBase* mode = getSessionMode(); mode && !mode->isAllGHOTaken()) {
        memories().getMemoriesProgress().setPendingHOResult(HOR_LOST);
        mode->onSessionStateChanged(true);
        const bool hasBooster = InventorySystem::getInstance().getTimeBoosters() > 0;
        GuiManager::getInstance().addOpenWndAction(hasBooster ? "MEM_HO_POPUP_TIME_UP_BOOSTER" : "MEM_HO_POPUP_TIME_UP_GO_SHOP");
    }
    animateBarAppear(false);
}

// --- Pausing

void HOMemories::pauseHOSession() {
    if (std::exchange(pausedByPlayer_, true)) return;
    engine::Stage::get().events().cancelTouches();
    onPauseTurnOn();
    setSessionLock(true);
    if (getSessionMode()) getSessionMode()->onSessionStateChanged(true);
    if (timer()) timer()->pauseTimer();
    animateBarAppear(false);
}

void HOMemories::resumeHOSession(bool afterVideo) {
    MemorySessionTimer* clock = timer();
    if (std::exchange(pausedByPlayer_, false) && clock) clock->resumeTimer();

    // While a booster's time is counted up, the clock holds a lock of its own.
    if (clock && getFinishStatus() == 0 && !clock->isPaused()) {
        if (afterVideo) {
            clock->setTimer(secondsForAVideo);
            clock->activateTimer();
        } else if (InventorySystem::getInstance().useTimeBooster(false)) {
            reportRound(eMetricType::PRELOSE_USE_TIME_BOOSTER, {{"amount", -1}});
        } else {
            return;
        }
        // With time that was bought after its end, the round isn't lost yet, nor its draw used up.
        memories().getMemoriesProgress().setPendingHOResult(HOR_NONE);
        profile().setBoolToTag("MEMORIES", "SM_RESET", false);
    }
    onPauseTurnOff();
    setSessionLock(false);
    if (getSessionMode()) getSessionMode()->onSessionStateChanged(false);
    animateBarAppear(true);
}

bool HOMemories::handleBackButtonReleaseEvent() {
    if (pausedByPlayer_ || won_) return true;
    pauseHOSession();
    GuiManager::getInstance().addOpenWndAction("MEM_HO_POPUP_PAUSE");
    return true;
}

void HOMemories::setSessionLock(bool locked) {
    if (!getContainer()) return;
    Node* existing = root()->getChildByName(sessionLock);
    if (existing && !locked) existing->removeFromParent();
    if (existing || !locked) return;
    const auto lock = engine::Layout::create();
    lock->setName(sessionLock);
    lock->setContentSize(root()->getContentSize());
    lock->setAnchorPoint(middle);
    lock->setPosition(middleOf(root()->getContentSize()));
    lock->setTouchEnabled(true);
    root()->addChild(lock, sessionLockZ);
}

void HOMemories::animateBarAppear(bool show) {
    Node* bar = hud() ? hud()->getHidenListBar() : nullptr;
    if (!bar) return;
    bar->setCascadeColor(true);
    bar->setCascadeOpacity(true);
    bar->runAction(show ? engine::fadeIn(barFadeTime) : engine::fadeOut(barFadeTime));
    if (SessionVisualModifier* look = show && getSession() ? getSession()->getSessionVisualModifier() : nullptr) look->hideBlurEffect(unblurTime);
}

void HOMemories::onWindowStartOpen(Name) {
    if (getSessionMode()) getSessionMode()->hideActiveAnimTakenHiddenObject();
}

// --- Tutorials

void HOMemories::startTutorials() {
    if (!tutorials().isTutorialEnabled() || !timer()) return;
    if (tutorials().isTutorialCompleted("MEMORIES_HO_OPEN") && !tutorials().isTutorialCompleted(openingTutorial)) {
        tutorials().runTutorial(openingTutorial);
        timer()->pauseTimer();
        lockMainGui();
    }
    if (!tutorials().isTutorialCompleted(boostTutorial))
        engine::Stage::get().scheduler().schedule(static_cast<SessionLogic*>(this), tutorialsChecker, [this](float) { tryRunTimeBoostTutorial(); }, {.interval = 1});
}

// For a player who is about to lose.
void HOMemories::tryRunTimeBoostTutorial() {
    if (!timer() || !getSessionMode() || !tutorials().getRunningTutorialID().empty() || tutorials().isTutorialCompleted(boostTutorial)) return;
    const BValue::Map params = tutorials().getTutorialParams(boostTutorial, {});
    const eHOMode mode = GameDirector::getInstance().getCurrentHOMode();
    const std::string prefix = mode == HOM_MEM_PAIRS ? "pair_" : mode == HOM_MEM_SILHOUETTES ? "silhouet_" : "";
    const BValue* seconds = valueOf(params, "remaining_time_to_start", BValue::DOUBLE);
    const BValue* items = valueOf(params, prefix + "remaining_items_to_start", BValue::INT);
    if (timer()->getCurrentTimeLeft() >= (seconds ? seconds->getFloat() : 10) || getSessionMode()->getRemainingItemsCount() < (items ? items->getInt() : 2)) return;

    tutorials().runTutorial(boostTutorial);
    engine::Stage::get().scheduler().unschedule(static_cast<SessionLogic*>(this), tutorialsChecker);
    stopTimer(); // until the booster that the tutorial has the player use
    timer()->addOnEndCallback([this] { onTimerEndCallback(); });
    setSessionLock(true);
    onPauseTurnOn();
    lockMainGui();
}

void HOMemories::onTutorialComplete(Name id) {
    if (id == boostTutorial) {
        unlockMainGui();
        onPauseTurnOff();
        setSessionLock(false);
    } else if (id == openingTutorial) {
        unlockMainGui();
        if (timer()) timer()->resumeTimer();
    }
}

// --- The end

void HOMemories::onSessionModeHidenCompleted() {
    if (std::exchange(won_, true)) return;
    if (!profile().getSessionBool("HINT_USED", false)) AchievementsManager::getInstance().achieve("ACH_HO_NO_HINT");
    onHiddenSessionCompleted();
    stopTimer();
    MemoriesProgress& progress = memories().getMemoriesProgress();
    progress.setPendingHOResult(HOR_WON);
    if (const HOTemplates& zone = memories().getCurrentZoneTemplate(); !zone.empty()) progress.onWinTemplate(zone.front());
    GuiManager::getInstance().runHOToMemMapTransition();
}

void HOMemories::onSessionLogicClosed(Name sceneID, GameSession* session, Name nextSceneID) {
    reportRound(eMetricType::MEMORY_HO_END, {{"status_id", getFinishStatus()}, {"duration", getSessionDuration()}, {"objects_found", getFoundObjectsCount()}});
    engine::Stage::get().scheduler().unschedule(static_cast<SessionLogic*>(this), tutorialsChecker);
    HOSessionLogic::onSessionLogicClosed(sceneID, session, nextSceneID);
    stopTimer();
    stopCurrentlyPlayingMusicCollage();
    profile().setBoolToTag("MEMORIES", "SM_RESET", true); // the slot machine's draw is used up
}
