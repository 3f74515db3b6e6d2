#pragma once

#include "Classes/Inventory/GivenResourceType.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "engine/core/ListenerList.h"

#include <nlohmann/json_fwd.hpp>

struct sPoint;
struct sServerOfferInfo;

// Videos that earn a reward, the offers that the server switches on, and the links that open the game.
class AdsManager {
public:
    static AdsManager& getInstance();

    void addAdsManagerListener(AdsManagerListener* listener) { listeners_.add(listener); }
    void delAdsManagerListener(AdsManagerListener* listener) { listeners_.remove(listener); }

    void loadAdsConfig(const std::string& path);
    void initAdsSettings(const nlohmann::json& settings);
    void loadProgress();
    void resetProgress();
    void onAfterGainFocus();
    // Removes the point once it is dealt with.
    void processPoint(const sPoint& point);
    void processInitPoint(const sPoint& point);

    // --- Videos
    void showAd(const std::string& adID, eGivenResourceType reward);
    void receiveAd(const std::string& adID);
    void loadVideoForAllAds();
    bool isShowEnergyAdUnlocked() const;
    bool isEnergyAdAvailable() const;
    bool isHintAdAvailable() const;
    bool isTimeBoosterAdAvailable() const;
    void recheckEnergyAdAvailability();
    void recheckHintsAdAvailability(bool force);
    void recheckTimeBoosterAdAvailability(bool force);
    int getWatchedHintAdsAmount() const;
    int getWatchedTimeBoosterAdsAmount() const;
    void permanentlyLockAdsForPlayer();
    bool showInterstitialAds();

    // --- The server's offers
    void setServerOfferEnabled(const sServerOfferInfo& offer, bool store);
    const sServerOfferInfo* getServerOfferInfo(eServerOfferId offer) const;
    bool isServerOfferEnabled(eServerOfferId offer) const;
    eServerOfferState getServerOfferState(eServerOfferId offer) const;
    void setServerOfferState(eServerOfferId offer, eServerOfferState state);
    bool isServerOfferRewardAvailable(eServerOfferId offer) const;
    void checkNotReceivedServerOffers();
    bool isShowEBResetWindow() const;
    void setPushRewardAvailable(bool available) { pushRewardAvailable_ = available; }
    bool isPushRewardAvailable() const { return pushRewardAvailable_; }

    // --- Links
    eInGameLink getCurrentInGameLink() const { return currentInGameLink_; }
    void releaseHandledCurrentInGameLink() { currentInGameLink_ = IGL_NONE; }

private:
    engine::ListenerList<AdsManagerListener> listeners_;
    eInGameLink currentInGameLink_ = IGL_NONE;
    bool pushRewardAvailable_ = false;
};
