#pragma once

#include "Classes/Hud/Windows/MissingResourceWindow.h"

// Unlike its kin it is silent, always has its shade, and stays when the back key is pressed.
class NoShardsWindow : public MissingResourceWindow {
public:
    using MissingResourceWindow::MissingResourceWindow;

    void onStartOpening(const BValue& params) override {}
    void onWidgetClickUp(engine::Widget* widget) override;
    bool handleBackButtonReleaseEvent() override { return true; }

private:
    void openStoreWindow() override;
};
