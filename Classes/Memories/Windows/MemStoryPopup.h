#pragma once

#include "Classes/Gui/BaseWindow.h"

// Tells the player that a character's memory can be played now.
class MemStoryPopup : public BaseWindow {
public:
    using BaseWindow::BaseWindow;
};
