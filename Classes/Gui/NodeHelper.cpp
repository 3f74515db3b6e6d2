#include "Classes/Gui/NodeHelper.h"

#include "Classes/Data/DataHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "engine/core/Text.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"

using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

// From a node's position to its lower or upper edge, in parts of its size.
float partToEdge(const Vec2& anchor, float Vec2::*axis, bool lower) {
    const auto usual = [](float part) { return part == 0 || part == 0.5f || part == 1; };
    if (!usual(anchor.x) || !usual(anchor.y)) return 0;
    return (lower ? 0.0f : 1.0f) - anchor.*axis;
}

RefPtr<Node> copyLook(const Node& node) {
    if (const auto* sprite = dynamic_cast<const engine::Sprite*>(&node)) {
        const auto copy = engine::Sprite::create();
        copy->setSpriteFrame(sprite->getSpriteFrame());
        copy->setStretched(sprite->isStretched());
        return copy;
    }
    if (const auto* label = dynamic_cast<const engine::Label*>(&node)) {
        const auto copy = engine::Label::create();
        if (label->getKind() == engine::Label::Kind::TrueType) copy->setFont(label->getTrueTypeFont());
        if (label->getKind() == engine::Label::Kind::Bitmap) copy->setFont(label->getBitmapFont());
        if (label->getKind() == engine::Label::Kind::System) copy->setFont(label->getSystemFont());
        copy->setString(label->getString());
        copy->setTextColor(label->getTextColor());
        return copy;
    }
    return Node::create();
}

} // namespace

Node* NodeHelper::getChild(std::string_view path, Node* node) {
    for (const std::string& name : engine::split(path, '|')) {
        if (!node) break;
        node = node->getChildByName(name);
    }
    return node;
}

std::string NodeHelper::idFromName(std::string name) {
    return dataHelper::upperCase(std::move(name));
}

float NodeHelper::getNodeSidePosX(const Node* node, bool left) {
    return node ? node->getPositionX() + node->getBoundingBox().size.width * partToEdge(node->getAnchorPoint(), &Vec2::x, left) : 0;
}

float NodeHelper::getNodeSidePosY(const Node* node, bool bottom) {
    return node ? node->getPositionY() + node->getBoundingBox().size.height * partToEdge(node->getAnchorPoint(), &Vec2::y, bottom) : 0;
}

std::optional<Vec2> NodeHelper::getGraphPoint(Node* node, const std::string& graph) {
    NModuleGraphs* graphs = BGDHelper::getModuleGraphs(node, false);
    const sGraphInfo* info = graphs ? graphs->getGraphInfo(graph) : nullptr;
    if (!info || info->nodes.empty()) return std::nullopt;
    const Vec2& part = info->nodes.begin()->second.percentPos;
    return Vec2(part.x * node->getContentSize().width, part.y * node->getContentSize().height);
}

RefPtr<Node> NodeHelper::copyNode(const Node* node, const std::string& nameSuffix, bool withChildren) {
    if (!node) return nullptr;
    const RefPtr<Node> copy = copyLook(*node);
    copyNodeDefaultParams(node, copy.get(), nameSuffix);
    if (withChildren)
        for (const auto& child : node->getChildren()) copy->addChild(copyNode(child.get(), {}, true));
    return copy;
}

void NodeHelper::copyNodeDefaultParams(const Node* source, Node* target, const std::string& nameSuffix) {
    if (!source || !target) return;
    target->setScaleX(source->getScaleX());
    target->setScaleY(source->getScaleY());
    target->setPosition(source->getPosition());
    target->setRotation(source->getRotation());
    target->setContentSize(source->getContentSize());
    target->setAnchorPoint(source->getAnchorPoint());
    target->setVisible(source->isVisible());
    target->setLocalZ(source->getLocalZ());
    target->setColor(source->getColor());
    target->setOpacityModifiesColor(source->isOpacityModifiesColor());
    target->setOpacity(source->getOpacity());
    target->setName(source->getName() + nameSuffix);
}
