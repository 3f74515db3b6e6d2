#pragma once

#include "corvel/audio/AndroidSound.h"
#include "corvel/audio/BList.h"
#include "corvel/value/BValue.h"

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

// A sound, decoded as a whole, and its voices: how often it sounds at the moment.
// One thread at a time; loading it is best left to a thread of its own. What concerns all sounds may come from any thread.
class BSound : public BListableObject {
public:
    static constexpr int maxVoices = 160;

    enum eFormat { WAV, OGG };

    struct sStreamParams {
        int frequency = 44100, channels = 2, bitsPerSample = 16;
    };
    struct sStreamCallbacks {
        std::function<size_t(char* samples, size_t size)> read; // how many bytes there were
        std::function<void()> finished;
    };

    BSound();
    BSound(const BSound&) = delete;
    BSound& operator=(const BSound&) = delete;
    ~BSound() override;

    // Scales the volumes of all sounds, 0 to 100. Music has its own on each channel.
    static void setGlobalVolumes(int music, int samples);
    // Frees what voices have ended, of all sounds.
    static void collectSounds();

    // From a ".wav" or ".ogg" file. One that is damaged leaves an empty sound, which can be played unheard.
    bool loadSample(const std::string& path, long volume, bool loop, int voices);
    bool loadSampleFromPtr(std::string_view file, eFormat format, long volume, bool loop, int voices);
    bool isLoaded() const { return !samples_.empty(); }
    bool isInitialized() const { return true; }
    void freeSound();

    // Starts another voice; the oldest gives way where there are too many. False where the device refuses.
    bool playSample();
    void stopSample();
    virtual void pause(bool paused);
    bool isPlaying() const;

    void setVolume(long volume);
    void setIsLooped(bool looped);
    // "Channels", "Frequence", "BitsPerSample", "BlockAlign", "AvgBytesPerSec" and "Duration", or Null.
    BValue getInfo() const;

    // Sounds that are decoded while they play, for platforms that have them; here the music channels do that.
    virtual void initStream(const sStreamParams& parameters, const sStreamCallbacks& callbacks) {}
    virtual void playStream(bool loop) {}
    virtual void stopStream() {}
    bool loadStream(const std::string& path) { return false; }
    float getStreamTime() const { return 0; }
    bool hasStreamLooped() const { return false; }

    // No voice can do that here.
    void setPitch(float pitch) {}
    void suspend() {}
    void resume() {}

private:
    static BList<BSound> g_lSounds;
    static int g_nGlobalSampleVolume;
    static std::recursive_mutex g_lock; // for these and all voices; never held while something is decoded

    bool readWav(std::string_view file);
    bool readOgg(std::string_view file);
    bool begin(const ObjectContainer& voice, bool staticMode) const;
    void collectVoices();
    void applyVolume() const;
    float gain() const { return static_cast<float>(volume_ * g_nGlobalSampleVolume / 100) / 100; }
    int blockAlign() const { return channels_ * bits_ / 8; }

    int channels_ = 2, bits_ = 16, frequency_ = 44100;
    std::string samples_;
    bool looped_ = false;
    long volume_ = 100;
    std::vector<std::unique_ptr<ObjectContainer>> voices_;
    size_t next_ = 0;
};
