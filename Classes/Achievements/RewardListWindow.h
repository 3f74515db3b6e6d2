#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollviewListener.h"
#include "Classes/Inventory/ResourceAnimationListener.h"
#include "corvel/view/BGDInfo.h"

#include <deque>
#include <functional>

class ResourceAnimator;
class SliderWithMoveLimiter;
class VerticalContentReplacementScrollview;

// A window of the pause menu with a long list of panels, from which energy is claimed. The panels are made from a node of its view that
// has "create" off; the list, its "slider" and its shadows are children of "background".
class RewardListWindow : public BaseWindow, protected VerticalContentReplacementScrollviewListener, private ResourceAnimationListener {
public:
    bool onNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string& skin) override;
    void onStartClosing(const BValue&) override;

protected:
    RewardListWindow(const sWindowInfo& info, std::string panelName);
    ~RewardListWindow() override;

    // Without the list or the slider there is neither.
    void initCustomWidgets(const std::string& listName);
    // Makes the hidden panel that all others are as high as.
    void initBlankPanel();
    virtual engine::RefPtr<engine::Node> createBlankPanel();
    float getPanelHeight() const { return blankPanel_ ? blankPanel_->getContentSize().height : 0; }
    // The panel that a node is part of, or null.
    engine::Node* getPanelOf(engine::Node* node) const;

    // Rewards are paid in the order of their claims, each when a flight arrives.
    void runEnergyFlyAnim(engine::Node* from, std::function<void()> pay);

    engine::WeakPtr<VerticalContentReplacementScrollview> list_;
    engine::WeakPtr<SliderWithMoveLimiter> slider_;
    engine::WeakPtr<engine::Node> blankPanel_;

private:
    engine::RefPtr<engine::Node> onCreatePanelNodeHook(int) override { return createBlankPanel(); }
    void onResAnimFinished(eGivenResourceType type) override;

    std::string panelName_;
    std::optional<sBGDNodeInfo> panelTemplate_;
    std::deque<std::function<void()>> pendingClaims_;
    engine::WeakPtr<ResourceAnimator> animator_;
};
