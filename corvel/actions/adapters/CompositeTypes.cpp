#include "corvel/actions/adapters/Parameters.h"
#include "corvel/view/BGDFactory.h"
#include "engine/actions/Easing.h"

// Actions that take others. They are made empty; the others come when the whole track is there.

namespace {

using Info = sBGDActionInfo;
using engine::Action;
using engine::Curve;
using engine::Ease;
using engine::EaseAction;
using engine::RefPtr;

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

// One of neighbouring curves; nothing for a number outside.
RefPtr<Action> easing(Ease first, int count, int type, const std::function<Curve(Ease)>& curve) {
    if (type < 0 || type >= count) return nullptr;
    return EaseAction::create(curve(static_cast<Ease>(static_cast<int>(first) + type)));
}

const std::vector<std::string> inOut{"IN", "OUT", "IN_OUT"};
// In the order of the curves.
const std::vector<std::string> easings{"EXP_IN",  "EXP_OUT",  "EXP_IN_OUT",  "SINE_IN", "SINE_OUT", "SINE_IN_OUT", "BOUNCE_IN", "BOUNCE_OUT", "BOUNCE_IN_OUT",
                                       "BACK_IN", "BACK_OUT", "BACK_IN_OUT", "QUAD_IN", "QUAD_OUT", "QUAD_IN_OUT", "QUAR_IN",   "QUAR_OUT",   "QUAR_IN_OUT",
                                       "QUIN_IN", "QUIN_OUT", "QUIN_IN_OUT", "CIRCLE_IN", "CIRCLE_OUT", "CIRCLE_IN_OUT", "CUB_IN", "CUB_OUT", "CUB_IN_OUT"};

using Link = void (*)(Action&, const LinkedActions&, const Info&);

template <class Make> AType composite(eActionType type, const char* name, AFields fields, int inLinks, Link link, Make make) {
    AType made = row(type, name, plain, std::move(fields), {}, make);
    made.inLinks = inLinks;
    made.link = link;
    return made;
}

constexpr int any = -1;
const AFields none, times = one({"times", PK_INT, 1}), anyEasing = one({"type", PK_INT_LIST, 0, easings}), factor = one({"scale", PK_FLOAT, 1.0f});
const AFields rate{{{"rate", PK_FLOAT, 2.0f}, {"type", PK_INT_LIST, 0, inOut}}, {0, 1}, {1, 0}};
const AFields period{{{"period", PK_FLOAT, 0.3f}, {"type", PK_INT_LIST, 0, inOut}}, {0, 1}, {1, 0}};
const AFields bezier{{{"p0", PK_FLOAT, 0.0f}, {"p1", PK_FLOAT, 0.75f}, {"p2", PK_FLOAT, 0.25f}, {"p3", PK_FLOAT, 1.0f}}, {3, 2, 1, 0}, {3, 2, 1, 0}};

const AType types[] = {
    composite(AT_SEQUENCE, "Sequence", none, any, linkAll<engine::Sequence>, [](AValues) { return engine::Sequence::create(); }),
    composite(AT_SPAWN, "Spawn", none, any, linkAll<engine::Spawn>, [](AValues) { return engine::Spawn::create(); }),
    composite(AT_REPEAT, "Repeat", times, 1, linkOne<engine::Repeat>, [](AValues v) { return engine::Repeat::create(v.whole(0)); }),
    composite(AT_REPEAT_FOREVER, "RepeatForever", none, 1, linkOne<engine::RepeatForever>, [](AValues) { return engine::RepeatForever::create(); }),
    composite(AT_EASING, "Easing", anyEasing, 1, linkOne<EaseAction>,
              [](AValues v) { return easing(Ease::ExponentialIn, 27, v.whole(0), [](Ease ease) { return Curve(ease); }); }),
    composite(AT_EASING_RATE, "EasingRate", rate, 1, linkOne<EaseAction>,
              [](AValues v) { return easing(Ease::PowerIn, 3, v.whole(1), [&](Ease ease) { return Curve(ease, v.number(0)); }); }),
    composite(AT_EASING_ELASTIC, "EasingElastic", period, 1, linkOne<EaseAction>,
              [](AValues v) { return easing(Ease::ElasticIn, 3, v.whole(1), [&](Ease ease) { return Curve(ease, v.number(0)); }); }),
    composite(AT_EASING_BEZIER, "EasingBezier", bezier, 1, linkOne<EaseAction>,
              [](AValues v) { return EaseAction::create(Curve(v.number(0), v.number(1), v.number(2), v.number(3))); }),
    composite(AT_EASING_SCALE, "EasingScale", factor, 1, linkOne<engine::TimeStretch>, [](AValues v) { return engine::TimeStretch::create(v.number(0)); }),
};
const ABuiltInTypes builtIn(types);

} // namespace
