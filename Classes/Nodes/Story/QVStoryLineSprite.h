#pragma once

#include "Classes/Nodes/Story/StoryGate.h"
#include "engine/render/Sprite.h"

// A picture that is in the scene for a stretch of the story. Without a goal that brings it, it never is.
class QVStoryLineSprite : public engine::Sprite, public StoryGate {
public:
    // Asked when the scene is built; false where this visit has no use for the node.
    bool checkTopicalityForStoryLine();
    void onStoryPointReached(const std::string& point) override;
};
