#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"

// Tells of an error, and offers the way to the game's support.
class ErrorPopupWindow : public BaseWindow, public MSGTouchesLockProvider {
public:
    using BaseWindow::BaseWindow;

    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;

private:
    void contactSupport();
};
