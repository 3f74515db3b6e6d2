#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// A projector that shows its slides in turn, one a tap.
class LC_CreativeHub : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;
    // It has begun or ended to change slides.
    virtual void onProjectorChanged() {}

    bool isMahalVisibleOnScreen() const { return !changingSlide_ && slide_ == slidesAmount_; }

private:
    void switchProjectorState(bool changingSlide);

    int slidesAmount_ = 0, slide_ = 1;
    bool changingSlide_ = false;
};
