#pragma once

#include "engine/core/RefCounted.h"

#include <functional>
#include <string>

class GameContainerDelegate;

namespace engine {
class Action;
class Node;
class TrackEntry;
}

// A track that a script has just started, and what goes with it:
//
//     play("anim_box", "open").locked().thenLoop("idle_2").then([this] { finish(opening); });
//
// Where the node or the track is missing, nothing is locked and what follows happens at once. Locks are given back however the
// track ends. What follows happens outside the skeleton's update, also when the node goes early, as with its close-up; but not
// when the script stops the track or plays another in its place, and never once the script has gone.
class Playing {
public:
    // Of a skeleton's track or of an action track; null where none has started.
    Playing(GameContainerDelegate& script, engine::Node* node, engine::TrackEntry* entry);
    Playing(GameContainerDelegate& script, engine::Node* node, const std::string& track, engine::Action* action);
    ~Playing();

    // The scene and its open close-up take no touches meanwhile.
    Playing& locked();
    // Nor does the HUD.
    Playing& hudLocked();
    Playing& thenLoop(const std::string& track);
    Playing& then(std::function<void()> sequel);

    // 0 where nothing plays.
    float seconds() const { return seconds_; }

private:
    class Watch;

    GameContainerDelegate& script_;
    engine::WeakPtr<engine::Node> node_;
    engine::RefPtr<Watch> watch_; // null where nothing plays
    float seconds_ = 0;
};
