#pragma once

#include "Classes/Nodes/TrackLockExt.h"

// Locks while action tracks of its parent play.
class QVNodeActionTrackExt : public TrackLockExt {
public:
    void onNodeSetup() override;
};
