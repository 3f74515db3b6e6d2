#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The metronome, the piano, and the doors to the game room.
class LC_Parlor : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;
    void onSpineAnimTrackEvent(Name node, Name track, Name event) override;
    void onStoryPointReached(Name point) override;

    virtual bool shouldStartMetronom();
    void initMetronomState();

private:
    static constexpr Deed playingPiano{Mark::point("PIANO_KEYS_ACTION_START"), Mark::point("PIANO_KEYS_ACTION_FINISH")};

    BSpineAnimation* metronome() const;

    bool metronomeStops_ = false; // at the end of its swing
};
