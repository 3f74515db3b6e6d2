#include "Classes/Hud/Windows/NoTimeBoosterWindow.h"

#include "Classes/Gui/GuiClasses.h"

void NoTimeBoosterWindow::openStoreWindow() {
    openStore({{"set_scrollview_start_pos", 100.0f}, {"store_on_top", true}, {"scroll_pos", "time_boosters"}}, {getID()});
}

const WindowClass<NoTimeBoosterWindow> noTimeBoosterWindowClass{"WND_NO_TIME_BOOSTER"};
