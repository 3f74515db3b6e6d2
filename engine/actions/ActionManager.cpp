/*
 * Keeps running actions in one list, which a tick walks by index, and links those of one node into
 * a chain that starts at the node. Adding enters an action in both and starts it; removing unlinks
 * it at once but only empties its slot, so that the indices of a running tick stay valid. The
 * slots are closed up after the tick.
 */
#include "engine/actions/ActionManager.h"

#include "engine/scene/Node.h"

#include <algorithm>

namespace engine {

ActionManager::~ActionManager() {
    for (const auto& action : actions_) {
        if (!action) continue;
        action->owner_->firstAction_ = nullptr;
        action->owner_ = nullptr;
    }
}

void ActionManager::add(RefPtr<Action> action, Node& target) {
    // An action with an owner is already in the list and the chain; entering it twice would break
    // both.
    if (action->owner_) return;
    Action& added = *action;
    added.owner_ = &target;
    added.place_ = actions_.size();
    added.nextOfNode_ = nullptr;
    Action** end = &target.firstAction_;
    while (*end) end = &(*end)->nextOfNode_;
    *end = &added;
    actions_.push_back(std::move(action));
    added.startWithTarget(&target);
}

void ActionManager::remove(Action& action) {
    // The owner is cleared first, so a second removal from within stop returns at once.
    Node* owner = std::exchange(action.owner_, nullptr);
    if (!owner) return;
    Action** link = &owner->firstAction_;
    while (*link != &action) link = &(*link)->nextOfNode_;
    *link = action.nextOfNode_;
    // Holds the action until stop has returned, as the list may have had the last reference.
    const RefPtr<Action> stopped = std::exchange(actions_[action.place_], nullptr);
    gaps_ = true;
    stopped->stop();
}

// Whoever hears of an action's end may close the node.

void ActionManager::removeAll(Node& target) {
    const RefPtr<Node> alive(&target);
    while (target.firstAction_) remove(*target.firstAction_);
}

void ActionManager::removeByTag(Node& target, int tag, bool all) {
    const RefPtr<Node> alive(&target);
    while (Action* action = find(target, tag)) {
        remove(*action);
        if (!all) return;
    }
}

Action* ActionManager::find(const Node& target, int tag) const {
    for (Action* action = target.firstAction_; action; action = action->nextOfNode_)
        if (action->getTag() == tag) return action;
    return nullptr;
}

size_t ActionManager::count(const Node& target) const {
    size_t count = 0;
    for (const Action* action = target.firstAction_; action; action = action->nextOfNode_) ++count;
    return count;
}

void ActionManager::tick(double seconds) {
    // Actions added during this tick lie beyond the count and wait for the next one.
    const size_t count = actions_.size();
    constexpr size_t ahead = 4;
    for (size_t i = 0; i < count; ++i) {
        // They lie all over the memory: those to come are fetched meanwhile.
        if (i + ahead < count) __builtin_prefetch(actions_[i + ahead].get());
        if (!actions_[i] || !actions_[i]->owner_->isActive()) continue;
        const RefPtr<Action> action = actions_[i];
        const RefPtr<Node> node(action->owner_);
        action->step(seconds * action->getTimeScale());
        // It may have been stopped while it ran.
        if (action->owner_ && action->isDone()) remove(*action);
    }
    if (gaps_) sweep();
}

void ActionManager::sweep() {
    gaps_ = false;
    std::erase(actions_, nullptr);
    // Removal finds the slot by this index, so it must follow every shift.
    for (size_t i = 0; i < actions_.size(); ++i) actions_[i]->place_ = i;
}

} // namespace engine
