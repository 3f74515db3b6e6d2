#include "Classes/Gui/Keyboard/IdleKeyboardHandler.h"

#include "Classes/Gui/GuiManager.h"

bool IdleKeyboardHandler::handleBackButtonReleaseEvent() {
    GuiManager::getInstance().addOpenWndAction("WND_QUIT_GAME");
    return true;
}
