#pragma once

#include "engine/core/RefCounted.h"

#include <limits>

namespace engine {

class Action;
class Node;

// Watches one action; set on it, not owned.
class ActionDelegate {
public:
    virtual ~ActionDelegate() = default;
    virtual void onActionDelegateActionUpdate(Action* action, float duration, float elapsed) {}
    virtual void onActionDelegateActionDone(Action* action) = 0;
    virtual void onActionDelegateActionDestructed(Action* action) {}
};

// Changes a node over time. An action belongs to one run at a time; clone it for another.
// Progress and durations are double throughout: beside an endless repeat a frame is a fraction of 1e-41.
class Action : public RefCounted {
public:
    static constexpr int noTag = -1;

    // May answer null where an action can't be repeated or turned round.
    virtual RefPtr<Action> clone() const { return nullptr; }
    virtual RefPtr<Action> reverse() const { return nullptr; }

    virtual void startWithTarget(Node* target);
    // The action has ended or was stopped; it no longer has a target.
    virtual void stop() { target_ = nullptr; }
    // Moves on by a frame's time, already scaled.
    virtual void step(double seconds) = 0;
    // Shows the state at a progress from 0 to 1. The end marks the action as done.
    virtual void update(double progress) {
        done_ = progress >= 1;
        if (delegate_) report();
    }
    virtual bool isDone() const { return done_; }
    // Back to the beginning, to be started again.
    virtual void reset();

    virtual double getElapsed() const { return 0; }
    virtual void setElapsed(double seconds) {}
    // 0 holds the action where it is.
    virtual void setTimeScale(float scale) { timeScale_ = scale; }
    float getTimeScale() const { return timeScale_; }

    Node* getTarget() const { return target_; }
    int getTag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }
    void setDelegate(ActionDelegate* delegate) { delegate_ = delegate; }
    ActionDelegate* getDelegate() const { return delegate_; }

protected:
    ~Action() override;
    virtual double reportedDuration() const { return 0; }
    void report();
    void setDone(bool done) { done_ = done; }

private:
    friend class ActionManager;

    Node* target_ = nullptr;
    ActionDelegate* delegate_ = nullptr;
    // Of the manager: the node it runs on, its place in the list and the next of the same node.
    Node* owner_ = nullptr;
    Action* nextOfNode_ = nullptr;
    size_t place_ = 0;
    float timeScale_ = 1;
    int tag_ = noTag;
    bool done_ = false;
};

// An action that ends.
class FiniteTimeAction : public Action {
public:
    // How long an endless repeat counts as; sums of these must still fit.
    static constexpr double endless = std::numeric_limits<float>::max();

    double getDuration() const { return duration_; }
    virtual void setDuration(double seconds) { duration_ = seconds; }

protected:
    double reportedDuration() const override { return duration_; }

private:
    double duration_ = 0;
};

// An action that takes its time. The first step shows the beginning whatever time has gone by,
// so that loading a scene doesn't swallow its opening animations.
class IntervalAction : public FiniteTimeAction {
public:
    void startWithTarget(Node* target) override;
    void step(double seconds) override;
    void reset() override;
    double getElapsed() const override { return elapsed_; }
    void setElapsed(double seconds) override { elapsed_ = seconds; }

private:
    double elapsed_ = 0;
    bool firstStep_ = true;
};

// An action that happens at once.
class InstantAction : public FiniteTimeAction {
public:
    void step(double) override { update(1); }
    void update(double progress) final;

protected:
    virtual void perform() = 0;
};

} // namespace engine
