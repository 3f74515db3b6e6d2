#pragma once

#include "Classes/Director/SimpleTimer.h"
#include "Classes/Tutorials/TutorialBase.h"

// Lets the player play, and steps in when a countdown has run out. That stands still while any reason is held, as during a pause,
// a text, a dialog or the question whether to quit.
class IdlingTutorial : public TutorialBase, public SimpleTimerListener {
protected:
    explicit IdlingTutorial(float seconds);

    void startIdleTimer();
    void stopIdleTimer() { idleTimer_.stop(); }
    void resetIdleTimer() { idleTimer_.reset(); }
    void addTimerLock(const std::string& reason);
    void removeTimerLock(const std::string& reason);
    // Afterwards the countdown begins anew.
    void resetAndLockTimer(const std::string& reason);

    // The back button is the player's until the tutorial steps in.
    bool handleBackButtonReleaseEvent() override { return getCurrentStep() > 1; }
    void onTimerTick(float, SimpleTimer*) override;

    void onSessionPaused() override;
    void onSessionResumed() override;
    void onBBTStarted(const std::string&) override { addTimerLock("BBT"); }
    void onBBTFinished(const std::string&) override { removeTimerLock("BBT"); }
    void onQuitGameWindowStartOpening() override { addTimerLock("QUIT_POPUP"); }
    void onQuitGameWindowClosed() override { removeTimerLock("QUIT_POPUP"); }
    void onDialogStart() override { addTimerLock("DIALOG"); }
    void onDialogFinish() override { removeTimerLock("DIALOG"); }
    void onDialogHistoryViewerStartOpen() override { addTimerLock("DIALOG_HISTORY"); }
    void onDialogHistoryViewerStartClosing() override { removeTimerLock("DIALOG_HISTORY"); }

private:
    SimpleTimer idleTimer_;
    std::set<std::string> timerLocks_;
};
