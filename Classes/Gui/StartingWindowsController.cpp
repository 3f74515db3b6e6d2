#include "Classes/Gui/StartingWindowsController.h"

#include "Classes/Gui/StartingWindowsHandler.h"
#include "Classes/Tutorials/TutorialsSystem.h"

#include <algorithm>

void StartingWindowsController::pushStartingWindowToQueue(const StartingWindow& entry) {
    if (!entry || std::ranges::any_of(startingWindowsQueue_, [&](const StartingWindow& queued) { return *queued == *entry; })) return;
    // The newest of a kind goes first, but not before one that shows.
    const auto comesLater = [&](const StartingWindow& queued) {
        const bool shows = queued->handler && queued->handler->isAlreadyHandlingWindow(queued);
        return queued->type < entry->type || (queued->type == entry->type && !shows);
    };
    startingWindowsQueue_.insert(std::ranges::find_if(startingWindowsQueue_, comesLater), entry);
}

void StartingWindowsController::handleNextWindow() {
    if (startingWindowsQueue_.empty()) return TutorialsSystem::getInstance().runDelayedTutorial();
    // One that shows keeps others back, but not one that has to wait itself.
    const auto next = std::ranges::find_if(startingWindowsQueue_, [](const StartingWindow& due) {
        return !due->handler || due->handler->isAlreadyHandlingWindow(due) || due->handler->mayShowStartingWindow(*due);
    });
    if (next == startingWindowsQueue_.end()) return;
    const StartingWindow entry = *next;
    isHandlingStarted_ = true;
    if (entry->handler && !entry->handler->isAlreadyHandlingWindow(entry)) entry->handler->handleStartingWindowShow(entry);
}

void StartingWindowsController::notifyWindowHandled(const StartingWindow& entry) {
    std::erase(startingWindowsQueue_, entry);
    isHandlingStarted_ = false;
}

void StartingWindowsController::clearAllWindowsAssociatedWithHandler(const StartingWindowsHandler* handler) {
    std::erase_if(startingWindowsQueue_, [&](const StartingWindow& entry) { return entry->handler == handler; });
}

void StartingWindowsController::resetStartingWindowsController() {
    isHandlingStarted_ = false;
    startingWindowsQueue_.clear();
}
