#pragma once

#include "engine/core/Geometry.h"

// What the nodes of a scene need of its session.
class IGameSession {
public:
    virtual ~IGameSession() = default;
    virtual engine::Vec2 convertWorldSpacePosToSessionSpace(const engine::Vec2& position) = 0;
    virtual bool isGameSceneIsReadyToOpenNewScene() = 0;
};
