#pragma once

#include "Classes/Gui/BaseWindow.h"

class SettingsWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    // False where none was open.
    bool closeOpennedPanel(bool animated);
    void onSWIDViewStateSwitched(bool opened);
};
