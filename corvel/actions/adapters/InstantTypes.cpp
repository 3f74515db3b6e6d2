#include "corvel/actions/BSetAttribute.h"
#include "corvel/actions/adapters/Parameters.h"
#include "corvel/view/adapters/NANode.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Instants.h"

// What happens at once, and the two that only take their time.

namespace {

using Info = sBGDActionInfo;
using Self = ATableAdapter;
using engine::Node;
using engine::Property;

constexpr int spriteFlipX = 13, spriteFlipY = 14;
const std::vector<int> plain{AT_ACTION}, timed{AT_FINITE_TIME, AT_ACTION};

// Fires its text on the node whose track was built, whatever node the track runs on.
engine::RefPtr<engine::Action> callFuncStr(Self& adapter, const Info& info, Node* owner) {
    return engine::call([owner = engine::WeakPtr<Node>(owner), text = adapter.getParam(0, info).getString()] {
        if (owner) owner->notifyCallStrAction(text);
    });
}

const AType AADelayTime{.type = AT_DELAY_TIME, .name = "DelayTime", .schema = timed, .params = {}, .edit = {}, .save = {},
                        .build = [](Self& a, const Info& i, Node*) { return engine::delay(a.duration(i)); }};
const AType AABlink{.type = AT_BLINK, .name = "Blink", .schema = timed, .params = {{"blinks", PK_INT, 0}}, .edit = {0}, .save = {0}, .changes = ofNode({NP_VISIBLE}),
                    .build = [](Self& a, const Info& i, Node*) { return engine::blink(a.duration(i), a.whole(0, i)); }};
const AType AAShow{.type = AT_SHOW, .name = "Show", .schema = plain, .params = {}, .edit = {}, .save = {}, .changes = ofNode({NP_VISIBLE}), .build = [](Self&, const Info&, Node*) { return engine::show(); }};
const AType AAHide{.type = AT_HIDE, .name = "Hide", .schema = plain, .params = {}, .edit = {}, .save = {}, .changes = ofNode({NP_VISIBLE}), .build = [](Self&, const Info&, Node*) { return engine::hide(); }};
const AType AAVisSwitch{.type = AT_VIS_SWITCH, .name = "VisSwitch", .schema = plain, .params = {}, .edit = {}, .save = {}, .changes = ofNode({NP_VISIBLE}),
                        .build = [](Self&, const Info&, Node*) { return engine::toggleVisibility(); }};
const AType AAFlipX{.type = AT_FLIP_X, .name = "FlipX", .schema = plain, .params = {{"flipped", PK_BOOL, false}}, .edit = {0}, .save = {0}, .changes = {{NT_SPRITE, {spriteFlipX}}},
                    .build = [](Self& a, const Info& i, Node*) { return engine::flipX(a.getParam(0, i).getBool()); }};
const AType AAFlipY{.type = AT_FLIP_Y, .name = "FlipY", .schema = plain, .params = {{"flipped", PK_BOOL, false}}, .edit = {0}, .save = {0}, .changes = {{NT_SPRITE, {spriteFlipY}}},
                    .build = [](Self& a, const Info& i, Node*) { return engine::flipY(a.getParam(0, i).getBool()); }};
const AType AAPlace{.type = AT_PLACE, .name = "Place", .schema = plain, .params = fractions("pos_x", "pos_y", "rpos_x", "rpos_y"), .edit = {1, 0}, .save = {2, 3}, .changes = ofNode({NP_POS_X, NP_POS_Y}),
                    .build = [](Self& a, const Info& i, Node*) { return engine::place(a.pair(0, i)); }};
const AType AAAnchor{.type = AT_ANCHOR, .name = "Anchor", .schema = plain, .params = numbers("anchor_x", "anchor_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_ANC_X, NP_ANC_Y}),
                     .build = [](Self& a, const Info& i, Node*) { return engine::setAnchor(a.pair(0, i)); }};
const AType AACallFuncStr{.type = AT_CALL_FUNC_STR, .name = "CallFuncStr", .schema = plain, .params = {{"str", PK_STRING, ""}}, .edit = {0}, .save = {0}, .build = callFuncStr};

// --- Attributes

template <class Set> engine::RefPtr<engine::Action> setPair(Self& a, const Info& i, Node*) { return Set::create({a.number(0, i), a.number(1, i)}); }

const AType AABSAAnchor{.type = AT_SET_ANCHOR, .name = "SetAnchor", .schema = plain, .params = numbers("anchor_x", "anchor_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_ANC_X, NP_ANC_Y}), .build = setPair<BSAAnchor>};
const AType AABSAContentSize{.type = AT_SET_CONTENT_SIZE, .name = "SetContentSize", .schema = plain, .params = fractions("width", "height", "rwidth", "rheight"), .edit = {1, 0}, .save = {2, 3},
                             .changes = ofNode({NP_CS_WIDTH, NP_CS_HEIGHT}), .build = setPair<BSAContentSize>};
const AType AABSALayer{.type = AT_SET_LAYER, .name = "SetLayer", .schema = plain, .params = {{"layer", PK_INT, 0}}, .edit = {0}, .save = {0}, .changes = ofNode({NP_LAYER}),
                       .build = [](Self& a, const Info& i, Node*) { return BSALayer::create(a.whole(0, i)); }};
const AType AABSAOpacity{.type = AT_SET_OPACITY, .name = "SetOpacity", .schema = plain, .params = {{"opacity", PK_INT, 255}}, .edit = {0}, .save = {0}, .changes = ofNode({NP_OPACITY}),
                         .build = [](Self& a, const Info& i, Node*) { return BSAOpacity::create({static_cast<float>(a.getParam(0, i).getByte())}); }};
const AType AABSAPosition{.type = AT_SET_POSITION, .name = "SetPosition", .schema = plain, .params = fractions("pos_x", "pos_y", "rpos_x", "rpos_y"), .edit = {1, 0}, .save = {2, 3},
                          .changes = ofNode({NP_POS_X, NP_POS_Y}), .build = setPair<BSAPosition>};
const AType AABSARotation{.type = AT_SET_ROTATION, .name = "SetRotation", .schema = plain, .params = numbers("rotate_x", "rotate_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_ROTATE_X, NP_ROTATE_Y}), .build = setPair<BSARotation>};
const AType AABSAScale{.type = AT_SET_SCALE, .name = "SetScale", .schema = plain, .params = numbers("scale_x", "scale_y", 1), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_SCALE_X, NP_SCALE_Y}), .build = setPair<BSAScale>};
const AType AABSASkew{.type = AT_SET_SKEW, .name = "SetSkew", .schema = plain, .params = numbers("skew_x", "skew_y", 0), .edit = {1, 0}, .save = {0, 1}, .changes = ofNode({NP_SKEW_X, NP_SKEW_Y}), .build = setPair<BSASkew>};
const AType AABSATint{.type = AT_SET_TINT, .name = "SetTint", .schema = plain, .params = {{"color_r", PK_INT, 0}, {"color_g", PK_INT, 0}, {"color_b", PK_INT, 0}}, .edit = {2, 1, 0}, .save = {2, 1, 0},
                      .changes = ofNode({NP_TCOLOR_R, NP_TCOLOR_G, NP_TCOLOR_B}),
                      .build = [](Self& a, const Info& i, Node*) {
                          const auto part = [&](int id) { return static_cast<float>(a.getParam(id, i).getByte()); };
                          return BSATint::create({part(0), part(1), part(2)});
                      }};

const ABuiltInTypes builtIn{&AADelayTime, &AABlink, &AAShow, &AAHide, &AAVisSwitch, &AAFlipX, &AAFlipY, &AAPlace, &AAAnchor, &AACallFuncStr,
                            &AABSAAnchor, &AABSAContentSize, &AABSALayer, &AABSAOpacity, &AABSAPosition, &AABSARotation, &AABSAScale, &AABSASkew, &AABSATint};

} // namespace
