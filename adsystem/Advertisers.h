#pragma once

#include "adsystem/JavaPeer.h"

namespace adsystem {

// Lets the SDK's advertisers work for as long as it exists.
class Advertisers : public JavaPeer {
public:
    Advertisers(const Communicator& communicator, const Parameters& parameters);
};

} // namespace adsystem
