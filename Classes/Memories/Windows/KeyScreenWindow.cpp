#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "engine/ui/Widget.h"

namespace {

// Tells where keys come from. The map tries its purchase again as this closes.
class KeyScreenWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void onWidgetClickUp(engine::Widget* widget) override {
        if (widget->getName() == "btn_close") closeThisWindow();
    }
};

using KeyScreenUnlockWindow = KeyScreenWindow;

const WindowClass<KeyScreenWindow> keyScreenClass{"WND_MEMORIES_MAP_KEY_SCREEN"};
const WindowClass<KeyScreenUnlockWindow> keyScreenUnlockClass{"WND_MEMORIES_MAP_KEY_SCREEN_UNLOCK"};

} // namespace
