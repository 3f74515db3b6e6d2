#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Inventory/GivenResourceType.h"
#include "corvel/nodes/BSpineAnimation.h"

#include <optional>

// The store's card on which several videos add up to a hint or a time booster. Its lamp or sand clock fills with each token
// that lands, and with the last one the reward flies to the HUD.
class AdProgressCard : private BSpineAnimationListener {
public:
    explicit AdProgressCard(eGivenResourceType reward) : isHint_(reward == eGivenResourceType::HINTS) {}
    void attach(engine::Node& card);
    engine::Node* getNode() const { return card_.get(); }

    bool isAvailable() const;
    // What the next video is for.
    eGivenResourceType getNextReward() const;
    bool isBusy() const { return busy_; }
    // Animated when a token has just landed. Nothing while it is busy.
    void update(bool animated);

private:
    int getWatchedAmount() const;
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry* entry) override;
    void onBSpineAnimationTrackEvent(const std::string& track, engine::TrackEntry*, const std::string& name, const engine::SkeletonEvent*) override;
    void flyReward();
    engine::Vec2 scaleLamp(engine::Node& lamp) const;
    engine::Vec2 scaleBooster(engine::Node& booster) const;
    void onRewardLanded();
    void resetProgressScreen();

    const bool isHint_;
    engine::WeakPtr<engine::Node> card_;
    engine::WeakPtr<BSpineAnimation> gauge_;
    std::optional<MSGTouchesLockProvider> lock_;
    bool busy_ = false, rewardFlies_ = false;
};
