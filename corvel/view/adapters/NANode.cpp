#include "corvel/view/adapters/NANode.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "engine/ui/Widget.h"

using engine::Color3;
using engine::Node;
using engine::Size;
using engine::Vec2;

static const BGDBuiltInAdapter registered(&NANode::create);

namespace {

const BConfiguration& configuration() { return *BGameManager::getInstance()->getConfiguration(); }

void setRotationX(Node& node, float angle) { node.setRotationAngles(angle, node.getRotationY()); }
void setRotationY(Node& node, float angle) { node.setRotationAngles(node.getRotationX(), angle); }

NParam<Node> tintParam(const char* key, uint8_t Color3::*part) {
    NParam<Node> made = partParam(key, 255, &Node::setColor, &Node::getColor, part, 1);
    made.kind = PK_BYTE;
    return made;
}

// Fractions of the parent's size.
NParam<Node> relativePositionParam(const char* key, float Vec2::*axis) {
    const auto set = [=](Node& node, const BValue& value) {
        if (!node.getParent()) return false;
        Vec2 relative, position = node.getPosition();
        relative.*axis = value.getFloat();
        position.*axis = BCommonHelper::absolutePos(relative, node.getParent(), false).*axis;
        node.setPosition(position);
        return true;
    };
    const auto get = [=](Node& node) -> BValue {
        if (!node.getParent()) return {};
        return BCommonHelper::percentPos(node.getPosition(), node.getParent(), false).*axis;
    };
    return {key, PK_FLOAT, 0.0f, set, get};
}

// One side after the other: a widget that is still as large as its picture must not forget the first.
void setSide(Node& node, float Size::*side, float length) {
    const auto* widget = dynamic_cast<const engine::Widget*>(&node);
    Size size = widget ? widget->getGivenSize() : node.getContentSize();
    size.*side = length;
    node.setContentSize(size);
}

// A size takes the scroll view's inner size and the sprite's texture rectangle with it.
auto sizeParam(const char* key, float Size::*side, int id, int innerID) {
    const auto set = [=](Node& node, float length) { setSide(node, side, length); };
    const auto get = [=](Node& node) { return node.getContentSize().*side; };
    return param(key, 0.0f, set, get, 1.0f)
        .refreshing({{NT_UI_SCROLL_VIEW, {innerID}}, {NT_NODE, {id}}})
        .reapplying({{NT_SPRITE, {1, 2, 3, 4}}});
}

// Written against the screen's design size, read against the game's: stored views rely on it.
auto relativeSizeParam(const char* key, float Size::*side) {
    const auto set = [=](Node& node, float part) {
        Size relative;
        relative.*side = part;
        setSide(node, side, BCommonHelper::absoluteSize(relative, node.isUseResEars()).*side);
    };
    const auto get = [=](Node& node) { return BCommonHelper::percentSize(node.getContentSize(), configuration().getGameDesignSize(), true).*side; };
    return param(key, 0.0f, set, get);
}

const NTypeInfo info{
    .type = NT_NODE,
    .name = "Node",
    .schema = {NT_NODE},
    .edit = {0, 1, 2, 3, 4, 5, 6, 7, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 24, 25},
    .save = {0, 1, 2, 3, 5, 4, 9, 8, 11, 10, 13, 12, 14, 15, 16, 17, 19, 18, 23, 22, 24, 25},
    .crossTarget = {0, 1, 2, 3, 5, 4, 7, 6, 11, 10, 13, 12, 14, 15, 16, 17, 19, 18, 21, 20, 24, 25},
};

const std::vector<NParam<Node>> params{
    param("layer", 0, &Node::setLocalZ, &Node::getLocalZ, 1),
    param("use_copacity", false, &Node::setCascadeOpacity, &Node::isCascadeOpacity),
    param("use_ccolor", false, &Node::setCascadeColor, &Node::isCascadeColor),
    param("use_rears", false, &Node::setIsUseResEars, &Node::isUseResEars),
    param("scale_y", 1.0f, &Node::setScaleY, &Node::getScaleY, 0.05f),
    param("scale_x", 1.0f, &Node::setScaleX, &Node::getScaleX, 0.05f),
    param("pos_y", 0.0f, &Node::setPositionY, &Node::getPositionY, 1.0f),
    param("pos_x", 0.0f, &Node::setPositionX, &Node::getPositionX, 1.0f),
    relativePositionParam("rpos_y", &Vec2::y),
    relativePositionParam("rpos_x", &Vec2::x),
    param("skew_y", 0.0f, &Node::setSkewY, &Node::getSkewY, 0.05f),
    param("skew_x", 0.0f, &Node::setSkewX, &Node::getSkewX, 0.05f),
    param("rotate_y", 0.0f, setRotationY, &Node::getRotationY, 0.05f),
    param("rotate_x", 0.0f, setRotationX, &Node::getRotationX, 0.05f),
    tintParam("tcolor_r", &Color3::r),
    tintParam("tcolor_g", &Color3::g),
    tintParam("tcolor_b", &Color3::b),
    param("opacity", 255, &Node::setOpacity, &Node::getOpacity, 1),
    partParam("anc_y", 0.0f, &Node::setAnchorPoint, &Node::getAnchorPoint, &Vec2::y, 0.01f),
    partParam("anc_x", 0.0f, &Node::setAnchorPoint, &Node::getAnchorPoint, &Vec2::x, 0.01f),
    sizeParam("cs_height", &Size::height, NP_CS_HEIGHT, 5),
    sizeParam("cs_width", &Size::width, NP_CS_WIDTH, 4),
    relativeSizeParam("rcs_height", &Size::height),
    relativeSizeParam("rcs_width", &Size::width),
    param("visible", true, &Node::setVisible, &Node::isVisible),
    param("create", true, &Node::setIsAutoCreate, &Node::isAutoCreate),
};

} // namespace

NANode::NANode() : NTableAdapter(info, params) {}

CreationSchema NANode::startSize(float widthPart, float heightPart) {
    const Size& design = configuration().getGLViewDesignSize();
    const BValue::IntMap size{{NP_CS_WIDTH, design.width / widthPart}, {NP_CS_HEIGHT, design.height / heightPart}};
    return {{PK_PARAMS, BValue::IntMap{{NT_NODE, size}}, "Params", false}};
}
