/*
 * Shows a fixed amount of energy and grants it on the button's tap. The tap starts the flying
 * animation, credits the inventory and sets the player flag; the window closes later, when the
 * animation reports its end.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"

using namespace offerServices;
using namespace gui;

// Hands out the energy that a notification has promised.
class RewardEnergyWindow : public BaseWindow, private ResourceAnimationListener {
public:
    using BaseWindow::BaseWindow;

    void onStartOpening(const BValue& params) override {
        // The opening parameter, if it is a string, names where the window came from; it only
        // decides about the metric below.
        if (params.checkType(BValue::STRING)) source_ = params.getString();
        setNumber(findPart("reward_energy"), "energy_label|text_lbl", amount);
        setTouchable(findPart("reward_energy"), "complete_btn", true);
    }

    void onWidgetClickDown(engine::Widget*) override { playTapSound(); }

    void onWidgetClickUp(engine::Widget* widget) override {
        if (widget->getName() != "complete_btn") return;
        // A second tap while the energy flies would grant it again. Opening makes the button
        // touchable once more.
        widget->setTouchEnabled(false);
        if (ResourceAnimator* animator = hud()->getResourceAnimator()) animator->runAnimation(this, true, eGivenResourceType::ENERGY, false, findPart("reward_energy"), {}, this);
        // Credited at once, without waiting for the animation to finish.
        inventory().addEnergy(amount, eEnergyOperationType::FOR_ENERGY_BONUS_OFFER);
        setPlayerFlag("received_bonus_en", true);
        if (source_ != "swid") report(eMetricType::PUSH_BONUS_REWARD, {{"amount", amount}, {"object", "Local|FREE_BONUS_ENERGY_OFFER"}});
    }

private:
    static constexpr int amount = 100;

    void onResAnimFinished(eGivenResourceType) override { closeThisWindow(); }

    std::string source_;
};

const WindowClass<RewardEnergyWindow> rewardEnergyWindowClass{"WND_REWARD_ENERGY"};
