#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace adsystem {
enum EDLCError : int;
enum EFacebookInviteStatus : int;
enum EProviders : int;
enum ESablewrightInterstitialButtons : int;
enum ESablewrightInterstitialError : int;
} // namespace adsystem

// What the game hears from the ad SDK: on the main thread, and never inside a call to it.
class AdvertismentListener {
public:
    using Button = adsystem::ESablewrightInterstitialButtons;
    using ButtonError = adsystem::ESablewrightInterstitialError;
    using Provider = adsystem::EProviders;

    virtual ~AdvertismentListener() = default;

    // --- Rewarded videos, by their unit. One that fails to open is heard as closed.
    virtual void OnVideoProviderInitialized(Provider provider) {}
    virtual void OnVideoLoad(const std::string& unit) {}
    virtual void OnVideoOpen(const std::string& unit) {}
    virtual void OnVideoReward(const std::string& currency, int points, const std::string& unit) {}
    virtual void OnVideoClose(const std::string& unit) {}

    virtual void OnGDPRConsentPopupClosed() {}
    virtual void onAdsCommunicatorResponseReceived() {}
    virtual void onAdsCommunicatorResponseReceiveFailed() {}

    // --- The maker's own full-screen ad, plain and custom
    virtual void onAdsSablewrightInterstitialShow() {}
    virtual void onAdsSablewrightInterstitialClose(Button button) {}
    virtual void onAdsSablewrightInterstitialButtonWithError(Button button, ButtonError error) {}
    virtual void onAdsSablewrightInterstitialReloaded() {}
    virtual void onAdsSablewrightInterstitialRemoved() {}
    virtual void onAdsSablewrightInterstitialCustomShow() {}
    virtual void onAdsSablewrightInterstitialCustomClose(Button button) {}
    virtual void onAdsSablewrightInterstitialCustomButtonWithError(Button button, ButtonError error) {}
    virtual void onAdsSablewrightInterstitialCustomReloaded() {}
    virtual void onAdsSablewrightInterstitialCustomRemoved() {}

    // --- Of modules that the game doesn't start
    virtual void onAdsSablewrightOfferwallLoaded(int count) {}
    virtual void onAdsSablewrightOfferwallLoadFailed() {}
    virtual void onAdsInterstitialsLoadStarted(Provider provider) {}
    virtual void onAdsInterstitialsLoadCompleted(Provider provider) {}
    virtual void onAdsInterstitialsLoadFailed(Provider provider) {}
    virtual void onAdsInterstitialsShow(Provider provider) {}
    virtual void onAdsInterstitialsHide(Provider provider) {}
    virtual void onAdsOfferwallsPointsReceived(Provider provider, int points) {}
    virtual void onAdsOfferwallsShow(Provider provider) {}
    virtual void onAdsOfferwallsHide(Provider provider) {}
    virtual void onAdsFriendsInviteFailed(int request) {}
    virtual void onAdsFriendsInviteResponseReceived(int request, const std::map<std::string, adsystem::EFacebookInviteStatus>& invitations) {}
    virtual void onAdsFriendsProgressFailed(int request) {}
    virtual void onAdsFriendsProgressReceived(int request, const std::map<std::string, std::string>& progress) {}
    virtual void onAdsBannersOpen(Provider provider) {}
    virtual void onAdsBannersClose(Provider provider) {}
    virtual void onAdsBannersLoaded(Provider provider) {}
    virtual void onAdsBannersLoadFailed(Provider provider) {}
    virtual void onAdsOffersUpdate(int id, int type, int timeLeft, const std::string& data) {}
    virtual void onAdsOffersUpdateNext(int type, int timeUntilStart) {}
    virtual void onAdsOffersExpired() {}
    // The one call on the SDK's own thread, which waits for the answer. The first to take the points has them.
    virtual bool onAdsPointsReceived(const std::string& name, int count, int type) { return false; }
    virtual void OnSavesModuleReady() {}
    virtual void onAdsPlayerConnect(const std::string& playerId) {}
    virtual void onAdsPlayerDisconnect() {}
    virtual void onAdsPlayerConnectionError() {}
    virtual void onAdsSavesConflict(int conflict, const std::string& data, int number, const std::string& text) {}
    virtual void onAdsDlcListUpdated() {}
    virtual void onAdsDlcListLoadedFromCache() {}
    virtual void onAdsDlcFileUpdateStart(int id, int64_t size) {}
    virtual void onAdsDlcFileUpdateProgress(int id, int64_t done, int64_t total) {}
    virtual void onAdsDlcFileUpdateComplete(int id, const std::string& path) {}
    virtual void onAdsDlcFileUpdateCanceled(int id) {}
    virtual void onAdsDlcFileUpdateFailed(int id, adsystem::EDLCError error) {}
    virtual void onAdsDlcFileUpdateUpToDate(int id) {}
    virtual void onAdsDlcIsFileUpToDate(int id, bool upToDate) {}
};
