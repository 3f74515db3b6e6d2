#include "Classes/SceneTools/AnimTrackedLockModule.h"

#include "engine/scene/Node.h"

AnimTrackedLockModule* AnimTrackedLockModule::of(const engine::Node* node, eGameNodeModule key) {
    return node ? dynamic_cast<AnimTrackedLockModule*>(node->getNodeModule(key)) : nullptr;
}

void AnimTrackedLockModule::onTrackStart(const std::string& track) {
    if (std::ranges::count(tracks_, track) && !isLocksExist(track)) addLock(track);
}

void AnimTrackedLockModule::onTrackEnd(const std::string& track) {
    if (std::ranges::count(tracks_, track) && isLocksExist(track)) delLock(track);
}

void AnimTrackedLockModule::onAllTracksEnded() {
    for (const std::string& track : tracks_) onTrackEnd(track);
}
