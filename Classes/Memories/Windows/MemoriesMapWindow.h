#pragma once

#include "Classes/Gui/BaseWindow.h"

class KeyButton;

// The map of the zones in which the memories' hidden-object game is played.
class MemoriesMapWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    KeyButton* getKeyButton() const;
    void onPressedBackBtn();
};
