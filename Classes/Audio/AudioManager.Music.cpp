/*
 * Plays one ambient and one piece of music at a time, and drives the list of actions behind fades,
 * delays and collages. The ids of the current ambient, music and collages are the shared state,
 * and the functions look records up by them. A play call ends what went before, sets the new id,
 * starts the sound and lists a fade if one is needed. update then moves each listed action and
 * hands the finished ones to finish, which clears ids and tells the providers. Volumes are stored
 * unscaled, and the player's settings are multiplied in only when a value goes to the sound
 * manager.
 */
#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/AudioProvider.h"
#include "Classes/Audio/MusicCollages.h"
#include "corvel/audio/BSoundManager.h"
#include "corvel/game/BGameManager.h"

#include <algorithm>
#include <limits>

using engine::RefPtr;

namespace {

// The name marks the fade of the outgoing piece, so that stopFadeOutMusicTrack can drop it and
// finish can stop its channel.
constexpr auto fadeOutAction = "MUSIC_FADE_OUT";

BSoundManager& sounds() { return *BGameManager::getInstance()->getSoundManager(); }

// Zero, negative and vanishingly small durations count as instant, so no fade is made for them.
bool takesTime(float seconds) { return seconds > std::numeric_limits<float>::epsilon(); }

// Gives a pointer to the record inside the map, not a copy, so changes made through it last. An
// unknown id gives null.
template <class Map> auto* find(Map& map, const std::string& id) {
    const auto found = map.find(id);
    return found == map.end() ? nullptr : &found->second;
}

} // namespace

// The ambient

sSoundInfo* AudioManager::currentAmbient() { return find(ambients_, currentAmbientId_); }

// A failed load leaves the id out of cachedAmbientIds_, so a later call tries again. While
// suspended, the request waits in the queue and comes back through here on return.
void AudioManager::cacheAmbient(const std::string& ambient) {
    const sSoundInfo* const info = find(ambients_, ambient);
    if (!info || cachedAmbientIds_.contains(ambient)) return;
    if (suspended_) return addCacheSuspendedSoundToQueue({"", ambient, sCacheSuspendedSoundInfo::AMBIENT});
    if (cacheSound(*info)) cachedAmbientIds_.insert(ambient);
}

// False means only that the ambient is the current one. An ambient that a provider keeps, or that
// was not cached, also gives true, though nothing is freed.
bool AudioManager::freeAmbient(const std::string& ambient) {
    if (ambient == currentAmbientId_) return false;
    bool kept = false;
    providers_.each([&](const AudioProvider& provider) { kept = kept || provider.isAmbientKeeped(ambient); });
    // The order matters: for a kept ambient erase isn't reached, so its id stays in the set. erase
    // gives 0 for an id that wasn't there.
    if (kept || !cachedAmbientIds_.erase(ambient)) return true;
    dropActions([&](const AudioAction& action) { return action.isTargetSoundAmbient() && action.getAmbientID() == ambient; });
    freeSound(ambients_[ambient]);
    return true;
}

// Asking for the current ambient doesn't restart it: its fades end and its volume returns to the
// start value. An unknown id still stops the old ambient and leaves none current.
void AudioManager::playAmbient(const std::string& ambient) {
    if (ambient == currentAmbientId_) {
        const sSoundInfo* const info = currentAmbient();
        if (!info) return;
        dropFadesOfAmbient();
        return setAmbientVolume(info->startVolume);
    }
    stopAmbient();
    if (!ambients_.contains(ambient)) return;
    currentAmbientId_ = ambient;
    resumeAmbient();
}

void AudioManager::stopAmbient() {
    // The id is cleared afterwards because pauseAmbient finds the sound and its actions by it.
    pauseAmbient();
    currentAmbientId_.clear();
}

// It begins anew when it is resumed.
void AudioManager::pauseAmbient() {
    // A real stop, after which isPlayer is false. resumeAmbient relies on that to start the sound
    // again.
    if (sSoundInfo* info = currentAmbient()) stopSound(*info);
    dropActions([&](const AudioAction& action) { return action.isTargetSoundAmbient() && action.getAmbientID() == currentAmbientId_; });
}

// One that plays is the next room's: it has begun under the title card.
void AudioManager::resumeAmbient() {
    sSoundInfo* info = currentAmbient();
    if (!info || isPlayer(*info)) return;
    dropFadesOfAmbient();
    info->volume = info->startVolume;
    playSound(*info, false);
    // playSound has used the multiplier of plain sounds, so the ambient's own is set over it. A
    // start volume of 80 with the ambient setting at 50 gives 40.
    applyAmbientVolumeMultiplier();
}

void AudioManager::setAmbientVolume(int volume) {
    sSoundInfo* const info = currentAmbient();
    if (!info) return;
    // Stored before scaling, so getAmbientVolume returns what was set and a changed setting can be
    // applied again without loss.
    info->volume = volume;
    applyAmbientVolumeMultiplier();
}

void AudioManager::applyAmbientVolumeMultiplier() {
    if (const sSoundInfo* info = currentAmbient())
        sounds().setSoundOwnVolume(info->path, static_cast<int>(getAmbientVolumeMultiplier() * static_cast<float>(info->volume)));
}

int AudioManager::getAmbientVolume() { return currentAmbient() ? currentAmbient()->volume : 0; }
int AudioManager::getAmbientStartVolume() { return currentAmbient() ? currentAmbient()->startVolume : 0; }
float AudioManager::getAmbientFadeInDuration() { return currentAmbient() ? currentAmbient()->fadeInDuration : 0; }
float AudioManager::getAmbientFadeOutDuration() { return currentAmbient() ? currentAmbient()->fadeOutDuration : 0; }

// Refuses an action that is already listed, which would otherwise be moved twice per update. A new
// fade replaces the earlier ones, since two would pull the same volume different ways, but other
// kinds of action go on beside it.
void AudioManager::runAmbientAction(AudioAction* action) {
    if (!action || isListed(action) || currentAmbientId_.empty()) return;
    if (dynamic_cast<FadeSoundTo*>(action)) dropFadesOfAmbient();
    start(action);
    action->runWithAmbient(currentAmbientId_);
}

// Music: while one piece fades out on its channel, the next begins on the other.

sMusicInfo* AudioManager::musicOn(eSoundManagerMusicChannel channel) {
    // Tells which piece a channel holds by the channel's present role. A channel that is neither
    // current nor fading gives null.
    if (channel == currentMusicChannel_) return find(music_, currentMusicId_);
    return channel == fadingMusicChannel_ ? find(music_, fadingMusicId_) : nullptr;
}

// For the piece that is already current, only its fades end and its volume returns to the start
// value. It isn't restarted, and looped has no effect then.
void AudioManager::playMusic(const std::string& id, bool looped) {
    if (id == currentMusicId_) {
        const sMusicInfo* const info = musicOn(currentMusicChannel_);
        if (!info) return;
        dropFadesOfMusic();
        return setMusicVolume(info->startVolume);
    }
    // Zero asks for the old piece's own fade-out, not for a sudden stop. It may swap the channels,
    // so currentMusicChannel_ must be read only after this. An unknown id has ended the old piece
    // by the time it is noticed.
    stopMusic(0);
    sMusicInfo* const info = find(music_, id);
    if (!info) return;
    currentMusicId_ = id;
    const bool fadesIn = takesTime(info->fadeInDuration);
    // With a fade-in the piece starts silent and the fade raises it to the start volume, otherwise
    // it starts there at once.
    channelVolumes_[currentMusicChannel_] = fadesIn ? 0 : info->startVolume;
    const float volume = getMusicVolumeMultiplier() * static_cast<float>(channelVolumes_[currentMusicChannel_]);
    sounds().playBackgroundMusic(info->path, static_cast<long>(volume), looped, currentMusicChannel_);
    // suspendManager ran before this piece began, so the piece has to be held here.
    if (suspended_) sounds().setPausedBackgroundMusic(true, currentMusicChannel_);
    if (!fadesIn) return;
    const std::string type = info->fadeInType.empty() ? game_->musicFadeInType() : info->fadeInType;
    const auto fade = FadeSoundTo::create(info->fadeInDuration, info->startVolume, FadeSoundTo::easingFromName(type));
    start(fade.get());
    fade->runWithMusic(id, currentMusicChannel_);
}

// A positive duration overrides the piece's own, anything else uses the piece's own. For a piece
// with a fade-out of 2 seconds, 0.5 fades for half a second and 0 for two.
void AudioManager::stopMusic(float fadeOutDuration) {
    const sMusicInfo* const info = musicOn(currentMusicChannel_);
    if (!info) return;
    // Only one piece can fade out at a time, and its channel is needed next. If A is fading and B
    // plays when C is asked for, A is cut off, B fades and C begins on A's channel.
    stopFadeOutMusicTrack();
    // Must come before the id is emptied below, as the condition compares with it. A fade-in still
    // running goes too, so it can't work against the fade-out.
    dropActions([&](const AudioAction& action) { return action.isTargetSoundMusic() && action.getMusicID() == currentMusicId_; });
    const std::string id = std::exchange(currentMusicId_, "");
    const float duration = fadeOutDuration > 0 ? fadeOutDuration : info->fadeOutDuration;
    // Without a fade the channels keep their roles, and the next piece takes the same channel.
    if (!takesTime(duration)) return sounds().stopBackgroundMusic(currentMusicChannel_);

    // From here the piece's channel is the fading one. channelVolumes_ is indexed by channel, so
    // the piece keeps its volume through the change of roles.
    swapMusicChannels();
    fadingMusicId_ = id;
    const std::string type = info->fadeOutType.empty() ? game_->musicFadeOutType() : info->fadeOutType;
    const auto fade = FadeSoundTo::create(duration, 0, FadeSoundTo::easingFromName(type));
    fade->setName(fadeOutAction);
    start(fade.get());
    fade->runWithMusic(id, fadingMusicChannel_);
}

// With its fade, which would otherwise go on with the next piece on that channel.
void AudioManager::stopFadeOutMusicTrack() {
    if (fadingMusicId_.empty()) return;
    sounds().stopBackgroundMusic(fadingMusicChannel_);
    // Emptied before the actions are dropped: a call that comes back here meanwhile returns at
    // once.
    fadingMusicId_.clear();
    dropActions([](const AudioAction& action) { return action.getName() == fadeOutAction; });
}

// Only the roles change. The ids don't move with them, which is why stopMusic sets fadingMusicId_
// itself.
void AudioManager::swapMusicChannels() { std::swap(currentMusicChannel_, fadingMusicChannel_); }

// A channel without a piece is ignored, so its stored volume stays as it was.
void AudioManager::setMusicVolume(int volume, eSoundManagerMusicChannel channel) {
    if (!musicOn(channel)) return;
    channelVolumes_[channel] = volume;
    sounds().setBackgroundMusicVolume(static_cast<long>(getMusicVolumeMultiplier() * static_cast<float>(volume)), channel);
}

int AudioManager::getMusicVolume(eSoundManagerMusicChannel channel) { return musicOn(channel) ? channelVolumes_[channel] : 0; }

void AudioManager::applyMusicVolumeMultiplier() {
    // Setting each volume to its present value sends it through the new multiplier. The outgoing
    // piece is included, so a mute silences it as well.
    for (const eSoundManagerMusicChannel channel : {currentMusicChannel_, fadingMusicChannel_})
        setMusicVolume(getMusicVolume(channel), channel);
}

void AudioManager::runMusicAction(AudioAction* action) {
    if (!action || isListed(action) || currentMusicId_.empty()) return;
    if (dynamic_cast<FadeSoundTo*>(action)) dropFadesOfMusic();
    start(action);
    action->runWithMusic(currentMusicId_);
}

// Collages

RefPtr<MusicCollage> AudioManager::createMusicCollageByType(const std::string& type, const BValue::Map& parameters) {
    RefPtr<MusicCollage> collage;
    if (type == "REPEAT") collage = RefPtr<MusicCollage>::adopt(new RepeatCollage);
    if (type == "SEQUENCE") collage = RefPtr<MusicCollage>::adopt(new SequenceCollage);
    if (type == "TIME_PLAY") collage = RefPtr<MusicCollage>::adopt(new TimePlayCollage);
    if (type == "LOOP_PLAY") collage = RefPtr<MusicCollage>::adopt(new LoopPlayCollage);
    // An unknown type gives null, and startCollage then leaves no collage running.
    if (!collage) return nullptr;
    collage->setAudioManager(this);
    collage->initWithParams(parameters);
    return collage;
}

void AudioManager::runMusicCollage(const std::string& collage) { startCollage(collage, currentCollageId_); }
void AudioManager::runLoadingScreenCollage(const std::string& collage) { startCollage(collage, loadingScreenCollageId_); }

// current is the id member that records the collage, either the usual one or the loading screen's.
// Starting one kind ends both, and they end even if the new id or its type proves unusable.
void AudioManager::startCollage(const std::string& id, std::string& current) {
    if (id.empty() || id == current) return;
    stopCurrentlyPlayingMusicCollage();
    stopLoadingScreenCollage();
    const BValue::Map* const parameters = find(musicCollages_, id);
    const auto type = parameters ? parameters->find("type") : BValue::Map::const_iterator();
    if (!parameters || type == parameters->end() || !type->second.checkType(BValue::STRING)) return;
    const RefPtr<MusicCollage> collage = createMusicCollageByType(type->second.getString(), *parameters);
    if (!collage) return;
    // The name ties the action to the id: stopCollage, dropActions and finish compare the two.
    collage->setName(id);
    start(collage.get());
    // Set before run, so that whatever the collage does at its start already finds it current.
    current = id;
    collage->run();
}

void AudioManager::stopCollage(std::string& current) {
    const auto found = std::ranges::find_if(actions_, [&](const auto& action) { return action->getName() == current; });
    // An empty id could match an action without a name, so it is ruled out before found is used.
    if (current.empty() || found == actions_.end()) return;
    // Keeps the collage alive after it leaves the list. List and id are settled before stop, so a
    // call back into the manager doesn't find it again.
    const RefPtr<AudioAction> collage = *found;
    actions_.erase(found);
    current.clear();
    collage->stop();
}

// Actions

void AudioManager::start(AudioAction* action) {
    action->setAudioManager(this);
    actions_.emplace_back(action);
}

bool AudioManager::isListed(const AudioAction* action) const {
    return std::ranges::any_of(actions_, [&](const auto& listed) { return listed == action; });
}

void AudioManager::runEmptyAction(AudioAction* action) {
    if (!action || isListed(action)) return;
    start(action);
    action->run();
}

void AudioManager::stopAudioActionByName(const std::string& name) {
    if (name.empty()) return;
    // Goes through the collage's own function so that its id is cleared as well.
    if (name == currentCollageId_) stopCurrentlyPlayingMusicCollage();
    // Walks a copy because stop may change the list. isListed then passes over actions that an
    // earlier stop has removed.
    for (const RefPtr<AudioAction>& action : std::vector(actions_)) {
        if (action->getName() != name || !isListed(action.get())) continue;
        std::erase(actions_, action);
        action->stop();
    }
}

// Dropping an action may free sounds, and with them further actions: that waits until the list is whole again.
void AudioManager::dropActions(const std::function<bool(const AudioAction&)>& condition) {
    // Those to keep move to the front in their old order: with A, B and C, of which B is to go,
    // the list becomes A, C. The action being updated stays if it has finished, because update
    // must erase it itself to report its end.
    const auto dropped = std::ranges::stable_partition(actions_, [&](const auto& action) {
        return (action == moving_ && action->isFinish()) || !condition(*action);
    });
    // These references outlive the erase, so the actions are destroyed only when the function
    // returns. stop isn't called on them.
    const std::vector<RefPtr<AudioAction>> last(dropped.begin(), dropped.end());
    actions_.erase(dropped.begin(), dropped.end());
    // A dropped collage must not stay recorded as current, or startCollage would refuse to start
    // it again.
    for (std::string* collage : {&currentCollageId_, &loadingScreenCollageId_})
        if (std::ranges::any_of(last, [&](const auto& action) { return action->getName() == *collage; })) collage->clear();
}

// Narrows the condition to fades, so a delay on the same target keeps running.
void AudioManager::dropFades(const std::function<bool(const AudioAction&)>& condition) {
    dropActions([&](const AudioAction& action) { return dynamic_cast<const FadeSoundTo*>(&action) && condition(action); });
}

void AudioManager::dropFadesOfAmbient() {
    dropFades([](const AudioAction& action) { return action.isTargetSoundAmbient(); });
}

// The piece before fades out on the other channel.
void AudioManager::dropFadesOfMusic() {
    dropFades([this](const AudioAction& action) { return action.isTargetSoundMusic() && action.getMusicChannel() == currentMusicChannel_; });
}

// Whatever an action does to the others: those that it ends are passed over, those that it starts wait for the next time.
void AudioManager::update(float seconds) {
    for (const RefPtr<AudioAction>& action : std::vector(actions_)) {
        if (!isListed(action.get())) continue;
        // Lets dropActions recognise the action whose own update is calling it.
        moving_ = action.get();
        action->update(seconds);
        moving_ = nullptr;
        // erase gives 0 if the action was removed during its own update, so finish is called only
        // for one that was still listed.
        if (action->isFinish() && std::erase(actions_, action)) finish(*action);
    }
}

// The providers hear of the end last, when ids and channels are already settled, so they may start
// something new.
void AudioManager::finish(const AudioAction& action) {
    const std::string& name = action.getName();
    if (!name.empty() && name == currentCollageId_) currentCollageId_.clear();
    if (name == fadeOutAction) stopFadeOutMusicTrack();
    providers_.each([&](AudioProvider& provider) { provider.onActionFinish(name); });
}
