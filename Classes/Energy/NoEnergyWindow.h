#pragma once

#include "Classes/Gui/BaseWindow.h"

// Opens with the cost that the player couldn't pay, and shows the ways to more energy.
class NoEnergyWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void setupTutorialView() {}
    void setupGameplayView();
};
