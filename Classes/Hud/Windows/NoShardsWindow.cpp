#include "Classes/Hud/Windows/NoShardsWindow.h"

#include "Classes/Gui/GuiClasses.h"
#include "engine/ui/Widget.h"

void NoShardsWindow::onWidgetClickUp(engine::Widget* widget) {
    const std::string& name = widget->getName();
    if (name == "blackout") onBlackoutTouched();
    else if (name == "btn_close") closeWindowWithHOResume();
    else if (name == "btn_add_hint" || name == "btn_add_shards") openStoreWindow();
}

void NoShardsWindow::openStoreWindow() { openStore({{"set_scrollview_start_pos", 100.0f}, {"scroll_pos", "shards"}}, {getID(), "WND_MEMORIES_MENU"}); }

const WindowClass<NoShardsWindow> noShardsWindowClass{"WND_NO_SHARDS"};
