#pragma once

#include "Classes/Offers/AdvertismentListener.h"
#include "engine/core/ListenerList.h"

#include <string>

namespace adsystem {
class Communicator;
class Events;
} // namespace adsystem

// The game's one door to the ad SDK.
class Advertisment {
public:
    static Advertisment& getInstance();

    void addAdvertismentListener(AdvertismentListener* listener) { listeners_.add(listener); }
    void delAdvertismentListener(AdvertismentListener* listener) { listeners_.remove(listener); }

    // In this order, with the server's code of the language.
    void initParams(const std::string& language);
    void init(const std::string& language);
    void initAdsystemListeners();
    void SetLanguage(const std::string& language);

    // Null before init.
    adsystem::Communicator* getCommunicator() const;
    adsystem::Events* getEvents() const;

private:
    engine::ListenerList<AdvertismentListener> listeners_;
};
