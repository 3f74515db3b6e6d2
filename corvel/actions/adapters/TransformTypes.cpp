#include "corvel/actions/adapters/Parameters.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/actions/Changes.h"

// Changes over time: to a value, or by a difference.

namespace {

using Info = sBGDActionInfo;
using Self = ATableAdapter;
using engine::Node;
using engine::Size;

uint8_t byte(int value) { return static_cast<uint8_t>(value); }
int16_t delta(int value) { return static_cast<int16_t>(value); }

const std::vector<int> timed{AT_FINITE_TIME, AT_ACTION}, relative{AT_FINITE_TIME, AT_REL_PARAMS, AT_ACTION};

const std::vector<AParam> position = fractions("pos_x", "pos_y", "rpos_x", "rpos_y"), size = fractions("width", "height", "rwidth", "rheight");
const std::vector<AParam> color{{"color_r", PK_INT, 0}, {"color_g", PK_INT, 0}, {"color_b", PK_INT, 0}};
const std::vector<AParam> jump{{"pos_x", PK_FLOAT, 0.0f, {}, 4}, {"pos_y", PK_FLOAT, 0.0f, {}, 5, true}, {"height", PK_FLOAT, 0.0f, {}, 6, true},
                               {"jumps", PK_INT, 0}, {"rpos_x", PK_FLOAT, 0.0f}, {"rpos_y", PK_FLOAT, 0.0f}, {"rheight", PK_FLOAT, 0.0f}};

const AType AAFadeTo{.type = AT_FADE_TO, .name = "FadeTo", .schema = timed, .params = {{"opacity", PK_INT, 255}}, .edit = {0}, .save = {0}, .changes = ofNode({NP_OPACITY}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::fadeTo(a.duration(i), byte(a.whole(0, i))); }};
const AType AATintTo{.type = AT_TINT_TO, .name = "TintTo", .schema = timed, .params = color, .edit = {2, 1, 0}, .save = {2, 1, 0}, .changes = ofNode({NP_TCOLOR_R, NP_TCOLOR_G, NP_TCOLOR_B}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::tintTo(a.duration(i), {byte(a.whole(0, i)), byte(a.whole(1, i)), byte(a.whole(2, i))}); }};
const AType AATintBy{.type = AT_TINT_BY, .name = "TintBy", .schema = timed, .params = color, .edit = {2, 1, 0}, .save = {2, 1, 0}, .changes = ofNode({NP_TCOLOR_R, NP_TCOLOR_G, NP_TCOLOR_B}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::tintBy(a.duration(i), delta(a.whole(0, i)), delta(a.whole(1, i)), delta(a.whole(2, i))); }};
const AType AAMoveTo{.type = AT_MOVE_TO, .name = "MoveTo", .schema = relative, .params = position, .edit = {1, 0}, .save = {2, 3}, .changes = ofNode({NP_POS_X, NP_POS_Y}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::moveTo(a.duration(i), a.pair(0, i)); }};
const AType AAMoveBy{.type = AT_MOVE_BY, .name = "MoveBy", .schema = relative, .params = position, .edit = {1, 0}, .save = {2, 3}, .changes = ofNode({NP_POS_X, NP_POS_Y}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::moveBy(a.duration(i), a.pair(0, i)); }, .earsOnRead = true};
const AType AAResizeTo{.type = AT_RESIZE_TO, .name = "ResizeTo", .schema = relative, .params = size, .edit = {1, 0}, .save = {2, 3}, .changes = ofNode({NP_CS_WIDTH, NP_CS_HEIGHT}),
                       .build = [](Self& a, const Info& i, Node*) { return engine::resizeTo(a.duration(i), Size(a.pair(0, i))); }};
const AType AAResizeBy{.type = AT_RESIZE_BY, .name = "ResizeBy", .schema = relative, .params = size, .edit = {1, 0}, .save = {2, 3}, .changes = ofNode({NP_CS_WIDTH, NP_CS_HEIGHT}),
                       .build = [](Self& a, const Info& i, Node*) { return engine::resizeBy(a.duration(i), Size(a.pair(0, i))); }};
const AType AARotateTo{.type = AT_ROTATE_TO, .name = "RotateTo", .schema = timed, .params = numbers("rotate_x", "rotate_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_ROTATE_X, NP_ROTATE_Y}),
                       .build = [](Self& a, const Info& i, Node*) { return engine::rotateTo(a.duration(i), a.number(0, i), a.number(1, i)); }};
const AType AARotateBy{.type = AT_ROTATE_BY, .name = "RotateBy", .schema = timed, .params = numbers("rotate_x", "rotate_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_ROTATE_X, NP_ROTATE_Y}),
                       .build = [](Self& a, const Info& i, Node*) { return engine::rotateBy(a.duration(i), a.number(0, i), a.number(1, i)); }};
const AType AASkewTo{.type = AT_SKEW_TO, .name = "SkewTo", .schema = timed, .params = numbers("skew_x", "skew_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_SKEW_X, NP_SKEW_Y}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::skewTo(a.duration(i), a.number(0, i), a.number(1, i)); }};
const AType AAScaleTo{.type = AT_SCALE_TO, .name = "ScaleTo", .schema = timed, .params = numbers("scale_x", "scale_y", 1), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_SCALE_X, NP_SCALE_Y}),
                      .build = [](Self& a, const Info& i, Node*) { return engine::scaleTo(a.duration(i), a.number(0, i), a.number(1, i)); }};
const AType AAScaleBy{.type = AT_SCALE_BY, .name = "ScaleBy", .schema = timed, .params = numbers("scale_x", "scale_y", 1), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_SCALE_X, NP_SCALE_Y}),
                      .build = [](Self& a, const Info& i, Node*) { return engine::scaleBy(a.duration(i), a.number(0, i), a.number(1, i)); }};
const AType AAAnchorTo{.type = AT_ANCHOR_TO, .name = "AnchorTo", .schema = timed, .params = numbers("anchor_x", "anchor_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_ANC_X, NP_ANC_Y}),
                       .build = [](Self& a, const Info& i, Node*) { return engine::anchorTo(a.duration(i), a.pair(0, i)); }};
const AType AAAnchorBy{.type = AT_ANCHOR_BY, .name = "AnchorBy", .schema = timed, .params = numbers("anchor_x", "anchor_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_ANC_X, NP_ANC_Y}),
                       .build = [](Self& a, const Info& i, Node*) { return engine::anchorBy(a.duration(i), a.pair(0, i)); }};
const AType AAJumpTo{.type = AT_JUMP_TO, .name = "JumpTo", .schema = relative, .params = jump, .edit = {3, 2, 1, 0}, .save = {3, 6, 4, 5}, .changes = ofNode({NP_POS_X, NP_POS_Y}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::jumpTo(a.duration(i), a.pair(0, i), a.number(2, i), a.whole(3, i)); }};
const AType AAJumpBy{.type = AT_JUMP_BY, .name = "JumpBy", .schema = relative, .params = jump, .edit = {3, 2, 1, 0}, .save = {3, 6, 4, 5}, .changes = ofNode({NP_POS_X, NP_POS_Y}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::jumpBy(a.duration(i), a.pair(0, i), a.number(2, i), a.whole(3, i)); }};

const ABuiltInTypes builtIn{&AAFadeTo, &AATintTo, &AATintBy, &AAMoveTo, &AAMoveBy, &AAResizeTo, &AAResizeBy, &AARotateTo, &AARotateBy,
                            &AASkewTo, &AAScaleTo, &AAScaleBy, &AAAnchorTo, &AAAnchorBy, &AAJumpTo, &AAJumpBy};

} // namespace
