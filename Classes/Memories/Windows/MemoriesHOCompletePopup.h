#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Inventory/ResourceAnimationListener.h"
#include "Classes/Offers/AdsManagerListener.h"

// Ends a round of the memories' hidden-object game, and hands its rewards out. After a video for more, another one takes its place.
class MemoriesHOCompletePopup : public BaseWindow, public AdsManagerListener, public ResourceAnimationListener {
public:
    using BaseWindow::BaseWindow;

    // --- For the shard of a video, which flies into it
    float getCompletePopupScale() const { return getWindowScale(); }
    engine::Vec2 getShardIconWorldPosition() const { return iconPosition("icon"); }
    void runLabelZoomAction();
    float getLabelZoomActionDuration() const;
    void setBlackoutVisible(bool visible, float seconds);

private:
    ~MemoriesHOCompletePopup() override;

    void onStartOpening(const BValue& params) override;
    void onStartClosing(const BValue& params) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    bool handleBackButtonReleaseEvent() override { return true; }

    bool isWinPopup() const;
    engine::Node* getRewardsNode() const { return findPart(atMaxLevel_ ? "rewards_max" : "rewards"); }
    engine::Node* getShardsAmountLabel() const;
    engine::Vec2 iconPosition(const char* name) const;
    engine::Vec2 getBonusShardIconWorldPos() const { return iconPosition("icon_2"); }

    void claim();
    // Whether shards fly, for the first of which the popup waits.
    bool runClaimAnimation();
    void onShardsBtnAnimationStarted() override { closeThisWindow(); }
    void onResAnimFinished(eGivenResourceType) override { closeThisWindow(); }

    void onAdStartShow(const std::string& adID) override;
    void onAdVideoOpened(const std::string&) override { setBlackoutVisible(false, 0); }
    void onAdCanceled(const std::string&) override { setBlackoutVisible(true, getOpenTime()); }
    void onValidateDidntReceive(const std::string&) override { setBlackoutVisible(true, getOpenTime()); }
    void onAdReadyForReceived(const std::string& adID) override;
    void onAdReceived(const std::string& adID) override;

    int shards_ = 0, experience_ = 0, bonusShards_ = 0, adShards_ = 0;
    bool atMaxLevel_ = false, claimed_ = false;
};
