#pragma once

#include <string>

// Hears of story points. It leaves the story line by itself when it goes.
class StoryLineListener {
public:
    // The point has passed all who could hold it back, and is recorded.
    virtual void onStoryPointReached(const std::string& point) {}
    // A point that counts as reached was reported again.
    virtual void onSotryPointRepeated(const std::string& point) {}
    virtual ~StoryLineListener();
};
