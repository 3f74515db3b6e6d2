/*
 * Turns each request into work on one of three queues. `music_` carries the calls to Java,
 * `voices_` runs the work on `sounds_` and `soundsVolume_`, which therefore need no lock, and
 * `loading_` decodes. A sound goes from load() to `loading_`, comes back through onLoaded() on
 * `voices_`, and starts in beginIfDue(). `due` remembers a wish to play across that gap, and
 * `held` a pause. The methods that return an answer from a queue block for it, so they must not be
 * called from the thread that is to answer.
 */
#include "corvel/audio/BSoundImplementation_Android.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Trace.h"
#include "engine/files/Files.h"

namespace java = engine::java;

namespace {

constexpr auto javaClass = "corvel/CorvelAndroid";

} // namespace

// Music

void BSoundImplementation_Android::playBackgroundMusic(const std::string& path, long volume, bool loop, eSoundManagerMusicChannel channel) {
    music_.post([=] {
        const std::string fullPath = engine::Files::get().fullPath(path);
        java::call(javaClass, "playBackgroundMusic", "(Ljava/lang/String;IZI)V", fullPath, static_cast<jint>(volume), loop, static_cast<jint>(channel));
    });
}

void BSoundImplementation_Android::setPausedBackgroundMusic(bool paused, eSoundManagerMusicChannel channel) {
    music_.post([=] { java::call(javaClass, "setPausedBackgroundMusic", "(ZI)V", paused, static_cast<jint>(channel)); });
}

void BSoundImplementation_Android::stopBackgroundMusic(eSoundManagerMusicChannel channel) {
    music_.post([=] { java::call(javaClass, "stopBackgroundMusic", "(I)V", static_cast<jint>(channel)); });
}

void BSoundImplementation_Android::setBackgroundMusicVolume(long volume, eSoundManagerMusicChannel channel) {
    music_.post([=] { java::call(javaClass, "setBackgroundMusicVolume", "(II)V", static_cast<jint>(volume), static_cast<jint>(channel)); });
}

bool BSoundImplementation_Android::isBackgroundMusicPlaying(eSoundManagerMusicChannel channel) {
    return music_.ask([=] { return java::call<bool>(javaClass, "isBackgroundMusicPlaying", "(I)Z", static_cast<jint>(channel)); });
}

void BSoundImplementation_Android::setAllMusicPaused(bool paused) {
    for (const auto channel : {SMMC_0, SMMC_1, SMMC_2}) setPausedBackgroundMusic(paused, channel);
}

// Sounds, as they are asked for

template <class Call> void BSoundImplementation_Android::on(const std::string& path, Call call) {
    // `path` and `call` are copied into the work, because the caller's string may be gone by the
    // time it runs. An unknown path is passed over, so pausing or stopping such a sound does
    // nothing.
    voices_.post([=, this] {
        if (const auto found = sounds_.find(path); found != sounds_.end()) call(found->second);
    });
}

template <class Call> void BSoundImplementation_Android::onAll(Call call) {
    voices_.post([=, this] {
        for (auto& [path, sound] : sounds_) call(path, sound);
    });
}

bool BSoundImplementation_Android::loadSound(const std::string& path, int, bool loop, short voices) {
    engine::trace("BSoundImplementation_Android::loadSound[ %d ]: \"%s\"", loop, path.c_str());
    if (!engine::Files::get().exists(path)) {
        engine::logError("BSoundImplementation_Android::loadSound: there is no %s", path.c_str());
        return false;
    }
    voices_.post([=, this] {
        // A damaged one may have been replaced.
        if (const auto found = sounds_.find(path); found != sounds_.end() && found->second.sample && !found->second.sample->isLoaded()) sounds_.erase(found);
        load(path, voices);
    });
    return true;
}

void BSoundImplementation_Android::playSound(const std::string& path, bool loop, int ownVolume, short voices) {
    voices_.post([=, this] {
        // Brings in a sound that wasn't loaded before. `voices` counts only then, as an existing
        // entry keeps the number it was loaded with.
        Sound& sound = load(path, voices);
        sound.loop = loop;
        sound.ownVolume = ownVolume;
        // Must be set before beginIfDue(), which does nothing without it. While the sample is
        // still null the flag stays up, and onLoaded() makes the start later. A second play before
        // then only overwrites loop and volume, so the sound begins once.
        sound.due = true;
        sound.held = false;
        beginIfDue(path, sound);
    });
}

void BSoundImplementation_Android::pauseSound(const std::string& path) {
    on(path, [=, this](Sound& sound) { setPaused(path, sound, true); });
}
void BSoundImplementation_Android::resumeSound(const std::string& path) {
    on(path, [=, this](Sound& sound) { setPaused(path, sound, false); });
}
void BSoundImplementation_Android::pauseAllSounds() {
    onAll([this](const std::string& path, Sound& sound) { setPaused(path, sound, true); });
}
void BSoundImplementation_Android::resumeAllSounds() {
    onAll([this](const std::string& path, Sound& sound) { setPaused(path, sound, false); });
}

void BSoundImplementation_Android::stopSound(const std::string& path) {
    engine::trace("BSoundImplementation_Android::stopSound %s", path.c_str());
    on(path, [this](Sound& sound) { stop(sound); });
}
void BSoundImplementation_Android::stopAllSounds() {
    onAll([this](const std::string&, Sound& sound) { stop(sound); });
}

bool BSoundImplementation_Android::isSoundPlaying(const std::string& path) {
    return voices_.ask([&] {
        const auto found = sounds_.find(path);
        // A start that still waits for loading counts as playing, so a caller who asks right after
        // playSound() isn't told that the sound has ended.
        return found != sounds_.end() && (found->second.due || (found->second.sample && found->second.sample->isPlaying()));
    });
}

void BSoundImplementation_Android::setSoundsVolume(int volume) {
    // The new value must be in place before applyVolume() reads it, hence this order of posting.
    // Sounds still loading get it in beginIfDue().
    voices_.post([=, this] { soundsVolume_ = volume; });
    onAll([this](const std::string&, Sound& sound) { applyVolume(sound); });
}

void BSoundImplementation_Android::setSoundOwnVolume(const std::string& path, int volume) {
    on(path, [=, this](Sound& sound) {
        sound.ownVolume = volume;
        applyVolume(sound);
    });
}

void BSoundImplementation_Android::freeSound(const std::string& path) {
    engine::trace("BSoundImplementation_Android::freeSound: \"%s\"", path.c_str());
    voices_.post([=, this] { sounds_.erase(path); });
}

void BSoundImplementation_Android::freeAllSounds() {
    voices_.post([this] { sounds_.clear(); });
}

BValue BSoundImplementation_Android::getSoundInfo(const std::string& path) {
    // Shared, since a std::function must be copyable and a promise isn't. ask() wouldn't do here:
    // it needs its answer within one piece of work, while onLoaded() would be waiting behind that
    // piece on the same queue.
    const auto question = std::make_shared<std::promise<BValue>>();
    voices_.post([=, this] {
        const auto found = sounds_.find(path);
        if (found == sounds_.end()) question->set_value(BValue::Null);
        else if (found->second.sample) question->set_value(found->second.sample->getInfo());
        else found->second.questions.push_back(question);
    });
    return question->get_future().get();
}

// Sounds, on the thread of the voices

BSoundImplementation_Android::Sound& BSoundImplementation_Android::load(const std::string& path, short voices) {
    // The entry exists before decoding starts, with `sample` null, so later calls find the sound
    // as loading and don't decode it again.
    const auto [place, isNew] = sounds_.try_emplace(path);
    if (isNew) {
        loading_.post([=, this] {
            // Shared, because work must be copyable.
            const auto sample = std::make_shared<std::unique_ptr<BSound>>(std::make_unique<BSound>());
            (*sample)->loadSample(path, 100, false, voices); // volume and loop come with each playing
            voices_.post([=, this] { onLoaded(path, std::move(*sample)); });
        });
    }
    return place->second;
}

void BSoundImplementation_Android::onLoaded(const std::string& path, std::unique_ptr<BSound> sample) {
    const auto found = sounds_.find(path);
    // It may have been freed meanwhile, and even loaded anew.
    if (found == sounds_.end() || found->second.sample) return;
    Sound& sound = found->second;
    // Asked while `sample` still owns the sound; after the move below it is null.
    for (const auto& question : sound.questions) question->set_value(sample->getInfo());
    sound.questions.clear();
    sound.sample = std::move(sample);
    if (sound.sample->isLoaded()) return beginIfDue(path, sound);

    engine::logError("BSoundImplementation_Android::playSound ERROR loadSound %s", path.c_str());
    // Otherwise isSoundPlaying() would go on answering true for a sound that can't begin.
    sound.due = false;
    // One that isn't there may still come; a damaged one stays, so that it isn't read again each time it is to sound.
    if (!engine::Files::get().exists(path)) sounds_.erase(found);
}

void BSoundImplementation_Android::beginIfDue(const std::string& path, Sound& sound) {
    if (!sound.due || sound.held || !sound.sample) return;
    sound.due = false;
    if (!sound.sample->isLoaded()) return;
    engine::trace("BSoundImplementation_Android::playSound %s", path.c_str());
    sound.sample->setIsLooped(sound.loop);
    applyVolume(sound);
    if (!sound.sample->playSample()) engine::logError("BSoundImplementation_Android::playSound ERROR playSample %s", path.c_str());
}

void BSoundImplementation_Android::setPaused(const std::string& path, Sound& sound, bool paused) {
    sound.held = paused;
    // Take play, pause and resume while the sound is loading: the pause leaves `due` set, but
    // beginIfDue() stops at `held`; after the resume the sound begins as soon as its sample is
    // there. With nothing due, the pause goes to the voices themselves.
    if (sound.due) beginIfDue(path, sound);
    else if (sound.sample) sound.sample->pause(paused);
}

void BSoundImplementation_Android::stop(Sound& sound) {
    // Withdraws a start that still waits for loading; the sample then arrives and stays silent.
    sound.due = false;
    if (sound.sample) sound.sample->stopSample();
}

void BSoundImplementation_Android::applyVolume(Sound& sound) const {
    // With an own volume of 50 and `soundsVolume_` at 50, 0.5 * 50 gives 25. The division is done
    // in floats, as whole numbers would turn 50 / 100 into 0.
    const float volume = static_cast<float>(sound.ownVolume) / 100 * static_cast<float>(soundsVolume_);
    if (sound.sample) sound.sample->setVolume(static_cast<long>(volume));
}
