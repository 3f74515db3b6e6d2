/*
 * Splits full-screen ads into a module that is told to show one and a listener that hears, by
 * provider, how loading and showing go.
 */
#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

class IInterstitials : public virtual Listener {
public:
    IInterstitials();
    virtual ~IInterstitials() { Release(); }

    // The empty bodies let a listener override only the callbacks it needs.
    virtual void OnInterstitialsLoadStarted(EProviders provider) {}
    virtual void OnInterstitialsLoadCompleted(EProviders provider) {}
    virtual void OnInterstitialsLoadFailed(EProviders provider) {}
    virtual void OnInterstitialsShow(EProviders provider) {}
    virtual void OnInterstitialsHide(EProviders provider) {}
};

// Full-screen ads of the ad networks.
class Interstitials : public ListenedModule {
public:
    Interstitials(const Communicator& communicator, const IInterstitials* listener, const Parameters& parameters);

    // Whether there was one to show.
    bool Show();
};

} // namespace adsystem
