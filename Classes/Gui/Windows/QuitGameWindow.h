#pragma once

#include "Classes/Gui/BaseWindow.h"

// Asks whether the player really wants to leave.
class QuitGameWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void onWidgetClickUp(engine::Widget* widget) override;
    int getKeyboardHandlerPriority() const override { return KP_QUIT_WINDOW; }
};
