#include "Classes/Memories/HOMemories.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/IMainSessionGui.h"

HOMemories* HOMemories::getCurrent() {
    const IMainSessionGui* gui = GuiManager::getInstance().getMainGui();
    return gui ? dynamic_cast<HOMemories*>(gui->getSessionLogic()) : nullptr;
}

int HOMemories::getSessionTimeLeft() const { return 0; }
void HOMemories::pauseHOSession() {}
void HOMemories::resumeHOSession(bool) {}
