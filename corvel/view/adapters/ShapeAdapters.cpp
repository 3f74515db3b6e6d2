#include "corvel/nodes/BCatcherNode.h"
#include "corvel/nodes/BClippingNode.h"
#include "corvel/view/adapters/NANode.h"

using engine::Color4F;
using engine::RefPtr;
using engine::Vec2;

namespace {

// --- Shapes

constexpr int DP_SEGMENTS = 7;

const NTypeInfo drawInfo{
    .type = NT_DRAW_NODE, .name = "DrawNode", .schema = {NT_DRAW_NODE, NT_NODE},
    .edit = {7, 6, 5, 4, 3, 2, 1, 0}, .save = {8, 6, 5, 4, 3, 2, 1, 0, 7}, .crossTarget = {8, 6, 5, 4, 3, 2, 1, 0, 7},
};
const std::vector<NParam<BDrawNode>> drawParams{
    listParam("dtype", DNT_NONE, &BDrawNode::setDrawType, &BDrawNode::getDrawType,
              {{"NONE", DNT_NONE}, {"RECT", DNT_RECT}, {"CIRCLE", DNT_CIRCLE}, {"POLY", DNT_POLY}}),
    param("is_solid", false, &BDrawNode::setIsSolidDraw, &BDrawNode::isSolidDraw),
    param("dvisible", true, &BDrawNode::setIsDrawVisible, &BDrawNode::isDrawVisible),
    partParam("dcolor_r", 1.0f, &BDrawNode::setDrawColor, &BDrawNode::getDrawColor, &Color4F::r),
    partParam("dcolor_g", 1.0f, &BDrawNode::setDrawColor, &BDrawNode::getDrawColor, &Color4F::g),
    partParam("dcolor_b", 1.0f, &BDrawNode::setDrawColor, &BDrawNode::getDrawColor, &Color4F::b),
    partParam("dcolor_a", 0.75f, &BDrawNode::setDrawColor, &BDrawNode::getDrawColor, &Color4F::a),
    param("segments", 20, &BDrawNode::setDrawSegments, &BDrawNode::getDrawSegments),
    {"dinfo", PK_NONE, {}, [](BDrawNode& n, const BValue& v) { n.setRelativeDrawInfo(v); return true; }, &BDrawNode::getRelativeDrawInfo},
};

// --- Masks

const NTypeInfo clippingInfo{
    .type = NT_CLIPPING_NODE, .name = "ClippingNode", .schema = {NT_CLIPPING_NODE, NT_DRAW_NODE, NT_NODE},
    .edit = {0, 1}, .save = {0, 1}, .crossTarget = {0, 1},
};
const std::vector<NParam<BClippingNode>> clippingParams{
    param("is_clipping", false, &BClippingNode::setIsClippingEnabled, &BClippingNode::isClippingEnabled),
    param("is_inverted", false, &BClippingNode::setIsInverted, &BClippingNode::isInverted),
};

// --- Catchers of touches

const NTypeInfo catcherInfo{
    .type = NT_CATCHER_NODE, .name = "CatcherNode", .schema = {NT_CATCHER_NODE, NT_DRAW_NODE, NT_NODE},
    .edit = {5, 4, 3, 0, 1, 2}, .save = {0, 1, 2, 3, 4, 5}, .crossTarget = {0, 1, 2, 3, 4, 5},
};
using Catcher = BCatcherNode;
const std::vector<NParam<Catcher>> catcherParams{
    listParam("type", CNT_CLICK, &Catcher::setCatcherNodeType, &Catcher::getCatcherNodeType,
              {{"CLICK", CNT_CLICK}, {"TELEPORT", CNT_TELEPORT}, {"CLOSEUP", CNT_CLOSEUP}, {"ITEM", CNT_ITEM}, {"OBJECT", CNT_OBJECT},
               {"INTERACTION", CNT_INTERACTION}, {"DIALOG", CNT_DIALOG}, {"UNDEFINED", CNT_UNDEFINED}}),
    param("is_touchable", false, &Catcher::setIsTouchEnabled, &Catcher::isTouchEnabled),
    param("swal_touches", true, &Catcher::setIsSwallowTouches, &Catcher::isSwallowTouches),
    param("use_tashift", false, &Catcher::setIsTouchEndAreaShiftEnabled, &Catcher::isTouchEndAreaShiftEnabled),
    partParam("tashift_x", 1.0f, &Catcher::setTouchEndAreaShift, &Catcher::getTouchEndAreaShift, &Vec2::x),
    partParam("tashift_y", 1.0f, &Catcher::setTouchEndAreaShift, &Catcher::getTouchEndAreaShift, &Vec2::y),
};

} // namespace

// Of all three, a new node starts as a part of the design size.
template <class Target> class NAShape : public NTableAdapter<Target> {
protected:
    using NTableAdapter<Target>::NTableAdapter;
    CreationSchema createCreationSchemaInternal() override { return NANode::startSize(9, 9); }
    RefPtr<engine::Node> createTargetInternal(const BValue&) override { return engine::make<Target>(); }
};

class NADrawNode : public NAShape<BDrawNode> {
public:
    static NAdapter* create() { return createAdapter<NADrawNode>(); }
    NADrawNode() : NAShape(drawInfo, drawParams) {}

private:
    // Only circles have segments worth storing.
    bool isListed(ParamList list, int id, BDrawNode* node) override {
        return id != DP_SEGMENTS || list == ParamList::Edit || (node && node->checkDrawType(DNT_CIRCLE));
    }
};

class NAClippingNode : public NAShape<BClippingNode> {
public:
    static NAdapter* create() { return createAdapter<NAClippingNode>(); }
    NAClippingNode() : NAShape(clippingInfo, clippingParams) {}
};

class NACatcherNode : public NAShape<BCatcherNode> {
public:
    static NAdapter* create() { return createAdapter<NACatcherNode>(); }
    NACatcherNode() : NAShape(catcherInfo, catcherParams) {}
};

static const BGDBuiltInAdapter draw(&NADrawNode::create), clipping(&NAClippingNode::create), catcher(&NACatcherNode::create);
