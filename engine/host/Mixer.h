#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

namespace engine {

class MusicTrack;

struct SoundFormat {
    int frequency = 44100, channels = 2, bits = 16; // 8 bits are unsigned, 16 signed
};

// Mixes sounds and music. The program's own mixer plays on the machine's sound device; without one, time passes for it
// just the same. Any thread may call.
class Mixer {
public:
    static constexpr int frequency = 44100;
    static constexpr int musicChannels = 3;

    Mixer();
    ~Mixer();

    // The program's. Its device is opened when something is first played.
    static Mixer& get();
    // Lets it play in the time of the game's frames, unheard, instead of the device's.
    void followFrames() { followsFrames_ = true; }
    void frame(double seconds);

    // Music is Ogg Vorbis or WAV, found by name. Volumes are 0 to 100.
    void playMusic(const std::string& name, int volume, bool loop, int channel);
    void pauseMusic(bool paused, int channel);
    void stopMusic(int channel);
    void setMusicVolume(int volume, int channel);
    bool isMusicPlaying(int channel) const;

    // A voice plays one sound once, or again and again. With the whole buffer at once, each write replaces what was
    // written before; otherwise it is added.
    int createVoice(const SoundFormat& format, bool looped, bool wholeBuffer);
    void write(int voice, std::string samples);
    void setVolume(int voice, float left, float right);
    void setLooped(int voice, bool looped);
    // Begins, or goes on after a pause.
    void play(int voice);
    void pause(int voice);
    void stop(int voice);
    void release(int voice);
    // Also while it is paused: it will go on.
    bool isPlaying(int voice) const;

    // The next stretch of sound, in pairs of left and right.
    void mix(std::span<float> stereo);

private:
    enum class State { Stopped, Playing, Paused };

    struct Voice {
        SoundFormat format;
        bool looped = false, wholeBuffer = false;
        std::string samples;
        double position = 0; // in frames of the samples
        float left = 1, right = 1;
        State state = State::Stopped;

        size_t frames() const;
        float sample(size_t frame, int side) const;
        void mix(std::span<float> stereo);
    };

    struct Music {
        std::unique_ptr<MusicTrack> track;
        std::vector<float> decoded; // pairs that wait to be played
        double position = 0;
        float volume = 1;
        bool looped = false, paused = false;

        bool decodeMore();
        void mix(std::span<float> stereo);
    };

    // Does something with a voice, if there is one of that number.
    template <class Action> void with(int voice, const Action& action);
    Music* music(int channel);
    void openDevice();

    mutable std::mutex lock_;
    std::map<int, Voice> voices_;
    std::array<Music, musicChannels> music_;
    int lastVoice_ = 0;

    bool followsFrames_ = false;
    double frameRest_ = 0;
    std::once_flag opened_;
    uint32_t device_ = 0;
};

} // namespace engine
