#include "Classes/Gui/UIAdaptiveView.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/text/Label.h"

using engine::Node;
using engine::Size;
using engine::Vec2;

engine::Size UIAdaptiveView::getAdaptiveSize() const { return GameDirector::getInstance().getSizeForAdaptiveUI(); }

void UIAdaptiveView::onNodeConstructed(Node* node) {
    if (!node || node->getCustomID() != "ADAPTIVE_SIZE") return;
    const Size area = getAdaptiveSize();
    switch (BGDHelper::getNodeTypeID(node)) {
    case NT_NODE: case NT_SPRITE: case NT_BGD_VIEW: case NT_SCALE9_SPRITE: case NT_DRAW_NODE: case NT_UI_WIDGET:
        return node->setContentSize({area.width, node->getContentSize().height});
    case NT_LABEL: case NT_BM_LABEL: case NT_SYS_LABEL: {
        const float drawnFor = GameDirector::getInstance().getAdaptiveScreenRatio() ? 16.0f / 9 : 4.0f / 3;
        const float share = area.width / area.height - drawnFor + 1;
        auto* label = dynamic_cast<engine::Label*>(node);
        if (label && share < 1) label->setDimensions({label->getDimensions().width * share, label->getDimensions().height});
        return;
    }
    default:
        return;
    }
}

bool UIAdaptiveView::onNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string&) {
    if (info.typeId != NT_BGD_VIEW || info.customId != "ADAPTIVE_VIEW") return true;
    BGDFactory* factory = BGameManager::getInstance()->getBGDManager()->getFactory();
    Node* parent = getParentFromParentsVec(parents);
    if (!factory || !parent) return true;

    sBGDNodeInfo adapted = info;
    adapted.params[NT_NODE][NP_CREATE] = true;
    adapted.creation.reset(BValue::MAP, false);
    adapted.creation.getValueMap()["skin_id"] = GuiManager::getUISkinByRatio();
    if (const auto node = factory->createNode(parents, adapted, "", nullptr)) parent->addChild(node);
    return true;
}

Node* UIAdaptiveView::getParentFromParentsVec(const Path& names) {
    Node* node = this;
    for (const std::string& name : names)
        if (node && name != getName()) node = node->getChildByName(name);
    return node;
}

void UIAdaptiveView::adaptChildren(Node* node) {
    if (!node) return;
    for (const auto& child : Children(node->getChildren())) {
        if (child->getCustomID() != "ADAPTIVE_UI") {
            adaptChildren(child.get());
            continue;
        }
        const Vec2 area = getAdaptiveSize().toVec(), anchor = child->getAnchorPoint();
        const Vec2 margin = (node->getBoundingBox().size.toVec() - area) / 2;
        child->setPosition(node->convertToNodeSpace(margin + Vec2(anchor.x * area.x, anchor.y * area.y)));
        for (const auto& framed : Children(child->getChildren())) {
            const Vec2 position = child->getNodeToParentTransform().apply(framed->getPosition());
            BCommonHelper::changeParentNode(framed.get(), node);
            framed->setPosition(position);
        }
        child->removeFromParent();
    }
}
