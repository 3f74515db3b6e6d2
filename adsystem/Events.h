/*
 * Offers a one-way module with three forms of SendEvent, told apart by the types and order of
 * their arguments.
 */
#pragma once

#include "adsystem/JavaPeer.h"

namespace adsystem {

// Sends what happens in the game to analytics services.
class Events : public JavaPeer {
public:
    Events(const Communicator& communicator, const Parameters& parameters);

    void SendEvent(std::string_view name, EProviders providers);
    // The texts and the objects stay two separate maps on the Java side, so the same key may stand
    // in both.
    void SendEvent(EProviders providers, std::string_view name, const StringMap& texts,
                   const std::map<std::string, java::Object>& objects);
    void SendEvent(int first, int second);
    void SetSessionParameter(EProviders provider, std::string_view name, std::string_view value);
    void SetStoreLocale(std::string_view locale);
};

} // namespace adsystem
