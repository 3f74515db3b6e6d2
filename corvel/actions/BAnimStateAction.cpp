/*
 * Carries a track name, a loop flag and a state to the node's animation in one instant. The values
 * are stored on creation and applied in perform().
 */
#include "corvel/actions/BAnimStateAction.h"

#include "engine/scene/Node.h"

engine::RefPtr<BAnimStateAction> BAnimStateAction::create(const std::string& track, bool looped, eAnimationIfaceState state) {
    auto action = engine::RefPtr<BAnimStateAction>::adopt(new BAnimStateAction);
    action->initWithAnimState(track, looped, state);
    return action;
}

bool BAnimStateAction::initWithAnimState(const std::string& track, bool looped, eAnimationIfaceState state) {
    track_ = track;
    looped_ = looped;
    state_ = state;
    return true;
}

void BAnimStateAction::perform() {
    auto* animation = dynamic_cast<BAnimationIface*>(getTarget());
    if (!animation) return;
    // Holds the node until the method ends, even if a call below drops the last other reference.
    const engine::RefPtr<engine::Node> alive(getTarget());
    animation->setIsAnimPresetModeEnabled(false);
    animation->setIsAnimIFLooped(looped_);
    if (!track_.empty()) animation->setAnimIFTrackID(track_);
    if (state_ == AIS_PAUSED) animation->animIFPause();
    // Any state but played ends here, with mode, loop flag and track already set.
    if (state_ != AIS_PLAYED) return;
    animation->setAnimIFState(AIS_PLAYED);
    animation->animIFStop();
    animation->animIFPlay();
}
