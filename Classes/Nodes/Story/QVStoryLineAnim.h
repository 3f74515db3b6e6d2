#pragma once

#include "Classes/Nodes/Story/StoryGate.h"
#include "corvel/nodes/BSpineAnimation.h"

// A skeleton that is in the scene for a stretch of the story. Without a goal that brings it, it is from the start.
class QVStoryLineAnim : public BSpineAnimation, public StoryGate {
public:
    // Asked when the scene is built; false where this visit has no use for the node.
    bool checkTopicalityForStoryLine();
    void onStoryPointReached(const std::string& point) override;
};
