#pragma once

#include "corvel/value/BValue.h"

#include <memory>
#include <vector>

class StartingWindowsHandler;

// Also the order of showing: the highest first.
enum eStartingWindowType : int {
    SWT_RATE_US = 1,
    SWT_PACK_COLLECTED = 2,
    SWT_END_GAME_INVITATION = 4,
    SWT_EXPLORATION_WELCOME = 5,
    SWT_ENERGY_BANK_RESET = 6,
    SWT_ENERGY_BANK_INTRO = 7,
    SWT_MEMORY_STORY_POPUP = 8,
    SWT_BONUS_ENERGY = 10,
    SWT_SPECIAL_OFFER = 11,
    SWT_SEASON_OFFER = 12,
    SWT_ENERGY_REMINDER = 13,
    SWT_ENERGY_BANK_CLAIM = 14,
    SWT_LINK_TO_STORE = 15,
    SWT_LINK_TO_HINTS = 16,
    SWT_LINK_EXPIRED = 17,
    SWT_AD_REWARD = 19,
    SWT_ACCOUNT_WELCOME = 22,
    SWT_ACCOUNT_REWARD = 23,
};

// A window that is due, and who will show it.
struct sStartingWindowShowData {
    StartingWindowsHandler* handler = nullptr;
    eStartingWindowType type{};
    BValue::Map params;

    bool operator==(const sStartingWindowShowData&) const = default;
};

using StartingWindow = std::shared_ptr<sStartingWindowShowData>;

// The queue of the windows that are due when a scene has settled. It hands them back to their handlers one at a time,
// and each stays in it until its handler is done with it.
class StartingWindowsController {
public:
    virtual ~StartingWindowsController() = default;

    // Nothing where an equal one is waiting.
    void pushStartingWindowToQueue(const StartingWindow& entry);
    // With none left, a tutorial that has waited for them runs.
    void handleNextWindow();
    void notifyWindowHandled(const StartingWindow& entry);
    void clearAllWindowsAssociatedWithHandler(const StartingWindowsHandler* handler);
    void resetStartingWindowsController();

    bool areThereStartingWindowsForHandle() const { return !startingWindowsQueue_.empty(); }
    bool isStartingWindowsHandlingStarted() const { return isHandlingStarted_; }

private:
    std::vector<StartingWindow> startingWindowsQueue_;
    bool isHandlingStarted_ = false;
};
