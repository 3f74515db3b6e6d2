/*
 * Defines the cues as instant actions that each pass one request to the cutscene's audio listener.
 * The base class calls tell() when a cue is performed and has a listener, and uses copy() when it
 * is cloned or reversed. Sounds have a class of their own because they carry more settings; the
 * ambient and music cues come from two templates that differ only in the listener's method they
 * call.
 */
#pragma once

#include "Classes/Cutscenes/Sound/CSAudioFunc.h"

#include <vector>

// The cues that a cutscene's tracks may hold.

// A sound of the cutscene's casual group.
class CSSound : public CSAudioFunc {
public:
    // Sets just the id and the limit; loop and delay keep their defaults until their setters are
    // called. An unknown limit name means a single frame.
    static engine::RefPtr<CSSound> create(const std::string& soundID, const std::string& maxDurationName);
    void setLoop(bool loop) { loop_ = loop; }
    void setLoopDelay(float seconds) { loopDelay_ = seconds; }

    static const std::vector<std::string>& getMaxSoundDurationTypesVec();
    static eCSMaxSoundDuration getMaxSoundDurationTypeFromStr(const std::string& name);
    // Empty for an unknown one.
    static std::string getMaxSoundDurationStrFromType(eCSMaxSoundDuration type);

private:
    engine::RefPtr<CSAudioFunc> copy() const override;
    // The delay is passed on even when the sound isn't looped.
    void tell(CSAudioListener& listener) const override { listener.runSound(soundID_, maxDuration_, loop_, loopDelay_); }

    std::string soundID_;
    eCSMaxSoundDuration maxDuration_ = CSMSD_SINGLE_FRAME;
    bool loop_ = false;
    float loopDelay_ = 0;
};

// Starts what bears an id.
template <void (CSAudioListener::*start)(const std::string&)> class CSStartCue : public CSAudioFunc {
public:
    // The listener's method is part of the type, so each alias below is a separate class with its
    // own create(), and an object stores nothing but the id and the listener.
    static engine::RefPtr<CSStartCue> create(const std::string& id) {
        auto cue = engine::RefPtr<CSStartCue>::adopt(new CSStartCue);
        cue->id_ = id;
        return cue;
    }

private:
    // Only the id is copied here; clone() adds the listener afterwards.
    engine::RefPtr<CSAudioFunc> copy() const override { return create(id_); }
    void tell(CSAudioListener& listener) const override { (listener.*start)(id_); }

    std::string id_;
};

// Stops whichever is playing.
template <void (CSAudioListener::*stopIt)()> class CSStopCue : public CSAudioFunc {
public:
    static engine::RefPtr<CSStopCue> create() { return engine::RefPtr<CSStopCue>::adopt(new CSStopCue); }

private:
    // There is no state to carry over, so a fresh cue is a full copy.
    engine::RefPtr<CSAudioFunc> copy() const override { return create(); }
    void tell(CSAudioListener& listener) const override { (listener.*stopIt)(); }
};

using CSAmbientON = CSStartCue<&CSAudioListener::runAmbient>;
using CSAmbientOFF = CSStopCue<&CSAudioListener::breakAmbient>;
using CSMusicCollage = CSStartCue<&CSAudioListener::playMusicCollage>;
using CSStopMusicCollage = CSStopCue<&CSAudioListener::stopMusicCollage>;
