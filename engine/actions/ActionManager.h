#pragma once

#include "engine/actions/Action.h"

#include <vector>

namespace engine {

// Runs the actions of all nodes in the order in which they were added.
// Actions may stop themselves, others, or remove their nodes while they run.
class ActionManager {
public:
    ActionManager() = default;
    ~ActionManager();
    ActionManager(const ActionManager&) = delete;
    ActionManager& operator=(const ActionManager&) = delete;

    void add(RefPtr<Action> action, Node& target);
    void remove(Action& action);
    void removeAll(Node& target);
    void removeByTag(Node& target, int tag, bool all);
    Action* find(const Node& target, int tag) const;
    // A finishing action still counts while its last call-back runs.
    size_t count(const Node& target) const;

    // Actions of nodes that don't run, or are paused, wait.
    void tick(double seconds);

private:
    void sweep();

    // Stopped actions leave gaps until the next tick is over. Each node leads to its own actions, as a chain.
    std::vector<RefPtr<Action>> actions_;
    bool gaps_ = false;
};

} // namespace engine
