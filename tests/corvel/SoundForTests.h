#pragma once

#include "corvel/audio/BSoundManager.h"
#include "engine/host/Mixer.h"
#include "engine/scene/Scheduler.h"
#include "tests/corvel/FrameworkTest.h"
#include "tests/engine/JavaMachineForTests.h"

#include <cmath>

// Sounds whose samples are plain numbers, so that what is heard tells what plays, how loud, and where it stands.
class SoundTest : public FrameworkTest {
protected:
    SoundTest() {
        startJava();
        sounds().setSoundsVolume(100);
    }
    ~SoundTest() override {
        sounds().freeAllSounds();
        for (const auto channel : {SMMC_0, SMMC_1, SMMC_2}) sounds().stopBackgroundMusic(channel);
        settle();
    }

    static BSoundManager& sounds() { return *manager().getSoundManager(); }

    // The samples of a WAV file, from 0 to 1, for every frame of a steady or a rising sound.
    static std::string wav(float from, float to, double seconds, int frequency = 44100, int channels = 1) {
        const int frames = static_cast<int>(seconds * frequency);
        std::string samples;
        for (int i = 0; i < frames * channels; ++i) {
            const float part = static_cast<float>(i / channels) / static_cast<float>(frames);
            samples += number(std::lround((from + (to - from) * part) * 32768), 2);
        }
        const auto size = static_cast<long>(samples.size());
        return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(channels, 2) + number(frequency, 4) +
               number(frequency * channels * 2, 4) + number(channels * 2, 2) + number(16, 2) + "data" + number(size, 4) + samples;
    }
    void writeSteady(const std::string& name, float level, double seconds) { write(name, wav(level, level, seconds, 1000)); }

    static std::string number(long value, int bytes) {
        std::string text;
        for (; bytes--; value >>= 8) text.push_back(static_cast<char>(value & 0xFF));
        return text;
    }

    // Everything asked for so far has been done.
    static void settle() {
        sounds().isBackgroundMusicPlaying(SMMC_0);
        sounds().isSoundPlaying("");
    }
    static void settle(const std::string& loading) {
        sounds().getSoundInfo(loading);
        settle();
    }

    // What is heard after some time of the game, in thousandths: what plays together adds up.
    int heardAfter(double seconds) {
        constexpr double frame = 1.0 / 60;
        std::vector<float> stereo(2 * engine::Mixer::frequency / 60);
        for (int i = 0; i < std::lround(seconds / frame) || i == 0; ++i) {
            if (seconds > 0) stage->scheduler().tick(frame);
            settle();
            engine::Mixer::get().mix(stereo);
        }
        return static_cast<int>(std::lround(stereo.back() * 1000));
    }
    int heard() { return heardAfter(0); }
};
