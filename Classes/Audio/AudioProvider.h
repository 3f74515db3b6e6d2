#pragma once

#include "Classes/Audio/AudioTypes.h"

#include <map>
#include <set>
#include <string>

class AudioAction;
class IAudioManager;

// How everything that sounds uses the audio manager: derive from it, or hold one. It remembers what its owner uses,
// plays nothing else, and frees it all when the owner goes; the manager keeps what other providers still use.
// Groups, sounds, ambients and music are known by their ids in the sound configuration; unknown ones are ignored.
class AudioProvider {
public:
    enum eSoundState { SS_STOPPED = 0, SS_PLAYING = 1, SS_PAUSED = 2 };

    AudioProvider() = default; // mute
    // Owners pass AudioManager::getInstance().
    explicit AudioProvider(IAudioManager* manager);
    AudioProvider(const AudioProvider&) = delete;
    AudioProvider& operator=(const AudioProvider&) = delete;
    virtual ~AudioProvider();

    // Some audio action has ended, anybody's.
    virtual void onActionFinish(const std::string& actionName) {}
    void notifyAudioManagerDestructed() { audioManager_ = nullptr; }

    // Sounds of a scene or a feature: the whole group is loaded, then its sounds can be played.
    void cacheCasualSoundGroup(const std::string& group);
    void freeCasualSoundGroup(const std::string& group);
    bool isCasualGroupCached(const std::string& group) const { return keptCasualGroups_.contains(group); }
    bool isCasualGroupKeeped(const std::string& group) const { return keptCasualGroups_.contains(group); }
    eSoundState getCasualSoundState(const std::string& group, const std::string& sound) const;
    void playCasualSound(const std::string& group, const std::string& sound);
    void pauseCasualSound(const std::string& group, const std::string& sound);
    void resumeCasualSound(const std::string& group, const std::string& sound);
    void stopCasualSound(const std::string& group, const std::string& sound);
    // Of a sound that was played and not stopped since.
    void setCasualSoundVolume(const std::string& group, const std::string& sound, int volume);
    void runCasualSoundAction(const std::string& group, const std::string& sound, AudioAction* action);
    // All sounds of the group that this provider has touched.
    void playCasualGroupSounds(const std::string& group);
    void pauseCasualGroupSounds(const std::string& group);
    void resumeCasualGroupSounds(const std::string& group);
    void stopCasualGroupSounds(const std::string& group);
    // Whoever loaded them.
    bool isCasualSoundCached(const std::string& group, const std::string& sound) const;
    bool isSoundVoiceActing(const std::string& group, const std::string& sound) const;
    float getCasualSoundDuration(const std::string& group, const std::string& sound) const;
    float getCasualSoundGroupDurationForCSPage(const std::string& group, const std::string& page) const;
    // The manager has freed the group itself.
    void resetCasualSoundGroup(const std::string& group) { keptCasualGroups_.erase(group); }

    // Sounds of the interface, the inventory and the like, loaded one by one; some are always there.
    void cacheSpecSound(eSpecSoundsGroup group, const std::string& sound);
    void freeSpecSound(eSpecSoundsGroup group, const std::string& sound);
    bool isSpecSoundCached(eSpecSoundsGroup group, const std::string& sound) const;
    bool isSpecSoundsKeeped(eSpecSoundsGroup group, const std::string& sound) const;
    eSoundState getSpecSoundState(eSpecSoundsGroup group, const std::string& sound) const;
    void playSpecSound(eSpecSoundsGroup group, const std::string& sound);
    void pauseSpecSound(eSpecSoundsGroup group, const std::string& sound);
    void resumeSpecSound(eSpecSoundsGroup group, const std::string& sound);
    void stopSpecSound(eSpecSoundsGroup group, const std::string& sound);
    bool isSpecSoundAlreadyPlaying(eSpecSoundsGroup group, const std::string& sound) const;
    // Of a sound that was played and not stopped since.
    void setSpecSoundVolume(eSpecSoundsGroup group, const std::string& sound, int volume);
    void runSpecSoundAction(eSpecSoundsGroup group, const std::string& sound, AudioAction* action);
    static eSpecSoundsGroup getSpecGroupEnumByStr(const std::string& name) { return specSoundsGroupFromName(name); }
    // The manager has freed the group itself.
    void resetSpecSoundGroup(eSpecSoundsGroup group) { keptSpecialSounds_.erase(group); }

    // The one sound that lies behind a scene.
    void cacheAmbient(const std::string& ambient);
    void freeAmbient(const std::string& ambient);
    bool isAmbientCached(const std::string& ambient) const { return keptAmbientIds_.contains(ambient); }
    bool isAmbientKeeped(const std::string& ambient) const { return !freeingAmbients_ && isAmbientCached(ambient); }
    // All but the one that plays.
    void freeUnusedAmbients();
    void playAmbient(const std::string& ambient);
    void stopAmbient();
    void pauseAmbient();
    void resumeAmbient();
    void setAmbientVolume(int volume);
    int getAmbientVolume() const;
    int getAmbientStartVolume() const;
    std::string getCurrentAmbient() const;
    float getAmbientFadeInDuration() const;
    float getAmbientFadeOutDuration() const;
    void runAmbientAction(AudioAction* action);
    // Fades the ambient out, then stops it.
    void runAmbientFadeStop(float duration);

    void playMusic(const std::string& music, bool looped);
    // 0: the music's own time.
    void stopMusic(float fadeOut);
    void setMusicVolume(int volume);
    int getMusicVolume() const;
    void runMusicAction(AudioAction* action);
    void playMusicCollage(const std::string& collage) { runMusicCollage(collage); }
    void runMusicCollage(const std::string& collage);
    void stopMusicCollage() { stopCurrentlyPlayingMusicCollage(); }
    void stopCurrentlyPlayingMusicCollage();
    void runLoadingScreenCollage(const std::string& collage);
    void stopLoadingScreenCollage();

    void stopAudioActionByName(const std::string& name);
    // An action without a sound: a timer.
    void runEmptyAction(AudioAction* action);

    // Everything that this provider has touched, whatever its state.
    void pauseAllSounds();
    void resumeAllSounds();
    void stopAllSounds();
    void freeAllSounds();
    // The manager has freed the sounds itself.
    void resetAllSounds();

private:
    using Sounds = std::map<std::string, eSoundState>;

    using CasualCall = void (AudioProvider::*)(const std::string&, const std::string&);
    using SpecialCall = void (AudioProvider::*)(eSpecSoundsGroup, const std::string&);

    Sounds soundsOf(const std::string& group) const;
    void forEachSound(CasualCall casual, SpecialCall special);
    // Records the new state of a sound that this provider may use; false where the manager needn't know.
    bool enter(const std::string& group, const std::string& sound, eSoundState state);
    bool enter(eSpecSoundsGroup group, const std::string& sound, eSoundState state);

    IAudioManager* audioManager_ = nullptr;
    std::map<std::string, Sounds> keptCasualGroups_;
    std::map<eSpecSoundsGroup, Sounds> keptSpecialSounds_;
    std::set<std::string> keptAmbientIds_;
    bool freeingAmbients_ = false;
};
