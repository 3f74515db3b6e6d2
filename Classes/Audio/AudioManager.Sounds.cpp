/*
 * Loads, plays and frees the short sounds: casual ones in groups that are cached whole, and
 * special ones cached singly. Public calls look up a record, and those for a sound that isn't
 * available do nothing. A start delay becomes an action, and the rest goes to a common layer that
 * works on any sSoundInfo. That layer shares files_, which holds for each path the records that
 * use it and the one that plays it. Only the playing record may pause, stop or change the file's
 * sound, and the file is unloaded when nobody needs it.
 */
#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/AudioProvider.h"
#include "Classes/Audio/DelaySound.h"
#include "corvel/audio/BSoundManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Random.h"

#include <limits>

namespace {

// Its sounds live in loadingSounds_, outside the cached and uncached groups. They are found
// without being cached first, load even while suspended, and are freed without asking the
// providers.
constexpr auto loadingGroup = "LOADING";
constexpr short voices = 1; // no sound sounds twice at once

BSoundManager& sounds() { return *BGameManager::getInstance()->getSoundManager(); }

// A zero or negative delay counts as none.
bool hasDelay(const sSoundInfo& info) { return info.delayBeforeStart > std::numeric_limits<float>::epsilon(); }

template <class Map> auto* find(Map& map, const auto& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// "CS2_P1" and "CS2_P1_A" belong to the page "P1", "CS2_P10" doesn't.
bool belongsToPage(const std::string& sound, const std::string& page) {
    const size_t at = sound.find(page);
    if (at == std::string::npos) return false;
    const size_t end = at + page.size();
    return end == sound.size() || sound[end] == '_';
}

} // namespace

// One sound

bool AudioManager::cacheSound(const sSoundInfo& info) {
    // A file that fails to load gets no user, so files_ gains no entry from it here.
    if (!sounds().loadSound(info.path, info.startVolume, info.looped, voices)) return false;
    // Users are kept by address, so a record must not be copied to another place while it is
    // listed here.
    files_[info.path].users.insert(&info);
    return true;
}

// Stops the sound only if this record plays it. If records A and B name the same path, freeing A
// leaves the file loaded for B, and freeing B then unloads it.
void AudioManager::freeSound(sSoundInfo& info) {
    stopSound(info);
    SoundFile& file = files_[info.path];
    file.users.erase(&info);
    if (!file.users.empty() || file.player) return;
    // Ends the life of the reference file, so only info.path is used after it.
    files_.erase(info.path);
    sounds().freeSound(info.path);
}

void AudioManager::playSound(sSoundInfo& info, bool voiceActing) {
    // What was done to it while its delay passed holds.
    const bool pausedMeanwhile = info.paused && !info.pausedBySuspend;
    // Casual voice lines take another multiplier than other sounds. With the settings at 50, a
    // volume of 80 becomes 20 for a sound and 40 for a line.
    const float volume = getVolumeMultiplier(voiceActing) * static_cast<float>(info.volume);
    sounds().playSound(info.path, info.looped, static_cast<int>(volume), voices);
    // Takes the file over from any other record with the same path, whose pause, stop and volume
    // calls no longer reach it.
    files_[info.path].player = &info;
    // The flags are cleared and then set anew below, after player is set, because pauseSound
    // reaches the file only for its player.
    info.paused = info.pausedBySuspend = false;
    if (pausedMeanwhile) pauseSound(info);
    else if (suspended_) pauseUntilReturn(info);
}

// A deliberate pause, which outlasts the return from the background. The flag is set even if the
// sound isn't playing yet, so that playSound finds it when a delay ends.
void AudioManager::pauseSound(sSoundInfo& info) {
    info.paused = true;
    info.pausedBySuspend = false;
    if (isPlayer(info)) sounds().pauseSound(info.path);
}

void AudioManager::resumeSound(sSoundInfo& info) {
    info.paused = info.pausedBySuspend = false;
    if (!isPlayer(info)) return;
    // A sound resumed in the background stays silent but is marked to go on at the return.
    if (suspended_) pauseUntilReturn(info);
    else sounds().resumeSound(info.path);
}

void AudioManager::pauseUntilReturn(sSoundInfo& info) {
    sounds().pauseSound(info.path);
    // Both flags together mean that the pause belongs to the suspension. setAllPlayingSoundsPaused
    // lifts just these.
    info.paused = info.pausedBySuspend = true;
}

// Volume and flags are reset even for a record that isn't playing. It stays a user of the file,
// which therefore remains loaded.
void AudioManager::stopSound(sSoundInfo& info) {
    info.volume = info.startVolume;
    info.paused = info.pausedBySuspend = false;
    if (!isPlayer(info)) return;
    sounds().stopSound(info.path);
    files_[info.path].player = nullptr;
}

void AudioManager::setSoundVolume(sSoundInfo& info, int volume, bool voiceActing) {
    // Kept even when the sound isn't playing: a fade or volume change during the delay is then
    // heard from the start.
    info.volume = volume;
    if (isPlayer(info)) sounds().setSoundOwnVolume(info.path, static_cast<int>(getVolumeMultiplier(voiceActing) * static_cast<float>(volume)));
}

// Compares addresses, since several records can share a path. A paused sound is still the player.
bool AudioManager::isPlayer(const sSoundInfo& info) const {
    const auto file = files_.find(info.path);
    return file != files_.end() && file->second.player == &info;
}

// Casual sounds

sCasualSoundInfo* AudioManager::findCasual(const std::string& group, const std::string& sound) {
    if (group == loadingGroup) return find(loadingSounds_, sound);
    auto* const casuals = find(cachedCasualGroups_, group);
    return casuals ? find(*casuals, sound) : nullptr;
}

bool AudioManager::isKept(const std::string& group) {
    bool kept = false;
    providers_.each([&](const AudioProvider& provider) { kept = kept || provider.isCasualGroupKeeped(group); });
    return kept;
}

// An unknown group and one already cached both end at the lookup, before anything is queued. While
// suspended, the group waits as one entry in the queue.
void AudioManager::cacheCasualSoundGroup(const std::string& group) {
    if (group == loadingGroup) {
        for (const auto& [id, info] : loadingSounds_) cacheSound(info);
        return;
    }
    const auto found = uncachedCasualGroups_.find(group);
    if (found == uncachedCasualGroups_.end()) return;
    if (suspended_) return addCacheSuspendedSoundToQueue({group, "", sCacheSuspendedSoundInfo::CASUAL_GROUP});
    for (const auto& [id, info] : found->second) cacheSound(info);
    // extract moves the node itself, so the records keep their addresses, to which files_ points.
    // Copying the group would leave those pointers behind. Freeing moves it back the same way.
    cachedCasualGroups_.insert(uncachedCasualGroups_.extract(found));
}

void AudioManager::freeCasualSoundGroup(const std::string& group) {
    if (group == loadingGroup) {
        for (auto& [id, info] : loadingSounds_) {
            // A delay or fade still waiting would otherwise go on for a sound that is no longer
            // loaded.
            dropActionsOf(group, id);
            freeSound(info);
        }
        return;
    }
    const auto found = cachedCasualGroups_.find(group);
    if (found == cachedCasualGroups_.end() || isKept(group)) return;
    for (auto& [id, info] : found->second) {
        dropActionsOf(group, id);
        freeSound(info);
    }
    uncachedCasualGroups_.insert(cachedCasualGroups_.extract(found));
}

// For the loading group it tells only that the sound is configured, not that it is loaded.
bool AudioManager::isCasualSoundCached(const std::string& group, const std::string& sound) { return findCasual(group, sound); }

bool AudioManager::isSoundVoiceActing(const std::string& group, const std::string& sound) {
    const sCasualSoundInfo* const info = findCasual(group, sound);
    return info && info->voiceActing;
}

void AudioManager::playCasualSound(const std::string& group, const std::string& sound) {
    sCasualSoundInfo* const info = findCasual(group, sound);
    if (!info || (info->voiceActing && !voiceActingEnabled_)) return;
    // Clears an older pause, so that playSound sees only one made while the delay passes.
    info->paused = false;
    info->volume = info->startVolume;
    dropFadesOf(group, sound);
    if (hasDelay(*info)) return runCasualSoundAction(group, sound, DelaySound::create(info->delayBeforeStart).get());
    playCasualSoundWithoutDelay(group, sound);
}

void AudioManager::playCasualSoundWithoutDelay(const std::string& group, const std::string& sound) {
    sCasualSoundInfo* const info = findCasual(group, sound);
    // Asked again because the group may have been freed, or voice acting switched off, since the
    // delay began.
    if (info && (!info->voiceActing || voiceActingEnabled_)) playSound(*info, info->voiceActing);
}

void AudioManager::pauseCasualSound(const std::string& group, const std::string& sound) {
    if (sCasualSoundInfo* info = findCasual(group, sound)) pauseSound(*info);
}

void AudioManager::resumeCasualSound(const std::string& group, const std::string& sound) {
    sCasualSoundInfo* const info = findCasual(group, sound);
    if (!info) return;
    // Voice acting may have been switched off while the line was paused. It is then ended instead
    // of resumed.
    if (info->voiceActing && !voiceActingEnabled_) return stopCasualSound(group, sound);
    resumeSound(*info);
}

void AudioManager::stopCasualSound(const std::string& group, const std::string& sound) {
    sCasualSoundInfo* const info = findCasual(group, sound);
    if (!info) return;
    // Takes a waiting delay as well as the fades, so a sound that hasn't begun yet doesn't start
    // later.
    dropActionsOf(group, sound);
    stopSound(*info);
}

void AudioManager::setCasualSoundVolume(const std::string& group, const std::string& sound, int volume) {
    if (sCasualSoundInfo* info = findCasual(group, sound)) setSoundVolume(*info, volume, info->voiceActing);
}

int AudioManager::getCasualSoundVolume(const std::string& group, const std::string& sound) {
    const sCasualSoundInfo* const info = findCasual(group, sound);
    return info ? info->volume : 0;
}

// The sound must be available at this moment. A new fade replaces the earlier ones on it, while a
// delay stays and can run beside it.
void AudioManager::runCasualSoundAction(const std::string& group, const std::string& sound, AudioAction* action) {
    if (!action || isListed(action) || !findCasual(group, sound)) return;
    if (dynamic_cast<FadeSoundTo*>(action)) dropFadesOf(group, sound);
    start(action);
    action->runWithSound(group, sound);
}

float AudioManager::getCasualSoundDuration(const std::string& group, const std::string& sound) {
    // Both maps are searched, so a duration can be had before the group is cached. The loading
    // group is in neither and gives 0.
    for (CasualGroups* groups : {&uncachedCasualGroups_, &cachedCasualGroups_}) {
        auto* const casuals = find(*groups, group);
        const sCasualSoundInfo* const info = casuals ? find(*casuals, sound) : nullptr;
        if (info) return sounds().getSoundInfo(info->path).at("Duration").getFloat();
    }
    return 0;
}

// Adds up the voice lines of one page. With CS2_P1 of 3 seconds and CS2_P1_A of 2, page P1 gives
// 5, and CS2_P10 doesn't count. A group that isn't cached gives 0.
float AudioManager::getCasualSoundGroupDurationForCSPage(const std::string& group, const std::string& page) {
    const auto* const casuals = find(cachedCasualGroups_, group);
    if (page.empty() || !casuals) return 0;
    float duration = 0;
    for (const auto& [id, info] : *casuals)
        if (info.voiceActing && belongsToPage(id, page)) duration += getCasualSoundDuration(group, id);
    return duration;
}

// Special sounds

// "ITEM", of which any variant will do, or "ITEM|VARIANT".
sSpecialSoundInfo* AudioManager::findVariant(const std::string& sound) {
    const size_t separator = sound.find('|');
    const std::string item = sound.substr(0, separator);
    // If the item, or the variant asked for, isn't in the first group, the second is tried.
    for (const eMemHoSpecSoundsGroup group : {MSG_SINGLE, MSG_MULTIPLE}) {
        auto* const items = find(memHoSpecialSounds_, group);
        Variants* const variants = items ? find(*items, item) : nullptr;
        if (!variants || variants->empty()) continue;
        // Without a variant the choice is random on every call, with indices from 0 to the size
        // less one: three variants give 0 to 2.
        const auto variant = separator == std::string::npos
                                 ? std::next(variants->begin(), engine::randomInt(0, static_cast<int>(variants->size()) - 1))
                                 : variants->find(sound.substr(separator + 1));
        if (variant == variants->end()) continue;
        // Notes the chosen variant in the record, where getMemHoPickUpSound reads it.
        variant->second.id = variant->first;
        return &variant->second;
    }
    return nullptr;
}

// Finds a record whether or not it is loaded. Caching and freeing start here, playing goes through
// findSpecial.
sSpecialSoundInfo* AudioManager::findConfigured(eSpecSoundsGroup group, const std::string& sound) {
    if (group == SSG_HO_MEM_ITEMS) return findVariant(sound);
    auto* const specials = find(specialSounds_, group);
    return specials ? find(*specials, sound) : nullptr;
}

sSpecialSoundInfo* AudioManager::findSpecial(eSpecSoundsGroup group, const std::string& sound) {
    sSpecialSoundInfo* const info = findConfigured(group, sound);
    // The memories' items can be played without having been cached.
    return info && (info->cached || info->alwaysCached || group == SSG_HO_MEM_ITEMS) ? info : nullptr;
}

// Fixes the random choice: KEY with variants A and B gives KEY|A or KEY|B. Later calls with the
// full name reach the same variant, while the bare name would choose again. An unknown item comes
// back unchanged.
std::string AudioManager::getMemHoPickUpSound(const std::string& item) {
    const sSpecialSoundInfo* const info = findVariant(item);
    return info ? item.substr(0, item.find('|')) + "|" + info->id : item;
}

bool AudioManager::isSpecSoundAlwaysCached(eSpecSoundsGroup group, const std::string& sound) {
    const sSpecialSoundInfo* const info = findConfigured(group, sound);
    return info && info->alwaysCached;
}

bool AudioManager::isKept(eSpecSoundsGroup group, const std::string& sound) {
    bool kept = false;
    providers_.each([&](const AudioProvider& provider) { kept = kept || provider.isSpecSoundsKeeped(group, sound); });
    return kept;
}

void AudioManager::cacheSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    sSpecialSoundInfo* const info = findConfigured(group, sound);
    if (!info || info->cached) return;
    // The queue holds the group as text, and processCacheSuspendedSoundsQueue turns it back into
    // the enum value.
    if (suspended_) return addCacheSuspendedSoundToQueue({specSoundsGroupName(group), sound, sCacheSuspendedSoundInfo::SPECIAL_SOUND});
    // A failed load leaves the flag false, so a later call tries again.
    info->cached = cacheSound(*info);
}

void AudioManager::freeSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    if (group == SSG_HO_MEM_ITEMS && sound.find('|') == std::string::npos) return; // which variant?
    sSpecialSoundInfo* const info = findConfigured(group, sound);
    // Sounds that are always cached stay loaded, and so do those that a provider still keeps.
    if (!info || !info->cached || info->alwaysCached || isKept(group, sound)) return;
    dropActionsOf(group, sound);
    freeSound(*info);
    info->cached = false;
}

void AudioManager::playSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    sSpecialSoundInfo* const info = findSpecial(group, sound);
    if (!info) return;
    // As with casual sounds, pause and volume are reset before the delay, so that changes made
    // during it count when the sound starts.
    info->paused = false;
    info->volume = info->startVolume;
    dropFadesOf(group, sound);
    if (hasDelay(*info)) return runSpecSoundAction(group, sound, DelaySound::create(info->delayBeforeStart).get());
    playSound(*info, false);
}

void AudioManager::playSpecSoundWithoutDelay(eSpecSoundsGroup group, const std::string& sound) {
    if (sSpecialSoundInfo* info = findSpecial(group, sound)) playSound(*info, false);
}

void AudioManager::pauseSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    if (sSpecialSoundInfo* info = findSpecial(group, sound)) pauseSound(*info);
}

void AudioManager::resumeSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    if (sSpecialSoundInfo* info = findSpecial(group, sound)) resumeSound(*info);
}

void AudioManager::stopSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    sSpecialSoundInfo* const info = findSpecial(group, sound);
    if (!info) return;
    dropActionsOf(group, sound);
    stopSound(*info);
}

bool AudioManager::isSpecSoundPlaying(eSpecSoundsGroup group, const std::string& sound) {
    const sSpecialSoundInfo* const info = findSpecial(group, sound);
    // Another record may be playing the same path, so the sound manager's answer counts only if
    // this one is the player.
    return info && isPlayer(*info) && sounds().isSoundPlaying(info->path);
}

void AudioManager::setSpecSoundVolume(eSpecSoundsGroup group, const std::string& sound, int volume) {
    if (sSpecialSoundInfo* info = findSpecial(group, sound)) setSoundVolume(*info, volume, false);
}

int AudioManager::getSpesSoundVolume(eSpecSoundsGroup group, const std::string& sound) {
    const sSpecialSoundInfo* const info = findSpecial(group, sound);
    return info ? info->volume : 0;
}

void AudioManager::runSpecSoundAction(eSpecSoundsGroup group, const std::string& sound, AudioAction* action) {
    if (!action || isListed(action) || !findSpecial(group, sound)) return;
    if (dynamic_cast<FadeSoundTo*>(action)) dropFadesOf(group, sound);
    start(action);
    action->runWithSound(group, sound);
}

// All of them

// What the game itself has paused stays so on return.
void AudioManager::setAllPlayingSoundsPaused(bool paused) {
    // Neither branch adds to files_ or removes from it, so the walk stays valid. For the way back
    // suspended_ must already be false, or resumeSound would pause the sounds again.
    for (const auto& [path, file] : files_) {
        if (!file.player) continue;
        if (paused && !file.player->paused) pauseUntilReturn(*file.player);
        if (!paused && file.player->pausedBySuspend) resumeSound(*file.player);
    }
}

// Neither asks the providers nor drops actions: resetAudioManagerState has seen to both before.
// The loading sounds and the memories' items are left alone.
void AudioManager::freeAllSounds() {
    for (const std::string& id : cachedAmbientIds_) freeSound(ambients_[id]);
    cachedAmbientIds_.clear();
    for (auto& [group, casuals] : cachedCasualGroups_)
        for (auto& [id, info] : casuals) freeSound(info);
    // Moves the nodes as extract does, so the records stay where they are.
    uncachedCasualGroups_.merge(cachedCasualGroups_);
    for (auto& [group, specials] : specialSounds_) {
        for (auto& [id, info] : specials) {
            if (!info.cached || info.alwaysCached) continue;
            freeSound(info);
            info.cached = false;
        }
    }
}

// Lines that are being spoken keep their volume.
void AudioManager::applySoundsVolumeMultiplier() {
    applyAmbientVolumeMultiplier();
    // Setting a volume to its present value sends it through the new multiplier, and only the
    // record that plays its file is heard to change.
    for (auto& [group, casuals] : cachedCasualGroups_)
        for (auto& [id, info] : casuals)
            if (!info.voiceActing || info.paused) setSoundVolume(info, info.volume, info.voiceActing);
    for (auto& [group, specials] : specialSounds_)
        for (auto& [id, info] : specials)
            if (info.cached) setSoundVolume(info, info.volume, false);
}
