#pragma once

#include "Classes/Gui/BaseWindow.h"

// Two switches: whether comics and dialogs go on by themselves. They count only once the player confirms them.
class AutoPlayWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void onNodeConstructed(engine::Node* node) override;
    void onStartOpening(const BValue& params) override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;

private:
    struct Switch {
        const char* name;
        bool on = false;
    };

    void setButtonEnable(Switch& button, bool on);
    void switchButtonState(Switch& button) { setButtonEnable(button, !button.on); }
    void confirm();
    void sendSettingChangedMetric(const std::string& setting, bool enabled) const;

    Switch comics_{"btn_comics"}, dialogues_{"btn_dialogues"};
};
