#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// A snake that strikes when it is touched, and a flower behind a leaf.
class LC_Jungle : public RoomLogic {
protected:
    void onLocationOpened() override;
    void updateSceneDynamicState() override;
    void onCatcherClickUp(Name catcher) override;
    void onSessionParallaxerFinishMove(const Vec2& position) override { playStartedAnimation(); }

    void updateCollectibleStrelitzia();
    void updateSnakeScreamer();
    void playStartedAnimation();

private:
    bool snakeStrikes_ = false;
};
