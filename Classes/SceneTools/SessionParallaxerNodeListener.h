#pragma once

#include "engine/core/Geometry.h"

#include <string>

class SessionParallaxerNodeListener {
public:
    virtual ~SessionParallaxerNodeListener() = default;
    // With the position of the session's node; also for a move too short to be made.
    virtual void onSessionParallaxerFinishMove(const engine::Vec2& position) {}
    virtual void onSessionParallaxerCustomScrollFinished(const std::string& name) {}
    // After every step, in the session's space.
    virtual void onsessionParallaxerUpdateVisibleRect(const engine::Rect& rect) {}
    virtual void onSessionParallaxerReceivedTap() {}
};
