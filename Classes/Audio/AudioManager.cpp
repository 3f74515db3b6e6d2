/*
 * Governs the manager's life, its reset, its time in the background and the player's audio
 * settings. The constructor hooks update to the stage's scheduler, and the destructor undoes that.
 * While suspended_ is set, requests to load wait in a queue, which resumeManager works off before
 * it lets the paused sounds go on. A change of setting is stored, passed to what is playing
 * through the multipliers and saved by way of game_. The multipliers are computed anew at each
 * use, so a changed setting is heard only once it is applied.
 */
#include "Classes/Audio/AudioManager.h"

#include "Classes/Audio/AudioProvider.h"
#include "corvel/audio/BSoundManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <memory>

namespace {

// The manager built last, which getInstance returns. It isn't owned here.
AudioManager* latest = nullptr;
// Stands in as game_ from construction, so calls through that pointer need no null check.
AudioSurroundings nobody;

constexpr auto actionsTick = "AUDIO_ACTIONS_TICK";

BSoundManager& sounds() { return *BGameManager::getInstance()->getSoundManager(); }
bool isVolume(int volume) { return volume >= 0 && volume <= 100; }
// Turns a percentage into a factor: 25 gives 0.25.
float share(int volume) { return static_cast<float>(volume) / 100; }

} // namespace

AudioManager::AudioManager() : game_(&nobody) {
    latest = this;
    // The callback holds a bare this, so the destructor has to unschedule it under the same key.
    engine::Stage::get().scheduler().schedule(this, actionsTick, [this](float seconds) { update(seconds); });
}

AudioManager::~AudioManager() {
    // A newer manager may have taken the place already, and it must stay there.
    if (latest == this) latest = nullptr;
    // At the program's end the others may have gone before.
    if (BConfiguration* configuration = BGameManager::getInstance()->getConfiguration()) configuration->delConfigurationDelegate(this);
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unschedule(this, actionsTick);
    providers_.each([](AudioProvider& provider) { provider.notifyAudioManagerDestructed(); });
}

AudioManager* AudioManager::getInstance() {
    static std::unique_ptr<AudioManager> own;
    // The new manager is built before own lets go of an old one. The old one's destructor then
    // finds latest pointing elsewhere and leaves it.
    if (!latest) own = std::make_unique<AudioManager>();
    return latest;
}

void AudioManager::initManager() {
    BGameManager::getInstance()->getConfiguration()->addConfigurationDelegate(this);
    sounds().setSoundsVolume(100);
}

// What was loaded goes, and the sounds that are always there come back. A loading screen that is shown keeps its music.
void AudioManager::resetAudioManagerState() {
    // Comes first, so that no request from before the reset is loaded after it.
    forceStopCacheSuspendedSoundsQueueProcessing();
    // The loading screen's sounds and those of the memories' items stay, and so does who keeps them.
    providers_.each([this](AudioProvider& provider) {
        for (const CasualGroups* groups : {&uncachedCasualGroups_, &cachedCasualGroups_})
            for (const auto& [group, casuals] : *groups) provider.resetCasualSoundGroup(group);
        for (const auto& [group, specials] : specialSounds_) provider.resetSpecSoundGroup(group);
    });

    const bool isLoading = !loadingScreenCollageId_.empty();
    // Actions go before any sound is freed, so none is left working on a freed one. With a loading
    // screen shown, its collage alone remains in the list.
    dropActions([&](const AudioAction& action) { return !isLoading || action.getName() != loadingScreenCollageId_; });
    sounds().stopBackgroundMusic(SMMC_0);
    stopFadeOutMusicTrack();
    if (!isLoading) {
        currentMusicId_.clear();
        sounds().stopBackgroundMusic(SMMC_1);
        sounds().stopBackgroundMusic(SMMC_2);
    }
    currentCollageId_.clear();
    // Its fade has gone with the other actions.
    if (sMusicInfo* track = musicOn(currentMusicChannel_)) setMusicVolume(track->startVolume);

    // freeAllSounds would stop the ambient's sound but leave its id current, so the ambient is
    // ended first.
    stopAmbient();
    freeAllSounds();
    // cacheSpecSound returns at once for those still loaded, so only the missing ones are loaded.
    // While suspended they are queued.
    for (auto& [group, specials] : specialSounds_)
        for (auto& [id, info] : specials)
            if (info.alwaysCached) cacheSpecSound(group, id);
    setMutedByAd(false); // also what plays on
}

// To the background and back

void AudioManager::suspendManager() {
    // Set first, so that a sound started or resumed from now on is held as well.
    suspended_ = true;
    setAllPlayingSoundsPaused(true);
    sounds().suspendManager();
}

void AudioManager::resumeManager() {
    // Must be false before the rest: otherwise the queue would not be worked off and resumeSound
    // would pause the sounds again.
    suspended_ = false;
    sounds().resumeManager();
    if (!isCacheSuspendedSoundsQueueEmpty()) processCacheSuspendedSoundsQueue();
    setAllPlayingSoundsPaused(false);
}

// Speaks to the sound manager directly: suspended_ and the pause flags of the records don't
// change.
void AudioManager::pauseAllSounds() {
    sounds().setPausedBackgroundMusic(true, currentMusicChannel_);
    sounds().pauseAllSounds();
}

void AudioManager::resumeAllSounds() {
    sounds().setPausedBackgroundMusic(false, currentMusicChannel_);
    sounds().resumeAllSounds();
}

void AudioManager::addCacheSuspendedSoundToQueue(const sCacheSuspendedSoundInfo& info) {
    const std::lock_guard guard(queueMutex_);
    cacheSuspendedQueue_.push_back(info);
}

bool AudioManager::isCacheSuspendedSoundsQueueEmpty() {
    const std::lock_guard guard(queueMutex_);
    return cacheSuspendedQueue_.empty();
}

void AudioManager::processCacheSuspendedSoundsQueue() {
    // Lets only one run work at a time. A second call returns, and the first goes on taking
    // entries.
    if (queueProcessing_.exchange(true)) return;
    // If the game is suspended again or loading is stopped, the remaining entries stay queued for
    // a later call.
    while (!suspended_ && !game_->isLoadingStopped()) {
        sCacheSuspendedSoundInfo next;
        {
            // Held only while an entry is taken out. Caching happens after the release, because it
            // may queue the entry again and needs the mutex for that.
            const std::lock_guard guard(queueMutex_);
            if (cacheSuspendedQueue_.empty()) break;
            next = std::move(cacheSuspendedQueue_.front());
            cacheSuspendedQueue_.pop_front();
        }
        switch (next.kind) {
        case sCacheSuspendedSoundInfo::CASUAL_GROUP: cacheCasualSoundGroup(next.group); break;
        case sCacheSuspendedSoundInfo::SPECIAL_SOUND: cacheSpecSound(getSpecGroupEnumByStr(next.group), next.soundId); break;
        case sCacheSuspendedSoundInfo::AMBIENT: cacheAmbient(next.soundId); break;
        }
    }
    queueProcessing_ = false;
}

// Nothing that waits was loaded, so nothing is to be freed.
void AudioManager::forceStopCacheSuspendedSoundsQueueProcessing() {
    const std::lock_guard guard(queueMutex_);
    cacheSuspendedQueue_.clear();
}

// The player's settings

void AudioManager::loadLocalProgress() {
    // Without a saved value everything is on and at 100. The multipliers are applied once, after
    // all values are read.
    soundsEnabled_ = game_->loadDeviceValue("AM_SOUNDS_ENABLE", true).getBool();
    musicEnabled_ = game_->loadDeviceValue("AM_MUSIC_ENABLE", true).getBool();
    voiceActingEnabled_ = game_->loadDeviceValue("AM_VOICEOVERS_ENABLE", true).getBool();
    soundVolume_ = game_->loadDeviceValue("AM_SOUND_VOL", 100).getInt();
    ambientVolume_ = game_->loadDeviceValue("AM_AMBIENT_VOL", 100).getInt();
    musicVolume_ = game_->loadDeviceValue("AM_MUSIC_VOL", 100).getInt();
    voiceVolume_ = game_->loadDeviceValue("AM_VOICE_VOL", 100).getInt();
    applySoundsVolumeMultiplier();
    applyMusicVolumeMultiplier();
}

void AudioManager::setAMSoundsEnable(bool enabled) {
    if (soundsEnabled_ == enabled) return;
    soundsEnabled_ = enabled;
    applySoundsVolumeMultiplier();
    game_->saveDeviceValue("AM_SOUNDS_ENABLE", enabled);
}

void AudioManager::setMusicEnabled(bool enabled) {
    if (musicEnabled_ == enabled) return;
    musicEnabled_ = enabled;
    applyMusicVolumeMultiplier();
    game_->saveDeviceValue("AM_MUSIC_ENABLE", enabled);
}

void AudioManager::setVoiceActingEnabled(bool enabled) {
    if (voiceActingEnabled_ == enabled) return;
    voiceActingEnabled_ = enabled;
    // Lines that sound, wait for their delay or are held by the suspension end now. One that the
    // game has paused is left, and resumeCasualSound stops it later.
    if (!enabled) {
        // A copy: with the line may go what held its group.
        for (const auto& [group, casuals] : CasualGroups(cachedCasualGroups_))
            for (const auto& [id, info] : casuals)
                if (info.voiceActing && (!info.paused || info.pausedBySuspend)) stopCasualSound(group, id);
    }
    game_->saveDeviceValue("AM_VOICEOVERS_ENABLE", enabled);
}

void AudioManager::setGlobalSoundVolume(int sound, int ambient) {
    // A sound volume outside 0 to 100 leaves both settings untouched.
    if (!isVolume(sound)) return;
    ambientVolume_ = ambient;
    soundVolume_ = sound;
    applySoundsVolumeMultiplier();
    game_->saveDeviceValue("AM_SOUND_VOL", sound);
    game_->saveDeviceValue("AM_AMBIENT_VOL", ambient);
}

void AudioManager::setGlobalMusicVolume(int volume) {
    if (!isVolume(volume)) return;
    musicVolume_ = volume;
    applyMusicVolumeMultiplier();
    game_->saveDeviceValue("AM_MUSIC_VOL", volume);
}

void AudioManager::setGlobalVoiceVolume(int volume) {
    if (!isVolume(volume)) return;
    voiceVolume_ = volume;
    // A line being spoken isn't changed by this. The new volume counts from the next line on.
    applySoundsVolumeMultiplier();
    game_->saveDeviceValue("AM_VOICE_VOL", volume);
}

void AudioManager::sendSettingChangedMetric(const std::string& settingName, bool enabled) {
    // The section joins name and state: Music switched on gives Music|enabled.
    game_->reportSettingsChange({{"set_auto", ""},
                                {"screen", "GENERAL|Sound-And-Gameplay"},
                                {"section", settingName + "|" + (enabled ? "enabled" : "disabled")}});
}

void AudioManager::setMutedByAd(bool muted) {
    // Muting works through the multipliers, so the stored volumes stay and come back when it ends.
    adVideoMuted_ = muted;
    applyMusicVolumeMultiplier();
    applySoundsVolumeMultiplier();
}

// The setting counts twice: the sliders were tuned to that curve.
float AudioManager::getSoundsVolumeMultiplier() const {
    // A setting of 50 gives 0.25, so a sound of volume 80 is played at 20.
    return soundsEnabled_ && !adVideoMuted_ ? share(soundVolume_) * share(soundVolume_) : 0;
}
float AudioManager::getMusicVolumeMultiplier() const {
    return musicEnabled_ && !adVideoMuted_ ? share(musicVolume_) * share(musicVolume_) : 0;
}
// Counts once, unlike sounds and music: 50 gives 0.5.
float AudioManager::getAmbientVolumeMultiplier() const { return share(ambientVolume_); }
float AudioManager::getVolumeMultiplier(bool voiceActing) const {
    if (!voiceActing) return getSoundsVolumeMultiplier();
    // Voice lines follow their own switch and slider, not those of the sounds, and the setting
    // counts once.
    return voiceActingEnabled_ ? share(voiceVolume_) : 0;
}
