#pragma once

#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/Nodes/GameTypes.h"
#include "engine/scene/NodeExt.h"

#include <string>
#include <vector>

// Keeps the player's hands off while certain tracks of its node play. Whoever starts and ends tracks tells it; what it
// still holds is given back when it goes with its node.
class AnimTrackedLockModule : public engine::NodeModule, public TrackedLocker {
public:
    // Null where the node has none, or there is no node.
    static AnimTrackedLockModule* of(const engine::Node* node, eGameNodeModule key);

    void setTracksForLock(std::vector<std::string> tracks) { tracks_ = std::move(tracks); }
    void onTrackStart(const std::string& track);
    void onTrackComplete(const std::string& track) { onTrackEnd(track); }
    void onTrackEnd(const std::string& track);
    void onAllTracksEnded();

private:
    std::vector<std::string> tracks_;
};
