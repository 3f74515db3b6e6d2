#pragma once

#include <string>

class TranstionCSManagerListener {
public:
    virtual ~TranstionCSManagerListener() = default;
    // The way to a scene leads through a cutscene for which the energy doesn't suffice.
    virtual void onTransitionCSNotPaied(const std::string& sceneID, const std::string& modeID, const std::string& cutsceneID) {}
};
