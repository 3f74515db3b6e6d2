#pragma once

#include "Classes/Gui/BaseWindow.h"

// Shows the collections, and lets the player track one.
class CollectiblesWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    engine::Vec2 getTrackBtnWorldPositionForTutorial() const;
};
