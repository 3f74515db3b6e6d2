#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "Classes/Offers/PackGrantListener.h"
#include "Classes/Offers/SOffersManagerListener.h"
#include "Classes/Offers/SeasonOffersManagerListener.h"

// Opens with the cost that the player couldn't pay, and shows the ways to more energy: the store, a video, and on a banner
// an offer. The offers take turns from one showing to the next.
class NoEnergyWindow : public BaseWindow, private AdsManagerListener, private PackGrantListener, private SOffersManagerListener,
                       private SeasonOffersManagerListener {
public:
    explicit NoEnergyWindow(const sWindowInfo& info);
    void setupTutorialView() {}
    // Chooses its popup anew.
    void setupGameplayView();

    void onSetupStartState() override;
    void onStartOpening(const BValue& params) override;
    void onStartClosing(const BValue& params) override;
    void runOpenAction() override;
    void runCloseAction() override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;

protected:
    ~NoEnergyWindow() override;

private:
    enum ShowingType { Plain, Tutorial, BankLetter, Bank, StarterPack, Account, SpecialOffer, Season, Instagram };

    static bool isDue(ShowingType type);
    // Nothing where that step is passed over.
    static std::optional<ShowingType> getShowingTypeByIteration(int step);
    // Moves the turn on.
    static ShowingType takeShowingType();
    engine::Node* setupBanner();
    void putBannerAway();
    void onShadowTouched(const engine::Widget& shadow);
    void openStoreWindow(BValue::Map params);
    void watchAd();

    void onEnergyAdAvailabilityStateChanged(bool) override { setupGameplayView(); }
    void onServerOfferStateChanged(eServerOfferId offer, eServerOfferState state) override;
    void onPackCredited(const std::string&) override;
    void onSOffersManagerObjectExpired(SOfferObject*) override;
    void onSeasonOfferTimeChanged(uint64_t secondsLeft) override;

    ShowingType type_ = Plain;
    engine::WeakPtr<engine::Node> popup_, banner_;
    std::string costFormat_;
};
