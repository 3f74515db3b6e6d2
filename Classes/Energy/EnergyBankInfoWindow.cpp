/*
 * Closes on a release over the close button or the shadow behind the window, and answers each
 * press with the button sound. The constant at the end pairs the class with its window id.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Views.h"
#include "engine/ui/Widget.h"

// Explains the energy bank.
class EnergyBankInfoWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void onWidgetClickDown(engine::Widget* widget) override { gui::playButtonSound(*widget); }

    void onWidgetClickUp(engine::Widget* widget) override {
        BaseWindow::onWidgetClickUp(widget);
        if (widget->getName() == "btn_close" || widget->getName() == "shadow_layer") closeThisWindow();
    }
};

const WindowClass<EnergyBankInfoWindow> energyBankInfoWindowClass{"WND_ENERGY_BANK_INFO"};
