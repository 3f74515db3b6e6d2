#pragma once

#include "Classes/Gui/Keyboard/KeyboardHandler.h"

// With nothing left to close, the back button asks whether to quit.
class IdleKeyboardHandler : public KeyboardHandler {
public:
    int getKeyboardHandlerPriority() const override { return KP_IDLE; }
    bool handleBackButtonReleaseEvent() override;
};
