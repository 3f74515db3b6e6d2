#pragma once

#include "Classes/Gui/BaseWindow.h"

// Tells the player that a character's memory can be played now, and leads to it. It is opened with the memory's id as "name".
class MemStoryPopup : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

private:
    void onStartOpening(const BValue& params) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    void onBlackoutTouched() override {}
    bool handleBackButtonReleaseEvent() override;
    // With parameters, the pause menu follows.
    void closeMemStoryWindow(const BValue::Map& params);

    std::string memoryID_;
};
