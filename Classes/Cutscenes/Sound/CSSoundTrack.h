#pragma once

#include "Classes/Cutscenes/Sound/CSAudioListener.h"
#include "engine/actions/Action.h"

enum eCSStopSoundMarker { CSSSM_FRAME = 0 };

// A sound that a cutscene has started, and how long it may go on.
class CSSoundTrack {
public:
    CSSoundTrack(std::string soundID, eCSMaxSoundDuration maxDuration) : soundID_(std::move(soundID)), maxDuration_(maxDuration) {}

    const std::string& getSoundID() const { return soundID_; }
    eCSMaxSoundDuration getMaxSoundDuration() const { return maxDuration_; }
    // What plays it again and again; null for a sound that plays once.
    engine::Action* getRelatedAction() const { return loop_.get(); }
    void setRelatedAction(engine::Action* loop) { loop_ = loop; }

    void setStopSoundMarker(eCSStopSoundMarker marker) { frameOver_ |= marker == CSSSM_FRAME; }
    bool needToStopTrack() const { return frameOver_ && maxDuration_ != CSMSD_NOT_RESTRICTED; }

private:
    std::string soundID_;
    eCSMaxSoundDuration maxDuration_;
    engine::WeakPtr<engine::Action> loop_;
    bool frameOver_ = false;
};
