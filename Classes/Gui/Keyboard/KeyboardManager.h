#pragma once

#include "Classes/Cutscenes/Transitions/PlayCSTransitionLogicListener.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Gui/Locks/LockersTracker.h"
#include "engine/input/KeyCode.h"

#include <vector>

// Offers the back button to a chain of handlers until one takes it. Deaf while a locker that it tracks is locked.
class KeyboardManager : public LockersTracker, public PlayCSTransitionLogicListener {
public:
    static KeyboardManager& getInstance();

    void init();
    // Among equal priorities the newest comes first.
    void addHandlerToChain(KeyboardHandler* handler);
    void delHandlerFromChain(KeyboardHandler* handler);
    bool isKeyboardInteractionsEnabled() const;
    void onKeyReleased(engine::KeyCode key);

    void onTransitionCSStartShowFirstPage(const std::string&) override { transitionCSShowing_ = true; }
    void onTransitionCSEnded(const std::string&) override { transitionCSShowing_ = false; }

private:
    KeyboardManager() = default;

    std::vector<KeyboardHandler*> chain_; // the highest first
    bool transitionCSShowing_ = false;
};
