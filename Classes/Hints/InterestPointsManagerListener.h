/*
 * Tells a subclass which interest points are active; the empty default body makes overriding
 * optional.
 */
#pragma once

#include <vector>

struct sInterestPoint;

class InterestPointsManagerListener {
public:
    virtual ~InterestPointsManagerListener() = default;
    virtual void onInterestPointsChanges(const std::vector<sInterestPoint>& activePoints) {}
};
