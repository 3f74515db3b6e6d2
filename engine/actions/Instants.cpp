/*
 * Builds actions that do a single thing to a node, such as calling a function, showing it, moving
 * it or removing it. Each factory captures its arguments by value in a function that takes the
 * node, and CallAction keeps that function until perform runs it on the target.
 */
#include "engine/actions/Instants.h"

#include "engine/render/Sprite.h"
#include "engine/scene/Node.h"

namespace engine {

RefPtr<CallAction> CallAction::create(Function function) {
    auto action = RefPtr<CallAction>::adopt(new CallAction);
    action->function_ = std::move(function);
    return action;
}

void CallAction::perform() {
    // The function is free to drop the last other reference to this action. This one keeps
    // function_ and what it captured alive until the call returns.
    const RefPtr<Action> alive(this);
    // An empty function does nothing, but with one set there must be a target, as it is passed on
    // by reference.
    if (function_) function_(*getTarget());
}

RefPtr<FiniteTimeAction> call(std::function<void()> function) {
    // The wrapper itself is never empty, so the check in perform can't notice an empty inner
    // function; it is tested here instead.
    return CallAction::create([function = std::move(function)](Node&) { if (function) function(); });
}
RefPtr<FiniteTimeAction> callWithNode(CallAction::Function function) { return CallAction::create(std::move(function)); }
RefPtr<FiniteTimeAction> show() { return CallAction::create([](Node& n) { n.setVisible(true); }); }
RefPtr<FiniteTimeAction> hide() { return CallAction::create([](Node& n) { n.setVisible(false); }); }
RefPtr<FiniteTimeAction> toggleVisibility() { return CallAction::create([](Node& n) { n.setVisible(!n.isVisible()); }); }
RefPtr<FiniteTimeAction> flipX(bool flipped) {
    return CallAction::create([flipped](Node& n) { if (auto* sprite = dynamic_cast<Sprite*>(&n)) sprite->setFlippedX(flipped); });
}
RefPtr<FiniteTimeAction> flipY(bool flipped) {
    return CallAction::create([flipped](Node& n) { if (auto* sprite = dynamic_cast<Sprite*>(&n)) sprite->setFlippedY(flipped); });
}
RefPtr<FiniteTimeAction> place(const Vec2& position) { return CallAction::create([position](Node& n) { n.setPosition(position); }); }
RefPtr<FiniteTimeAction> setAnchor(const Vec2& anchor) { return CallAction::create([anchor](Node& n) { n.setAnchorPoint(anchor); }); }
RefPtr<FiniteTimeAction> removeSelf(bool cleanup) { return CallAction::create([cleanup](Node& n) { n.removeFromParent(cleanup); }); }

} // namespace engine
