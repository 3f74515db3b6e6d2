/*
 * Blends a property from its value at the start towards the sibling's present value, which is read
 * anew in each update.
 */
#include "corvel/actions/BToNodeAction.h"

#include "engine/scene/Node.h"

#include <cmath>

using engine::Property;

void BToNodeAction::startWithTarget(engine::Node* target) {
    engine::Node* parent = target && !name_.empty() ? target->getParent() : nullptr;
    // Siblings are found through the parent, so the node must already be in the tree when this
    // starts.
    toNode_ = parent ? parent->getChildByName(name_) : nullptr;
    if (toNode_) start_ = property_.get(*target);
    IntervalAction::startWithTarget(target);
}

void BToNodeAction::update(double progress) {
    if (getTarget() && toNode_) {
        const auto p = static_cast<float>(progress);
        // Opacity and colour take whole steps: halfway from 0 to 255 is 127, not 127.5.
        const bool whole = &property_ == &Property::opacity || &property_ == &Property::color;
        const Property::Numbers end = property_.get(*toNode_);
        Property::Numbers value{};
        for (size_t i = 0; i < value.size(); ++i) {
            value[i] = start_[i] + (end[i] - start_[i]) * p;
            if (whole) value[i] = std::trunc(value[i]);
        }
        property_.set(*getTarget(), value);
    }
    if (getTarget()) IntervalAction::update(progress);
}
