#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Offers/OfferViews.h"
#include "engine/text/Label.h"

using namespace offerServices;
using namespace offerViews;

// The letter in which the energy bank pays out. A player with no room for energy puts it by at the HUD's mail button.
class EnergyBankClaimWindow : public BaseWindow, private AdsManagerListener {
public:
    explicit EnergyBankClaimWindow(const sWindowInfo& info) : BaseWindow(info) { AdsManager::getInstance().addAdsManagerListener(this); }

    void onSetupStartState() override {
        BaseWindow::onSetupStartState();
        letter_ = findPart("letter");
        if (!letter_) return;
        home_ = letter_->getPosition();
        if (auto* text = NodeHelper::getChild<engine::Label>("letter|text_2", letter_.get())) text->setString(filled(text->getString(), inventory().getMaxEnergyAmount()));
    }

    void onStartOpening(const BValue&) override {
        if (!letter_) return;
        sealed_ = true;
        for (const char* part : {"letter", "btn_claim", "btn_continue"}) show(letter_.get(), part, false);
        playTrack(letter_->getChildByName("envelope"), "show");
        const bool putBy = playerFlag("EB_OFFER_SHOWN");
        letter_->setPosition(putBy ? mailPoint() : home_);
        letter_->setScale(putBy ? getFloatValueFromWndParams("scaling_rate") : 1);
        if (putBy) flyLetter(home_, 1);
    }

    void onWidgetClickUp(engine::Widget* widget) override {
        const std::string& name = widget->getName();
        if (letter_ == widget) return openLetter();
        if (name != "btn_claim" && name != "btn_continue") return;
        playTrack(widget, "hide");
        widget->setTouchEnabled(false);
        if (name == "btn_continue") setPlayerFlag("EB_OFFER_SHOWN", true);
        else AdsManager::getInstance().claimEnergyBankReward();
        // Else the reward's arrival closes it.
        if (AdsManager::getInstance().getNotReceivedServerOfferReward() != SOI_ENERGY_BANK) closeLetter();
    }

    // A swipe opens it too.
    void onWidgetClickCanceled(engine::Widget* widget) override {
        if (letter_ == widget) openLetter();
    }

private:
    ~EnergyBankClaimWindow() override { AdsManager::getInstance().delAdsManagerListener(this); }

    engine::Vec2 mailPoint() const { return hud() ? letter_->getParent()->convertToNodeSpace(hud()->getMailButtonWorldPos()) : home_; }

    double flyLetter(const engine::Vec2& to, float scale) {
        const float seconds = getFloatValueFromWndParams("fly_duration");
        letter_->runAction(curvedFlight(seconds, letter_->getPosition(), to, scale, getFloatValueFromWndParams("easing_rate")));
        return seconds;
    }

    void openLetter() {
        if (!std::exchange(sealed_, false)) return;
        after(*this, playTrack(letter_.get(), "letter_open"), [this] {
            const char* button = inventory().getEnergy() < inventory().getMaxEnergyAmount() ? "btn_claim" : "btn_continue";
            setTouchable(letter_.get(), button, true);
            playTrack(letter_->getChildByName(button), "show");
        });
    }

    void closeLetter() {
        after(*this, playTrack(letter_.get(), "letter_close"), [this] {
            if (!playerFlag("EB_OFFER_SHOWN")) return closeThisWindow();
            after(*this, flyLetter(mailPoint(), getFloatValueFromWndParams("scaling_rate")), [this] { closeThisWindow(); });
        });
    }

    void onFinishClosing() override {
        if (hud()) hud()->setMailButtonEnabled(true);
    }

    void onServerOfferStateChanged(eServerOfferId offer, eServerOfferState) override {
        if (offer == SOI_ENERGY_BANK && letter_ && isThisWindowOpened()) closeLetter();
    }

    engine::WeakPtr<engine::Node> letter_;
    engine::Vec2 home_;
    bool sealed_ = true;
};

const WindowClass<EnergyBankClaimWindow> energyBankClaimWindowClass{"WND_ENERGY_BANK_CLAIM"};
