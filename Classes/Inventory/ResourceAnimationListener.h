#pragma once

#include "Classes/Inventory/GivenResourceType.h"

// Hears how a gain flies to its counter. Whoever goes before its flights have ended stops them first.
class ResourceAnimationListener {
public:
    virtual ~ResourceAnimationListener() = default;

    virtual void onResAnimStarted(eGivenResourceType type) {}
    virtual void onResAnimFinished(eGivenResourceType type) {}
    // The first icon has arrived.
    virtual void onEnergyBarLightingStarted() {}
    virtual void onHintsBtnAnimationStarted() {}
    virtual void onBoosterBtnAnimationStarted() {}
    virtual void onTicketsBtnAnimationStarted() {}
    virtual void onShardsBtnAnimationStarted() {}
    virtual void onKeysBtnAnimationStarted() {}
    virtual void onLevelBtnAnimationStarted() {}
};
