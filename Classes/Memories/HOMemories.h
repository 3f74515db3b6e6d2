#pragma once

#include "Classes/HiddenObjects/HOSessionLogic.h"

// A round of the memories' hidden-object game, against the clock.
class HOMemories : public HOSessionLogic {
public:
    // The one that is being played; null in any other scene.
    static HOMemories* getCurrent();

    // In whole seconds.
    int getSessionTimeLeft() const;
    void pauseHOSession();
    void resumeHOSession(bool force);
    bool isMemoriesRound() const override { return true; }
};
