#pragma once

#include "Classes/Director/GameDirectorListener.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "Classes/Offers/BannerListeners.h"
#include "Classes/Offers/PackGrantListener.h"
#include "Classes/Offers/SOffersManagerListener.h"
#include "Classes/Offers/SeasonOffersManagerListener.h"

#include <optional>

class OffersPanel;
class QVScrollView;
class SimpleServerOfferBanner;
class SliderWithMoveLimiter;
class SpecialOfferBanner;

// One list: the banners of the offers that are on, and below them the cards. Once there are memories it is the longer of two.
// It opens with "scroll_pos" at a section: "hints", "time_boosters", "tickets", "shards" or "season". Without one it glides from its
// "scroll_starting_point" to the top, unless "set_scrollview_start_pos" says where it stands.
class StoreWindow : public BaseWindow, private AdsManagerListener, private GameDirectorListener, private PackGrantListener,
                    private SOffersManagerListener, private SeasonOffersManagerListener, private SpecialOfferBannerListener,
                    private SimpleServerOfferBannerListener {
public:
    explicit StoreWindow(const sWindowInfo& info);
    // Null until it is built.
    OffersPanel* getOffersPanel() const;
    void scrollToHintsOffers() { scrollToSection("hints"); }
    void scrollToBoosterOffers() { scrollToSection("time_boosters"); }
    void scrollToTicketsOffers() { scrollToSection("tickets"); }
    void scrollToShardsOffers() { scrollToSection("shards"); }
    void scrollToSeasonOffers();
    // Holds the list still.
    void setupTutorialState(bool tutorial);

    void onSetupStartState() override;
    void onStartOpening(const BValue& params) override;
    void onFinishOpening() override;
    void onStartClosing(const BValue&) override { setScrollLock(false); }
    bool handleBackButtonReleaseEvent() override;

protected:
    ~StoreWindow() override;

private:
    void initScrollView();
    float scrollRange() const;
    // So that a height in the list lies at the lower edge of the view.
    void scrollToHeight(float y, float seconds);
    void scrollToSection(const std::string& section);
    // One second, unless the description says otherwise.
    float secondsOf(const char* param) const;
    // While the list scrolls by itself, neither it nor its cards nor the HUD take touches.
    void setScrollLock(bool locked);
    void alignlastBoughtPanelFlyPoint();

    SpecialOfferBanner* specialOfferBanner() const;
    SimpleServerOfferBanner* instagramBanner() const;
    void setupWindowForCurrentState();
    // Each sets its banner up and answers whether it is due.
    bool setupSpecialOfferBanner();
    bool setupSeasonBanner(bool big);
    bool setupAccountBanner();
    bool setupInstagramBanner();
    void dismissSpecialOfferBanner();
    void shiftScrollViewElements(const engine::Node& gone, float height);
    void checkHeaderDecorations();
    void centerHeaderDecorations(engine::Node& decoration);

    void onAdStartShow(const std::string&) override { alignlastBoughtPanelFlyPoint(); }
    void onServerOfferStateChanged(eServerOfferId offer, eServerOfferState state) override;
    void onSablewrightIDInfoUpdated() override { setupWindowForCurrentState(); }
    void onPackCreditStarted(const std::string&) override { alignlastBoughtPanelFlyPoint(); }
    void onSOffersManagerObjectExpired(SOfferObject*) override { dismissSpecialOfferBanner(); }
    void onSOffersManagerObjectCompleted(SOfferObject*) override { dismissSpecialOfferBanner(); }
    void onSpecialOfferBannerHideAnimFinish(float height) override;
    void onSimpleServerOfferBannerHideAnimFinish(eServerOfferId, float height) override;
    void onSeasonOfferTimeChanged(uint64_t secondsLeft) override;
    void onSeasonOfferStateChanged(bool enabled) override;

    engine::WeakPtr<QVScrollView> scrollView_;
    engine::WeakPtr<SliderWithMoveLimiter> slider_;
    engine::WeakPtr<engine::Node> seasonBanner_;
    std::string scrollTarget_;
    std::optional<float> givenStartPercent_;
    float fullViewHeight_ = 0, bannersHeight_ = 0;
    bool sliderDrives_ = false, scrollLocked_ = false, firstLayout_ = true;
};
