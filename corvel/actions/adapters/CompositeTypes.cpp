#include "corvel/view/ATableAdapter.h"
#include "corvel/view/BGDFactory.h"
#include "engine/actions/Easing.h"

// Actions that take others. They are made empty; the others come when the whole track is there.

namespace {

using Info = sBGDActionInfo;
using Self = ATableAdapter;
using engine::Action;
using engine::Curve;
using engine::Ease;
using engine::EaseAction;
using engine::Node;
using engine::RefPtr;

const std::vector<int> plain{AT_ACTION};

// Those that can be used; never fewer than two.
template <class Composite> void linkAll(Action& action, const LinkedActions& inputs, const Info& info) {
    auto* composite = dynamic_cast<Composite*>(&action);
    if (!composite) return;
    engine::Sequence::Actions usable;
    for (const auto& input : inputs)
        if (auto finite = engine::refCast<engine::FiniteTimeAction>(input)) usable.push_back(std::move(finite));
    while (usable.size() < 2) usable.push_back(BGDFactory::createDummyActionFromInfo(info));
    composite->setActions(usable);
}

// The first that can be used.
template <class Wrapper> void linkOne(Action& action, const LinkedActions& inputs, const Info& info) {
    auto* wrapper = dynamic_cast<Wrapper*>(&action);
    if (!wrapper) return;
    for (const auto& input : inputs)
        if (auto inner = engine::refCast<engine::IntervalAction>(input)) return wrapper->setInner(std::move(inner));
    wrapper->setInner(BGDFactory::createDummyActionFromInfo(info));
}

// One of three neighbouring curves; nothing for a number outside.
RefPtr<Action> easing(Ease first, int count, int type, const std::function<Curve(Ease)>& curve) {
    if (type < 0 || type >= count) return nullptr;
    return EaseAction::create(curve(static_cast<Ease>(static_cast<int>(first) + type)));
}

const std::vector<std::string> inOut{"IN", "OUT", "IN_OUT"};
// In the order of the curves.
const std::vector<std::string> easings{"EXP_IN",  "EXP_OUT",  "EXP_IN_OUT",  "SINE_IN", "SINE_OUT", "SINE_IN_OUT", "BOUNCE_IN", "BOUNCE_OUT", "BOUNCE_IN_OUT",
                                       "BACK_IN", "BACK_OUT", "BACK_IN_OUT", "QUAD_IN", "QUAD_OUT", "QUAD_IN_OUT", "QUAR_IN",   "QUAR_OUT",   "QUAR_IN_OUT",
                                       "QUIN_IN", "QUIN_OUT", "QUIN_IN_OUT", "CIRCLE_IN", "CIRCLE_OUT", "CIRCLE_IN_OUT", "CUB_IN", "CUB_OUT", "CUB_IN_OUT"};

const AType AASequence{.type = AT_SEQUENCE, .name = "Sequence", .schema = plain, .params = {}, .edit = {}, .save = {}, .build = [](Self&, const Info&, Node*) { return engine::Sequence::create(); },
                       .inLinks = -1, .link = linkAll<engine::Sequence>};
const AType AASpawn{.type = AT_SPAWN, .name = "Spawn", .schema = plain, .params = {}, .edit = {}, .save = {}, .build = [](Self&, const Info&, Node*) { return engine::Spawn::create(); },
                    .inLinks = -1, .link = linkAll<engine::Spawn>};
const AType AARepeat{.type = AT_REPEAT, .name = "Repeat", .schema = plain, .params = {{"times", PK_INT, 1}}, .edit = {0}, .save = {0},
                     .build = [](Self& a, const Info& i, Node*) { return engine::Repeat::create(a.whole(0, i)); }, .inLinks = 1, .link = linkOne<engine::Repeat>};
const AType AARepeatForever{.type = AT_REPEAT_FOREVER, .name = "RepeatForever", .schema = plain, .params = {}, .edit = {}, .save = {},
                            .build = [](Self&, const Info&, Node*) { return engine::RepeatForever::create(); }, .inLinks = 1, .link = linkOne<engine::RepeatForever>};
const AType AAEasing{.type = AT_EASING, .name = "Easing", .schema = plain, .params = {{"type", PK_INT_LIST, 0, easings}}, .edit = {0}, .save = {0},
                     .build = [](Self& a, const Info& i, Node*) { return easing(Ease::ExponentialIn, 27, a.whole(0, i), [](Ease ease) { return Curve(ease); }); },
                     .inLinks = 1, .link = linkOne<EaseAction>};
const AType AAEasingRate{.type = AT_EASING_RATE, .name = "EasingRate", .schema = plain, .params = {{"rate", PK_FLOAT, 2.0f}, {"type", PK_INT_LIST, 0, inOut}}, .edit = {0, 1}, .save = {1, 0},
                         .build = [](Self& a, const Info& i, Node*) { return easing(Ease::PowerIn, 3, a.whole(1, i), [&](Ease ease) { return Curve(ease, a.number(0, i)); }); },
                         .inLinks = 1, .link = linkOne<EaseAction>};
const AType AAEasingElastic{.type = AT_EASING_ELASTIC, .name = "EasingElastic", .schema = plain, .params = {{"period", PK_FLOAT, 0.3f}, {"type", PK_INT_LIST, 0, inOut}}, .edit = {0, 1}, .save = {1, 0},
                            .build = [](Self& a, const Info& i, Node*) { return easing(Ease::ElasticIn, 3, a.whole(1, i), [&](Ease ease) { return Curve(ease, a.number(0, i)); }); },
                            .inLinks = 1, .link = linkOne<EaseAction>};
const AType AAEasingBezier{.type = AT_EASING_BEZIER, .name = "EasingBezier", .schema = plain,
                           .params = {{"p0", PK_FLOAT, 0.0f}, {"p1", PK_FLOAT, 0.75f}, {"p2", PK_FLOAT, 0.25f}, {"p3", PK_FLOAT, 1.0f}}, .edit = {3, 2, 1, 0}, .save = {3, 2, 1, 0},
                           .build = [](Self& a, const Info& i, Node*) { return EaseAction::create(Curve(a.number(0, i), a.number(1, i), a.number(2, i), a.number(3, i))); },
                           .inLinks = 1, .link = linkOne<EaseAction>};
const AType AAEasingScale{.type = AT_EASING_SCALE, .name = "EasingScale", .schema = plain, .params = {{"scale", PK_FLOAT, 1.0f}}, .edit = {0}, .save = {0},
                          .build = [](Self& a, const Info& i, Node*) { return engine::TimeStretch::create(a.number(0, i)); }, .inLinks = 1, .link = linkOne<engine::TimeStretch>};

const ABuiltInTypes builtIn{&AASequence, &AASpawn, &AARepeat, &AARepeatForever, &AAEasing, &AAEasingRate, &AAEasingElastic, &AAEasingBezier, &AAEasingScale};

} // namespace
