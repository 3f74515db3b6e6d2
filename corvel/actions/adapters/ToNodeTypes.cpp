#include "corvel/actions/BToNodeAction.h"
#include "corvel/actions/adapters/Parameters.h"
#include "corvel/view/adapters/NANode.h"

// Changes towards a sibling.

namespace {

template <class Change> AType toNode(eActionType type, const char* name, ParamIds changes) {
    return {.type = type, .name = name, .schema = {AT_FINITE_TIME, AT_ACTION}, .params = {{"node", PK_STRING, ""}}, .edit = {0}, .save = {0}, .changes = {{NT_NODE, std::move(changes)}},
            .build = [](ATableAdapter& a, const sBGDActionInfo& i, engine::Node*) { return Change::create(a.duration(i), a.getParam(0, i).getString()); }};
}

const AType AAMoveToNode = toNode<BMoveToNode>(AT_MOVE_TO_NODE, "MoveToNode", {NP_POS_X, NP_POS_Y});
const AType AAAnchorToNode = toNode<BAnchorToNode>(AT_ANCHOR_TO_NODE, "AnchorToNode", {NP_ANC_X, NP_ANC_Y});
const AType AAFadeToNode = toNode<BFadeToNode>(AT_FADE_TO_NODE, "FadeToNode", {NP_OPACITY});
const AType AAResizeToNode = toNode<BResizeToNode>(AT_RESIZE_TO_NODE, "ResizeToNode", {NP_CS_WIDTH, NP_CS_HEIGHT});
const AType AARotateToNode = toNode<BRotateToNode>(AT_ROTATE_TO_NODE, "RotateToNode", {NP_ROTATE_X, NP_ROTATE_Y});
const AType AAScaleToNode = toNode<BScaleToNode>(AT_SCALE_TO_NODE, "ScaleToNode", {NP_SCALE_X, NP_SCALE_Y});
const AType AASkewToNode = toNode<BSkewToNode>(AT_SKEW_TO_NODE, "SkewToNode", {NP_SKEW_X, NP_SKEW_Y});
const AType AATintToNode = toNode<BTintToNode>(AT_TINT_TO_NODE, "TintToNode", {NP_TCOLOR_R, NP_TCOLOR_G, NP_TCOLOR_B});

const ABuiltInTypes builtIn{&AAMoveToNode, &AAAnchorToNode, &AAFadeToNode, &AAResizeToNode, &AARotateToNode, &AAScaleToNode, &AASkewToNode, &AATintToNode};

} // namespace
