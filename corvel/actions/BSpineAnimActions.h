/*
 * Declares timed actions for skeletons: one for the speed and two for a slot's colour. The slot
 * base class finds the record and keeps the start and end colours; its subclasses supply the
 * arithmetic through change(). Clones are made from the duration and the end value, and read their
 * own start when they are run.
 */
#pragma once

#include "corvel/nodes/BSpineAnimation.h"
#include "engine/actions/Action.h"

// Changes a skeleton's speed over time. On other nodes it only takes its time.
class BSpineAnimTimeScaleTo : public engine::IntervalAction {
public:
    static engine::RefPtr<BSpineAnimTimeScaleTo> create(double seconds, float timeScale);
    engine::RefPtr<engine::Action> clone() const override { return create(getDuration(), end_); }
    BSpineAnimation* getSpineAnimation() const;
    void startWithTarget(engine::Node* target) override;
    void update(double progress) override;

private:
    // start_ is overwritten when the action starts on a skeleton; end_ is set by create().
    float start_ = 1, end_ = 1;
};

// Changes the colour of one slot over time; it shows while the slot's own colour is replaced.
class BSpineSlotAction : public engine::IntervalAction {
public:
    const std::string& getSlotName() const { return slot_; }
    // Null if the target is no skeleton or the lookup finds no record.
    sBSpineSlotModifier* getSlotModifier() const;
    void startWithTarget(engine::Node* target) override;
    void update(double progress) override;

protected:
    bool initWithDuration(const std::string& slot, double seconds, const engine::Color4F& end);
    // Writes the blend into the colour of the record itself, so channels that a subclass doesn't
    // mention keep their values.
    virtual void change(engine::Color4F& color, const engine::Color4F& start, const engine::Color4F& end, float progress) = 0;
    // Open to subclasses because their clone() passes it on.
    engine::Color4F end_;

private:
    std::string slot_;
    engine::Color4F start_;
};

// Changes alpha alone.
class BSpineSlotFadeTo : public BSpineSlotAction {
public:
    static engine::RefPtr<BSpineSlotFadeTo> create(const std::string& slot, double seconds, float alpha);
    engine::RefPtr<engine::Action> clone() const override { return create(getSlotName(), getDuration(), end_.a); }

private:
    void change(engine::Color4F& color, const engine::Color4F& start, const engine::Color4F& end, float progress) override;
};

// Changes red, green and blue; the alpha of the given colour has no effect.
class BSpineSlotColorTo : public BSpineSlotAction {
public:
    static engine::RefPtr<BSpineSlotColorTo> create(const std::string& slot, double seconds, const engine::Color4F& color);
    engine::RefPtr<engine::Action> clone() const override { return create(getSlotName(), getDuration(), end_); }

private:
    void change(engine::Color4F& color, const engine::Color4F& start, const engine::Color4F& end, float progress) override;
};
