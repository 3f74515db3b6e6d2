#pragma once

#include <string>

class PlayCSTransitionLogicListener {
public:
    virtual ~PlayCSTransitionLogicListener() = default;
    virtual void onTransitionCSStartShowFirstPage(const std::string& cutsceneID) {}
    virtual void onTransitionCSEnded(const std::string& cutsceneID) {}
};
