#pragma once

#include "Classes/Gui/BaseWindow.h"

// Greets the player once the story has ended. Its only way out leads to the collectibles.
class ExplorationWelcomeWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void onStartOpening(const BValue& params) override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    bool handleBackButtonReleaseEvent() override { return true; }
};
