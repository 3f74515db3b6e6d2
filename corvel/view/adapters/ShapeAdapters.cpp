#include "corvel/nodes/BCatcherNode.h"
#include "corvel/nodes/BClippingNode.h"
#include "corvel/view/adapters/NANode.h"

using engine::Color4F;
using engine::RefPtr;
using engine::Vec2;

namespace {

// --- Shapes

constexpr int DP_SEGMENTS = 7;

bool setColor(BDrawNode& node, float Color4F::*part, const BValue& value) {
    Color4F color = node.getDrawColor();
    color.*part = value.getFloat();
    node.setDrawColor(color);
    return true;
}

const NTypeInfo drawInfo{
    .type = NT_DRAW_NODE, .name = "DrawNode", .schema = {NT_DRAW_NODE, NT_NODE},
    .edit = {7, 6, 5, 4, 3, 2, 1, 0}, .save = {8, 6, 5, 4, 3, 2, 1, 0, 7}, .crossTarget = {8, 6, 5, 4, 3, 2, 1, 0, 7},
};
const std::vector<NParam<BDrawNode>> drawParams{
    {"dtype", PK_INT_LIST, 0, [](BDrawNode& n, const BValue& v) { n.setDrawType(eDrawNodeType(v.getInt())); return true; }, [](BDrawNode& n) { return BValue(int(n.getDrawType())); },
     {}, {{"NONE", DNT_NONE}, {"RECT", DNT_RECT}, {"CIRCLE", DNT_CIRCLE}, {"POLY", DNT_POLY}}},
    {"is_solid", PK_BOOL, false, [](BDrawNode& n, const BValue& v) { n.setIsSolidDraw(v.getBool()); return true; }, [](BDrawNode& n) { return BValue(n.isSolidDraw()); }},
    {"dvisible", PK_BOOL, true, [](BDrawNode& n, const BValue& v) { n.setIsDrawVisible(v.getBool()); return true; }, [](BDrawNode& n) { return BValue(n.isDrawVisible()); }},
    {"dcolor_r", PK_FLOAT, 1.0f, [](BDrawNode& n, const BValue& v) { return setColor(n, &Color4F::r, v); }, [](BDrawNode& n) { return BValue(n.getDrawColor().r); }},
    {"dcolor_g", PK_FLOAT, 1.0f, [](BDrawNode& n, const BValue& v) { return setColor(n, &Color4F::g, v); }, [](BDrawNode& n) { return BValue(n.getDrawColor().g); }},
    {"dcolor_b", PK_FLOAT, 1.0f, [](BDrawNode& n, const BValue& v) { return setColor(n, &Color4F::b, v); }, [](BDrawNode& n) { return BValue(n.getDrawColor().b); }},
    {"dcolor_a", PK_FLOAT, 0.75f, [](BDrawNode& n, const BValue& v) { return setColor(n, &Color4F::a, v); }, [](BDrawNode& n) { return BValue(n.getDrawColor().a); }},
    {"segments", PK_INT, 20, [](BDrawNode& n, const BValue& v) { n.setDrawSegments(v.getInt()); return true; }, [](BDrawNode& n) { return BValue(n.getDrawSegments()); }},
    {"dinfo", PK_NONE, {}, [](BDrawNode& n, const BValue& v) { n.setRelativeDrawInfo(v); return true; }, [](BDrawNode& n) { return n.getRelativeDrawInfo(); }},
};

// --- Masks

const NTypeInfo clippingInfo{
    .type = NT_CLIPPING_NODE, .name = "ClippingNode", .schema = {NT_CLIPPING_NODE, NT_DRAW_NODE, NT_NODE},
    .edit = {0, 1}, .save = {0, 1}, .crossTarget = {0, 1},
};
const std::vector<NParam<BClippingNode>> clippingParams{
    {"is_clipping", PK_BOOL, false, [](BClippingNode& n, const BValue& v) { n.setIsClippingEnabled(v.getBool()); return true; }, [](BClippingNode& n) { return BValue(n.isClippingEnabled()); }},
    {"is_inverted", PK_BOOL, false, [](BClippingNode& n, const BValue& v) { n.setIsInverted(v.getBool()); return true; }, [](BClippingNode& n) { return BValue(n.isInverted()); }},
};

// --- Catchers of touches

const NTypeInfo catcherInfo{
    .type = NT_CATCHER_NODE, .name = "CatcherNode", .schema = {NT_CATCHER_NODE, NT_DRAW_NODE, NT_NODE},
    .edit = {5, 4, 3, 0, 1, 2}, .save = {0, 1, 2, 3, 4, 5}, .crossTarget = {0, 1, 2, 3, 4, 5},
};
const std::vector<NParam<BCatcherNode>> catcherParams{
    {"type", PK_INT_LIST, 0, [](BCatcherNode& n, const BValue& v) { n.setCatcherNodeType(eCatcherNodeType(v.getInt())); return true; }, [](BCatcherNode& n) { return BValue(int(n.getCatcherNodeType())); },
     {}, {{"CLICK", CNT_CLICK}, {"TELEPORT", CNT_TELEPORT}, {"CLOSEUP", CNT_CLOSEUP}, {"ITEM", CNT_ITEM}, {"OBJECT", CNT_OBJECT},
          {"INTERACTION", CNT_INTERACTION}, {"DIALOG", CNT_DIALOG}, {"UNDEFINED", CNT_UNDEFINED}}},
    {"is_touchable", PK_BOOL, false, [](BCatcherNode& n, const BValue& v) { n.setIsTouchEnabled(v.getBool()); return true; }, [](BCatcherNode& n) { return BValue(n.isTouchEnabled()); }},
    {"swal_touches", PK_BOOL, true, [](BCatcherNode& n, const BValue& v) { n.setIsSwallowTouches(v.getBool()); return true; }, [](BCatcherNode& n) { return BValue(n.isSwallowTouches()); }},
    {"use_tashift", PK_BOOL, false, [](BCatcherNode& n, const BValue& v) { n.setIsTouchEndAreaShiftEnabled(v.getBool()); return true; }, [](BCatcherNode& n) { return BValue(n.isTouchEndAreaShiftEnabled()); }},
    {"tashift_x", PK_FLOAT, 1.0f, [](BCatcherNode& n, const BValue& v) { n.setTouchEndAreaShift({v.getFloat(), n.getTouchEndAreaShift().y}); return true; }, [](BCatcherNode& n) { return BValue(n.getTouchEndAreaShift().x); }},
    {"tashift_y", PK_FLOAT, 1.0f, [](BCatcherNode& n, const BValue& v) { n.setTouchEndAreaShift({n.getTouchEndAreaShift().x, v.getFloat()}); return true; }, [](BCatcherNode& n) { return BValue(n.getTouchEndAreaShift().y); }},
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
