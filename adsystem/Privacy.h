#pragma once

#include "adsystem/Listener.h"

namespace adsystem {

class IPrivacy : public virtual Listener {
public:
    IPrivacy();
    virtual ~IPrivacy() { Release(); }

    virtual void OnGDPRConsentPopupClosed() {}
};

// What the player has agreed to.
class Privacy {
public:
    static void AddListener(const IPrivacy& listener);
    static void RequestGDPRConsentPopup();
    static void ShowGDPROptionsPopup();
    static int GetGDPRConsentStatus();
    // From this on the player hasn't agreed to ads.
    static constexpr int noConsent = 2;
    static int GetGoogleAdsConfiguration();
};

} // namespace adsystem
