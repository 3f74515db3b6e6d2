/*
 * Declares the common base for changing a shader uniform and its two variants. They differ in how
 * the given value is read: as the place to arrive at, or as the amount to add.
 */
#pragma once

#include "corvel/value/BValue.h"
#include "engine/actions/Action.h"

// Changes a uniform of its node's shader over time, from what it finds. Textures change at the end.
class BUniformAction : public engine::IntervalAction {
public:
    bool initWithDuration(double seconds, const std::string& uniform, const BValue& value);
    void startWithTarget(engine::Node* target) override;
    void update(double progress) override;
    // Null, so callers that want to play it backwards must check.
    engine::RefPtr<engine::Action> reverse() const override { return nullptr; }

protected:
    // Where a number stands at a progress.
    virtual float between(float start, float value, float progress) const = 0;

    std::string uniform_;
    // value_ is kept as given, since clone() passes it on; start_ is replaced at each start that
    // finds the uniform.
    BValue value_, start_;

private:
    void setTexture(engine::Node& target, const std::string& resource);
    int type_ = -1; // as GL names it
};

// From 2 with a value of 3, halfway is 2.5.
class BUniformToAction : public BUniformAction {
public:
    static engine::RefPtr<BUniformToAction> create(double seconds, const std::string& uniform, const BValue& end);
    engine::RefPtr<engine::Action> clone() const override { return create(getDuration(), uniform_, value_); }

private:
    float between(float start, float end, float progress) const override { return start + (end - start) * progress; }
};

// From 2 with a value of 3, halfway is 3.5.
class BUniformByAction : public BUniformAction {
public:
    static engine::RefPtr<BUniformByAction> create(double seconds, const std::string& uniform, const BValue& delta);
    engine::RefPtr<engine::Action> clone() const override { return create(getDuration(), uniform_, value_); }

private:
    float between(float start, float delta, float progress) const override { return start + delta * progress; }
};
