/*
 * Declares an instant action that holds a function over a node, and ready-made factories for
 * common changes to a node. The factories return the general finite type, so their results fit
 * straight into sequences and spawns.
 */
#pragma once

#include "engine/actions/Action.h"
#include "engine/core/Geometry.h"

#include <functional>

namespace engine {

// Does one thing with its node.
class CallAction : public InstantAction {
public:
    using Function = std::function<void(Node&)>;
    static RefPtr<CallAction> create(Function function);
    RefPtr<Action> clone() const override { return create(function_); }
    // The opposite isn't known for a free function, so the same one runs again: a reversed show()
    // still shows the node.
    RefPtr<Action> reverse() const override { return clone(); }

private:
    void perform() override;
    Function function_;
};

RefPtr<FiniteTimeAction> call(std::function<void()> function);
RefPtr<FiniteTimeAction> callWithNode(CallAction::Function function);
RefPtr<FiniteTimeAction> show();
RefPtr<FiniteTimeAction> hide();
RefPtr<FiniteTimeAction> toggleVisibility();
// Of sprites; other nodes are left alone.
RefPtr<FiniteTimeAction> flipX(bool flipped);
RefPtr<FiniteTimeAction> flipY(bool flipped);
RefPtr<FiniteTimeAction> place(const Vec2& position);
RefPtr<FiniteTimeAction> setAnchor(const Vec2& anchor);
RefPtr<FiniteTimeAction> removeSelf(bool cleanup = true);

} // namespace engine
