#pragma once

#include "Classes/Offers/ServerOfferTypes.h"

// Both hear that a banner has faded, and how much room it leaves.

class SpecialOfferBannerListener {
public:
    virtual ~SpecialOfferBannerListener() = default;
    virtual void onSpecialOfferBannerHideAnimFinish(float height) = 0;
};

class SimpleServerOfferBannerListener {
public:
    virtual ~SimpleServerOfferBannerListener() = default;
    virtual void onSimpleServerOfferBannerHideAnimFinish(eServerOfferId offer, float height) = 0;
};
