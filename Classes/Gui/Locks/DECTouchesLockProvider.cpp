#include "Classes/Gui/Locks/DECTouchesLockProvider.h"

#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"

DECTouchesLockProvider::DECTouchesLockProvider() {
    if (const IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) historyButtonLocker_.addLockersTracker(hud->getDialogElementsContainer());
}
