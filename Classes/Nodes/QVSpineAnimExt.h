#pragma once

#include "Classes/Nodes/TrackLockExt.h"

// Locks while animations of its parent, a skeleton, play. Each of them plays the skeleton's action track of its name too.
class QVSpineAnimExt : public TrackLockExt {
public:
    const std::string& getTracksFroLockHintBtn() const { return getTracksForLockHintBtn(); }
    // Animations that loop together from the start, joined by "|".
    void setMixedTracks(const std::string& tracks) { mixedTracks_ = tracks; }
    const std::string& getMixedTracks() const { return mixedTracks_; }

    void onNodeSetup() override;

private:
    std::string mixedTracks_;
};
