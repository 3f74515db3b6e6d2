/*
 * Implements the ad SDK's callback interfaces and forwards what they report to the game's
 * listeners. An override typically names the matching listener method and gives it to post, which
 * copies the arguments and queues the call in the postbox. Closing interstitials go through
 * postClose, which also takes away the layer that locks the screen. Two callbacks leave this path:
 * an impression goes to the metrics, and received points are offered to the listeners at once
 * because an answer is expected.
 */
#pragma once

#include "Classes/Offers/AdvertismentListener.h"
#include "adsystem/Banners.h"
#include "adsystem/Communicator.h"
#include "adsystem/DLC.h"
#include "adsystem/Friends.h"
#include "adsystem/Interstitials.h"
#include "adsystem/Offers.h"
#include "adsystem/Offerwalls.h"
#include "adsystem/Points.h"
#include "adsystem/Privacy.h"
#include "adsystem/SablewrightInterstitial.h"
#include "adsystem/SablewrightOfferwall.h"
#include "adsystem/Saves.h"
#include "adsystem/Video.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"
#include "engine/scene/Postbox.h"

// Hears all that the ad SDK reports from its threads, and tells the game's listeners on the main one.
class AdSdkRelay : public adsystem::ISablewrightInterstitial, public adsystem::ISablewrightOfferwall, public adsystem::IInterstitials,
                   public adsystem::ICommunicator, public adsystem::IOfferwalls, public adsystem::IFriends, public adsystem::IBanners,
                   public adsystem::IOffers, public adsystem::IPoints, public adsystem::ISaves, public adsystem::IVideo, public adsystem::IDLC,
                   public adsystem::IPrivacy {
public:
    // The list is kept by reference, so it must outlive the relay and any listener added later is
    // heard too.
    explicit AdSdkRelay(engine::ListenerList<AdvertismentListener>& listeners) : listeners_(listeners) {}
    // Release runs in the destructor's body, while postbox_ and listeners_ still exist. Members
    // are destroyed only after that.
    ~AdSdkRelay() override { Release(); }

    // What the report of an ad's revenue says of the SDK's facts.
    static BValue::Map impressionMetric(const adsystem::StringMap& impression);

private:
    using Heard = AdvertismentListener;
    using Button = Heard::Button;
    using Provider = Heard::Provider;
    using RemoveReason = adsystem::ESablewrightInterstitialRemoveReason;
    using Facts = const adsystem::StringMap&;
    using Text = const std::string&;

    // Arguments are taken and captured by value, so a Text given by reference becomes a string of
    // its own and stays valid until the task runs. They are deduced apart from the listener
    // method's Parameters, which lets a std::string argument serve a method that takes a const
    // reference. The list is walked when the task runs, so it reaches those who listen then, not
    // those who listened when the SDK reported. The closure also holds this, so the relay has to
    // exist when it runs.
    template <class... Parameters, class... Arguments> void post(void (Heard::*event)(Parameters...), Arguments... arguments) {
        postbox_.post([=, this] { listeners_.each([&](Heard& listener) { (listener.*event)(arguments...); }); });
    }
    // For events that end an interstitial: the screen is unlocked in a task queued before the
    // listeners' one.
    void postClose(void (Heard::*event)(Button), Button button);

    void OnVideoProviderInitialized(Provider provider, Facts) override;
    void OnVideoLoad(Text unit, Facts) override;
    void OnVideoOpen(Text unit, Facts) override;
    // Listeners hear a failed opening as a close, so code that waits for the end of a video needs
    // no separate case for it. They may therefore get a close without an open before it.
    void OnVideoOpenFailed(Text unit, Facts) override { post(&Heard::OnVideoClose, unit); }
    void OnVideoReward(Text currency, int points, Text unit, Facts) override;
    void OnVideoClose(Text unit, Facts) override;
    // Does not reach the listeners. The facts are turned into a metric event.
    void OnVideoImpression(Provider, Text, Facts impression) override;

    void OnGDPRConsentPopupClosed() override { post(&Heard::OnGDPRConsentPopupClosed); }
    void OnCommunicatorResponseReceived() override;
    void OnCommunicatorResponseReceiveFailed() override { post(&Heard::onAdsCommunicatorResponseReceiveFailed); }

    void OnSablewrightInterstitialShow() override { post(&Heard::onAdsSablewrightInterstitialShow); }
    void OnSablewrightInterstitialClose(Button button) override { postClose(&Heard::onAdsSablewrightInterstitialClose, button); }
    // An error at a button does not go through postClose, so the lock layer stays until a close is
    // reported.
    void OnSablewrightInterstitialButtonWithError(Button button, Heard::ButtonError error) override {
        post(&Heard::onAdsSablewrightInterstitialButtonWithError, button, error);
    }
    void OnSablewrightInterstitialReloaded() override { post(&Heard::onAdsSablewrightInterstitialReloaded); }
    // The reason for the removal is dropped here, and listeners learn only that the ad is gone.
    void OnSablewrightInterstitialRemoved(RemoveReason) override { post(&Heard::onAdsSablewrightInterstitialRemoved); }
    void OnSablewrightInterstitialCustomShow() override { post(&Heard::onAdsSablewrightInterstitialCustomShow); }
    // The custom interstitial has listener methods of its own but shares the unlocking with the
    // ordinary one.
    void OnSablewrightInterstitialCustomClose(Button button) override { postClose(&Heard::onAdsSablewrightInterstitialCustomClose, button); }
    void OnSablewrightInterstitialCustomButtonWithError(Button button, Heard::ButtonError error) override {
        post(&Heard::onAdsSablewrightInterstitialCustomButtonWithError, button, error);
    }
    void OnSablewrightInterstitialCustomReloaded() override { post(&Heard::onAdsSablewrightInterstitialCustomReloaded); }
    void OnSablewrightInterstitialCustomRemoved(RemoveReason) override { post(&Heard::onAdsSablewrightInterstitialCustomRemoved); }

    void OnSablewrightOfferwallLoaded(int count) override { post(&Heard::onAdsSablewrightOfferwallLoaded, count); }
    void OnSablewrightOfferwallLoadFailed() override { post(&Heard::onAdsSablewrightOfferwallLoadFailed); }
    void OnInterstitialsLoadStarted(Provider provider) override { post(&Heard::onAdsInterstitialsLoadStarted, provider); }
    void OnInterstitialsLoadCompleted(Provider provider) override { post(&Heard::onAdsInterstitialsLoadCompleted, provider); }
    void OnInterstitialsLoadFailed(Provider provider) override { post(&Heard::onAdsInterstitialsLoadFailed, provider); }
    void OnInterstitialsShow(Provider provider) override { post(&Heard::onAdsInterstitialsShow, provider); }
    void OnInterstitialsHide(Provider provider) override { post(&Heard::onAdsInterstitialsHide, provider); }
    void OnOfferwallsPointsReceived(Provider provider, int points) override { post(&Heard::onAdsOfferwallsPointsReceived, provider, points); }
    void OnOfferwallsShow(Provider provider) override { post(&Heard::onAdsOfferwallsShow, provider); }
    void OnOfferwallsHide(Provider provider) override { post(&Heard::onAdsOfferwallsHide, provider); }
    void OnFriendsInviteFailed(int request) override { post(&Heard::onAdsFriendsInviteFailed, request); }
    // The whole map of invitations is copied into the task, since the SDK's reference may end with
    // this call.
    void OnFriendsInviteResponseReceived(int request, const std::map<std::string, adsystem::EFacebookInviteStatus>& invitations) override {
        post(&Heard::onAdsFriendsInviteResponseReceived, request, invitations);
    }
    void OnFriendsProgressFailed(int request) override { post(&Heard::onAdsFriendsProgressFailed, request); }
    // The bytes become strings before they are queued, so listeners need not know the SDK's byte
    // type.
    void OnFriendsProgressReceived(int request, const std::map<std::string, adsystem::Bytes>& progress) override;
    void OnBannersOpen(Provider provider) override { post(&Heard::onAdsBannersOpen, provider); }
    void OnBannersClose(Provider provider) override { post(&Heard::onAdsBannersClose, provider); }
    void OnBannersLoaded(Provider provider) override { post(&Heard::onAdsBannersLoaded, provider); }
    void OnBannersLoadFailed(Provider provider) override { post(&Heard::onAdsBannersLoadFailed, provider); }
    void OnOffersUpdate(int id, int type, int timeLeft, Text data) override { post(&Heard::onAdsOffersUpdate, id, type, timeLeft, data); }
    void OnOffersUpdateNext(int type, int timeUntilStart) override { post(&Heard::onAdsOffersUpdateNext, type, timeUntilStart); }
    void OnOffersExpired() override { post(&Heard::onAdsOffersExpired); }
    // The one callback with a result. It is true if a listener took the points, and false if none
    // did or nobody listens.
    bool OnPointsReceived(Text name, int count, int type) override;
    void OnSavesModuleReady() override { post(&Heard::OnSavesModuleReady); }
    void OnPlayerConnect(Text playerId) override { post(&Heard::onAdsPlayerConnect, playerId); }
    void OnPlayerDisconnect() override { post(&Heard::onAdsPlayerDisconnect); }
    void OnPlayerConnectionError() override { post(&Heard::onAdsPlayerConnectionError); }
    void OnSavesConflict(int conflict, const adsystem::Bytes& data, int number, Text text) override {
        // The save is copied by its range, not as a C string, so zero bytes inside it are kept and
        // its length stays right.
        post(&Heard::onAdsSavesConflict, conflict, std::string(data.begin(), data.end()), number, text);
    }
    void OnDlcListUpdated() override { post(&Heard::onAdsDlcListUpdated); }
    void OnDlcListLoadedFromCache() override { post(&Heard::onAdsDlcListLoadedFromCache); }
    void OnDlcFileUpdateStart(int id, int64_t size) override { post(&Heard::onAdsDlcFileUpdateStart, id, size); }
    void OnDlcFileUpdateProgress(int id, int64_t done, int64_t total) override { post(&Heard::onAdsDlcFileUpdateProgress, id, done, total); }
    void OnDlcFileUpdateComplete(int id, Text path) override { post(&Heard::onAdsDlcFileUpdateComplete, id, path); }
    void OnDlcFileUpdateCanceled(int id) override { post(&Heard::onAdsDlcFileUpdateCanceled, id); }
    void OnDlcFileUpdateFailed(int id, adsystem::EDLCError error) override { post(&Heard::onAdsDlcFileUpdateFailed, id, error); }
    void OnDlcFileUpdateUpToDate(int id) override { post(&Heard::onAdsDlcFileUpdateUpToDate, id); }
    void OnDlcIsFileUpToDate(int id, bool upToDate) override { post(&Heard::onAdsDlcIsFileUpToDate, id, upToDate); }

    // Not owned.
    engine::ListenerList<Heard>& listeners_;
    // Holds the tasks between the SDK's call and their run. Those tasks use listeners_ through
    // this.
    engine::Postbox postbox_;
};
