#include "corvel/actions/adapters/Parameters.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/actions/Changes.h"

// Changes over time: to a value, or by a difference.

namespace {

using engine::Size;

const std::vector<int> relative{AT_FINITE_TIME, AT_REL_PARAMS, AT_ACTION};

const AFields opacity = one({"opacity", PK_INT, 255});
const AFields color{{{"color_r", PK_INT, 0}, {"color_g", PK_INT, 0}, {"color_b", PK_INT, 0}}, {2, 1, 0}, {2, 1, 0}};
const AFields position = fractions("pos_x", "pos_y", "rpos_x", "rpos_y"), size = fractions("width", "height", "rwidth", "rheight");
const AFields rotation = numbers("rotate_x", "rotate_y", 0), skew = numbers("skew_x", "skew_y", 0);
const AFields scale = numbers("scale_x", "scale_y", 1), anchor = numbers("anchor_x", "anchor_y", 0);
const AFields jump{
    {{"pos_x", PK_FLOAT, 0.0f, {}, 4}, {"pos_y", PK_FLOAT, 0.0f, {}, 5, true}, {"height", PK_FLOAT, 0.0f, {}, 6, true}, {"jumps", PK_INT, 0},
     {"rpos_x", PK_FLOAT, 0.0f}, {"rpos_y", PK_FLOAT, 0.0f}, {"rheight", PK_FLOAT, 0.0f}},
    {3, 2, 1, 0}, {3, 6, 4, 5},
};

const ParamIdsByType opacityOf = ofNode({NP_OPACITY}), colorOf = ofNode({NP_TCOLOR_R, NP_TCOLOR_G, NP_TCOLOR_B});
const ParamIdsByType positionOf = ofNode({NP_POS_X, NP_POS_Y}), sizeOf = ofNode({NP_CS_WIDTH, NP_CS_HEIGHT});
const ParamIdsByType rotationOf = ofNode({NP_ROTATE_X, NP_ROTATE_Y}), skewOf = ofNode({NP_SKEW_X, NP_SKEW_Y});
const ParamIdsByType scaleOf = ofNode({NP_SCALE_X, NP_SCALE_Y}), anchorOf = ofNode({NP_ANC_X, NP_ANC_Y});

engine::Color3 colorFrom(AValues v) { return {v.byte(0), v.byte(1), v.byte(2)}; }
int16_t delta(int value) { return static_cast<int16_t>(value); }

AType withEarsOnRead(AType type) {
    type.earsOnRead = true;
    return type;
}

const AType types[] = {
    row(AT_FADE_TO, "FadeTo", timed, opacity, opacityOf, [](AValues v) { return engine::fadeTo(v.duration(), v.byte(0)); }),
    row(AT_TINT_TO, "TintTo", timed, color, colorOf, [](AValues v) { return engine::tintTo(v.duration(), colorFrom(v)); }),
    row(AT_TINT_BY, "TintBy", timed, color, colorOf,
        [](AValues v) { return engine::tintBy(v.duration(), delta(v.whole(0)), delta(v.whole(1)), delta(v.whole(2))); }),
    row(AT_MOVE_TO, "MoveTo", relative, position, positionOf, [](AValues v) { return engine::moveTo(v.duration(), v.pair(0)); }),
    withEarsOnRead(row(AT_MOVE_BY, "MoveBy", relative, position, positionOf, [](AValues v) { return engine::moveBy(v.duration(), v.pair(0)); })),
    row(AT_RESIZE_TO, "ResizeTo", relative, size, sizeOf, [](AValues v) { return engine::resizeTo(v.duration(), Size(v.pair(0))); }),
    row(AT_RESIZE_BY, "ResizeBy", relative, size, sizeOf, [](AValues v) { return engine::resizeBy(v.duration(), Size(v.pair(0))); }),
    row(AT_ROTATE_TO, "RotateTo", timed, rotation, rotationOf, [](AValues v) { return engine::rotateTo(v.duration(), v.number(0), v.number(1)); }),
    row(AT_ROTATE_BY, "RotateBy", timed, rotation, rotationOf, [](AValues v) { return engine::rotateBy(v.duration(), v.number(0), v.number(1)); }),
    row(AT_SKEW_TO, "SkewTo", timed, skew, skewOf, [](AValues v) { return engine::skewTo(v.duration(), v.number(0), v.number(1)); }),
    row(AT_SCALE_TO, "ScaleTo", timed, scale, scaleOf, [](AValues v) { return engine::scaleTo(v.duration(), v.number(0), v.number(1)); }),
    row(AT_SCALE_BY, "ScaleBy", timed, scale, scaleOf, [](AValues v) { return engine::scaleBy(v.duration(), v.number(0), v.number(1)); }),
    row(AT_ANCHOR_TO, "AnchorTo", timed, anchor, anchorOf, [](AValues v) { return engine::anchorTo(v.duration(), v.pair(0)); }),
    row(AT_ANCHOR_BY, "AnchorBy", timed, anchor, anchorOf, [](AValues v) { return engine::anchorBy(v.duration(), v.pair(0)); }),
    row(AT_JUMP_TO, "JumpTo", relative, jump, positionOf, [](AValues v) { return engine::jumpTo(v.duration(), v.pair(0), v.number(2), v.whole(3)); }),
    row(AT_JUMP_BY, "JumpBy", relative, jump, positionOf, [](AValues v) { return engine::jumpBy(v.duration(), v.pair(0), v.number(2), v.whole(3)); }),
};
const ABuiltInTypes builtIn(types);

} // namespace
