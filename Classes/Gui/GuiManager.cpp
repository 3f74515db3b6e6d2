#include "Classes/Gui/GuiManager.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Keyboard/IdleKeyboardHandler.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Sessions/GameSession.h"
#include "corvel/view/BGDInfo.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <climits>

namespace {

const std::string seasonWindowKey = "WND_SEASON_OFFER";

} // namespace

GuiManagerListener::~GuiManagerListener() { GuiManager::getInstance().delGuiManagerListener(this); }

GuiManager::GuiManager() : idleKeyboardHandler_(std::make_unique<IdleKeyboardHandler>()) {}

GuiManager::~GuiManager() = default;

GuiManager& GuiManager::getInstance() {
    // Never destroyed: layers and lock providers report here however late they go.
    static GuiManager& instance = *new GuiManager;
    return instance;
}

std::string GuiManager::getUISkinAdaptive() { return GameDirector::getInstance().getAdaptiveScreenRatio() ? "LONG" : "SQUARE"; }

std::string GuiManager::getUISkinByRatio() {
    switch (GameDirector::getInstance().getNearestScreenRatio()) {
    case GameDirector::SR_4X3: return "RATIO4X3";
    case GameDirector::SR_4_3X3: return "RATIO4_3X3";
    case GameDirector::SR_16X9: return "RATIO16X9";
    case GameDirector::SR_19_5X9: case GameDirector::SR_18_5X9: case GameDirector::SR_20X9: return "RATIO19_5X9";
    default: return {};
    }
}

// --- The HUD

IMainSessionGui* GuiManager::getMainGui() const { return mainGui_; }

void GuiManager::createMainGui() {
    if (mainGui_) return;
    ViewsLoader::getInstance().createView("UI_SCENE", getUISkinAdaptive()); // comes back through createGui
    if (mainGui_) mainGui_->setAnchorPoint({0.5f, 0.5f});
    KeyboardManager::getInstance().addHandlerToChain(idleKeyboardHandler_.get());
}

void GuiManager::placeMainGuiOnScene(GameScene* scene) {
    if (!scene || !mainGui_ || mainGui_->getParent()) return;
    mainGui_->setPosition(scene->getContentSize().toVec() / 2);
    scene->placeElementOnScene(mainGui_);
}

void GuiManager::removeMainGui() {
    if (!mainGui_) return;
    mainGui_->releaseMainGui();
    KeyboardManager& keyboard = KeyboardManager::getInstance();
    keyboard.delHandlerFromChain(idleKeyboardHandler_.get());
    listeners_.remove(mainGui_);
    // It may be one of its own buttons that has led here.
    std::exchange(mainGui_, nullptr)->releaseLater();

    // Its windows go with it, and nobody will report their ends.
    for (const auto& [id, window] : std::exchange(windowsMap_, {})) {
        keyboard.delHandlerFromChain(window);
        listeners_.remove(window);
    }
    opennedWindows_.clear();
    movingWindows_.clear();
    windowsActions_.clear();
    runningActionsCount_ = 0;
    mainGuiLocked_ = false;
}

void GuiManager::cleanupManager() {
    removeMainGui();
    layers_.clear();
    buildingLayers_.clear();
    windowsMap_.clear();
    opennedWindows_.clear();
    movingWindows_.clear();
    windowsActions_.clear();
    runningActionsCount_ = 0;
    listeners_.clear();
}

void GuiManager::onGameSessionOpen(GameSession* session) {
    if (mainGui_ && session && session->getSessionLogic()) mainGui_->attachSessionLogic(session->getSessionLogic());
}

void GuiManager::onCurSessionLogicRemove() {
    if (mainGui_) mainGui_->detachSessionLogic();
}

float GuiManager::animateSceneAppearance(eSceneType type) { return mainGui_ ? mainGui_->animateSceneAppearance(type) : 0; }
float GuiManager::animateSceneClosing(eSceneType type) { return mainGui_ ? mainGui_->animateSceneClosing(type) : 0; }

void GuiManager::onGainFocus() {
    for (const auto& window : std::vector<engine::RefPtr<BaseWindow>>(opennedWindows_.begin(), opennedWindows_.end())) window->onGainFocus();
}

void GuiManager::onAfterGainFocus() {
    for (const auto& window : std::vector<engine::RefPtr<BaseWindow>>(opennedWindows_.begin(), opennedWindows_.end())) window->onAfterGainFocus();
}

// --- The registry

std::string GuiManager::windowIDOf(std::string name) { return dataHelper::upperCase(std::move(name)); }

std::string GuiManager::registryKey(const std::string& id) { return SeasonOffersManager::getInstance().checkIfSeasonWindow(id) ? seasonWindowKey : id; }

BaseWindow* GuiManager::findWindow(const std::string& id) const {
    const auto found = windowsMap_.find(registryKey(id));
    return found == windowsMap_.end() ? nullptr : found->second;
}

BaseWindow* GuiManager::getWindow(const std::string& id) {
    if (BaseWindow* window = findWindow(id)) return window;
    if (!mainGui_) return nullptr;

    const std::string key = registryKey(id);
    sBGDNodeInfo node;
    if (key != seasonWindowKey) {
        node.name = id;
    } else if (const auto* offer = SeasonOffersManager::getInstance().getActiveSeasonOffer()) {
        ViewsLoader::getInstance().loadRequiredView(offer->popupViewID); // the season may have begun since the server announced it
        node.name = offer->popupViewID;
    }
    const auto window = createWindow(node);
    if (!window) return nullptr;

    windowsMap_[key] = window.get();
    layers_.push_back(window.get()); // so that it can be rebuilt from a view like one that a view has made
    window->setName(engine::lowerCase(node.name)); // as views name them
    window->setContentSize(mainGui_->getContentSize());
    hangUnderMainGui(*window, INT_MAX - 1); // under the HUD's touch lock alone
    window->setupStartState();
    return window.get();
}

engine::RefPtr<BaseWindow> GuiManager::createWindow(const sBGDNodeInfo& node) {
    const std::string id = windowIDOf(node.name);
    const sWindowInfo* info = DataManager::getInstance().getWindowInfo(id);
    const auto create = info ? GuiClasses::findWindow(id) : nullptr;
    const auto window = create ? create(*info, node) : nullptr;
    if (window) window->setNotifier(this);
    return window;
}

// It stands where its view has it, or else in the HUD's corner.
void GuiManager::hangUnderMainGui(BaseWindow& window, int localZ) {
    window.setVisible(false);
    mainGui_->addChild(&window, localZ);
}

bool GuiManager::isWindowOpen(const std::string& id) const { return std::ranges::find(opennedWindows_, findWindow(id)) != opennedWindows_.end(); }

bool GuiManager::checkWindowState(const std::string& id, eWindowState state) const {
    const BaseWindow* window = findWindow(id);
    return !window || window->checkState(state);
}

bool GuiManager::isAsking(const std::string& id) const {
    const BaseWindow* question = findWindow(id);
    return question && (question->checkState(WS_OPENING) || question->checkState(WS_OPENED));
}

BaseWindow* GuiManager::createViewWindow(const std::string& viewID) {
    const auto window = mainGui_ ? engine::refCast<BaseWindow>(ViewsLoader::getInstance().createView(viewID, getUISkinAdaptive())) : nullptr;
    if (!window) return nullptr;
    windowsMap_[viewID] = window.get();
    hangUnderMainGui(*window, window->getLocalZ());
    return window.get();
}

void GuiManager::createAndRegisterWindowExternal(const std::string& id) {
    BaseWindow* window = windowsMap_.contains(id) ? nullptr : createViewWindow(id);
    if (!window) return;
    window->setLocalZ(410);
    window->setupStartState();
}

void GuiManager::unregisterWindowAndCleanup(const std::string& id) {
    if (!isWindowOpen(id)) dropWindow(id);
}

void GuiManager::registerSeasonWindow(BaseWindow* window) {
    if (!window || findWindow(seasonWindowKey) == window) return;
    unregisterSeasonWindow();
    windowsMap_[seasonWindowKey] = window;
}

void GuiManager::unregisterSeasonWindow() { dropWindow(seasonWindowKey); }

void GuiManager::dropWindow(const std::string& key) {
    const auto found = windowsMap_.find(key);
    if (found == windowsMap_.end()) return;
    const engine::RefPtr<BaseWindow> window = found->second;
    windowsMap_.erase(found);
    window->removeFromParent();
    KeyboardManager::getInstance().delHandlerFromChain(window.get());
    // Whoever has heard of it waits for its end. An open one may have been told to close, and wait for other windows to come to rest.
    if (window->checkState(WS_OPENING) || window->checkState(WS_OPENED)) window->close({});
    if (window->checkState(WS_CLOSING)) window->closeActionFinish();
    notifyGuiLayerRemoving(window.get());
}
