#pragma once

#include "Classes/Gui/BaseWindow.h"

// Ends a round of the memories' hidden-object game, and hands its rewards out.
class MemoriesHOCompletePopup : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    float getCompletePopupScale() const;
    engine::Vec2 getShardIconWorldPosition() const;
    void runLabelZoomAction();
    float getLabelZoomActionDuration() const;
    void setBlackoutVisible(bool visible, float seconds);
};
