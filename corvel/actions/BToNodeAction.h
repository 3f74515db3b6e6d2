/*
 * Holds the shared logic for approaching a sibling's property in one base class, and a thin
 * template that binds it to a property at compile time. The sibling is kept by name until the
 * start, when the name is looked up and the starting value read.
 */
#pragma once

#include "engine/actions/Changes.h"

#include <string>

// Leads a property of its node to that of a sibling, and follows the sibling while that changes.
class BToNodeAction : public engine::IntervalAction {
public:
    const std::string& getToNodeName() const { return name_; }
    // Null before the start, when no sibling has the name, and once the sibling is gone.
    engine::Node* getToNode() const { return toNode_.get(); }
    // There is no way back: nobody knows what the sibling will look like.
    engine::RefPtr<engine::Action> reverse() const override { return nullptr; }
    void startWithTarget(engine::Node* target) override;
    void update(double progress) override;

protected:
    BToNodeAction(const engine::Property& property, double seconds, std::string name) : property_(property), name_(std::move(name)) { setDuration(seconds); }

private:
    // A reference, not a copy: update() recognises opacity and colour by address, and the property
    // has to outlive the action.
    const engine::Property& property_;
    std::string name_;
    // Weak, so the action doesn't keep a removed sibling alive; update() then leaves the property
    // alone.
    engine::WeakPtr<engine::Node> toNode_;
    engine::Property::Numbers start_{};
};

template <const engine::Property& Attribute> class BPropertyToNode : public BToNodeAction {
public:
    static engine::RefPtr<BPropertyToNode> create(double seconds, const std::string& name) {
        return engine::RefPtr<BPropertyToNode>::adopt(new BPropertyToNode(seconds, name));
    }
    // Passes on the name and not the node found, so a copy looks among the siblings of its own
    // target.
    engine::RefPtr<engine::Action> clone() const override { return create(getDuration(), getToNodeName()); }

private:
    BPropertyToNode(double seconds, const std::string& name) : BToNodeAction(Attribute, seconds, name) {}
};

using BMoveToNode = BPropertyToNode<engine::Property::position>;
using BAnchorToNode = BPropertyToNode<engine::Property::anchor>;
using BFadeToNode = BPropertyToNode<engine::Property::opacity>;
using BResizeToNode = BPropertyToNode<engine::Property::contentSize>;
using BRotateToNode = BPropertyToNode<engine::Property::rotation>;
using BScaleToNode = BPropertyToNode<engine::Property::scale>;
using BSkewToNode = BPropertyToNode<engine::Property::skew>;
using BTintToNode = BPropertyToNode<engine::Property::color>;
