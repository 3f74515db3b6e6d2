#include "engine/actions/ActionManager.h"

#include "engine/scene/Node.h"

#include <algorithm>

namespace engine {

// The actions of one node. Stopped ones leave gaps until the next tick is over; a run whose node is gone too.
struct ActionManager::Run {
    Node* node;
    std::vector<RefPtr<Action>> actions;
    bool paused = false;
};

ActionManager::ActionManager() = default;

ActionManager::~ActionManager() {
    for (const auto& run : runs_)
        if (run->node) run->node->hasActions_ = false;
}

ActionManager::Run* ActionManager::runOf(const Node& target) const {
    const auto found = byNode_.find(&target);
    return found == byNode_.end() ? nullptr : found->second;
}

void ActionManager::add(RefPtr<Action> action, Node& target, bool paused) {
    Run* run = runOf(target);
    if (!run) {
        run = runs_.emplace_back(std::make_unique<Run>(Run{&target, {}, paused})).get();
        byNode_[&target] = run;
        target.hasActions_ = true;
    }
    Action& added = *action;
    run->actions.push_back(std::move(action));
    added.startWithTarget(&target);
}

void ActionManager::stop(Run& run, size_t index) {
    const RefPtr<Action> action = std::exchange(run.actions[index], nullptr);
    gaps_ = true;
    action->stop();
}

void ActionManager::remove(Action& action) {
    Node* target = action.getTarget();
    Run* run = target ? runOf(*target) : nullptr;
    if (!run) return;
    const auto found = std::find(run->actions.begin(), run->actions.end(), &action);
    if (found == run->actions.end()) return;
    stop(*run, static_cast<size_t>(found - run->actions.begin()));
}

void ActionManager::removeAll(Node& target) {
    Run* run = runOf(target);
    if (!run) return;
    // Stopping an action can let go of things that ask for this node's actions: it has none any more.
    byNode_.erase(&target);
    target.hasActions_ = false;
    run->node = nullptr;
    for (size_t i = 0; i < run->actions.size(); ++i)
        if (run->actions[i]) stop(*run, i);
}

void ActionManager::removeByTag(Node& target, int tag, bool all) {
    Run* run = runOf(target);
    if (!run) return;
    for (size_t i = 0; i < run->actions.size(); ++i) {
        if (!run->actions[i] || run->actions[i]->getTag() != tag) continue;
        stop(*run, i);
        if (!all) break;
    }
}

Action* ActionManager::find(const Node& target, int tag) const {
    const Run* run = runOf(target);
    if (!run) return nullptr;
    for (const auto& action : run->actions)
        if (action && action->getTag() == tag) return action.get();
    return nullptr;
}

size_t ActionManager::count(const Node& target) const {
    const Run* run = runOf(target);
    if (!run) return 0;
    return static_cast<size_t>(std::count_if(run->actions.begin(), run->actions.end(), [](const auto& a) { return bool(a); }));
}

void ActionManager::setPaused(Node& target, bool paused) {
    if (Run* run = runOf(target)) run->paused = paused;
}

void ActionManager::tick(double seconds) {
    const size_t count = runs_.size();
    for (size_t i = 0; i < count; ++i)
        if (runs_[i]->node && !runs_[i]->paused) step(*runs_[i], seconds);
    if (gaps_) sweep();
}

void ActionManager::step(Run& run, double seconds) {
    const RefPtr<Node> node(run.node);
    const size_t count = run.actions.size();
    for (size_t i = 0; i < count && run.node && !run.paused; ++i) {
        if (!run.actions[i]) continue;
        const RefPtr<Action> action = run.actions[i];
        action->step(seconds * action->getTimeScale());
        // It may have been stopped, or its whole node let go, while it ran.
        if (action->isDone() && run.actions[i] == action) stop(run, i);
    }
}

void ActionManager::sweep() {
    gaps_ = false;
    std::erase_if(runs_, [this](const auto& run) {
        std::erase(run->actions, nullptr);
        if (!run->actions.empty()) return false;
        if (run->node) {
            byNode_.erase(run->node);
            run->node->hasActions_ = false;
        }
        return true;
    });
}

} // namespace engine
