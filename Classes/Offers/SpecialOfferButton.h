#pragma once

#include "Classes/Offers/SOffersManagerListener.h"
#include "engine/ui/Button.h"

// The HUD's way to the special offer that runs, with the time it has left.
class SpecialOfferButton : public engine::Button, private SOffersManagerListener {
public:
    void initSpecialOfferButton();
    // It takes the place of the offer's window once that has popped up.
    bool canBeShown() const;
    // Clear of a display's cut-out.
    void setHorizontalOffset(float offset) { setPositionX(baseX_ + offset); }

private:
    void setupOfferButton(const SOfferObject* offer);
    void press(bool down);
    void leave();
    void onPressStateChangedToPressed() override { press(true); }
    void onPressStateChangedToNormal() override { press(false); }
    void onSOffersManagerStageChanged(eSOffersManagerStage, SOfferObject* offer) override { setupOfferButton(offer); }
    void onSOffersManagerObjectCalcTimeChanged(SOfferObject* offer, double elapsed, double left) override;
    void onSOffersManagerObjectExpired(SOfferObject*) override { leave(); }
    void onSOffersManagerObjectCompleted(SOfferObject*) override { leave(); }

    engine::WeakPtr<engine::Node> panel_;
    std::string offerID_; // on the panel
    float baseX_ = 0, normalScale_ = 1;
};
