#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

class ISablewrightOfferwall : public virtual Listener {
public:
    ISablewrightOfferwall();
    virtual ~ISablewrightOfferwall() { Release(); }

    virtual void OnSablewrightOfferwallLoaded(int count) {}
    virtual void OnSablewrightOfferwallLoadFailed() {}
};

// A list of our other games.
class SablewrightOfferwall : public ListenedModule {
public:
    struct GameAd {
        int textureType = 0;
        std::string link, gameTitle, texturePath, gameDescription;
    };

    SablewrightOfferwall(const Communicator& communicator, const ISablewrightOfferwall* listener, const Parameters& parameters);

    void RefreshAdsList();
    int GetAdCount() const;
    // Reads one entry; false if there is none, or if it leads nowhere.
    bool GetAdByIndex(GameAd& ad, unsigned int index) const;
};

} // namespace adsystem
