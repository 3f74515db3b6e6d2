#pragma once

#include "corvel/audio/AndroidSound.h"
#include "corvel/value/BValue.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A sound, decoded as a whole, and its voices: how often it sounds at the moment.
// One thread at a time; loading it is best left to a thread of its own.
class BSound {
public:
    static constexpr int maxVoices = 160;

    ~BSound() { stopSample(); }

    // From a ".wav" or ".ogg" file. One that is damaged leaves an empty sound, which can be played unheard.
    bool loadSample(const std::string& path, int voices);
    bool isLoaded() const { return !samples_.empty(); }

    // Starts another voice; the oldest gives way where there are too many. False where the device refuses.
    bool playSample();
    void stopSample();
    void pause(bool paused);
    bool isPlaying() const;
    // Frees what voices have ended.
    void collectVoices();

    void setVolume(long volume);
    void setIsLooped(bool looped);
    // "Channels", "Frequence", "BitsPerSample", "BlockAlign", "AvgBytesPerSec" and "Duration", or Null.
    BValue getInfo() const;

private:
    bool readWav(std::string_view file);
    bool readOgg(std::string_view file);
    bool begin(const ObjectContainer& voice, bool staticMode) const;
    int blockAlign() const { return channels_ * bits_ / 8; }

    int channels_ = 2, bits_ = 16, frequency_ = 44100;
    std::string samples_;
    bool looped_ = false;
    long volume_ = 100;
    std::vector<std::unique_ptr<ObjectContainer>> voices_;
    size_t next_ = 0;
};
