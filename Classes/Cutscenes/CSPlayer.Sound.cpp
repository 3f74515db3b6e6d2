/*
 * Plays the sounds of a comic and keeps two records of them. soundTracks_ holds what stop markers
 * and fades apply to, loops included, while activeVoiceOvers_ holds the voices still speaking,
 * whose end can move the bubbles on.
 */
#include "Classes/Cutscenes/CSPlayer.h"

#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/Cutscenes/Nodes/QVCSParams.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

#include <algorithm>

void CSPlayer::playTransitionSound(const std::string& (QVCSParams::*soundID)() const) {
    // The caller picks the getter. Without params there is a default sound, while an empty name
    // means none.
    const std::string sound = params_ ? (params_.get()->*soundID)() : "TRANSITION_DEFAULT";
    if (sound.empty()) return;
    cacheSpecSound(SSG_TRANSITIONS, sound);
    playSpecSound(SSG_TRANSITIONS, sound);
}

void CSPlayer::runSound(const std::string& soundID, eCSMaxSoundDuration maxDuration, bool loop, float loopDelay) {
    CSSoundTrack& track = soundTracks_.emplace_back(soundID, maxDuration);
    // A sound of 4 seconds with a loopDelay of 0.5 starts every 4.5 seconds; with -1 it starts
    // every 3 and overlaps itself. If nothing is left of the period, it plays once.
    const float period = getCasualSoundDuration(casualGroupID_, soundID) + loopDelay;
    if (!loop || period <= 0) return playSound(soundID);
    track.setRelatedAction(runAction(engine::repeatForever(engine::sequence(engine::call([this, soundID] { playSound(soundID); }), engine::delay(period)))));
}

void CSPlayer::playSound(const std::string& soundID) {
    playCasualSound(casualGroupID_, soundID);
    if (!isSoundVoiceActing(casualGroupID_, soundID)) return;
    activeVoiceOvers_.push_back(soundID);
    // The end of a voice is timed by its length, not reported by the audio.
    after(getCasualSoundDuration(casualGroupID_, soundID), [this, soundID] { onVoiceOverFinish(soundID); }, TAG_VOICE_OVER);
}

void CSPlayer::fadeOutSounds() {
    for (const CSSoundTrack& track : soundTracks_) {
        if (track.getRelatedAction()) stopAction(track.getRelatedAction()); // or it would begin again, as loud as ever
        runCasualSoundAction(casualGroupID_, track.getSoundID(), FadeSoundTo::create(easeOutDuration_, 0, FadeSoundTo::LINEAR).get());
    }
}

// Voices speak to the end.
void CSPlayer::stopSound(const std::string& soundID) {
    if (!isSoundVoiceActing(casualGroupID_, soundID)) stopCasualSound(casualGroupID_, soundID);
}

void CSPlayer::onVoiceOverFinish(const std::string& soundID) {
    // Takes out one entry, so a voice that was started twice has to end twice.
    const auto finished = std::ranges::find(activeVoiceOvers_, soundID);
    if (finished == activeVoiceOvers_.end()) return;
    activeVoiceOvers_.erase(finished);
    if (activeVoiceOvers_.empty()) onAllVoiceOversFinished();
}

void CSPlayer::stopAllActiveVO() {
    // The list is emptied first, so no late timer finds its voice and reports the end. stopSound
    // wouldn't do here, as it spares voices.
    for (const std::string& soundID : std::exchange(activeVoiceOvers_, {})) stopCasualSound(casualGroupID_, soundID);
    stopAllActionsByTag(TAG_VOICE_OVER);
}

void CSPlayer::sendStopSoundMarkerToAllTracks(eCSStopSoundMarker marker) {
    for (CSSoundTrack& track : soundTracks_) {
        track.setStopSoundMarker(marker);
        if (!track.needToStopTrack()) continue;
        if (track.getRelatedAction()) stopAction(track.getRelatedAction());
        stopSound(track.getSoundID());
    }
    // The record of a voice goes too, though the voice itself speaks on and stays in
    // activeVoiceOvers_.
    std::erase_if(soundTracks_, [](const CSSoundTrack& track) { return track.needToStopTrack(); });
}
