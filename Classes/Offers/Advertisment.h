#pragma once

#include "Classes/Offers/AdvertismentListener.h"
#include "engine/core/ListenerList.h"

#include <memory>

class AdSdkRelay;
namespace adsystem {
class Advertisers;
class Communicator;
class Events;
class Parameters;
class SablewrightInterstitial;
class Video;
} // namespace adsystem

// The game's one door to the ad SDK. Before init, whatever is asked of it does nothing.
class Advertisment {
public:
    static Advertisment& getInstance();
    void addAdvertismentListener(AdvertismentListener* listener) { listeners_.add(listener); }
    void delAdvertismentListener(AdvertismentListener* listener) { listeners_.remove(listener); }

    // In this order, with the server's code of the language. Only the first call of each counts.
    void initParams(const std::string& language);
    void init(const std::string& language);
    void initAdsystemListeners();
    // While Java still runs.
    void shutDown();

    void setPlayerID(const std::string& playerID);
    void SetLanguage(const std::string& language);
    // The maker's own full-screen ad, custom or plain; whether there was one to show.
    bool ShowNewSablewrightInterstitial();
    bool ShowOldSablewrightInterstitial();

    static std::string getAppID();
    static std::string getAppSecret();
    // Null before init.
    adsystem::Communicator* getCommunicator() const { return communicator_.get(); }
    adsystem::Advertisers* getAdvertisers() const { return advertisers_.get(); }
    adsystem::SablewrightInterstitial* getSablewrightInterstitial() const { return interstitial_.get(); }
    adsystem::Events* getEvents() const { return events_.get(); }
    adsystem::Video* getVideo() const { return video_.get(); }

private:
    Advertisment();
    ~Advertisment();

    engine::ListenerList<AdvertismentListener> listeners_;
    std::unique_ptr<adsystem::Parameters> parameters_;
    std::unique_ptr<AdSdkRelay> relay_;
    std::unique_ptr<adsystem::Communicator> communicator_;
    std::unique_ptr<adsystem::Advertisers> advertisers_;
    std::unique_ptr<adsystem::SablewrightInterstitial> interstitial_;
    std::unique_ptr<adsystem::Events> events_;
    std::unique_ptr<adsystem::Video> video_;
};
