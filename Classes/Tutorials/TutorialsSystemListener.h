#pragma once

#include <string>

// It leaves the tutorials' system by itself when it goes.
class TutorialsSystemListener {
public:
    virtual ~TutorialsSystemListener();

    virtual void onTutorialRemoved(const std::string& id) {}
    virtual void onTutorialComplete(const std::string& id) {}
    virtual void onTutorialStepStart(const std::string& id, int step) {}
    virtual void onTutorialStart(const std::string& id) {}
};
