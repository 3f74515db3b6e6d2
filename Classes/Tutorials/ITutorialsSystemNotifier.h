#pragma once

// Where the running tutorial reports.
class ITutorialsSystemNotifier {
public:
    virtual ~ITutorialsSystemNotifier() = default;
    virtual void onTutorialStart() = 0;
    virtual void onTutorialStepStart(int step) = 0;
    // It counts as done, and is still fading out.
    virtual void onTutorialComplete() = 0;
    // It has gone from the screen; of the second the listeners don't hear.
    virtual void onTutorialRemove() = 0;
    virtual void onTutorialInterrupt() = 0;
};
