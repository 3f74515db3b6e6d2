/*
 * Connects a listener for offers to its Java twin, from which three native methods lead to the
 * operations of IOffers.
 */
#include "adsystem/Offers.h"

#include "adsystem/Native.h"

namespace adsystem {

IOffers::IOffers() {
    connect("Offers", this, {
        native<&IOffers::OnOffersUpdate>("nativeOnOffersUpdate"),
        native<&IOffers::OnOffersUpdateNext>("nativeOnOffersUpdateNext"),
        native<&IOffers::OnOffersExpired>("nativeOnOffersExpired"),
    });
}

} // namespace adsystem
