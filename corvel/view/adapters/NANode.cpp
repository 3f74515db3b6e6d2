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

uint8_t byte(const BValue& value) { return static_cast<uint8_t>(value.getInt()); }

bool setNumber(Node& node, void (Node::*setter)(float), const BValue& value) {
    (node.*setter)(value.getFloat());
    return true;
}

bool setFlag(Node& node, void (Node::*setter)(bool), const BValue& value) {
    (node.*setter)(value.getBool());
    return true;
}

// Fractions of the parent's size.
bool setRelativePos(Node& node, const Vec2& relative, bool horizontal) {
    if (!node.getParent()) return false;
    const Vec2 position = BCommonHelper::absolutePos(relative, node.getParent(), false);
    if (horizontal) node.setPositionX(position.x);
    else node.setPositionY(position.y);
    return true;
}

BValue getRelativePos(Node& node, bool horizontal) {
    if (!node.getParent()) return {};
    const Vec2 relative = BCommonHelper::percentPos(node.getPosition(), node.getParent(), false);
    return horizontal ? relative.x : relative.y;
}

// One side after the other: a widget that is still as large as its picture must not forget the first.
bool setSide(Node& node, float Size::*side, float length) {
    const auto* widget = dynamic_cast<const engine::Widget*>(&node);
    Size size = widget ? widget->getGivenSize() : node.getContentSize();
    size.*side = length;
    node.setContentSize(size);
    return true;
}

// Written against the screen's design size, read against the game's: stored views rely on it.
Size relativeSize(Node& node) { return BCommonHelper::percentSize(node.getContentSize(), configuration().getGameDesignSize(), true); }

const NTypeInfo info{
    .type = NT_NODE,
    .name = "Node",
    .schema = {NT_NODE},
    .edit = {0, 1, 2, 3, 4, 5, 6, 7, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 24, 25},
    .save = {0, 1, 2, 3, 5, 4, 9, 8, 11, 10, 13, 12, 14, 15, 16, 17, 19, 18, 23, 22, 24, 25},
    .crossTarget = {0, 1, 2, 3, 5, 4, 7, 6, 11, 10, 13, 12, 14, 15, 16, 17, 19, 18, 21, 20, 24, 25},
};

// A size takes the scroll view's inner size and the sprite's texture rectangle with it.
constexpr int innerWidth = 4, innerHeight = 5;
const ParamIdsByType textureRect{{NT_SPRITE, {1, 2, 3, 4}}};

const std::vector<NParam<Node>> params{
    {"layer", PK_INT, 0, [](Node& n, const BValue& v) { n.setLocalZ(v.getInt()); return true; }, [](Node& n) { return BValue(n.getLocalZ()); }, 1},
    {"use_copacity", PK_BOOL, false, [](Node& n, const BValue& v) { return setFlag(n, &Node::setCascadeOpacity, v); }, [](Node& n) { return BValue(n.isCascadeOpacity()); }},
    {"use_ccolor", PK_BOOL, false, [](Node& n, const BValue& v) { return setFlag(n, &Node::setCascadeColor, v); }, [](Node& n) { return BValue(n.isCascadeColor()); }},
    {"use_rears", PK_BOOL, false, [](Node& n, const BValue& v) { n.setIsUseResEars(v.getBool()); return true; }, [](Node& n) { return BValue(n.isUseResEars()); }},
    {"scale_y", PK_FLOAT, 1.0f, [](Node& n, const BValue& v) { return setNumber(n, &Node::setScaleY, v); }, [](Node& n) { return BValue(n.getScaleY()); }, 0.05f},
    {"scale_x", PK_FLOAT, 1.0f, [](Node& n, const BValue& v) { return setNumber(n, &Node::setScaleX, v); }, [](Node& n) { return BValue(n.getScaleX()); }, 0.05f},
    {"pos_y", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { return setNumber(n, &Node::setPositionY, v); }, [](Node& n) { return BValue(n.getPositionY()); }, 1.0f},
    {"pos_x", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { return setNumber(n, &Node::setPositionX, v); }, [](Node& n) { return BValue(n.getPositionX()); }, 1.0f},
    {"rpos_y", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { return setRelativePos(n, {0, v.getFloat()}, false); }, [](Node& n) { return getRelativePos(n, false); }},
    {"rpos_x", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { return setRelativePos(n, {v.getFloat(), 0}, true); }, [](Node& n) { return getRelativePos(n, true); }},
    {"skew_y", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { return setNumber(n, &Node::setSkewY, v); }, [](Node& n) { return BValue(n.getSkewY()); }, 0.05f},
    {"skew_x", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { return setNumber(n, &Node::setSkewX, v); }, [](Node& n) { return BValue(n.getSkewX()); }, 0.05f},
    {"rotate_y", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { n.setRotationAngles(n.getRotationX(), v.getFloat()); return true; }, [](Node& n) { return BValue(n.getRotationY()); }, 0.05f},
    {"rotate_x", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { n.setRotationAngles(v.getFloat(), n.getRotationY()); return true; }, [](Node& n) { return BValue(n.getRotationX()); }, 0.05f},
    {"tcolor_r", PK_BYTE, 255, [](Node& n, const BValue& v) { n.setColor({byte(v), n.getColor().g, n.getColor().b}); return true; }, [](Node& n) { return BValue(int(n.getColor().r)); }, 1},
    {"tcolor_g", PK_BYTE, 255, [](Node& n, const BValue& v) { n.setColor({n.getColor().r, byte(v), n.getColor().b}); return true; }, [](Node& n) { return BValue(int(n.getColor().g)); }, 1},
    {"tcolor_b", PK_BYTE, 255, [](Node& n, const BValue& v) { n.setColor({n.getColor().r, n.getColor().g, byte(v)}); return true; }, [](Node& n) { return BValue(int(n.getColor().b)); }, 1},
    {"opacity", PK_INT, 255, [](Node& n, const BValue& v) { n.setOpacity(byte(v)); return true; }, [](Node& n) { return BValue(int(n.getOpacity())); }, 1},
    {"anc_y", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { n.setAnchorPoint({n.getAnchorPoint().x, v.getFloat()}); return true; }, [](Node& n) { return BValue(n.getAnchorPoint().y); }, 0.01f},
    {"anc_x", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { n.setAnchorPoint({v.getFloat(), n.getAnchorPoint().y}); return true; }, [](Node& n) { return BValue(n.getAnchorPoint().x); }, 0.01f},
    {"cs_height", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { return setSide(n, &Size::height, v.getFloat()); }, [](Node& n) { return BValue(n.getContentSize().height); },
     1.0f, {}, {{NT_UI_SCROLL_VIEW, {innerHeight}}, {NT_NODE, {NP_CS_HEIGHT}}}, textureRect},
    {"cs_width", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { return setSide(n, &Size::width, v.getFloat()); }, [](Node& n) { return BValue(n.getContentSize().width); },
     1.0f, {}, {{NT_UI_SCROLL_VIEW, {innerWidth}}, {NT_NODE, {NP_CS_WIDTH}}}, textureRect},
    {"rcs_height", PK_FLOAT, 0.0f,
     [](Node& n, const BValue& v) { return setSide(n, &Size::height, BCommonHelper::absoluteSize(Size(0, v.getFloat()), n.isUseResEars()).height); },
     [](Node& n) { return BValue(relativeSize(n).height); }},
    {"rcs_width", PK_FLOAT, 0.0f,
     [](Node& n, const BValue& v) { return setSide(n, &Size::width, BCommonHelper::absoluteSize(Size(v.getFloat(), 0), n.isUseResEars()).width); },
     [](Node& n) { return BValue(relativeSize(n).width); }},
    {"visible", PK_BOOL, true, [](Node& n, const BValue& v) { return setFlag(n, &Node::setVisible, v); }, [](Node& n) { return BValue(n.isVisible()); }},
    {"create", PK_BOOL, true, [](Node& n, const BValue& v) { n.setIsAutoCreate(v.getBool()); return true; }, [](Node& n) { return BValue(n.isAutoCreate()); }},
};

} // namespace

NANode::NANode() : NTableAdapter(info, params) {}

CreationSchema NANode::startSize(float widthPart, float heightPart) {
    const Size& design = configuration().getGLViewDesignSize();
    const BValue::IntMap size{{NP_CS_WIDTH, design.width / widthPart}, {NP_CS_HEIGHT, design.height / heightPart}};
    return {{PK_PARAMS, BValue::IntMap{{NT_NODE, size}}, "Params", false}};
}
