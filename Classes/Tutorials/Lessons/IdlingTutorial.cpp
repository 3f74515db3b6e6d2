#include "Classes/Tutorials/Lessons/IdlingTutorial.h"

IdlingTutorial::IdlingTutorial(float seconds) : idleTimer_(seconds) { idleTimer_.setListener(this); }

void IdlingTutorial::startIdleTimer() {
    idleTimer_.start(getID(), 0.1f);
    if (getGameSession().isSessionPaused()) addTimerLock("PAUSE");
    if (getDialogElementsContainer().isDialogActive()) addTimerLock("DIALOG");
    if (getMainGui().isBBTRunning()) addTimerLock("BBT");
    idleTimer_.setPaused(!timerLocks_.empty());
}

// It mustn't step in while the tutorial fades out. And who can't act, as without a connection, doesn't hesitate.
void IdlingTutorial::onTimerTick(float, SimpleTimer*) {
    if (isEnding() || getGameSession().isTouchLocked()) resetIdleTimer();
}

void IdlingTutorial::addTimerLock(const std::string& reason) {
    timerLocks_.insert(reason);
    idleTimer_.setPaused(true);
}

void IdlingTutorial::removeTimerLock(const std::string& reason) {
    timerLocks_.erase(reason);
    idleTimer_.setPaused(!timerLocks_.empty());
}

void IdlingTutorial::resetAndLockTimer(const std::string& reason) {
    resetIdleTimer();
    addTimerLock(reason);
}

void IdlingTutorial::onSessionPaused() {
    addTimerLock("PAUSE");
    setLayerShown(false);
}

void IdlingTutorial::onSessionResumed() {
    removeTimerLock("PAUSE");
    setLayerShown(true);
}
