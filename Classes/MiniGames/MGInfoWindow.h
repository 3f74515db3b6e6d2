#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "corvel/view/BGDInfo.h"

struct sMinigameInfo;

// Explains how a mini-game is played, on a panel that grows with the text.
class MGInfoWindow : public BaseWindow {
public:
    using BaseWindow::BaseWindow;
    static engine::RefPtr<MGInfoWindow> create(const sWindowInfo& info, const sBGDNodeInfo& description);

    void initWithInfo(const sMinigameInfo& info);
    void setSkin(const std::string& skin);

    void onSetupStartState() override;
    void onWidgetClickUp(engine::Widget* widget) override;

private:
    void applyCurrentSkin();
    void setTextForDefaultSkin(const std::string& headerID, const std::string& descriptionID);
    void adaptInfoWndByOffset(float offset);
    // In shares of the window; 0 leaves an axis as it is.
    void setBackgroundPosition(const engine::Vec2& position);
    void createShadowAndTouchUnderlay();
    void deregisterButtonClose();
    void dismiss();

    engine::WeakPtr<engine::Node> closeButton_;
    std::string skin_;
    sBGDNodeInfo description_;
};
