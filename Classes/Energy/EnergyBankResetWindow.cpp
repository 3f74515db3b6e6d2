/*
 * Plays the reset notice and records it in two steps: a number in the profile when the window
 * opens, and a player flag once the player dismisses it with either button.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"

// Says that the server has emptied the energy bank.
class EnergyBankResetWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void onStartOpening(const BValue&) override {
        gui::playTrack(findPart("eb_reset_progress"), "show");
        offerServices::profile().setIntToTag("STATIC_VAR", "eb_reset_shw", 2);
    }

    void onWidgetClickDown(engine::Widget* widget) override { gui::playButtonSound(*widget); }

    void onWidgetClickUp(engine::Widget* widget) override {
        BaseWindow::onWidgetClickUp(widget);
        // Other widgets end here, so a stray tap neither closes the window nor sets the flag.
        if (widget->getName() != "btn_close" && widget->getName() != "btn_continue") return;
        offerServices::setPlayerFlag("EB_RESET_SHOWN", true);
        gui::playTrack(findPart("eb_reset_progress"), "hide");
        closeThisWindow();
    }
};

const WindowClass<EnergyBankResetWindow> energyBankResetWindowClass{"WND_ENERGY_BANK_RESET"};
