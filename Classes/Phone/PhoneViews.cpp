#include "Classes/Phone/PhoneViews.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/text/Label.h"

using engine::Node;
using engine::RefPtr;

namespace phone {

namespace {
BGDManager& views() { return *BGameManager::getInstance()->getBGDManager(); }
}

void StartState::note(Node* node) {
    node_ = node;
    if (node) place_ = node->getPosition();
}

void StartState::restore() const {
    if (!node_) return;
    node_->stopAllActions();
    node_->setPosition(place_);
    node_->setOpacity(255);
    node_->setVisible(true);
}

void showBadge(Node* badge, bool visible) {
    if (!badge || badge->isVisible() == visible) return;
    stopTrack(badge, "action");
    if (visible) playTrack(badge, "action");
    badge->setVisible(visible);
}

void runAnew(Node* node, int tag, RefPtr<engine::Action> action) {
    if (!node) return;
    node->stopAllActionsByTag(tag);
    node->runAction(std::move(action))->setTag(tag);
}

void setText(Node* node, std::string_view path, const std::string& stringID) { gui::setText(node, path, gui::translated(stringID)); }

void setWrappedText(engine::Label& label, const std::string& stringID, float width) {
    label.setMaxLineWidth(0);
    const std::string& text = gui::translated(stringID);
    label.setString(PlayerProfile::getInstance().isCurrentLanguageKorean() ? dataHelper::preformatKoreanString(text, label, width) : text);
    label.setMaxLineWidth(width);
}

float ofScreenHeight(float share) { return SceneHelper::getScreenSize().height * share; }

RefPtr<Node> build(const sBGDNodeInfo* description, BaseGuiLayer* layer, Node* parent) {
    if (!description || !views().getFactory()) return nullptr;
    sBGDNodeInfo wanted = *description;
    wanted.params[NT_NODE][NP_CREATE] = true;
    GuiManager::getInstance().notifyLayerStartBuildNode(layer);
    const RefPtr<Node> node = views().getFactory()->createNode({}, wanted, {}, parent);
    GuiManager::getInstance().notifyLayerFinishBuildNode(layer);
    if (node) node->setVisible(true);
    return node;
}

} // namespace phone
