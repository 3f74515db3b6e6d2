#pragma once

#include "corvel/value/BValue.h"

#include <functional>
#include <string>

// Channels 1 and 2 take turns with the game's music.
enum eSoundManagerMusicChannel { SMMC_0 = 0, SMMC_1 = 1, SMMC_2 = 2 };

// What a platform does for the sound manager; it overrides what it can do.
// Sounds are known by their paths. Volumes are 0 to 100.
class BSoundManagerImplementation {
public:
    virtual ~BSoundManagerImplementation() = default;

    virtual void playBackgroundMusic(const std::string& path, long volume, bool loop, eSoundManagerMusicChannel channel) {}
    virtual void setPausedBackgroundMusic(bool paused, eSoundManagerMusicChannel channel) {}
    virtual void stopBackgroundMusic(eSoundManagerMusicChannel channel) {}
    virtual bool isBackgroundMusicPlaying(eSoundManagerMusicChannel channel) { return false; }
    virtual void setBackgroundMusicVolume(long volume, eSoundManagerMusicChannel channel) {}
    virtual void setDelayedBackgroundMusicVolume(long volume, float delay, eSoundManagerMusicChannel channel) {}

    // A negative volume means that of all sounds. Voices: how often the sound may sound at once.
    virtual bool loadSound(const std::string& path, int volume, bool loop, short voices) { return false; }
    virtual void loadSoundAsync(const std::string& path, const std::function<void(bool)>& loaded, int volume, bool loop) {
        if (loaded) loaded(false);
    }
    virtual void playSound(const std::string& path, bool loop, int ownVolume, short voices) {}
    virtual void pauseSound(const std::string& path) {}
    virtual void resumeSound(const std::string& path) {}
    virtual void pauseAllSounds() {}
    virtual void resumeAllSounds() {}
    virtual void stopSound(const std::string& path) {}
    virtual bool isSoundPlaying(const std::string& path) { return false; }
    virtual float getSoundProgress(const std::string& path) { return 0; }
    virtual void setSoundProgress(const std::string& path, float progress) {}
    // Scales every sound's own volume.
    virtual void setSoundsVolume(int volume) {}
    virtual void setSoundOwnVolume(const std::string& path, int volume) {}
    virtual void stopAllSounds() {}

    // To the background and back.
    virtual void suspendManager() {}
    virtual void resumeManager() {}

    virtual void freeSound(const std::string& path) {}
    virtual void freeAllSounds() {}
    // Its "Channels", "Frequence", "BitsPerSample", "BlockAlign", "AvgBytesPerSec" and "Duration" in seconds; Null
    // for a sound that isn't loaded.
    virtual BValue getSoundInfo(const std::string& path) { return BValue::Null; }

    virtual void beforeResetManager() {}
    virtual void resetManager() {}
};
