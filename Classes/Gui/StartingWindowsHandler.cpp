#include "Classes/Gui/StartingWindowsHandler.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Memories/MemoriesManager.h"

#include <algorithm>
#include <utility>

StartingWindowsHandler::~StartingWindowsHandler() {
    // Else the controller would wait for ever for the end of the window that was showing.
    releaseHandledStartingWindows();
    clearAllAssociatedWindows();
}

void StartingWindowsHandler::pushStartingWindowToQueue(eStartingWindowType type, const BValue::Map& params) {
    if (!startingWindowsController_) return;
    startingWindowsController_->pushStartingWindowToQueue(std::make_shared<sStartingWindowShowData>(sStartingWindowShowData{this, type, params}));
}

bool StartingWindowsHandler::mayInterrupt() {
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    return hud && !hud->isPhoneGuiOpened() && !hud->isCSRunning() && hud->getCurrentlyRunningTransitionID().empty() && !hud->getSessionSceneCurtain() &&
           hud->getRunningBBT().empty() && !MemoriesManager::getInstance().isCurrentlyInMemoriesHO();
}

void StartingWindowsHandler::requestNextStartingWindowHandling() {
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    if (startingWindowsController_ && hud && !hud->isPhoneGuiOpened() && !hud->isCSRunning()) startingWindowsController_->handleNextWindow();
}

void StartingWindowsHandler::releaseHandledStartingWindows() {
    for (const StartingWindow& entry : std::exchange(handlingWindows_, {}))
        if (startingWindowsController_) startingWindowsController_->notifyWindowHandled(entry);
}

void StartingWindowsHandler::clearAllAssociatedWindows() {
    if (startingWindowsController_) startingWindowsController_->clearAllWindowsAssociatedWithHandler(this);
}

void StartingWindowsHandler::handleStartingWindowShow(const StartingWindow& entry) {
    if (!entry) return;
    handlingWindows_.push_back(entry);
    handleStartingWindowShowInternal(entry);
}

bool StartingWindowsHandler::isAlreadyHandlingWindow(const StartingWindow& entry) const {
    return std::ranges::find(handlingWindows_, entry) != handlingWindows_.end();
}
