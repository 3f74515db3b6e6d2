#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

class IOfferwalls : public virtual Listener {
public:
    IOfferwalls();
    virtual ~IOfferwalls() { Release(); }

    virtual void OnOfferwallsPointsReceived(EProviders provider, int points) {}
    virtual void OnOfferwallsShow(EProviders provider) {}
    virtual void OnOfferwallsHide(EProviders provider) {}
};

// Lists of tasks that ad networks give points for.
class Offerwalls : public ListenedModule {
public:
    Offerwalls(const Communicator& communicator, const IOfferwalls* listener, const Parameters& parameters);

    // Whether there was one to show.
    bool Show();
};

} // namespace adsystem
