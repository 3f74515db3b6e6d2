#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollviewListener.h"

class VerticalContentReplacementScrollview;

// The page that explains the game, with what each action costs and how long energy takes to come back.
class InfoWindow : public BaseWindow, public VerticalContentReplacementScrollviewListener {
public:
    using BaseWindow::BaseWindow;

    // The key of its text; empty for an unknown one.
    static std::string getLabelByEnergyCategory(std::string_view category);

    void onSetupCompleted() override { initCustomWidgets(); }
    void onStartOpening(const BValue& params) override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    void onBlackoutTouched() override { closeInfoWindow(); }
    bool handleBackButtonReleaseEvent() override;
    // Back to the settings, which led here.
    void closeInfoWindow() { openWndWithCloseWindowsTogetherAction({getID()}, "WND_SETTINGS"); }

private:
    void initCustomWidgets();

    engine::WeakPtr<VerticalContentReplacementScrollview> scrollView_;
};
