/*
 * Passes calls on to the one implementation it owns, without locks or checks of its own, so
 * threading and waiting are as that object has them. close() puts the plain base class in its
 * place: later calls are still allowed, but do nothing, and questions get false, 0 or Null. Since
 * close() replaces the pointer that the other methods use, no other thread may be inside a call
 * meanwhile.
 */
#pragma once

#include "corvel/audio/BSoundManagerImplementation.h"

#include <memory>

// The door to all sound: music on numbered channels, and sounds known by their paths.
class BSoundManager {
public:
    BSoundManager();
    // With another platform's implementation.
    explicit BSoundManager(std::unique_ptr<BSoundManagerImplementation> implementation) : implementation_(std::move(implementation)) {}
    virtual ~BSoundManager() = default;
    // For the end of the program: the threads that made the sound are gone when this returns, and nothing sounds any more.
    void close() { implementation_ = std::make_unique<BSoundManagerImplementation>(); }

    void playBackgroundMusic(const std::string& path, long volume, bool loop, eSoundManagerMusicChannel channel) {
        implementation_->playBackgroundMusic(path, volume, loop, channel);
    }
    void setPausedBackgroundMusic(bool paused, eSoundManagerMusicChannel channel) { implementation_->setPausedBackgroundMusic(paused, channel); }
    void stopBackgroundMusic(eSoundManagerMusicChannel channel) { implementation_->stopBackgroundMusic(channel); }
    bool isBackgroundMusicPlaying(eSoundManagerMusicChannel channel) { return implementation_->isBackgroundMusicPlaying(channel); }
    void setBackgroundMusicVolume(long volume, eSoundManagerMusicChannel channel) { implementation_->setBackgroundMusicVolume(volume, channel); }
    // No platform has it.
    void setDelayedBackgroundMusicVolume(long volume, float delay, eSoundManagerMusicChannel channel) {}

    // On Android `volume` and `loop` have no effect here, as playSound() brings its own; `voices`
    // is used if this call starts the loading.
    bool loadSound(const std::string& path, int volume, bool loop, short voices) { return implementation_->loadSound(path, volume, loop, voices); }
    // Where the implementation doesn't override this, `loaded` runs with false on the caller's
    // thread, before the call returns.
    void loadSoundAsync(const std::string& path, const std::function<void(bool)>& loaded, int volume, bool loop) {
        implementation_->loadSoundAsync(path, loaded, volume, loop);
    }
    void playSound(const std::string& path, bool loop, int ownVolume, short voices) { implementation_->playSound(path, loop, ownVolume, voices); }
    void pauseSound(const std::string& path) { implementation_->pauseSound(path); }
    void resumeSound(const std::string& path) { implementation_->resumeSound(path); }
    void pauseAllSounds() { implementation_->pauseAllSounds(); }
    void resumeAllSounds() { implementation_->resumeAllSounds(); }
    void stopSound(const std::string& path) { implementation_->stopSound(path); }
    bool isSoundPlaying(const std::string& path) { return implementation_->isSoundPlaying(path); }
    float getSoundProgress(const std::string& path) { return implementation_->getSoundProgress(path); }
    void setSoundProgress(const std::string& path, float progress) { implementation_->setSoundProgress(path, progress); }
    void setSoundsVolume(int volume) { implementation_->setSoundsVolume(volume); }
    void setSoundOwnVolume(const std::string& path, int volume) { implementation_->setSoundOwnVolume(path, volume); }
    void stopAllSounds() { implementation_->stopAllSounds(); }

    // On Android this pauses the three music channels only; sounds need pauseAllSounds().
    void suspendManager() { implementation_->suspendManager(); }
    void resumeManager() { implementation_->resumeManager(); }

    void freeSound(const std::string& path) { implementation_->freeSound(path); }
    void freeAllSounds() { implementation_->freeAllSounds(); }
    // May block for as long as decoding takes, so it is better not asked on a thread that draws.
    BValue getSoundInfo(const std::string& path) { return implementation_->getSoundInfo(path); }

    void beforeResetManager() { implementation_->beforeResetManager(); }
    void resetManager() { implementation_->resetManager(); }

private:
    // Must not be null, as the methods use it unchecked. Destroying it on Android waits for the
    // work in hand on its queues.
    std::unique_ptr<BSoundManagerImplementation> implementation_;
};
