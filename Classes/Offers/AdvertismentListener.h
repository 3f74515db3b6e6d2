#pragma once

// What the game hears from the ad SDK.
class AdvertismentListener {
public:
    virtual ~AdvertismentListener() = default;

    virtual void OnGDPRConsentPopupClosed() {}
};
