#pragma once

#include "Classes/Audio/AudioAction.h"
#include "Classes/Audio/AudioSurroundings.h"
#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/Audio/IAudioManager.h"
#include "Classes/Offers/AdsManagerListener.h"
#include "corvel/game/BConfiguration.h"
#include "engine/core/ListenerList.h"

#include <rapidjson/fwd.h>

#include <array>
#include <atomic>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <vector>

class BSoundManager;

struct sSoundInfo {
    std::string id; // of the variant that was chosen
    std::string path;
    int startVolume = 100, volume = 100;
    bool looped = false;
    float delayBeforeStart = 0;
    bool paused = false;
    float fadeInDuration = 0, fadeOutDuration = 0;
    bool pausedBySuspend = false;
};

struct sCasualSoundInfo : sSoundInfo {
    bool voiceActing = false;
};

struct sSpecialSoundInfo : sSoundInfo {
    bool alwaysCached = false, cached = false;
};

struct sMusicInfo : sSoundInfo {
    std::string fadeInType, fadeOutType; // empty: the game's own
};

// Something to load once the game is back from the background.
struct sCacheSuspendedSoundInfo {
    enum Kind { CASUAL_GROUP = 0, SPECIAL_SOUND = 1, AMBIENT = 2 };
    std::string group, soundId;
    int kind = CASUAL_GROUP;
};

// Owns every sound of the game: knows their files and volumes, loads and frees them, plays one ambient and one piece of
// music at a time, and moves the audio actions on. Owners of sounds reach it through an AudioProvider.
class AudioManager : public IAudioManager, public AdsManagerListener, private BConfigurationDelegate {
public:
    AudioManager();
    ~AudioManager() override;

    // The latest one; the first call makes it.
    static AudioManager* getInstance();

    // Before initManager(); not owned.
    void setSurroundings(AudioSurroundings& surroundings) { game_ = &surroundings; }
    void initManager();
    // Every file below the folder adds its sounds to those known so far.
    void loadSoundsResConfigs(const std::string& folder);
    void loadSingleSoundsResConfig(const std::string& path);
    // The files are named as they are on this platform.
    void changeMusicsAndAmbientsExtension() {}
    void loadLocalProgress();
    void resetAudioManagerState();

    // To the background and back. What is to be loaded meanwhile waits.
    void suspendManager();
    void resumeManager();
    void addCacheSuspendedSoundToQueue(const sCacheSuspendedSoundInfo& info);
    bool isCacheSuspendedSoundsQueueEmpty();
    void processCacheSuspendedSoundsQueue();
    void forceStopCacheSuspendedSoundsQueueProcessing();

    void pauseAllSounds();
    void resumeAllSounds();

    // The player's settings.
    void setAMSoundsEnable(bool enabled);
    bool isAMSoundsEnable() const { return soundsEnabled_; }
    void setMusicEnabled(bool enabled);
    bool isMusicEnabled() const { return musicEnabled_; }
    void setVoiceActingEnabled(bool enabled);
    bool isVoiceActingEnabled() const { return voiceActingEnabled_; }
    void setGlobalSoundVolume(int sound, int ambient);
    void setGlobalMusicVolume(int volume);
    void setGlobalVoiceVolume(int volume);
    int getGlobalSoundVolume() const { return soundVolume_; }
    int getGlobalMusicVolume() const { return musicVolume_; }
    int getGlobalVoiceVolume() const { return voiceVolume_; }
    void sendSettingChangedMetric(const std::string& settingName, bool enabled);

    // What the settings leave of a sound's volume.
    float getSoundsVolumeMultiplier() const;
    float getMusicVolumeMultiplier() const;
    float getAmbientVolumeMultiplier() const;
    void applySoundsVolumeMultiplier();
    void applyMusicVolumeMultiplier();
    void applyAmbientVolumeMultiplier();

    // One sound.
    bool cacheSound(const sSoundInfo& info);
    void freeSound(sSoundInfo& info);
    void playSound(sSoundInfo& info, bool voiceActing);
    void pauseSound(sSoundInfo& info);
    void resumeSound(sSoundInfo& info);
    void stopSound(sSoundInfo& info);
    void setSoundVolume(sSoundInfo& info, int volume, bool voiceActing);

    // An ad's video has its own sound: music and effects are silent under it.
    void onAdVideoOpened(const std::string& adID) override { setMutedByAd(true); }
    void onAdClosed(const std::string& adID) override { setMutedByAd(false); }
    void onAdCanceled(const std::string& adID) override { setMutedByAd(false); }

    static eSpecSoundsGroup getSpecGroupEnumByStr(const std::string& name) { return specSoundsGroupFromName(name); }
    static std::string getSpecGroupStrFromEnum(eSpecSoundsGroup group) { return specSoundsGroupName(group); }
    static eMemHoSpecSoundsGroup getMemHoSpecGroupEnumByStr(const std::string& name) { return memHoSpecSoundsGroupFromName(name); }
    // Chooses a variant of the item's sound; the answer names it, so that loading, playing and freeing mean the same one.
    std::string getMemHoPickUpSound(const std::string& item);

    void cacheSpecSound(eSpecSoundsGroup group, const std::string& sound) override;
    void freeSpecSound(eSpecSoundsGroup group, const std::string& sound) override;
    void cacheCasualSoundGroup(const std::string& group) override;
    void freeCasualSoundGroup(const std::string& group) override;
    bool isCasualSoundCached(const std::string& group, const std::string& sound) override;
    bool isSoundVoiceActing(const std::string& group, const std::string& sound) override;

    void playCasualSound(const std::string& group, const std::string& sound) override;
    void playCasualSoundWithoutDelay(const std::string& group, const std::string& sound) override;
    void pauseCasualSound(const std::string& group, const std::string& sound) override;
    void resumeCasualSound(const std::string& group, const std::string& sound) override;
    void stopCasualSound(const std::string& group, const std::string& sound) override;
    float getCasualSoundDuration(const std::string& group, const std::string& sound) override;

    void playSpecSound(eSpecSoundsGroup group, const std::string& sound) override;
    void playSpecSoundWithoutDelay(eSpecSoundsGroup group, const std::string& sound) override;
    void pauseSpecSound(eSpecSoundsGroup group, const std::string& sound) override;
    void resumeSpecSound(eSpecSoundsGroup group, const std::string& sound) override;
    void stopSpecSound(eSpecSoundsGroup group, const std::string& sound) override;
    bool isSpecSoundPlaying(eSpecSoundsGroup group, const std::string& sound) override;

    void setCasualSoundVolume(const std::string& group, const std::string& sound, int volume) override;
    void setSpecSoundVolume(eSpecSoundsGroup group, const std::string& sound, int volume) override;
    float getCasualSoundGroupDurationForCSPage(const std::string& group, const std::string& page) override;
    int getCasualSoundVolume(const std::string& group, const std::string& sound) override;
    int getSpesSoundVolume(eSpecSoundsGroup group, const std::string& sound) override;
    void runSpecSoundAction(eSpecSoundsGroup group, const std::string& sound, AudioAction* action) override;
    void runCasualSoundAction(const std::string& group, const std::string& sound, AudioAction* action) override;

    void runMusicCollage(const std::string& collage) override;
    void stopCurrentlyPlayingMusicCollage() override { stopCollage(currentCollageId_); }
    void runLoadingScreenCollage(const std::string& collage) override;
    void stopLoadingScreenCollage() override { stopCollage(loadingScreenCollageId_); }

    void cacheAmbient(const std::string& ambient) override;
    bool freeAmbient(const std::string& ambient) override;
    void playAmbient(const std::string& ambient) override;
    void stopAmbient() override;
    void pauseAmbient() override;
    void resumeAmbient() override;

    void playMusic(const std::string& music_, bool looped) override;
    void stopMusic(float fadeOutDuration) override;
    void stopFadeOutMusicTrack();
    void swapMusicChannels();
    eSoundManagerMusicChannel getCurrentMusicChannel() override { return currentMusicChannel_; }
    void setAmbientVolume(int volume) override;
    void setMusicVolume(int volume) override { setMusicVolume(volume, currentMusicChannel_); }
    void setMusicVolume(int volume, eSoundManagerMusicChannel channel) override;
    int getAmbientVolume() override;
    int getAmbientStartVolume() override;
    int getMusicVolume() override { return getMusicVolume(currentMusicChannel_); }
    int getMusicVolume(eSoundManagerMusicChannel channel) override;

    void runMusicAction(AudioAction* action) override;
    void runAmbientAction(AudioAction* action) override;
    void stopAudioActionByName(const std::string& name) override;
    void runEmptyAction(AudioAction* action) override;
    bool isSpecSoundAlwaysCached(eSpecSoundsGroup group, const std::string& sound) override;

    void addAudioProvider(AudioProvider* provider) override { providers_.add(provider); }
    void delAudioProvider(AudioProvider* provider) override { providers_.remove(provider); }
    engine::RefPtr<MusicCollage> createMusicCollageByType(const std::string& type, const BValue::Map& parameters) override;
    std::string getCurrentAmbient() override { return currentAmbientId_; }
    float getAmbientFadeInDuration() override;
    float getAmbientFadeOutDuration() override;

    // Moves the actions on.
    void update(float seconds);

private:
    template <class Info> using Sounds = std::map<std::string, Info>;
    using CasualGroups = std::map<std::string, Sounds<sCasualSoundInfo>>;
    using Variants = Sounds<sSpecialSoundInfo>;

    void readSection(const std::string& name, const rapidjson::Value& section);
    void readSpecialGroup(const std::string& name, const rapidjson::Value& group);
    void readMemoriesItems(const rapidjson::Value& groups);
    void readCasualGroup(const std::string& name, const rapidjson::Value& group);

    float getVolumeMultiplier(bool voiceActing) const;

    // Null for what isn't configured or isn't loaded.
    sCasualSoundInfo* findCasual(const std::string& group, const std::string& sound);
    sSpecialSoundInfo* findSpecial(eSpecSoundsGroup group, const std::string& sound);
    // Loaded or not. Of a memories' item without a variant, any one.
    sSpecialSoundInfo* findConfigured(eSpecSoundsGroup group, const std::string& sound);
    sSpecialSoundInfo* findVariant(const std::string& sound);
    bool isKept(eSpecSoundsGroup group, const std::string& sound);
    bool isKept(const std::string& group);

    void setMutedByAd(bool muted);
    bool isPlayer(const sSoundInfo& info) const;
    // For what is to sound while the game is in the background.
    void pauseUntilReturn(sSoundInfo& info);
    void setAllPlayingSoundsPaused(bool paused);
    void freeAllSounds();

    sSoundInfo* currentAmbient();
    sMusicInfo* musicOn(eSoundManagerMusicChannel channel);

    void start(AudioAction* action);
    bool isListed(const AudioAction* action) const;
    // Takes them off the list without a word to them; one that is just finishing goes by itself.
    void dropActions(const std::function<bool(const AudioAction&)>& condition);
    template <class Group> void dropActionsOf(const Group& group, const std::string& sound) {
        dropActions([&](const AudioAction& action) { return action.isOn(group, sound); });
    }
    // For what begins anew or fades elsewhere: the older fade would go on and have the last word.
    void dropFades(const std::function<bool(const AudioAction&)>& condition);
    template <class Group> void dropFadesOf(const Group& group, const std::string& sound) {
        dropFades([&](const AudioAction& action) { return action.isOn(group, sound); });
    }
    void dropFadesOfAmbient();
    void dropFadesOfMusic();
    void finish(const AudioAction& action);
    void startCollage(const std::string& collage, std::string& current);
    void stopCollage(std::string& current);

    AudioSurroundings* game_;

    std::map<std::string, sSoundInfo> ambients_;
    std::string currentAmbientId_;
    std::set<std::string> cachedAmbientIds_;

    std::map<std::string, sMusicInfo> music_;
    std::string currentMusicId_, fadingMusicId_;
    eSoundManagerMusicChannel currentMusicChannel_ = SMMC_1, fadingMusicChannel_ = SMMC_2;
    std::array<int, 3> channelVolumes_{}; // one piece may fade out on its channel while it begins anew on the other

    std::map<std::string, BValue::Map> musicCollages_;
    std::string currentCollageId_, loadingScreenCollageId_;

    bool adVideoMuted_ = false, soundsEnabled_ = false, musicEnabled_ = false, voiceActingEnabled_ = false;
    int ambientVolume_ = 100, soundVolume_ = 100, musicVolume_ = 100, voiceVolume_ = 100;

    std::map<eSpecSoundsGroup, Sounds<sSpecialSoundInfo>> specialSounds_;
    std::map<eMemHoSpecSoundsGroup, std::map<std::string, Variants>> memHoSpecialSounds_;
    CasualGroups uncachedCasualGroups_, cachedCasualGroups_;
    Sounds<sCasualSoundInfo> loadingSounds_; // of the loading screen: always at hand

    // Several sounds may share a file. It sounds for the one that was played last; the others leave it alone.
    struct SoundFile {
        std::set<const sSoundInfo*> users; // that have it loaded
        sSoundInfo* player = nullptr;
    };
    std::map<std::string, SoundFile> files_;

    std::deque<sCacheSuspendedSoundInfo> cacheSuspendedQueue_;
    std::mutex queueMutex_; // never held while something loads
    std::atomic<bool> suspended_ = false, queueProcessing_ = false;

    engine::ListenerList<AudioProvider> providers_;
    std::vector<engine::RefPtr<AudioAction>> actions_;
    const AudioAction* moving_ = nullptr; // by update()
};
