/*
 * Makes sequences for tracks in two stages: an empty one first, then its contents once the linked
 * actions exist. In between the sequence has no actions, so linking has to come before playing.
 */
#include "corvel/actions/adapters/CompositeAdapters.h"

#include "corvel/view/BGDFactory.h"
#include "engine/actions/Composites.h"

using engine::FiniteTimeAction;

static const BGDBuiltInAdapter registered(&AASequence::create);

namespace {

const ATypeInfo sequence{.type = AT_SEQUENCE, .name = "Sequence", .schema = {AT_SEQUENCE, AT_ACTION}, .edit = {}, .save = {}, .inLinks = -1};
const std::vector<AParam> none;

// Those that can be used; never fewer than two.
engine::Sequence::Actions usable(const LinkedActions& inputs, const sBGDActionInfo& info) {
    // Inputs that aren't finite actions are dropped and the rest keep their order. Dummies fill up
    // at the end: one usable input gets one, none gets two.
    engine::Sequence::Actions actions;
    for (const auto& input : inputs)
        if (auto finite = engine::refCast<FiniteTimeAction>(input)) actions.push_back(std::move(finite));
    while (actions.size() < 2) actions.push_back(BGDFactory::createDummyActionFromInfo(info));
    return actions;
}

} // namespace

AASequence::AASequence() : ATableAdapter(sequence, none) {}

engine::RefPtr<engine::Action> AASequence::createActionFromInfoInternal(const sBGDActionInfo&, engine::Node*) { return engine::Sequence::create(); }

void AASequence::linkActionFromInfoInternal(engine::Action* action, const LinkedActions& inputs, const sBGDActionInfo& info) {
    // The cast leaves an action of another type unchanged.
    if (auto* composite = dynamic_cast<engine::Sequence*>(action)) composite->setActions(usable(inputs, info));
}
