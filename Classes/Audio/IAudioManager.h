#pragma once

#include "Classes/Audio/AudioTypes.h"
#include "corvel/audio/BSoundManagerImplementation.h"
#include "corvel/value/BValue.h"
#include "engine/core/RefCounted.h"

#include <string>

class AudioAction;
class AudioProvider;
class MusicCollage;

// What audio providers and audio actions ask of the audio manager. Volumes are 0 to 100, times seconds.
class IAudioManager {
public:
    virtual ~IAudioManager() = default;

    virtual void cacheSpecSound(eSpecSoundsGroup group, const std::string& sound) = 0;
    virtual void freeSpecSound(eSpecSoundsGroup group, const std::string& sound) = 0;
    virtual void cacheCasualSoundGroup(const std::string& group) = 0;
    virtual void freeCasualSoundGroup(const std::string& group) = 0;
    virtual bool isCasualSoundCached(const std::string& group, const std::string& sound) = 0;
    virtual bool isSoundVoiceActing(const std::string& group, const std::string& sound) = 0;

    virtual void playCasualSound(const std::string& group, const std::string& sound) = 0;
    virtual void playCasualSoundWithoutDelay(const std::string& group, const std::string& sound) = 0;
    virtual void pauseCasualSound(const std::string& group, const std::string& sound) = 0;
    virtual void resumeCasualSound(const std::string& group, const std::string& sound) = 0;
    virtual void stopCasualSound(const std::string& group, const std::string& sound) = 0;
    virtual float getCasualSoundDuration(const std::string& group, const std::string& sound) = 0;

    virtual void playSpecSound(eSpecSoundsGroup group, const std::string& sound) = 0;
    virtual void playSpecSoundWithoutDelay(eSpecSoundsGroup group, const std::string& sound) = 0;
    virtual void pauseSpecSound(eSpecSoundsGroup group, const std::string& sound) = 0;
    virtual void resumeSpecSound(eSpecSoundsGroup group, const std::string& sound) = 0;
    virtual void stopSpecSound(eSpecSoundsGroup group, const std::string& sound) = 0;
    virtual bool isSpecSoundPlaying(eSpecSoundsGroup group, const std::string& sound) = 0;

    virtual void setCasualSoundVolume(const std::string& group, const std::string& sound, int volume) = 0;
    virtual void setSpecSoundVolume(eSpecSoundsGroup group, const std::string& sound, int volume) = 0;
    // Of all the lines spoken on one page of a cutscene.
    virtual float getCasualSoundGroupDurationForCSPage(const std::string& group, const std::string& page) = 0;
    virtual int getCasualSoundVolume(const std::string& group, const std::string& sound) = 0;
    virtual int getSpesSoundVolume(eSpecSoundsGroup group, const std::string& sound) = 0;

    virtual void runSpecSoundAction(eSpecSoundsGroup group, const std::string& sound, AudioAction* action) = 0;
    virtual void runCasualSoundAction(const std::string& group, const std::string& sound, AudioAction* action) = 0;

    virtual void runMusicCollage(const std::string& collage) = 0;
    virtual void stopCurrentlyPlayingMusicCollage() = 0;
    virtual void runLoadingScreenCollage(const std::string& collage) = 0;
    virtual void stopLoadingScreenCollage() = 0;

    virtual void cacheAmbient(const std::string& ambient) = 0;
    // False for the one that plays: it stays.
    virtual bool freeAmbient(const std::string& ambient) = 0;
    virtual void playAmbient(const std::string& ambient) = 0;
    virtual void stopAmbient() = 0;
    virtual void pauseAmbient() = 0;
    virtual void resumeAmbient() = 0;

    virtual void playMusic(const std::string& music, bool looped) = 0;
    virtual void stopMusic(float fadeOutDuration) = 0;
    virtual eSoundManagerMusicChannel getCurrentMusicChannel() = 0;
    virtual void setAmbientVolume(int volume) = 0;
    virtual void setMusicVolume(int volume) = 0;
    virtual void setMusicVolume(int volume, eSoundManagerMusicChannel channel) = 0;
    virtual int getAmbientVolume() = 0;
    virtual int getAmbientStartVolume() = 0;
    virtual int getMusicVolume() = 0;
    virtual int getMusicVolume(eSoundManagerMusicChannel channel) = 0;

    virtual void runMusicAction(AudioAction* action) = 0;
    virtual void runAmbientAction(AudioAction* action) = 0;
    virtual void stopAudioActionByName(const std::string& name) = 0;
    virtual void runEmptyAction(AudioAction* action) = 0;
    virtual bool isSpecSoundAlwaysCached(eSpecSoundsGroup group, const std::string& sound) = 0;

    virtual void addAudioProvider(AudioProvider* provider) = 0;
    virtual void delAudioProvider(AudioProvider* provider) = 0;
    // Null for an unknown type.
    virtual engine::RefPtr<MusicCollage> createMusicCollageByType(const std::string& type, const BValue::Map& parameters) = 0;
    virtual std::string getCurrentAmbient() = 0;
    virtual float getAmbientFadeInDuration() = 0;
    virtual float getAmbientFadeOutDuration() = 0;
};
