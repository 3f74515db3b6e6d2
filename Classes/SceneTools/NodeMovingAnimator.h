#pragma once

#include "engine/actions/Action.h"

#include <functional>

// Moves a picture of a reel down, a step in every frame, and puts it back on top once it has left at the bottom.
class NodeMovingAnimator : public engine::IntervalAction {
public:
    // Fills in the y at which an element comes back.
    using WrapFunction = std::function<void(int element, float& y)>;

    // Progressive steps grow from nothing to their full length.
    static engine::RefPtr<NodeMovingAnimator> create(int element, double seconds, float lowerLimit, float gap, float speed, float speedFactor,
                                                     bool progressive);
    // Without one the element leaves for good.
    void setGetLastElementPosFunc(WrapFunction function) { wrap_ = std::move(function); }

    engine::RefPtr<engine::Action> clone() const override;
    void update(double progress) override;

private:
    int element_ = 0;
    float lowerLimit_ = 0, gap_ = 0, step_ = 0;
    bool progressive_ = false;
    WrapFunction wrap_;
};
