#pragma once

#include "Classes/Inventory/GivenResourceType.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "Classes/Offers/AdvertismentListener.h"
#include "Classes/Server/ServerOfferInfo.h"
#include "corvel/social/BFacebook.h"
#include "engine/core/ListenerList.h"
#include "engine/scene/Postbox.h"

#include <nlohmann/json_fwd.hpp>

#include <deque>
#include <optional>

struct sPoint;

struct sAdsSettings {
    int adNonPayDays = 0;    // energy videos begin after so many days of play
    int adOffersDaySkip = 0; // a count of skipped special offers that has come this far stays
};

// Videos that earn a reward, the offers that the server switches on, and the links that open the game. Main thread only.
class AdsManager : private AdvertismentListener, private InventorySystemListener, private BFacebook::BFacebookListener {
public:
    static constexpr const char* rewardedVideo = "VIDEO_REWARD";
    static constexpr int adsForTimeBooster = 3;

    static AdsManager& getInstance();
    void addAdsManagerListener(AdsManagerListener* listener) { listeners_.add(listener); }
    void delAdsManagerListener(AdsManagerListener* listener) { listeners_.remove(listener); }

    // From any thread; takes effect on the main one.
    void loadAdsConfig(const std::string& path);
    void initAdsSettings(const nlohmann::json& settings);
    sAdsSettings getAdsSettings() const { return settings_; }
    void loadProgress();
    // With newer data from the server, which has counted the videos seen so far, or will.
    void resetProgress(bool newData);
    void onAfterGainFocus();
    // Removes the point once it is dealt with.
    void processPoint(const sPoint& point);
    void processInitPoint(const sPoint& point);

    // --- Videos. The server counts a reward by itself and confirms it with a point; only then can it be received, and only once.
    void showAd(const std::string& adID, eGivenResourceType reward);
    void receiveAd(const std::string& adID);
    void loadVideoForAllAds();
    bool isShowEnergyAdUnlocked() const;
    bool isShowHintsAdUnlocked() const;
    bool isTimeBoosterAdUnlocked() const;
    bool isEnergyAdAvailable(const std::string& adID) const;
    // As of the last check.
    bool isEnergyAdAvailable() const { return energyAdAvailable_; }
    bool isHintAdAvailable() const { return hintAdAvailable_; }
    bool isTimeBoosterAdAvailable() const { return timeBoosterAdAvailable_; }
    void recheckEnergyAdAvailability();
    void recheckHintsAdAvailability(bool force);
    void recheckTimeBoosterAdAvailability(bool force);
    // 3 from the last video until its reward is received.
    int getWatchedHintAdsAmount() const;
    int getWatchedTimeBoosterAdsAmount() const;
    bool isNeedShowHintAdAnimation() const { return hintAdsComplete_; }
    void permanentlyLockAdsForPlayer();
    bool isAdsPermanentlyLockedForPlayer() const;

    // --- The maker's own full-screen ad, which is allowed in every other cycle
    bool showInterstitialAds();
    // In seconds; -1 for always, 0 for never.
    void resolveIntersitialTimeCycle(int cycle);

    // --- The server's offers. States are stored only while their offer is switched on.
    static eServerOfferId getServerOfferId(int id);
    void setServerOfferEnabled(const sServerOfferInfo& offer, bool store);
    const sServerOfferInfo* getServerOfferInfo(eServerOfferId offer) const;
    bool isServerOfferEnabled(eServerOfferId offer) const;
    // The empty value where offer or parameter is missing, or of another kind.
    const BValue& getServerOfferParam(eServerOfferId offer, std::string_view key, BValue::Type type) const;
    eServerOfferState getServerOfferState(eServerOfferId offer) const;
    void setServerOfferState(eServerOfferId offer, eServerOfferState state);
    bool isServerOfferRewardAvailable(eServerOfferId offer) const;
    void openServerOffersUrl(eServerOfferId offer);

    // --- Their rewards, which wait in the order in which they were earned
    void checkNotReceivedServerOffers();
    eServerOfferId getNotReceivedServerOfferReward() const { return rewards_.empty() ? SOI_NONE : rewards_.front(); }
    // The energy that receiving would give now. Both take the offer of a link too.
    int getServerOfferRewardAmount(eServerOfferId offer) const;
    void receiveServerOfferReward(eServerOfferId offer);
    void claimEnergyBankReward();
    void claimEnergyBankDownloadReward();
    eEnergyBankRewardState getEnergyBankRewardState() const;
    void setEnergyBankRewardState(eEnergyBankRewardState state);
    eEndGameRewardState getEndGameRewardState() const;
    void setEndGameRewardState(eEndGameRewardState state);
    void setPushRewardAvailable(bool available) {
        pushRewardAvailable_ = available;
        if (available) announceReward();
    }
    bool isPushRewardAvailable() const { return pushRewardAvailable_; }
    // Not for the bonus after an absence, which the inventory has paid by the time its popup shows.
    void receivePushReward();
    int getPushRewardState() const;
    void setPushRewardState(int state);

    // --- Their banners; OOE is the window that says that the energy is out
    bool isServerOfferOOEBannerAllowed(eServerOfferId offer) const;
    int getServerOfferOOEBannerShownCounter(eServerOfferId offer) const;
    void increaseServerOfferOOEBannerShownCounter(eServerOfferId offer);
    bool isOfferBannerAvailableInCurrentChapter(eServerOfferId offer) const;
    bool canShowEnvelopeOOE() const;
    bool canShowFirstEBForOOE() const;
    bool canShowRegularEBForOOE() const;
    bool isShowEBResetWindow() const;

    void facebookLogin();
    void facebookLogout();
    bool isFacebookLoggedIn() const;

    // --- Links
    void handleDeeplink(std::string link);
    eInGameLink getCurrentInGameLink() const { return currentInGameLink_; }
    void releaseHandledCurrentInGameLink() { currentInGameLink_ = IGL_NONE; }
    const sServerOfferInfo* getDeepLinkServerOfferInfo(int id) const;
    bool isDeeplinkServerOfferEnabled(int id) const;
    // -1 for none.
    int getNotReceivedDeepLinkOfferReward() const { return linkRewards_.empty() ? -1 : linkRewards_.front(); }

private:
    static constexpr float retryPeriod = 60; // between tries to load, and the longest wait for the server's word
    static constexpr unsigned facebookMode = 1;

    struct sAdInfo {
        enum State { Idle, Ready, Showing, Rewarded } state = Idle;
        std::string adId, unitName;
        std::optional<float> validateTimer; // while the server's word is awaited
        float reloadTimer = 0;
    };

    AdsManager();

    template <class... Parameters, class... Arguments> void tell(void (AdsManagerListener::*event)(Parameters...), Arguments... arguments) {
        listeners_.each([&](AdsManagerListener& listener) { (listener.*event)(arguments...); });
    }
    void applyAdsConfig(const std::map<std::string, std::string>& unitsByAd);

    // --- Videos.cpp
    void OnVideoProviderInitialized(Provider provider) override;
    void OnVideoLoad(const std::string& unit) override;
    void OnVideoOpen(const std::string& unit) override;
    void OnVideoReward(const std::string& currency, int points, const std::string& unit) override;
    void OnVideoClose(const std::string& unit) override;
    void onInventorySystemSetEnergy(int) override { recheckEnergyAdAvailability(); }
    void onInventorySystemAddEnergy(int, int) override { recheckEnergyAdAvailability(); }
    void onInventorySystemSetHintsAmount(int) override { onHintsChanged(); }
    void onInventorySystemAddHints(int, int) override { onHintsChanged(); }
    void onInventorySystemAddTimeBooster(int, int) override { recheckTimeBoosterAdAvailability(false); }
    void onHintsChanged();
    sAdInfo* getAdInfoByAdID(const std::string& adID);
    sAdInfo* getAdInfoByUnitName(const std::string& unit);
    bool areAllAdsReady() const;
    bool isEnergyAdWanted() const;
    void checkLoadVideo(const sAdInfo& ad);
    void updateValidateTimers(float seconds);
    void validateAd(bool counted);
    void accrueAd(const sAdInfo& ad, bool notify);
    sAdInfo* findUnhandledAd();

    // --- Interstitials.cpp
    void onAdsSablewrightInterstitialShow() override;
    void onAdsSablewrightInterstitialClose(Button button) override;
    void onAdsSablewrightInterstitialCustomShow() override { onAdsSablewrightInterstitialShow(); }
    void onAdsSablewrightInterstitialCustomClose(Button button) override { onAdsSablewrightInterstitialClose(button); }
    void onAdsSablewrightInterstitialCustomReloaded() override { setCustomInterstitialLoaded(true); }
    void onAdsSablewrightInterstitialCustomRemoved() override { setCustomInterstitialLoaded(false); }
    void setCustomInterstitialLoaded(bool loaded);
    int getInterstitialCycle() const;
    bool runInterstitialCycle(int cycle);
    void processInterstitialPoint(const sPoint& point);

    // --- Offers.cpp
    void announceState(eServerOfferId offer) { tell(&AdsManagerListener::onServerOfferStateChanged, offer, getServerOfferState(offer)); }
    void announceReward(float delay = 0) { tell(&AdsManagerListener::onServerOfferReadyForReceived, delay); }
    void queueReward(eServerOfferId offer);
    void payEnergyBank(int amount);
    void payEndGame(int amount);
    void onSiblingRewardTaken();
    void setSpentEnergy(int units);
    void onFacebookLoginSuccess(const std::string& user) override;
    void onFacebookLoginCanceled() override {}
    void onFacebookRequestError(int code, int subcode) override;

    // --- Links.cpp
    bool checkInGameDeeplinks(const std::string& link);
    void handleShopOfferLink(const std::string& link, int id);
    void handleCrossPromoLink(const std::string& link);
    // Answers the id of its campaign; nothing for a link that does nothing.
    std::optional<std::string> applyCrossPromoLink(const std::string& name);
    void handleStoredDeeplinks();
    void clearValidatedDeeplinkOffers();
    void receiveDeeplinkReward(int id);

    engine::ListenerList<AdsManagerListener> listeners_;
    sAdsSettings settings_;
    bool progressLoaded_ = false;

    std::map<std::string, sAdInfo> ads_;
    std::string currentAdID_; // from its start until the server's word
    std::optional<eGivenResourceType> validatedReward_;
    bool videoProviderReady_ = false, hintAdsComplete_ = false, timeBoosterAdsComplete_ = false;
    bool energyAdAvailable_ = false, hintAdAvailable_ = false, timeBoosterAdAvailable_ = false;

    bool customInterstitialLoaded_ = false, interstitialActionPending_ = false;
    int interstitialReward_ = 0; // of the point: the server may renew or end the offer before the player takes it

    std::map<int, sServerOfferInfo> serverOffers_, linkOffers_;
    std::deque<eServerOfferId> rewards_;
    std::deque<int> linkRewards_;
    eInGameLink currentInGameLink_ = IGL_NONE;
    bool pushRewardAvailable_ = false;
    engine::Postbox postbox_;
};
