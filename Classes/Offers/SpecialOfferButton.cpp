#include "Classes/Offers/SpecialOfferButton.h"

#include "Classes/Gui/Views.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SpecialOfferPanel.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"

using namespace gui;

void SpecialOfferButton::initSpecialOfferButton() {
    baseX_ = getPositionX();
    SOffersManager::getInstance().addSOffersManagerListener(this);
    setupOfferButton(SOffersManager::getInstance().getUpdatableOffer());
}

bool SpecialOfferButton::canBeShown() const { return SOffersManager::getInstance().isOfferRunning() && !SOffersManager::getInstance().isNeedToShowOffer(); }

void SpecialOfferButton::setupOfferButton(const SOfferObject* offer) {
    if (!offer || std::exchange(offerID_, offer->getOfferID()) == offer->getOfferID()) return;
    if (panel_) panel_->removeFromParent();
    engine::Node* panel = buildPart(offer->getViewID(), "hud_button", this);
    if (!(panel_ = panel)) return;
    centreIn(*panel, *this);
    normalScale_ = panel->getScale();

    const sSOfferDiscountInfo& discount = offer->getInfo().discount;
    if (discount.type == SODT_ENERGY_BONUS) {
        gui::show(panel, "lbl_value", false);
        gui::show(panel, "lbl_bonus");
    }
    if (discount.type == SODT_SAVE_PERCENT) setText(panel, "lbl_value", filled(translated("TT_DSC_SAVE_PERCENT_HUD"), discount.value) + "%");
    if (discount.type == SODT_VALUE_MULTIPLIER) setText(panel, "lbl_value", filled(translated("TT_DSC_VALUE_MULTIPLIER_HUD"), discount.value));
    if (discount.type == SODT_ENERGY_HINT_BONUS) setText(panel, "lbl_value", discount.energyDiscountStr + "%");
}

void SpecialOfferButton::onSOffersManagerObjectCalcTimeChanged(SOfferObject* offer, double, double) {
    setupOfferButton(offer); // one that is restored changes no stage
    SpecialOfferPanel::printTimeOnLabel(panel_.get(), *offer);
}

void SpecialOfferButton::press(bool down) {
    if (panel_) panel_->runAction(engine::spawn(engine::fadeTo(0.02, down ? 200 : 255), engine::scaleTo(0.02, normalScale_ * (down ? 0.925f : 1))));
}

void SpecialOfferButton::leave() {
    if (getOpacity() != 0) playTrack(this, "hide_internal");
    else setVisible(false);
}
