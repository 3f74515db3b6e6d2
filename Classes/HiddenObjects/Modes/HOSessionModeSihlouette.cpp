#include "Classes/HiddenObjects/Modes/HOSessionModeSihlouette.h"

#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/adapters/CreationResource.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"

namespace {

const sBGDNodeInfo* findSilhouette(std::vector<std::string> group, const std::string& name) {
    group.insert(group.begin(), "HO_ITEMS_SILHOUETTES");
    return sessions::views().getNodeInfo(std::move(group), name, "DEFAULT");
}

// Unless the object names its picture, that bears the object's name without its last part.
const sBGDNodeInfo* silhouetteOf(const sHiddenObjInfo& object) {
    const size_t end = object.id.rfind('_');
    const std::string stem = end == std::string::npos ? "" : object.id.substr(0, end);
    const bool isNamed = !object.silhouettes.empty();
    if (isNamed ? !object.silhouettes.contains(object.id) : stem.empty()) return nullptr;

    const std::string name = isNamed ? object.silhouettes.at(object.id).getString() : stem;
    if (const sBGDNodeInfo* single = findSilhouette({"single"}, name)) return single;
    if (!isNamed) return findSilhouette({"multiple"}, name);
    return stem.empty() ? nullptr : findSilhouette({"multiple", stem}, name);
}

} // namespace

void HOSessionModeSihlouette::onHOSessionOpened(HOSessionLogic* logic) {
    HOSessionModeWords::onHOSessionOpened(logic);
    for (const sUIPanel& panel : getUIPanels())
        if (panel.iconNode && HiddenObject::isInDebug()) panel.iconNode->setVisible(false);
}

void HOSessionModeSihlouette::updatePanelAndObjWithInfo(sUIPanel& panel, const sGHObjInfo& object) {
    HOSessionModeWords::updatePanelAndObjWithInfo(panel, object);
    updatePanelSilhouette(panel, object);
    if (panel.labelNode) panel.labelNode->setVisible(false);
}

void HOSessionModeSihlouette::updatePanelSilhouette(sUIPanel& panel, const sGHObjInfo& object) {
    if (!panel.iconNode) return;
    panel.iconNode->setVisible(true);
    panel.iconNode->setCascadeOpacity(true);
    if (const sBGDNodeInfo* picture = silhouetteOf(object.info)) showCreationPicture(*panel.iconNode, picture->creation);
}

void HOSessionModeSihlouette::onHOItemCreatedExternal(const std::string& name) {
    const auto panel = std::ranges::find(getUIPanels(), "", &sUIPanel::objectName);
    if (panel == getUIPanels().end() || isObjectPlacedOnPanel(name) || !isGHObjExists(name)) return;
    updatePanelAndObjWithInfo(*panel, *getGHObjInfo(name));
    for (engine::Node* node : std::initializer_list<engine::Node*>{panel->panelNode.get(), panel->activeBackground.get(), panel->iconNode}) {
        if (!node) continue;
        node->setVisible(true);
        node->setOpacity(255);
    }
    if (panel->iconNode) panel->iconNode->setScale(1);
}

void HOSessionModeSihlouette::clearGHObjectWithRemove(const std::string& name) {
    HOSessionModeWords::clearGHObjectWithRemove(name);
    for (sUIPanel& panel : getUIPanels()) {
        if (!showsKindOf(panel, name)) continue;
        if (panel.iconNode) panel.iconNode->setVisible(false);
        panel.objectName.clear();
    }
}
