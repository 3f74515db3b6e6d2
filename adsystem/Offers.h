/*
 * Declares the module for offers and the listener that hears of them. A game overrides the
 * operations it needs, as the others do nothing, and creates Offers with that listener.
 */
#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

class IOffers : public virtual Listener {
public:
    IOffers();
    virtual ~IOffers() { Release(); }

    virtual void OnOffersUpdate(int id, int type, int timeLeft, const std::string& data) {}
    virtual void OnOffersUpdateNext(int type, int timeUntilStart) {}
    virtual void OnOffersExpired() {}
};

// Offers that begin and end by themselves.
class Offers : public ListenedModule {
public:
    Offers(const Communicator& communicator, const IOffers* listener) : ListenedModule("Offers", communicator, listener) {}
};

} // namespace adsystem
