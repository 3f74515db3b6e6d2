#pragma once

#include "Classes/Gui/Locks/TrackedLocker.h"

// Whatever may lock the button of the dialog history, in the dialog container that the HUD has when it is made.
class DECTouchesLockProvider {
public:
    DECTouchesLockProvider();
    virtual ~DECTouchesLockProvider() = default;

    void lockDialogHistoryButton() { historyButtonLocker_.addLock(); }
    void unlockDialogHistoryButton() { historyButtonLocker_.delLock(); }

private:
    TrackedLocker historyButtonLocker_;
};
