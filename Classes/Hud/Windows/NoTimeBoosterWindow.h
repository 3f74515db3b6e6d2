#pragma once

#include "Classes/Hud/Windows/MissingResourceWindow.h"

class NoTimeBoosterWindow : public MissingResourceWindow {
public:
    using MissingResourceWindow::MissingResourceWindow;

private:
    void openStoreWindow() override;
};
