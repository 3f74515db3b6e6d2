#pragma once

#include "Classes/Gui/BaseWindow.h"

struct sMinigameInfo;

// Explains how a mini-game is played.
class MGInfoWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void initWithInfo(const sMinigameInfo& info) {}
};
