#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OffersPanel.h"
#include "Classes/Tutorials/TutorialBase.h"

namespace {

// Leads a player who has run out of energy to the store's free offer. Any other way out leaves it for the next time.
class NoEnergyTutorial : public TutorialBase {
    void onInit() override { getGuiManager().setupNoEnergyWndToTutorialView(); }

    void onTutorialStepStart(int) override {
        Node* hand = getTutorialElement("touch_add_energy_btn");
        if (inStore_ && hand) hand->stopAllActionsByTag(0); // the track that the step itself plays, too
        else if (engine::Action* sounds = playTrack(hand, "sound_trigger")) sounds->setTag(0);
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState) override {
        if (isEnding()) return;
        if (!inStore_) getMainGui().setGuiElelmentLocked(MGE_BTN_ENERGY, true);
        if (current == MGVS_STORE || current == MGVS_STORE_OVER_MEMORIES_MAP) lockAllInteractions();
        getGuiManager().lockPauseWndButtons();
    }

    void onWindowOpened(const std::string& windowID) override {
        if (!inStore_ && windowID == "WND_PAUSE") getGuiManager().lockPauseWndButtons();
    }

    void onAddEnergyBtnOnNoEnergyWndPressed() override {
        if (std::exchange(inStore_, true)) return;
        sendMetric(1);
        showNextStep();
        getGuiManager().setupStoreWndToTutorialView();
        setupStoreTutorialNodesVisibility();
    }

    void setupStoreTutorialNodesVisibility() {
        const Node* spotlights = getTutorialElement("spotlight_2");
        const Node* hands = getTutorialElement("touch_offer_btn_hand_anim");
        if (!spotlights || !hands) return;
        const bool hasAds = AdsManager::getInstance().isShowEnergyAdUnlocked();
        const OffersPanel* offers = getGuiManager().getOffersPanel();
        const Node* card = offers ? offers->getChildByName(hasAds ? "ad_offer" : "buy_offer_1") : nullptr;
        for (const bool withAds : {true, false}) {
            const std::string kind = withAds ? "_w_ad_offer" : "_w_no_ad_offer";
            Node* spotlight = spotlights->getChildByName("spotlight" + kind);
            setShown(spotlight, withAds == hasAds);
            setShown(hands->getChildByName("hand" + kind), withAds == hasAds);
            if (spotlight && card) spotlight->setPosition(spotlights->convertToNodeSpace(offers->convertToWorldSpace(card->getPosition())));
        }
    }

    void onFreeOfferBtnOnStoreWndPresssed() override {
        if (!inStore_) return;
        sendMetric(2);
        unlockAllInteractions();
        getGuiManager().playHideFreeOfferAnimInStoreWnd();
        getGuiManager().unlockStoreWndBuyOffersBtns();
        giveWindowsBack();
        finishTutorial();
    }

    void onWatchAdBtnOnNoEnergyWndPressed() override { leave(); }

    void onPauseWndBtnPressed() override {
        if (!inStore_) leave();
    }

    void leave() {
        getMainGui().setGuiElelmentLocked(MGE_BTN_ENERGY, false);
        giveWindowsBack();
        interruptTutorial();
    }

    void onCleanup() override {
        if (!givenBack_) giveWindowsBack();
    }

    void giveWindowsBack() {
        givenBack_ = true;
        getGuiManager().setupNoEnergyWndToGameplayView();
        getGuiManager().unlockPauseWndButtons();
    }

    bool inStore_ = false, givenBack_ = false;
};

const TutorialClass<NoEnergyTutorial> noEnergyClass{"NO_ENERGY"};

} // namespace
