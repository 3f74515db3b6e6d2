/*
 * Stands between one owner and the shared audio manager. It lists the casual groups, special
 * sounds and ambients the owner has loaded, with the state last asked for of each sound, and
 * passes a sound's call on only where that list allows it. A casual group has to be cached before
 * its sounds play; a special sound has to be cached too, unless the manager always has it. Volumes
 * and actions also need a sound that isn't stopped. Music and the playing of ambients go to the
 * manager unrecorded. Without a manager nothing is passed on.
 */
#include "Classes/Audio/AudioProvider.h"

#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/Audio/IAudioManager.h"

#include <utility>

namespace {

// Both actions that fade the ambient out and stop it. They are the manager's: who asked for them may be gone by then.
constexpr auto ambientStop = "AMBIENT_STOP_SCHEDULE_ONCE";

// A timer without a sound of its own. It asks for the manager when it ends instead of holding a
// pointer to the provider that started it.
struct AmbientStop : AudioAction {
    void onActionFinish() override { getAudioManager()->stopAmbient(); }
};

// Looks up with find(), so that a question never adds an entry. A group that isn't kept, a sound
// not yet touched and a stopped sound all give SS_STOPPED.
template <class Group> AudioProvider::eSoundState stateOf(const auto& groups, const Group& group, const std::string& sound) {
    const auto sounds = groups.find(group);
    if (sounds == groups.end()) return AudioProvider::SS_STOPPED;
    const auto state = sounds->second.find(sound);
    return state == sounds->second.end() ? AudioProvider::SS_STOPPED : state->second;
}

} // namespace

AudioProvider::AudioProvider(IAudioManager* manager) : audioManager_(manager) {
    if (audioManager_) audioManager_->addAudioProvider(this);
}

// Frees while the manager is still known, then leaves its list of providers. If the manager went
// first, notifyAudioManagerDestructed() has cleared the pointer and both steps do nothing.
AudioProvider::~AudioProvider() {
    freeAllSounds();
    if (audioManager_) audioManager_->delAudioProvider(this);
}

// Casual sounds

void AudioProvider::cacheCasualSoundGroup(const std::string& group) {
    // Caching isn't counted: a second call finds the entry and stops here, and a single free
    // undoes both. The manager is tested first, so a mute provider records no group.
    if (!audioManager_ || !keptCasualGroups_.try_emplace(group).second) return;
    audioManager_->cacheCasualSoundGroup(group);
}

void AudioProvider::freeCasualSoundGroup(const std::string& group) {
    // The entry goes before the manager is told, so isCasualGroupKeeped() already answers false
    // during its call. As erase() destroys the key, the caller's string must not be that key
    // itself.
    if (!audioManager_ || !keptCasualGroups_.erase(group)) return;
    audioManager_->freeCasualSoundGroup(group);
}

AudioProvider::eSoundState AudioProvider::getCasualSoundState(const std::string& group, const std::string& sound) const {
    return stateOf(keptCasualGroups_, group, sound);
}

// Only a group that this provider has cached lets its sounds through, even if another provider has
// it loaded. The first touch of a sound adds its entry. The state is recorded even when the
// manager is gone, but the answer is then false, so callers may use the pointer unchecked after
// true.
bool AudioProvider::enter(const std::string& group, const std::string& sound, eSoundState state) {
    const auto sounds = keptCasualGroups_.find(group);
    if (sounds == keptCasualGroups_.end()) return false;
    sounds->second[sound] = state;
    return audioManager_;
}

// SS_PLAYING means that playing was asked for; nothing in this class sets it back when a sound
// ends by itself.
void AudioProvider::playCasualSound(const std::string& group, const std::string& sound) {
    if (enter(group, sound, SS_PLAYING)) audioManager_->playCasualSound(group, sound);
}
void AudioProvider::pauseCasualSound(const std::string& group, const std::string& sound) {
    if (enter(group, sound, SS_PAUSED)) audioManager_->pauseCasualSound(group, sound);
}
void AudioProvider::resumeCasualSound(const std::string& group, const std::string& sound) {
    if (enter(group, sound, SS_PLAYING)) audioManager_->resumeCasualSound(group, sound);
}
void AudioProvider::stopCasualSound(const std::string& group, const std::string& sound) {
    if (enter(group, sound, SS_STOPPED)) audioManager_->stopCasualSound(group, sound);
}

// SS_STOPPED also covers sounds never played and groups not kept, so this one test keeps all of
// them out. A paused sound passes.
void AudioProvider::setCasualSoundVolume(const std::string& group, const std::string& sound, int volume) {
    if (audioManager_ && getCasualSoundState(group, sound) != SS_STOPPED) audioManager_->setCasualSoundVolume(group, sound, volume);
}
// An action for a stopped sound is dropped here and never reaches the manager, so don't wait for
// its end.
void AudioProvider::runCasualSoundAction(const std::string& group, const std::string& sound, AudioAction* action) {
    if (audioManager_ && getCasualSoundState(group, sound) != SS_STOPPED) audioManager_->runCasualSoundAction(group, sound, action);
}

// A group that was only cached has no sounds listed yet, so nothing plays. With a playing, b
// paused and c stopped, this call plays all three, the pause below takes only a, the resume only
// b, and the stop all three.
void AudioProvider::playCasualGroupSounds(const std::string& group) {
    for (const auto& [sound, state] : soundsOf(group)) playCasualSound(group, sound);
}
void AudioProvider::pauseCasualGroupSounds(const std::string& group) {
    for (const auto& [sound, state] : soundsOf(group))
        if (state == SS_PLAYING) pauseCasualSound(group, sound);
}
void AudioProvider::resumeCasualGroupSounds(const std::string& group) {
    for (const auto& [sound, state] : soundsOf(group))
        if (state == SS_PAUSED) resumeCasualSound(group, sound);
}
void AudioProvider::stopCasualGroupSounds(const std::string& group) {
    for (const auto& [sound, state] : soundsOf(group)) stopCasualSound(group, sound);
}

// Hands out a copy, so the loops above stay valid even if a call into the manager leads to the
// group being reset here.
AudioProvider::Sounds AudioProvider::soundsOf(const std::string& group) const {
    const auto sounds = keptCasualGroups_.find(group);
    return sounds == keptCasualGroups_.end() ? Sounds() : sounds->second;
}

bool AudioProvider::isCasualSoundCached(const std::string& group, const std::string& sound) const {
    return audioManager_ && audioManager_->isCasualSoundCached(group, sound);
}
bool AudioProvider::isSoundVoiceActing(const std::string& group, const std::string& sound) const {
    return audioManager_ && audioManager_->isSoundVoiceActing(group, sound);
}
float AudioProvider::getCasualSoundDuration(const std::string& group, const std::string& sound) const {
    return audioManager_ ? audioManager_->getCasualSoundDuration(group, sound) : 0;
}
float AudioProvider::getCasualSoundGroupDurationForCSPage(const std::string& group, const std::string& page) const {
    return audioManager_ ? audioManager_->getCasualSoundGroupDurationForCSPage(group, page) : 0;
}

// Special sounds

void AudioProvider::cacheSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    // Always cached sounds get an entry too; only the loading is left out for them. If playing one
    // has already made the entry, this returns early.
    if (!audioManager_ || !keptSpecialSounds_[group].try_emplace(sound, SS_STOPPED).second) return;
    if (!audioManager_->isSpecSoundAlwaysCached(group, sound)) audioManager_->cacheSpecSound(group, sound);
}

// Only a sound with an entry here is given back. A group left without sounds loses its map as
// well. The name is used again after the erase, so it must not refer to the key in the map.
void AudioProvider::freeSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    const auto sounds = keptSpecialSounds_.find(group);
    if (!audioManager_ || sounds == keptSpecialSounds_.end() || !sounds->second.erase(sound)) return;
    if (sounds->second.empty()) keptSpecialSounds_.erase(sounds);
    if (!audioManager_->isSpecSoundAlwaysCached(group, sound)) audioManager_->freeSpecSound(group, sound);
}

// Unlike casual sounds, a special sound may count as cached without any call to cacheSpecSound().
bool AudioProvider::isSpecSoundCached(eSpecSoundsGroup group, const std::string& sound) const {
    return isSpecSoundsKeeped(group, sound) || (audioManager_ && audioManager_->isSpecSoundAlwaysCached(group, sound));
}

bool AudioProvider::isSpecSoundsKeeped(eSpecSoundsGroup group, const std::string& sound) const {
    const auto sounds = keptSpecialSounds_.find(group);
    return sounds != keptSpecialSounds_.end() && sounds->second.contains(sound);
}

AudioProvider::eSoundState AudioProvider::getSpecSoundState(eSpecSoundsGroup group, const std::string& sound) const {
    return stateOf(keptSpecialSounds_, group, sound);
}

// An always cached sound gets its entry here on first use, which is how pauseAllSounds() and the
// like come to find it.
bool AudioProvider::enter(eSpecSoundsGroup group, const std::string& sound, eSoundState state) {
    if (!isSpecSoundCached(group, sound)) return false;
    keptSpecialSounds_[group][sound] = state;
    return audioManager_;
}

void AudioProvider::playSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    if (enter(group, sound, SS_PLAYING)) audioManager_->playSpecSound(group, sound);
}
void AudioProvider::pauseSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    if (enter(group, sound, SS_PAUSED)) audioManager_->pauseSpecSound(group, sound);
}
void AudioProvider::resumeSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    if (enter(group, sound, SS_PLAYING)) audioManager_->resumeSpecSound(group, sound);
}
void AudioProvider::stopSpecSound(eSpecSoundsGroup group, const std::string& sound) {
    if (enter(group, sound, SS_STOPPED)) audioManager_->stopSpecSound(group, sound);
}

// Asks the manager, because the state recorded here tells only what was last requested.
bool AudioProvider::isSpecSoundAlreadyPlaying(eSpecSoundsGroup group, const std::string& sound) const {
    return audioManager_ && isSpecSoundCached(group, sound) && audioManager_->isSpecSoundPlaying(group, sound);
}
void AudioProvider::setSpecSoundVolume(eSpecSoundsGroup group, const std::string& sound, int volume) {
    if (audioManager_ && getSpecSoundState(group, sound) != SS_STOPPED) audioManager_->setSpecSoundVolume(group, sound, volume);
}
void AudioProvider::runSpecSoundAction(eSpecSoundsGroup group, const std::string& sound, AudioAction* action) {
    if (audioManager_ && getSpecSoundState(group, sound) != SS_STOPPED) audioManager_->runSpecSoundAction(group, sound, action);
}

// Ambients

void AudioProvider::cacheAmbient(const std::string& ambient) {
    if (!audioManager_ || isAmbientCached(ambient)) return;
    audioManager_->cacheAmbient(ambient);
    keptAmbientIds_.insert(ambient);
}

// The entry goes whatever the manager answers, whereas freeUnusedAmbients() keeps those it
// declines to free.
void AudioProvider::freeAmbient(const std::string& ambient) {
    if (audioManager_ && keptAmbientIds_.erase(ambient)) audioManager_->freeAmbient(ambient);
}

void AudioProvider::freeUnusedAmbients() {
    if (!audioManager_) return;
    freeingAmbients_ = true; // so that the manager doesn't count this provider among those that keep them
    // The ids are still in the set while the manager is asked, hence the flag, which makes
    // isAmbientKeeped() answer false. With a and b kept, and true for a but false for b, only b
    // remains. Nothing called from here may change the set.
    std::erase_if(keptAmbientIds_, [this](const std::string& ambient) { return audioManager_->freeAmbient(ambient); });
    freeingAmbients_ = false;
}

void AudioProvider::playAmbient(const std::string& ambient) {
    if (!audioManager_) return;
    // A pending fade-stop would otherwise hit the new ambient: asked for with 2 seconds and
    // followed by this call after 1, it would silence the new one a second later. The name is
    // common to all providers, so it doesn't matter who asked for the fade.
    audioManager_->stopAudioActionByName(ambientStop);
    audioManager_->playAmbient(ambient);
}
// There is one ambient for the whole game, so this and the calls below act on it whoever started
// it, without looking at keptAmbientIds_.
void AudioProvider::stopAmbient() {
    if (audioManager_) audioManager_->stopAmbient();
}
void AudioProvider::pauseAmbient() {
    if (audioManager_) audioManager_->pauseAmbient();
}
void AudioProvider::resumeAmbient() {
    if (audioManager_) audioManager_->resumeAmbient();
}
void AudioProvider::setAmbientVolume(int volume) {
    if (audioManager_) audioManager_->setAmbientVolume(volume);
}
int AudioProvider::getAmbientVolume() const { return audioManager_ ? audioManager_->getAmbientVolume() : 0; }
int AudioProvider::getAmbientStartVolume() const { return audioManager_ ? audioManager_->getAmbientStartVolume() : 0; }
std::string AudioProvider::getCurrentAmbient() const { return audioManager_ ? audioManager_->getCurrentAmbient() : ""; }
float AudioProvider::getAmbientFadeInDuration() const { return audioManager_ ? audioManager_->getAmbientFadeInDuration() : 0; }
float AudioProvider::getAmbientFadeOutDuration() const { return audioManager_ ? audioManager_->getAmbientFadeOutDuration() : 0; }
void AudioProvider::runAmbientAction(AudioAction* action) {
    if (audioManager_) audioManager_->runAmbientAction(action);
}

void AudioProvider::runAmbientFadeStop(float duration) {
    if (!audioManager_) return;
    // Drops an earlier pair first. If 2 seconds were asked for and a second later 3 more, the old
    // timer would stop the ambient at 2, in the middle of a fade that lasts until 4.
    audioManager_->stopAudioActionByName(ambientStop);
    const auto fade = FadeSoundTo::create(duration, 0, FadeSoundTo::LINEAR);
    fade->setName(ambientStop);
    audioManager_->runAmbientAction(fade.get());
    // The fade only brings the volume to 0; this timer of the same length does the stopping. Both
    // bear one name, so one call cancels them together.
    const auto stop = engine::RefPtr<AmbientStop>::adopt(new AmbientStop);
    stop->setDuration(duration);
    stop->setName(ambientStop);
    audioManager_->runEmptyAction(stop.get());
}

// Music and actions

void AudioProvider::playMusic(const std::string& music, bool looped) {
    // Music and collages leave no entry here, so pauseAllSounds(), freeAllSounds() and the
    // destructor don't touch them.
    if (audioManager_) audioManager_->playMusic(music, looped);
}
void AudioProvider::stopMusic(float fadeOut) {
    if (audioManager_) audioManager_->stopMusic(fadeOut);
}
void AudioProvider::setMusicVolume(int volume) {
    if (audioManager_) audioManager_->setMusicVolume(volume);
}
int AudioProvider::getMusicVolume() const { return audioManager_ ? audioManager_->getMusicVolume() : 0; }
void AudioProvider::runMusicAction(AudioAction* action) {
    if (audioManager_) audioManager_->runMusicAction(action);
}
void AudioProvider::runMusicCollage(const std::string& collage) {
    if (audioManager_) audioManager_->runMusicCollage(collage);
}
void AudioProvider::stopCurrentlyPlayingMusicCollage() {
    if (audioManager_) audioManager_->stopCurrentlyPlayingMusicCollage();
}
void AudioProvider::runLoadingScreenCollage(const std::string& collage) {
    if (audioManager_) audioManager_->runLoadingScreenCollage(collage);
}
void AudioProvider::stopLoadingScreenCollage() {
    if (audioManager_) audioManager_->stopLoadingScreenCollage();
}
// The manager gets the name alone, not who asks, so owners need distinct names for actions that
// mustn't be stopped by others.
void AudioProvider::stopAudioActionByName(const std::string& name) {
    if (audioManager_) audioManager_->stopAudioActionByName(name);
}
void AudioProvider::runEmptyAction(AudioAction* action) {
    if (audioManager_) audioManager_->runEmptyAction(action);
}

// Everything at once

void AudioProvider::forEachSound(CasualCall casual, SpecialCall special) {
    // Walks copies, since the calls write to the maps or may empty them. Going through the
    // provider's own methods keeps the recorded states in step.
    for (const auto& [group, sounds] : std::map(keptCasualGroups_))
        for (const auto& [sound, state] : sounds) (this->*casual)(group, sound);
    for (const auto& [group, sounds] : std::map(keptSpecialSounds_))
        for (const auto& [sound, state] : sounds) (this->*special)(group, sound);
}

void AudioProvider::pauseAllSounds() { forEachSound(&AudioProvider::pauseCasualSound, &AudioProvider::pauseSpecSound); }
void AudioProvider::resumeAllSounds() { forEachSound(&AudioProvider::resumeCasualSound, &AudioProvider::resumeSpecSound); }
void AudioProvider::stopAllSounds() { forEachSound(&AudioProvider::stopCasualSound, &AudioProvider::stopSpecSound); }

void AudioProvider::freeAllSounds() {
    // Needed for the loop below to end: without a manager freeCasualSoundGroup() returns before
    // erasing anything. The loop copies the name because the key it comes from is destroyed on the
    // way.
    if (!audioManager_) return;
    while (!keptCasualGroups_.empty()) freeCasualSoundGroup(std::string(keptCasualGroups_.begin()->first));
    // The copy keeps both the iteration and the names valid while freeSpecSound() erases sounds
    // and emptied groups.
    for (const auto& [group, sounds] : std::map(keptSpecialSounds_))
        for (const auto& [sound, state] : sounds) freeSpecSound(group, sound);
    freeUnusedAmbients();
}

// Tells the manager nothing, so these sounds aren't freed a second time later. Casual groups have
// to be cached again before they play.
void AudioProvider::resetAllSounds() {
    keptCasualGroups_.clear();
    keptSpecialSounds_.clear();
}
