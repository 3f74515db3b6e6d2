#pragma once

// Asked by the buttons over a scene before they act: a story action that was interrupted comes first.
class SessionWidgetsActionsController {
public:
    virtual ~SessionWidgetsActionsController() = default;
    virtual bool checkNotFinishedStoryActions() { return false; }
    virtual void processNotFinishedStoryActions() {}
};
