#pragma once

#include "Classes/Gui/BaseWindow.h"

// Recommends headphones. Whoever shows it builds it and plays its track; it never passes through the windows' queue.
class UseEarphonesWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;
};
