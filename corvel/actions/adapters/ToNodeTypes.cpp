#include "corvel/actions/BToNodeAction.h"
#include "corvel/actions/adapters/Parameters.h"
#include "corvel/view/adapters/NANode.h"

// Changes towards a sibling.

namespace {

template <class Change> AType toNode(eActionType type, const char* name, ParamIds changes) {
    return row(type, name, timed, one({"node", PK_STRING, ""}), ofNode(std::move(changes)), [](AValues v) { return Change::create(v.duration(), v.text(0)); });
}

const AType types[] = {
    toNode<BMoveToNode>(AT_MOVE_TO_NODE, "MoveToNode", {NP_POS_X, NP_POS_Y}),
    toNode<BAnchorToNode>(AT_ANCHOR_TO_NODE, "AnchorToNode", {NP_ANC_X, NP_ANC_Y}),
    toNode<BFadeToNode>(AT_FADE_TO_NODE, "FadeToNode", {NP_OPACITY}),
    toNode<BResizeToNode>(AT_RESIZE_TO_NODE, "ResizeToNode", {NP_CS_WIDTH, NP_CS_HEIGHT}),
    toNode<BRotateToNode>(AT_ROTATE_TO_NODE, "RotateToNode", {NP_ROTATE_X, NP_ROTATE_Y}),
    toNode<BScaleToNode>(AT_SCALE_TO_NODE, "ScaleToNode", {NP_SCALE_X, NP_SCALE_Y}),
    toNode<BSkewToNode>(AT_SKEW_TO_NODE, "SkewToNode", {NP_SKEW_X, NP_SKEW_Y}),
    toNode<BTintToNode>(AT_TINT_TO_NODE, "TintToNode", {NP_TCOLOR_R, NP_TCOLOR_G, NP_TCOLOR_B}),
};
const ABuiltInTypes builtIn(types);

} // namespace
