#pragma once

#include "engine/core/RefCounted.h"

#include <string>
#include <vector>

namespace engine {
class Label;
}

// Lets the numbers of labels count to their new values instead of jumping there. A base for whatever shows amounts.
class PointsLblAnimator {
public:
    PointsLblAnimator();
    PointsLblAnimator(const PointsLblAnimator&) = delete;
    PointsLblAnimator& operator=(const PointsLblAnimator&) = delete;
    virtual ~PointsLblAnimator();

    // The text to show in place of the number base + progress; empty for the number.
    virtual std::string onLabelUpdate(engine::Label* label, int base, int progress) { return {}; }
    // The last count has ended.
    virtual void onLabelFinishedUpdating() {}

    // A label that is counting already goes on from what it shows.
    void countPointsFromTo(engine::Label* label, int from, int difference);
    void countPointsFromToForTime(engine::Label* label, int from, int difference, float seconds);
    float computeDynamicTime(int difference) const;
    void setTimeScale(float scale) { countTimeScale_ = scale; }

    // Holds new counts back, while what they count is still in the air. Enabling alone starts nothing.
    void setPointsUpdateEnabled(bool enabled) { countingEnabled_ = enabled; }
    void resumePointsUpdating();

protected:
    // Forgets what a label was counting, for whoever sets its text outright.
    void stopCounting(const engine::Label* label);

private:
    struct Count {
        engine::WeakPtr<engine::Label> label;
        int base, difference;
        float elapsed, duration;

        int progress() const;
    };

    // Null where there is nothing to count.
    Count* request(engine::Label* label, int from, int difference);
    void updateCounts(float seconds);

    std::vector<Count> counts_;
    float countTimeScale_ = 1;
    bool countingEnabled_ = true;
};
