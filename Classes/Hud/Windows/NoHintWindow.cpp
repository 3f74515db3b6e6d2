#include "Classes/Hud/Windows/NoHintWindow.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"

void NoHintWindow::openStoreWindow() {
    closeThisWindow();
    openStore({{"store_on_top", true}, {"scroll_pos", "hints"}}, {});
    if (TutorialGuiManagerProxy* tutorial = GuiManager::getInstance().getGuiManagerProxy()) tutorial->onAddHintBtnOnNoHintWndPressed();
}

const WindowClass<NoHintWindow> noHintWindowClass{"WND_NO_HINT"};
