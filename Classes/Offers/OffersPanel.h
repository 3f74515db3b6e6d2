#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Offers/AdProgressCard.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "Classes/Offers/SeasonOffersManagerListener.h"

// The cards of the store: packs to take, videos to watch, and the gift of the tutorial. Their custom ids tell them apart.
class OffersPanel : public BaseGuiLayer, private AdsManagerListener, private SeasonOffersManagerListener {
public:
    using BaseGuiLayer::BaseGuiLayer;
    // Which pack each card holds, by the card's name. Only the first call counts.
    void initBuyOffers(const BValue& offers);
    // Only kept: the view says where the cards stand.
    void applyOffersOrder(std::vector<std::string> order) { offersOrder_ = std::move(order); }
    // Null where there is none.
    engine::Node* getOfferPanelByPurchaseId(const std::string& packID) const;
    // The room between two rows of packs; 0 where there is only one.
    float getRowGap() const;

    // --- Layouts. Without videos for energy their card goes, and the first row closes up.
    void setupGameplayView();
    void setupTutorialView();
    void playHideFreeOfferAnimInStoreWnd();
    bool isOnlyBuyOffersShown() const { return onlyBuyOffers_; }
    void lockBuyOffersBtns() { setBuyOffersTouchable(false); }
    void unlockBuyOffersBtns() { setBuyOffersTouchable(true); }

    // --- The cards that count videos for a hint or a time booster
    engine::Node* getOfferAdWatchedTokenNode(int number, eGivenResourceType type) const;
    void onTokenFlyAnimEnd(eGivenResourceType type);
    bool isSandClockBusy() const { return boosterCard_.isBusy(); }

    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;

protected:
    ~OffersPanel() override;

private:
    struct sBuyOfferInfo {
        engine::WeakPtr<engine::Node> card;
        std::string packID;
        float x; // as the view has it
        bool inFirstRow;
    };

    void initBuyOfferPanel(const sBuyOfferInfo& offer);
    void placeBuyOffers(bool besideAdCard);
    void setBuyOffersTouchable(bool touchable);
    void showAd(eGivenResourceType reward);
    void accrueFreeOfferEnergy();
    void onEnergyAdAvailabilityStateChanged(bool available) override;
    void onHintsAdAvailabilityStateChanged(bool) override { refresh(hintCard_); }
    void onTimeBoosterAdAvailabilityStateChanged(bool) override { refresh(boosterCard_); }
    void refresh(AdProgressCard& card);
    void onAdStartShow(const std::string&) override { awaitingToken_ = true; }
    void onAdReceived(const std::string&) override { onAdOver(); }
    void onAdCanceled(const std::string&) override { onAdOver(); }
    void onValidateDidntReceive(const std::string&) override { onAdOver(); }
    void onAdOver();
    void onSeasonOfferStateChanged(bool) override;

    std::map<std::string, sBuyOfferInfo> buyOffers_;
    std::vector<std::string> offersOrder_;
    engine::WeakPtr<engine::Node> energyAdCard_, freeCard_;
    AdProgressCard hintCard_{eGivenResourceType::HINTS}, boosterCard_{eGivenResourceType::BOOSTER};
    engine::Vec2 freeCardPlace_;
    bool onlyBuyOffers_ = false, awaitingToken_ = false, adCooldown_ = false;
};
