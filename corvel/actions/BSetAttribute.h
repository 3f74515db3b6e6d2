/*
 * Instant actions that write a stored value to their target in perform(). The property is a
 * template argument, so each alias below is a type of its own and its objects hold just the value.
 * The layer has a separate class because it is kept as an int.
 */
#pragma once

#include "engine/actions/Changes.h"
#include "engine/scene/Node.h"

// Sets one attribute of its node at the moment it runs.
template <const engine::Property& Attribute> class BSetAttribute : public engine::InstantAction {
public:
    using Numbers = engine::Property::Numbers;
    // The value is copied into the action, so the caller's may change or go afterwards.
    static engine::RefPtr<BSetAttribute> create(const Numbers& value) {
        auto action = engine::RefPtr<BSetAttribute>::adopt(new BSetAttribute);
        action->value_ = value;
        return action;
    }
    engine::RefPtr<engine::Action> clone() const override { return create(value_); }
    // The same once more: nobody remembers what was before.
    engine::RefPtr<engine::Action> reverse() const override { return clone(); }

private:
    // The target is dereferenced unchecked: the action has to be running on a node by now.
    void perform() override { Attribute.set(*getTarget(), value_); }
    Numbers value_{};
};

using BSAOpacity = BSetAttribute<engine::Property::opacity>;
using BSATint = BSetAttribute<engine::Property::color>;
using BSAPosition = BSetAttribute<engine::Property::position>;
using BSAAnchor = BSetAttribute<engine::Property::anchor>;
using BSAScale = BSetAttribute<engine::Property::scale>;
using BSAContentSize = BSetAttribute<engine::Property::contentSize>;
using BSARotation = BSetAttribute<engine::Property::rotation>;
using BSASkew = BSetAttribute<engine::Property::skew>;

// Layers are whole numbers up to the largest, which no float holds.
class BSALayer : public engine::InstantAction {
public:
    // A float would turn layer 16,777,217 into 16,777,216; the int carries it through unchanged.
    static engine::RefPtr<BSALayer> create(int layer) {
        auto action = engine::RefPtr<BSALayer>::adopt(new BSALayer);
        action->layer_ = layer;
        return action;
    }
    engine::RefPtr<engine::Action> clone() const override { return create(layer_); }
    engine::RefPtr<engine::Action> reverse() const override { return clone(); }

private:
    void perform() override { getTarget()->setLocalZ(layer_); }
    int layer_ = 0;
};
