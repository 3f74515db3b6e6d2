#include "corvel/actions/BSetAttribute.h"
#include "corvel/actions/adapters/Parameters.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Instants.h"

// What happens at once, and the two that only take their time.

namespace {

using engine::Node;

const AFields none, anchor = numbers("anchor_x", "anchor_y", 0), position = fractions("pos_x", "pos_y", "rpos_x", "rpos_y");
const AFields rotation = numbers("rotate_x", "rotate_y", 0), scale = numbers("scale_x", "scale_y", 1), skew = numbers("skew_x", "skew_y", 0);
const AFields color{{{"color_r", PK_INT, 0}, {"color_g", PK_INT, 0}, {"color_b", PK_INT, 0}}, {2, 1, 0}, {2, 1, 0}};

const ParamIdsByType nothing, visibility = ofNode({NP_VISIBLE}), positionOf = ofNode({NP_POS_X, NP_POS_Y}), anchorOf = ofNode({NP_ANC_X, NP_ANC_Y});
const ParamIdsByType flippedX{{NT_SPRITE, {13}}}, flippedY{{NT_SPRITE, {14}}};

const AType changes[] = {
    row(AT_DELAY_TIME, "DelayTime", timed, none, nothing, [](AValues v) { return engine::delay(v.duration()); }),
    row(AT_BLINK, "Blink", timed, one({"blinks", PK_INT, 0}), visibility, [](AValues v) { return engine::blink(v.duration(), v.whole(0)); }),
    row(AT_SHOW, "Show", plain, none, visibility, [](AValues) { return engine::show(); }),
    row(AT_HIDE, "Hide", plain, none, visibility, [](AValues) { return engine::hide(); }),
    row(AT_VIS_SWITCH, "VisSwitch", plain, none, visibility, [](AValues) { return engine::toggleVisibility(); }),
    row(AT_FLIP_X, "FlipX", plain, one({"flipped", PK_BOOL, false}), flippedX, [](AValues v) { return engine::flipX(v.flag(0)); }),
    row(AT_FLIP_Y, "FlipY", plain, one({"flipped", PK_BOOL, false}), flippedY, [](AValues v) { return engine::flipY(v.flag(0)); }),
    row(AT_PLACE, "Place", plain, position, positionOf, [](AValues v) { return engine::place(v.pair(0)); }),
    row(AT_ANCHOR, "Anchor", plain, anchor, anchorOf, [](AValues v) { return engine::setAnchor(v.pair(0)); }),
    {
        // Fires its text on the node whose track was built, whatever node the track runs on.
        .type = AT_CALL_FUNC_STR, .name = "CallFuncStr", .schema = plain,
        .params = {{"str", PK_STRING, ""}}, .edit = {0}, .save = {0},
        .build = [](ATableAdapter& adapter, const sBGDActionInfo& info, Node* owner) {
            return engine::call([owner = engine::WeakPtr<Node>(owner), text = adapter.getParam(0, info).getString()] {
                if (owner) owner->notifyCallStrAction(text);
            });
        },
    },
};

// --- Attributes

template <class Set> engine::RefPtr<engine::Action> setPair(AValues v) { return Set::create({v.number(0), v.number(1)}); }

const AType attributes[] = {
    row(AT_SET_ANCHOR, "SetAnchor", plain, anchor, anchorOf, setPair<BSAAnchor>),
    row(AT_SET_CONTENT_SIZE, "SetContentSize", plain, fractions("width", "height", "rwidth", "rheight"), ofNode({NP_CS_WIDTH, NP_CS_HEIGHT}),
        setPair<BSAContentSize>),
    row(AT_SET_LAYER, "SetLayer", plain, one({"layer", PK_INT, 0}), ofNode({NP_LAYER}), [](AValues v) { return BSALayer::create(v.whole(0)); }),
    row(AT_SET_OPACITY, "SetOpacity", plain, one({"opacity", PK_INT, 255}), ofNode({NP_OPACITY}),
        [](AValues v) { return BSAOpacity::create({static_cast<float>(v.byte(0))}); }),
    row(AT_SET_POSITION, "SetPosition", plain, position, positionOf, setPair<BSAPosition>),
    row(AT_SET_ROTATION, "SetRotation", plain, rotation, ofNode({NP_ROTATE_X, NP_ROTATE_Y}), setPair<BSARotation>),
    row(AT_SET_SCALE, "SetScale", plain, scale, ofNode({NP_SCALE_X, NP_SCALE_Y}), setPair<BSAScale>),
    row(AT_SET_SKEW, "SetSkew", plain, skew, ofNode({NP_SKEW_X, NP_SKEW_Y}), setPair<BSASkew>),
    row(AT_SET_TINT, "SetTint", plain, color, ofNode({NP_TCOLOR_R, NP_TCOLOR_G, NP_TCOLOR_B}),
        [](AValues v) { return BSATint::create({float(v.byte(0)), float(v.byte(1)), float(v.byte(2))}); }),
};

const ABuiltInTypes builtInChanges(changes), builtInAttributes(attributes);

} // namespace
