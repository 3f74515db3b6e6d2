#pragma once

#include "Classes/Nodes/GameTypes.h"
#include "engine/scene/Node.h"

class GameContainer;

// A child that gives its parent tracks during which the player must wait: for a hint only, or for any touch at all.
// It does its work once, when the view is set up.
class TrackLockExt : public engine::Node {
public:
    // Names joined by "|".
    void setTracksForLockHintBtn(const std::string& tracks) { tracksForLock_ = tracks; }
    const std::string& getTracksForLockHintBtn() const { return tracksForLock_; }
    void setIsLockTouches(bool lock) { lockTouches_ = lock; }
    bool isLockTouches() const { return lockTouches_; }

    // The tracks are stopped with the node, and will never tell of their end.
    void cleanup() override;

protected:
    // The container may be null.
    void attachLockModule(engine::Node& target, eGameNodeModule key, GameContainer* container);
    // The session that it lies in, or null.
    GameContainer* findSession();

private:
    std::string tracksForLock_;
    bool lockTouches_ = false;
    engine::WeakPtr<engine::Node> target_;
    eGameNodeModule key_ = GNM_ACTION_TRACK_LOCK;
};
