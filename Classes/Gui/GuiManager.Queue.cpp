#include "Classes/Gui/GuiManager.h"

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"

#include <algorithm>

// --- Running

void GuiManager::pushWndAction(WindowActions group) {
    windowsActions_.push_back(std::move(group));
    updateWindowsActions();
}

void GuiManager::updateWindowsActions() {
    if (startingGroup_ || runningActionsCount_ > 0) return;
    startingGroup_ = true;
    // A group that starts nothing, or whose windows are done at once, doesn't hold the next one up.
    while (runningActionsCount_ == 0 && !windowsActions_.empty()) {
        const WindowActions group = std::move(windowsActions_.front());
        windowsActions_.pop_front();
        for (const WindowAction& action : group) {
            ++runningActionsCount_; // before, as the end may be reported from inside
            if (!action()) onWindowActionFinish();
        }
    }
    startingGroup_ = false;
    if (runningActionsCount_ > 0) onWindowActionStart();
}

void GuiManager::onWindowActionStart() {
    if (mainGui_ && !std::exchange(mainGuiLocked_, true)) mainGui_->onWindowActionStart();
}

void GuiManager::onWindowActionFinish() {
    if (runningActionsCount_ > 0) --runningActionsCount_;
    if (runningActionsCount_ > 0 || startingGroup_) return;
    if (std::exchange(mainGuiLocked_, false) && mainGui_) mainGui_->onWindowActionFinish();
    updateWindowsActions();
}

// A window that was moved behind the queue's back ends no action of another.
void GuiManager::settleActionOf(const BaseGuiLayer* window) {
    if (std::erase(movingWindows_, window) > 0) onWindowActionFinish();
}

bool GuiManager::openWindow(const std::string& id, const BValue& params) {
    BaseWindow* window = getWindow(id);
    if (!window || !window->checkState(WS_CLOSED)) return false;
    if (startingGroup_) movingWindows_.push_back(window);
    window->open(params);
    return true;
}

bool GuiManager::closeWindow(const std::string& id, const BValue& params) {
    BaseWindow* window = findWindow(id);
    if (!window || !window->checkState(WS_OPENED)) return false;
    std::erase(opennedWindows_, window);
    listeners_.remove(window);
    if (startingGroup_) movingWindows_.push_back(window);
    window->close(params);
    return true;
}

// --- What windows report

void GuiManager::notifyOnWindowStartOpen(BaseWindow* window) {
    const std::string id = window ? window->getID() : "";
    if (window && guiManagerProxy_) guiManagerProxy_->onWindowStartOpen(id);
    listeners_.each([&](GuiManagerListener& listener) { listener.onWindowStartOpen(id); });
}

void GuiManager::notifyOnWindowStartClose(BaseWindow* window) {
    const std::string id = window ? window->getID() : "";
    if (window && guiManagerProxy_) guiManagerProxy_->onWindowStartClose(id);
    listeners_.each([&](GuiManagerListener& listener) { listener.onWindowStartClose(id); });
}

void GuiManager::notifyOnWindowOpened(BaseWindow* window) {
    if (!window) return;
    const std::string id = window->getID();
    if (std::ranges::find(opennedWindows_, window) == opennedWindows_.end()) {
        // Among equals the newest counts as the lowest.
        const auto above = std::ranges::find_if(opennedWindows_, [&](const BaseWindow* open) { return open->getLocalZ() >= window->getLocalZ(); });
        opennedWindows_.insert(above, window);
    }
    listeners_.add(window);
    settleActionOf(window);
    if (guiManagerProxy_) guiManagerProxy_->onWindowOpened(id);
    listeners_.each([&](GuiManagerListener& listener) { listener.onWindowOpened(id); });
}

void GuiManager::notifyOnWindowClosed(BaseWindow* window) {
    const std::string id = window ? window->getID() : "";
    settleActionOf(window);
    if (window && guiManagerProxy_) guiManagerProxy_->onWindowClosed(id);
    listeners_.each([&](GuiManagerListener& listener) { listener.onWindowClosed(id); });
}

// --- Requests

GuiManager::WindowAction GuiManager::opening(const std::string& id, const BValue& params) {
    return [=, this] { return openWindow(id, params); };
}

GuiManager::WindowAction GuiManager::closing(const std::string& id, const BValue& params) {
    return [=, this] { return closeWindow(id, params); };
}

GuiManager::WindowIDs GuiManager::openWindowsOver(const std::string& id) const {
    const BaseWindow* below = findWindow(id);
    WindowIDs over;
    for (auto window = opennedWindows_.rbegin(); window != opennedWindows_.rend() && *window != below; ++window) over.push_back((*window)->getID());
    return over;
}

GuiManager::WindowActions GuiManager::closingOpenOnes(const WindowIDs& ids) {
    WindowActions group;
    for (const BaseWindow* window : opennedWindows_)
        if (std::ranges::find(ids, window->getID()) != ids.end()) group.push_back(closing(window->getID(), {}));
    return group;
}

void GuiManager::addOpenWndAction(const std::string& id, const BValue& params) {
    if (getWindow(id) && !isWindowOpen(id)) pushWndAction({opening(id, params)});
}

void GuiManager::addCloseWndAction(const std::string& id, const BValue& params) {
    if (std::erase(opennedWindows_, findWindow(id)) > 0) pushWndAction({closing(id, params)});
}

void GuiManager::addCloseOverWindowsByCascadAction(const BValue& params, const std::string& id) {
    for (const std::string& over : openWindowsOver(id)) addCloseWndAction(over, params);
}

void GuiManager::addCloseOverWindowsTogetherAction(const BValue& params, const std::string& id) {
    WindowActions group;
    for (const std::string& over : openWindowsOver(id)) group.push_back(closing(over, params));
    pushWndAction(std::move(group));
}

void GuiManager::addOpenWndWithCloseOverWindowsTogetherAction(const std::string& id, const BValue& params, const std::string& belowID) {
    WindowActions group;
    for (const std::string& over : openWindowsOver(belowID)) group.push_back(closing(over, {}));
    group.push_back(opening(id, params));
    pushWndAction(std::move(group));
}

void GuiManager::addOpenWndWithCloseWindowsTogetherAction(const WindowIDs& closeIDs, const std::string& id, const BValue& params) {
    WindowActions group = closingOpenOnes(closeIDs);
    group.push_back(opening(id, params));
    pushWndAction(std::move(group));
}

void GuiManager::addOpenWndsSimultaneouslyWithCloseTogetherAction(const WindowIDs& closeIDs, const BValue::Map& windows) {
    WindowActions group = closingOpenOnes(closeIDs);
    for (const auto& [id, params] : windows)
        if (getWindow(id) && !isWindowOpen(id)) group.push_back(opening(id, params));
    pushWndAction(std::move(group));
}

void GuiManager::addOpenWindowsSimultaneouslyAction(const BValue::Map& windows) { addOpenWndsSimultaneouslyWithCloseTogetherAction({}, windows); }

void GuiManager::openSavedWindows() {
    if (!windowsToReopen_.empty()) addOpenWindowsSimultaneouslyAction(std::exchange(windowsToReopen_, {}));
}

void GuiManager::closeOpenSavedWindows() {
    if (windowsToClose_.empty() && windowsToReopen_.empty()) return;
    addOpenWndsSimultaneouslyWithCloseTogetherAction(std::exchange(windowsToClose_, {}), std::exchange(windowsToReopen_, {}));
}
