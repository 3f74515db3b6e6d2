#pragma once

#include <string>

class TutorialsSystemListener {
public:
    virtual ~TutorialsSystemListener() = default;

    virtual void onTutorialRemoved(const std::string& id) {}
    virtual void onTutorialComplete(const std::string& id) {}
    virtual void onTutorialStepStart(const std::string& id, int step) {}
    virtual void onTutorialStart(const std::string& id) {}
};
