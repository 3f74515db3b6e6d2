#pragma once

#include "Classes/Hud/Windows/MissingResourceWindow.h"

class NoHintWindow : public MissingResourceWindow {
public:
    using MissingResourceWindow::MissingResourceWindow;

private:
    void openStoreWindow() override;
};
