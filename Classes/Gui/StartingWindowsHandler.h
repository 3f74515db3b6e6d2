#pragma once

#include "Classes/Gui/StartingWindowsController.h"

#include <vector>

// Decides that a window is due, and shows it when its turn has come. Without a controller nothing is queued.
class StartingWindowsHandler {
public:
    virtual ~StartingWindowsHandler();

    // Opens the window; once that has closed, releaseHandledStartingWindows lets the queue go on.
    virtual void handleStartingWindowShowInternal(const StartingWindow& entry) {}
    virtual bool isLowerPriorityWindowShowAllowed(const StartingWindow& entry) { return false; }
    // Else it waits, until somebody asks again.
    virtual bool mayShowStartingWindow(const sStartingWindowShowData& due) const { return mayInterrupt(); }

    void setStartingWindowsController(StartingWindowsController* controller) { startingWindowsController_ = controller; }
    void pushStartingWindowToQueue(eStartingWindowType type, const BValue::Map& params = {});
    // Not without a HUD, nor over the phone or a cutscene.
    void requestNextStartingWindowHandling();
    void releaseHandledStartingWindows();
    void clearAllAssociatedWindows();

    bool isStartingWindowsHandlingStarted() const { return startingWindowsController_ && startingWindowsController_->isStartingWindowsHandlingStarted(); }
    bool areThereStartingWindowsForHandle() const { return startingWindowsController_ && startingWindowsController_->areThereStartingWindowsForHandle(); }

    // For the controller.
    void handleStartingWindowShow(const StartingWindow& entry);
    bool isAlreadyHandlingWindow(const StartingWindow& entry) const;

protected:
    // Not the phone, nor what would run out behind a window: a cutscene, a title card, a curtain, a text, a memory's round.
    static bool mayInterrupt();

private:
    StartingWindowsController* startingWindowsController_ = nullptr;
    std::vector<StartingWindow> handlingWindows_;
};
