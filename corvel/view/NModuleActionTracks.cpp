/*
 * Stores tracks by name and follows the actions that play them. An action should go through
 * prepareActionTrack before playActionTrack, since only the prepared sequence reports its end.
 * That report drops the entry in running_ and then tells the node.
 */
#include "corvel/view/NModuleActionTracks.h"

#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

using engine::Action;
using engine::RefPtr;

// Prepared sequences share this pointer; once it is null their closing call does nothing.
NModuleActionTracks::~NModuleActionTracks() { *self_ = nullptr; }

bool NModuleActionTracks::addActionTrack(const std::string& name, const BGDTrack& actions) {
    tracks_[name] = actions;
    return true;
}

bool NModuleActionTracks::renameActionTrack(const std::string& from, const std::string& to) {
    const auto found = tracks_.find(from);
    if (found == tracks_.end()) return false;
    // Taken out before the erase, so renaming a track to its own name keeps it. A track already
    // stored under the new name is replaced.
    BGDTrack actions = std::move(found->second);
    tracks_.erase(found);
    tracks_[to] = std::move(actions);
    return true;
}

const BGDTrack* NModuleActionTracks::getTrackActions(const std::string& name) const {
    const auto found = tracks_.find(name);
    return found == tracks_.end() ? nullptr : &found->second;
}

RefPtr<Action> NModuleActionTracks::prepareActionTrack(const std::string& name, RefPtr<Action> action) {
    auto track = engine::refCast<engine::FiniteTimeAction>(action);
    if (!track || !getTargetNode()) return nullptr;
    const int tag = track->getTag();
    auto prepared = engine::sequence(track, engine::call([self = self_, name] {
        if (NModuleActionTracks* module = *self) module->onActionTrackCompleted(name);
    }));
    // The node runs the sequence, not the inner action, so the sequence must carry the tag to be
    // found by it.
    prepared->setTag(tag);
    return prepared;
}

Action* NModuleActionTracks::playActionTrack(const std::string& name, RefPtr<Action> action) {
    if (!action || !getTargetNode()) return nullptr;
    running_[name] = action;
    return getTargetNode()->runAction(std::move(action));
}

bool NModuleActionTracks::stopActionTrack(const std::string& name) {
    const auto found = running_.find(name);
    if (!getTargetNode() || found == running_.end()) return false;
    const RefPtr<Action> action = found->second;
    running_.erase(found);
    // Asked before stopAction, after which the target would no longer tell whether the action was
    // running. The local reference keeps the action alive after the erase.
    const bool ran = action->getTarget() != nullptr;
    getTargetNode()->stopAction(action.get());
    return ran;
}

void NModuleActionTracks::onActionTrackCompleted(const std::string& name) {
    const std::string kept = name; // the listener may end this module
    // Erased before the node is told, so a listener that plays the same track again keeps its new
    // entry.
    running_.erase(kept);
    if (getTargetNode()) getTargetNode()->notifyActionTrackCompleted(kept);
}
