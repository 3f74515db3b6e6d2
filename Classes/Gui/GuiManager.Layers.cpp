#include "Classes/Gui/GuiManager.h"

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Hud/MainSessionGui.h"
#include "corvel/view/BGDInfo.h"
#include "engine/core/Log.h"

#include <algorithm>

using engine::Node;
using engine::RefPtr;

RefPtr<BaseGuiLayer> GuiManager::createGui(const std::string& viewID, GameSession*) {
    const auto create = GuiClasses::findLayer(viewID);
    const auto layer = create ? create(viewID) : BaseGuiLayer::create(viewID);
    if (!layer) return nullptr;
    layer->setNotifier(this);
    // The parts of the HUD ask for it while they are being built. A second one stays an ordinary layer.
    if (auto* hud = dynamic_cast<MainSessionGui*>(layer.get()); hud && !mainGui_) {
        mainGui_ = hud;
        mainGui_->retain();
        listeners_.add(mainGui_);
    }
    return layer;
}

BaseGuiLayer* GuiManager::getGuiLayerByID(const std::string& id) const {
    const auto found = std::ranges::find(layers_, id, &BaseGuiLayer::getID);
    return found == layers_.end() ? nullptr : *found;
}

// --- The factory's hooks

RefPtr<Node> GuiManager::bgdFactoryCreateViewHook(sBGDViewInfo&, const std::string&) { return nullptr; }

RefPtr<Node> GuiManager::bgdFactoryCreateNodeHook(const Path& path, sBGDNodeInfo& info, const std::string& skin, GameSession* session) {
    RefPtr<BaseGuiLayer> layer;
    if (info.customId == "WINDOW") {
        const auto window = createWindow(info);
        if (window) windowsMap_[window->getID()] = window.get();
        layer = window;
    } else if (info.customId == "GUI_LAYER") {
        layer = createGui(info.name, session);
    } else if (isGuiLayerCreating()) {
        return buildingLayers_.back()->bgdFactoryCreateNodeHook(path, info, skin);
    }
    if (layer) layers_.push_back(layer.get());
    return layer;
}

bool GuiManager::bgdFactorySetupNodeConstructInfo(Node* node, sBGDNodeConstructInfo&) {
    if (const auto found = std::ranges::find(layers_, node); found != layers_.end()) buildingLayers_.push_back(*found);
    return false;
}

void GuiManager::bgdFactoryNodeConstructed(Node* node) {
    if (isGuiLayerCreating() && buildingLayers_.back() == node) {
        BaseGuiLayer* complete = buildingLayers_.back();
        buildingLayers_.pop_back();
        complete->setupStartState();
    }
    if (isGuiLayerCreating()) buildingLayers_.back()->bgdFactoryNodeConstructed(node);
}

bool GuiManager::bgdFactoryNodeSkipped(const Path& path, sBGDNodeInfo& info, const std::string& skin) {
    return !isGuiLayerCreating() || buildingLayers_.back()->bgdFactoryNodeSkipped(path, info, skin);
}

// --- What layers report

void GuiManager::notifyLayerStartBuildNode(BaseGuiLayer* layer) {
    if (layer) buildingLayers_.push_back(layer);
}

void GuiManager::notifyLayerFinishBuildNode(BaseGuiLayer* layer) {
    if (!layer) return;
    if (isGuiLayerCreating() && buildingLayers_.back() == layer) return buildingLayers_.pop_back();
    engine::logError("GuiManager::notifyLayerFinishBuildNode: layer <%s> don`t building now", layer->getID().c_str());
}

void GuiManager::notifyGuiLayerRemoving(BaseGuiLayer* layer) {
    std::erase(layers_, layer);
    std::erase(buildingLayers_, layer);
    std::erase(opennedWindows_, layer);
    std::erase_if(windowsMap_, [&](const auto& entry) { return entry.second == layer; });
    listeners_.remove(layer);
    settleActionOf(layer);
}
