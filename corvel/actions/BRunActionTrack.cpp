/*
 * Wraps the action built from a node's track, so that it can run as an interval action on a
 * different node. Starting, stopping, progress and speed are passed on to the inner action, which
 * works on trackNode_, while the base class works on the wrapper's own target.
 */
#include "corvel/actions/BRunActionTrack.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModuleActionTracks.h"

using engine::Action;
using engine::Node;
using engine::RefPtr;

RefPtr<BRunActionTrack> BRunActionTrack::create(const std::string& track, Node* node) {
    auto action = RefPtr<BRunActionTrack>::adopt(new BRunActionTrack);
    return action->initWithActionTrack(track, node) ? action : nullptr;
}

bool BRunActionTrack::initWithActionTrack(const std::string& track, Node* node) {
    track_ = track;
    trackNode_ = node;
    if (!node || track.empty()) return false;
    auto* module = BGDHelper::getModuleActionTracks(node, false);
    // Without a module or track the duration stays as it was, and build() decides whether there is
    // anything to play.
    if (const BGDTrack* actions = module ? module->getTrackActions(track) : nullptr) setDuration(AAdapter::getActionTrackDuration(track, actions, node));
    return build();
}

bool BRunActionTrack::build() {
    if (trackNode_ && !track_.empty()) trackAction_ = BGameManager::getInstance()->getBGDManager()->createActionTrack(trackNode_.get(), track_);
    return bool(trackAction_);
}

// Unlike create(), this returns the copy even if its track can't be built; isDone() is then true
// at once.
RefPtr<Action> BRunActionTrack::clone() const {
    auto action = RefPtr<BRunActionTrack>::adopt(new BRunActionTrack);
    action->initWithActionTrack(track_, trackNode_.get());
    return action;
}

void BRunActionTrack::startWithTarget(Node* target) {
    ownElapsed_ = 0;
    if (trackAction_ && trackNode_) {
        // One inner action serves repeated starts, so it is reset before it begins again.
        trackAction_->reset();
        trackAction_->startWithTarget(trackNode_.get());
    }
    IntervalAction::startWithTarget(target);
}

void BRunActionTrack::stop() {
    if (trackAction_ && trackNode_) trackAction_->stop();
    IntervalAction::stop();
}

void BRunActionTrack::update(double progress) {
    // The node may have gone with its track under way.
    const RefPtr<Node> node(trackNode_.get());
    // The local references keep node and action alive through the update, even if it releases the
    // members.
    const RefPtr<Action> action = trackAction_;
    if (node && action) action->update(progress);
    // The track may have taken this action off its target in the meantime.
    if (getTarget()) IntervalAction::update(progress);
}

void BRunActionTrack::setTimeScale(float scale) {
    IntervalAction::setTimeScale(scale);
    if (trackAction_) trackAction_->setTimeScale(scale);
}

void BRunActionTrack::execute() {
    // Tries to build once more if there is no inner action yet.
    if (!trackNode_ || track_.empty() || (!trackAction_ && !build())) return;
    trackAction_->reset();
    trackAction_->startWithTarget(trackNode_.get());
}
