#pragma once

#include "Classes/Gui/BaseWindow.h"

// Invites the player to allow notifications. The big one tells how much energy was lost for want of them.
class NotificationsWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void setEnergyLostAmount(int amount);

    void onStartOpening(const BValue& params) override;
    void onWidgetClickUp(engine::Widget* widget) override;

private:
    std::string amountTemplate_; // the label's text as the view has it
};
