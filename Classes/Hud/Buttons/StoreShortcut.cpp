#include "Classes/Hud/Buttons/StoreShortcut.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Offers/StoreWindow.h"

namespace storeShortcut {

StoreWindow* findOpenStore() {
    GuiManager& gui = GuiManager::getInstance();
    return gui.isWindowOpen("WND_STORE") ? gui.getWindowAs<StoreWindow>("WND_STORE") : nullptr;
}

bool isMenuOpen() { return GuiManager::getInstance().isWindowOpen("WND_MEMORIES_MAP") || GuiManager::getInstance().isWindowOpen("WND_PAUSE"); }

void open(const std::string& offers, const std::vector<std::string>& windowsToClose) {
    GuiManager& gui = GuiManager::getInstance();
    if (auto* pause = gui.isWindowOpen("WND_PAUSE") ? gui.getWindowAs<PauseWindow>("WND_PAUSE") : nullptr) pause->hideMenuUI();
    const BValue::Map params = {{"metric_type", "OPEN"}, {"scroll_pos", offers}};
    gui.addOpenWndsSimultaneouslyWithCloseTogetherAction(windowsToClose, {{"WND_STORE", params}});
}

} // namespace storeShortcut
