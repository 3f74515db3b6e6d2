#pragma once

#include <string>

class TransitionEffectListener {
public:
    virtual ~TransitionEffectListener() = default;

    // The card covers the scene and all its lines are there.
    virtual void onTransitionEffectShowFinish(const std::string& effectID) {}
    virtual void onTransitionEffectHideBegin(const std::string& effectID) {}
    // The effect may be removed now.
    virtual void onTransitionEffectFinish(const std::string& effectID) {}
};
