#pragma once

#include "engine/core/RefCounted.h"

namespace engine {
class Node;
class Sprite;
}

// Copies of what a view has built.
class Helper {
public:
    // With its tracks and the sprites below it. The copy is hidden.
    static engine::RefPtr<engine::Sprite> cloneSprite(engine::Sprite* sprite);
    // The target's tracks are replaced.
    static void cloneActions(engine::Node* source, engine::Node* target);
};
