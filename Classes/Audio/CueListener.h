#pragma once

#include "engine/scene/Node.h"

// Whom a sound step of a track tells. The track may belong to the HUD, and outlast the room or the cutscene in which the listener lives.
template <class Listener> class CueListener {
public:
    CueListener() = default;
    CueListener(Listener* listener, engine::Node* home) : listener_(listener), home_(home) {}

    Listener* get() const { return home_ ? listener_ : nullptr; }

private:
    Listener* listener_ = nullptr;
    engine::WeakPtr<engine::Node> home_;
};
