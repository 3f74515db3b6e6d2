/*
 * Checks the sound mixer by feeding it samples of a known loudness and comparing the stretch it
 * mixes next. All cases but one make a mixer of their own; the one that goes through Java calls
 * acts on the shared mixer. Each call of heardFrom also moves the playback on, so the order of the
 * calls decides what is heard. The music cases read files from the writable folder and start Java
 * first.
 */
#include "engine/host/Mixer.h"
#include "tests/engine/JavaMachineForTests.h"
#include "tests/engine/OggForTests.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace engine;

namespace {

// Pairs of 16-bit samples, all of one loudness.
std::string steady(float loudness, int frames) {
    // Full scale is 32768, so 0.5 becomes 16384 and 0.25 becomes 8192; such powers of two have
    // exact floats, which is why the tests can compare with EXPECT_EQ.
    const auto sample = static_cast<int16_t>(std::lround(loudness * 32768));
    std::string samples;
    for (int i = 0; i < frames * 2; ++i) {
        samples.push_back(static_cast<char>(sample & 0xFF));
        samples.push_back(static_cast<char>(sample >> 8));
    }
    return samples;
}

std::string wav(const std::string& samples, uint32_t frequency) {
    const auto number = [](uint32_t value, int bytes) {
        std::string text;
        for (; bytes--; value >>= 8) text.push_back(static_cast<char>(value & 0xFF));
        return text;
    };
    const auto size = static_cast<uint32_t>(samples.size());
    // The header takes 44 bytes. The RIFF size leaves out the first 8 of them, hence 36 + size,
    // and a pair of 16-bit samples takes 4 bytes, hence frequency * 4 bytes per second.
    return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(2, 2) + number(frequency, 4) +
           number(frequency * 4, 4) + number(4, 2) + number(16, 2) + "data" + number(size, 4) + samples;
}

// The first left sample of the next stretch; 100 pairs long if not said otherwise.
float heardFrom(Mixer& mixer, size_t pairs = 100) {
    std::vector<float> stereo(pairs * 2);
    mixer.mix(stereo);
    return stereo[0];
}

TEST(Mixer, aWholeBufferIsReplacedAndAStreamGrows) {
    for (const bool whole : {true, false}) {
        SCOPED_TRACE(whole);
        Mixer mixer;
        const int voice = mixer.createVoice({}, false, whole);
        mixer.write(voice, steady(0.5f, 200));
        mixer.play(voice);
        EXPECT_EQ(heardFrom(mixer), 0.5f);
        mixer.write(voice, steady(0.25f, 200)); // short sounds are written before and after they begin
        // 100 of the 200 pairs are played by now. The whole buffer is swapped under the running
        // voice, which goes on at pair 100 and ends at 200; the stream plays its 100 old pairs
        // first and still has 100 new ones left at the end.
        EXPECT_EQ(heardFrom(mixer), whole ? 0.25f : 0.5f);
        EXPECT_EQ(heardFrom(mixer), whole ? 0 : 0.25f);
        EXPECT_EQ(mixer.isPlaying(voice), !whole);
    }
}

TEST(Mixer, aStreamWaitsForItsFirstSamples) {
    Mixer mixer;
    const int voice = mixer.createVoice({}, false, false);
    mixer.play(voice);
    heardFrom(mixer, 10000);
    EXPECT_TRUE(mixer.isPlaying(voice));
    mixer.write(voice, steady(0.5f, 50));
    EXPECT_EQ(heardFrom(mixer), 0.5f);
    // The 50 pairs ran out within the 100 just mixed: a stream ends once it has had samples and
    // runs dry, but not before its first ones.
    EXPECT_FALSE(mixer.isPlaying(voice));
}

TEST(Mixer, pausedVoicesCountAsPlayingAndGoOnWhereTheyWere) {
    Mixer mixer;
    const int voice = mixer.createVoice({}, false, true);
    mixer.write(voice, steady(0.5f, 100) + steady(0.25f, 100));
    mixer.play(voice);
    heardFrom(mixer);
    mixer.pause(voice);
    EXPECT_EQ(heardFrom(mixer), 0);
    EXPECT_TRUE(mixer.isPlaying(voice));
    mixer.play(voice);
    mixer.setVolume(voice, 0.5f, 1);
    // The pause kept the place at pair 100, where 0.25 begins, and half the volume makes 0.125.
    EXPECT_EQ(heardFrom(mixer), 0.125f);
    mixer.stop(voice);
    EXPECT_FALSE(mixer.isPlaying(voice));
    mixer.release(voice);
    mixer.play(voice);
    EXPECT_EQ(heardFrom(mixer), 0);
}

TEST(Mixer, everyFormatLastsAsLongAsItsSamples) {
    // The bytes are frequency * channels * bytes per sample, such as 22050 * 1 * 2 = 44100. At
    // 44100 mixed pairs a second, each sound must still run after 44000 pairs and be over after
    // 44200.
    const struct { SoundFormat format; size_t bytes; } oneSecond[] = {
        {{44100, 2, 16}, 176400}, {{22050, 1, 16}, 44100}, {{8000, 1, 8}, 8000}, {{48000, 2, 8}, 96000},
    };
    for (const auto& [format, bytes] : oneSecond) {
        SCOPED_TRACE(bytes);
        Mixer mixer;
        const int voice = mixer.createVoice(format, false, true);
        mixer.write(voice, std::string(bytes, 'a'));
        mixer.play(voice);
        heardFrom(mixer, 44000);
        EXPECT_TRUE(mixer.isPlaying(voice));
        heardFrom(mixer, 200);
        EXPECT_FALSE(mixer.isPlaying(voice));
    }
}

TEST(Mixer, musicPlaysOnItsChannelThroughJava) {
    startJava();
    Files::get().write(wav(steady(0.5f, 22050), 22050), Files::get().writableFolder() + "theme.wav");
    const std::string theme = Files::get().writableFolder() + "theme.wav";
    const char* const android = "corvel/CorvelAndroid";
    const auto isPlaying = [&](int channel) { return java::call<bool>(android, "isBackgroundMusicPlaying", "(I)Z", channel); };

    java::call(android, "playBackgroundMusic", "(Ljava/lang/String;IZI)V", theme, 50, true, 1);
    java::call(android, "playBackgroundMusic", "(Ljava/lang/String;IZI)V", theme, 100, false, 2);
    java::call(android, "playBackgroundMusic", "(Ljava/lang/String;IZI)V", theme, 100, false, 3);
    // 0.5 at volume 50 and 0.5 at volume 100 add up to 0.75. A third voice at volume 100 would
    // make it 1.25, so the call for channel 3 must add nothing.
    EXPECT_NEAR(heardFrom(Mixer::get()), 0.75f, 0.001f);
    // The file lasts one second, so 1.1 seconds outlast the single play on channel 2, while
    // channel 1 loops.
    Mixer::get().frame(1.1);
    EXPECT_TRUE(isPlaying(1));
    EXPECT_FALSE(isPlaying(2));
    EXPECT_FALSE(isPlaying(3));
    java::call(android, "setBackgroundMusicVolume", "(II)V", 20, 1);
    EXPECT_NEAR(heardFrom(Mixer::get()), 0.1f, 0.001f);
    java::call(android, "setPausedBackgroundMusic", "(ZI)V", true, 1);
    EXPECT_EQ(heardFrom(Mixer::get()), 0);
    java::call(android, "stopBackgroundMusic", "(I)V", 1);
    EXPECT_FALSE(isPlaying(1));
}

TEST(Mixer, vorbisMusicLoopsWithoutAGap) {
    startJava();
    const std::string path = Files::get().writableFolder() + "hum.ogg";
    std::vector<float> hum(44100); // whole waves, so that the end leads over to the beginning
    for (size_t i = 0; i < hum.size(); ++i) hum[i] = 0.5f * std::sin(static_cast<float>(i % 441) * 2 * std::numbers::pi_v<float> / 441);
    for (const int channels : {1, 2}) {
        Files::get().write(ogg(hum, 44100, channels), path);
        Mixer mixer;
        mixer.playMusic(path, 100, true, 0);
        std::vector<float> stereo(3 * 2 * 44100);
        mixer.mix(stereo);
        float difference = 0;
        // Half of i is the pair, and the remainder folds three seconds onto the one-second hum.
        // The tolerance leaves room for the lossy coding.
        for (size_t i = 0; i < stereo.size(); ++i) difference = std::max(difference, std::abs(stereo[i] - hum[i / 2 % hum.size()]));
        EXPECT_LT(difference, 0.1f) << channels;
    }
}

TEST(Mixer, brokenMusicIsSilence) {
    startJava();
    const std::string path = Files::get().writableFolder() + "broken";
    // In turn: an empty file, a bare Ogg mark, a frequency of zero, no samples, and a data chunk
    // that stops before its length.
    for (const std::string& bytes : {std::string(), std::string("OggS"), wav(steady(1, 10), 0), wav(steady(1, 0), 44100),
                                     std::string("RIFF\xFF\xFF\xFF\xFFWAVEdata")}) {
        Files::get().write(bytes, path);
        Mixer mixer;
        mixer.playMusic(path, 100, true, 0);
        EXPECT_FALSE(mixer.isMusicPlaying(0));
        EXPECT_EQ(heardFrom(mixer), 0);
    }
}

} // namespace
