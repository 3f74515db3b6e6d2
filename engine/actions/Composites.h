#pragma once

#include "engine/actions/Action.h"

#include <vector>

namespace engine {

// Actions made of other actions. All can be created empty and get their inner actions later,
// which is when their duration is fixed; left empty they end at once.

// One after another.
class Sequence : public IntervalAction {
public:
    using Actions = std::vector<RefPtr<FiniteTimeAction>>;
    static RefPtr<Sequence> create(const Actions& actions = {});
    void setActions(const Actions& actions);

    RefPtr<Action> clone() const override;
    RefPtr<Action> reverse() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(double progress) override;

private:
    struct Part {
        RefPtr<FiniteTimeAction> action;
        double end;
    };
    void moveTo(size_t index, double time);

    std::vector<Part> parts_;
    size_t current_ = 0;
    bool started_ = false; // the current one
};

// All at once; ends with the longest.
class Spawn : public IntervalAction {
public:
    using Actions = Sequence::Actions;
    static RefPtr<Spawn> create(const Actions& actions = {});
    void setActions(Actions actions);

    RefPtr<Action> clone() const override;
    RefPtr<Action> reverse() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(double progress) override;

private:
    Actions actions_;
    std::vector<bool> finished_;
};

// An action around another one.
class WrapperAction : public IntervalAction {
public:
    virtual void setInner(RefPtr<IntervalAction> inner);
    IntervalAction* getInner() const { return inner_.get(); }
    void startWithTarget(Node* target) override;
    void stop() override;

protected:
    // The inner action copied or turned round, into a new wrapper of the same kind.
    RefPtr<Action> wrap(RefPtr<WrapperAction> wrapper, bool reversed) const;

private:
    RefPtr<IntervalAction> inner_;
};

class Repeat : public WrapperAction {
public:
    static RefPtr<Repeat> create(int times, RefPtr<IntervalAction> inner = nullptr);
    void setInner(RefPtr<IntervalAction> inner) override;

    RefPtr<Action> clone() const override { return wrap(create(times_), false); }
    RefPtr<Action> reverse() const override { return wrap(create(times_), true); }
    void startWithTarget(Node* target) override;
    void update(double progress) override;

protected:
    // Runs the inner action up to so many passes, and a fraction.
    void runTo(double passes, double last);

private:
    int times_ = 1;
    double passes_ = 0; // finished ones
};

class RepeatForever : public Repeat {
public:
    static RefPtr<RepeatForever> create(RefPtr<IntervalAction> inner = nullptr);
    void setInner(RefPtr<IntervalAction> inner) override;
    RefPtr<Action> clone() const override { return wrap(create(), false); }
    RefPtr<Action> reverse() const override { return wrap(create(), true); }
    void update(double progress) override;
    bool isDone() const override { return false; }
};

// Lasts longer, or shorter, than its inner action by a factor and passes its progress on unchanged.
class TimeStretch : public WrapperAction {
public:
    static RefPtr<TimeStretch> create(float factor, RefPtr<IntervalAction> inner = nullptr);
    void setInner(RefPtr<IntervalAction> inner) override;
    RefPtr<Action> clone() const override { return wrap(create(factor_), false); }
    RefPtr<Action> reverse() const override { return wrap(create(factor_), true); }
    void update(double progress) override;

private:
    float factor_ = 1;
};

template <class... Actions> RefPtr<Sequence> sequence(Actions... actions) {
    return Sequence::create({RefPtr<FiniteTimeAction>(std::move(actions))...});
}
template <class... Actions> RefPtr<Spawn> spawn(Actions... actions) {
    return Spawn::create({RefPtr<FiniteTimeAction>(std::move(actions))...});
}
inline RefPtr<Repeat> repeat(int times, RefPtr<IntervalAction> inner) { return Repeat::create(times, std::move(inner)); }
inline RefPtr<RepeatForever> repeatForever(RefPtr<IntervalAction> inner) { return RepeatForever::create(std::move(inner)); }

} // namespace engine
