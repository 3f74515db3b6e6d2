#pragma once

#include "engine/scene/Node.h"

// A page of a comic; its children are the frames. It isn't made with its view: the player makes each when it is due.
class QVCSPage : public engine::Node {
public:
    QVCSPage() { setIsAutoCreate(false); }

    void setContinueButtonEnabled(bool enabled) { continueButton_ = enabled; }
    bool isContinueButtonEnabled() const { return continueButton_; }
    void setSkipButtonEnabled(bool enabled) { skipButton_ = enabled; }
    bool isSkipButtonEnabled() const { return skipButton_; }

private:
    bool continueButton_ = false, skipButton_ = true;
};
