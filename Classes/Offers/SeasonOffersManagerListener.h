#pragma once

#include <cstdint>

// Leaves the manager when it is destroyed.
class SeasonOffersManagerListener {
public:
    virtual ~SeasonOffersManagerListener();
    // Every second, while any are left.
    virtual void onSeasonOfferTimeChanged(uint64_t secondsLeft) {}
    virtual void onSeasonOfferStateChanged(bool enabled) {}
};
