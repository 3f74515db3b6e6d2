/*
 * Creates the Java side of the advertisers on a communicator; JavaPeer keeps it and releases it
 * with the last copy.
 */
#include "adsystem/Advertisers.h"

#include "adsystem/Communicator.h"
#include "adsystem/Parameters.h"

namespace adsystem {

Advertisers::Advertisers(const Communicator& communicator, const Parameters& parameters)
    : JavaPeer("com/sablewright/adsystem/Advertisers", "(Lcom/sablewright/adsystem/Communicator;Ljava/util/Map;)V",
               communicator, parameters) {}

} // namespace adsystem
