#pragma once

class TransitionLogicListener {
public:
    virtual ~TransitionLogicListener() = default;
    // Something that held the opening back may be over: time to ask the logics again.
    virtual void onTransitionLogicFinished() = 0;
};
