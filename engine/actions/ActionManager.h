#pragma once

#include "engine/actions/Action.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

// Runs the actions of all nodes, in the order in which their nodes first had one.
// Actions may stop themselves, others, or remove their nodes while they run.
class ActionManager {
public:
    ActionManager();
    ~ActionManager();

    void add(RefPtr<Action> action, Node& target, bool paused);
    void remove(Action& action);
    void removeAll(Node& target);
    void removeByTag(Node& target, int tag, bool all);
    Action* find(const Node& target, int tag) const;
    // A finishing action still counts while its last call-back runs.
    size_t count(const Node& target) const;
    void setPaused(Node& target, bool paused);

    void tick(double seconds);

private:
    struct Run;
    Run* runOf(const Node& target) const;
    void step(Run& run, double seconds);
    void stop(Run& run, size_t index);
    void sweep();

    std::vector<std::unique_ptr<Run>> runs_;
    std::unordered_map<const Node*, Run*> byNode_;
    bool gaps_ = false;
};

} // namespace engine
