#pragma once

#include "Classes/Gui/BaseWindow.h"

// Says that something has run out, and offers the store. It lays a shade of its own over the scene.
class MissingResourceWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void onSetupStartState() override;
    void onStartOpening(const BValue& params) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    void onBlackoutTouched() override { closeWindowWithHOResume(); }
    bool handleBackButtonReleaseEvent() override;

protected:
    virtual void openStoreWindow() = 0;
    // Over the pause menu, unless a round of the memories' hidden-object game is being played.
    void openStore(const BValue::Map& params, const std::vector<std::string>& windowsToClose);
    void closeWindowWithHOResume();

private:
    void createShadowAndTouchUnderlay();
    void onShadowAndTouchLayoutTouched(const engine::Widget& shadow);
};
