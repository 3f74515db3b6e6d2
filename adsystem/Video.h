/*
 * Declares the listener for video events and the module that loads and shows videos by ad unit.
 * Load and Show return nothing, so their outcome is learned through the listener, while
 * IsAvailable can be asked directly.
 */
#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

class IVideo : public virtual Listener {
public:
    IVideo();
    // Each listener class calls this in its own destructor, before its part of the object is gone.
    virtual ~IVideo() { Release(); }

    virtual void OnVideoLoad(const std::string& adUnit, const StringMap& parameters) {}
    virtual void OnVideoLoadFailed(const std::string& adUnit, const StringMap& parameters) {}
    virtual void OnVideoOpen(const std::string& adUnit, const StringMap& parameters) {}
    virtual void OnVideoOpenFailed(const std::string& adUnit, const StringMap& parameters) {}
    virtual void OnVideoClose(const std::string& adUnit, const StringMap& parameters) {}
    // The currency comes first and the ad unit third, unlike in the methods above. Both are
    // strings, so an override that swaps them still compiles.
    virtual void OnVideoReward(const std::string& currency, int points, const std::string& adUnit, const StringMap& parameters) {}
    // This one and the next are told a provider and no ad unit.
    virtual void OnVideoImpression(EProviders provider, const std::string& text, const StringMap& parameters) {}
    virtual void OnVideoProviderInitialized(EProviders provider, const StringMap& parameters) {}
};

// Rewarded videos. An ad unit names a place in the game that shows them.
class Video : public ListenedModule {
public:
    Video(const Communicator& communicator, const IVideo* listener, const Parameters& parameters);

    bool IsAvailable(std::string_view adUnit) const;
    void Load(std::string_view adUnit);
    void Show(std::string_view adUnit);
    std::string GetRewardCurrency(std::string_view adUnit) const;
    float GetRewardAmount(std::string_view adUnit) const;
};

} // namespace adsystem
