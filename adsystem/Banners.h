#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

class IBanners : public virtual Listener {
public:
    IBanners();
    virtual ~IBanners() { Release(); }

    virtual void OnBannersOpen(EProviders provider) {}
    virtual void OnBannersClose(EProviders provider) {}
    virtual void OnBannersLoaded(EProviders provider) {}
    virtual void OnBannersLoadFailed(EProviders provider) {}
};

// Small ads of the ad networks, at the edge of the screen.
class Banners : public ListenedModule {
public:
    Banners(const Communicator& communicator, const IBanners* listener, const Parameters& parameters);

    void Show();
    void Hide();
    bool AllowedToShow() const;
};

} // namespace adsystem
