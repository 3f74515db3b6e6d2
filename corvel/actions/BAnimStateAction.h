/*
 * Declares an instant action that keeps its three settings, so that clone() can make an equal one
 * from them.
 */
#pragma once

#include "corvel/nodes/BAnimationIface.h"
#include "engine/actions/Action.h"

// Plays or holds the animation of its node.
class BAnimStateAction : public engine::InstantAction {
public:
    static engine::RefPtr<BAnimStateAction> create(const std::string& track, bool looped, eAnimationIfaceState state);
    bool initWithAnimState(const std::string& track, bool looped, eAnimationIfaceState state);
    engine::RefPtr<engine::Action> clone() const override { return create(track_, looped_, state_); }
    // The animation's former state isn't recorded, so the reverse applies the same settings again.
    engine::RefPtr<engine::Action> reverse() const override { return clone(); }

private:
    void perform() override;

    std::string track_;
    bool looped_ = false;
    eAnimationIfaceState state_ = AIS_PAUSED;
};
