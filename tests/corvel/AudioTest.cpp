#include "tests/corvel/SoundForTests.h"

#include "corvel/audio/BSound.h"
#include "engine/core/Log.h"
#include "tests/engine/OggForTests.h"

namespace {

class AudioTest : public SoundTest {};

TEST_F(AudioTest, aStopNeverOvertakesItsPlay) {
    writeSteady("music.wav", 0.5f, 5);
    writeSteady("sound.wav", 0.25f, 5);
    for (int round = 0; round < 20; ++round) {
        sounds().playBackgroundMusic("music.wav", 100, true, SMMC_1);
        sounds().playSound("sound.wav", true, 100, 1);
        if (round % 2) {
            EXPECT_TRUE(sounds().isSoundPlaying("sound.wav")) << "also while it is loading";
            settle("sound.wav");
            EXPECT_EQ(heard(), 750);
        }
        sounds().stopBackgroundMusic(SMMC_1);
        sounds().stopSound("sound.wav");
        settle("sound.wav");
        EXPECT_FALSE(sounds().isSoundPlaying("sound.wav"));
        ASSERT_EQ(heard(), 0) << round;
        if (round % 4 == 0) sounds().freeSound("sound.wav");
    }
}

TEST_F(AudioTest, aPausedSoundGoesOnWhereItWas) {
    write("long.wav", wav(0, 1, 2)); // too long to be handed over at once
    write("short.wav", wav(0, 1, 1));
    for (const std::string name : {"long.wav", "short.wav"}) {
        SCOPED_TRACE(name);
        sounds().playSound(name, false, 100, 1);
        sounds().pauseSound(name); // before it is loaded
        settle(name);
        EXPECT_EQ(heardAfter(0.5), 0);
        sounds().resumeSound(name);
        const int before = heardAfter(0.4);
        EXPECT_NEAR(before, name == "long.wav" ? 200 : 400, 2);

        sounds().pauseAllSounds();
        EXPECT_EQ(heardAfter(1), 0);
        EXPECT_TRUE(sounds().isSoundPlaying(name));
        sounds().resumeAllSounds();
        EXPECT_NEAR(heard(), before + (name == "long.wav" ? 8 : 17), 2);

        EXPECT_EQ(heardAfter(2), 0);
        sounds().pauseAllSounds();
        sounds().resumeAllSounds();
        EXPECT_EQ(heard(), 0) << "what has ended stays silent";
    }
}

TEST_F(AudioTest, volumesMultiplyAndVoicesAddUp) {
    writeSteady("sound.wav", 0.2f, 5);
    sounds().loadSound("sound.wav", -1, false, 2);
    const struct { int all, own, heard; } cases[] = {{100, 100, 200}, {50, 100, 100}, {50, 50, 50}, {0, 100, 0}, {100, 300, 200}};
    for (const auto& c : cases) {
        sounds().setSoundsVolume(c.all);
        sounds().playSound("sound.wav", false, c.own, 2);
        settle("sound.wav");
        EXPECT_EQ(heard(), c.heard) << c.all << " " << c.own;
        sounds().stopSound("sound.wav");
    }
    for (int voices = 1; voices <= 3; ++voices) {
        sounds().playSound("sound.wav", false, 100, 2);
        EXPECT_EQ(heard(), 200 * std::min(voices, 2));
    }
    BSound::setGlobalVolumes(100, 50);
    EXPECT_EQ(heard(), 200) << "also what sounds already";
    BSound::setGlobalVolumes(100, 100);
}

TEST_F(AudioTest, soundsTellTheirFormatAndLength) {
    write("a.wav", wav(0, 0, 1.5, 22050, 2));
    write("b.OGG", ogg(std::vector<float>(8000), 16000, 1));
    sounds().loadSound("a.wav", 100, false, 1);
    sounds().loadSound("b.OGG", 100, false, 1);
    const BValue wavInfo = sounds().getSoundInfo("a.wav"), oggInfo = sounds().getSoundInfo("b.OGG");
    EXPECT_FLOAT_EQ(wavInfo.at("Duration").getFloat(), 1.5f);
    EXPECT_EQ(wavInfo.at("Channels").getInt(), 2);
    EXPECT_EQ(wavInfo.at("AvgBytesPerSec").getInt(), 88200);
    EXPECT_FLOAT_EQ(oggInfo.at("Duration").getFloat(), 0.5f);
    EXPECT_EQ(oggInfo.at("Frequence").getInt(), 16000);
    EXPECT_EQ(oggInfo.at("BlockAlign").getInt(), 2);
    EXPECT_TRUE(sounds().getSoundInfo("c.wav").checkType(BValue::NONE));
}

TEST_F(AudioTest, aDamagedSoundIsSilentAfterOneLine) {
    const std::string good = wav(0.5f, 0.5f, 0.1), music = ogg(std::vector<float>(4000, 0.5f), 44100, 2);
    const auto with = [&](size_t at, const std::string& bytes) { return std::string(good).replace(at, bytes.size(), bytes); };
    const struct { const char* what; std::string name, content; } cases[] = {
        {"nothing in it", "1.wav", ""},
        {"cut in its header", "2.wav", good.substr(0, 30)},
        {"without samples", "3.wav", good.substr(0, 36)},
        {"cut", "4.wav", good.substr(0, 2000)},
        {"a length beyond the end", "5.wav", with(16, number(-1, 4))},
        {"samples of 24 bits", "6.wav", with(34, number(24, 2))},
        {"no frequency", "7.wav", with(24, number(0, 4))},
        {"music cut in its header", "8.ogg", music.substr(0, 200)},
        {"scrambled music", "9.ogg", std::string(music).replace(30, 100, 100, 'x')},
        {"another kind of file", "10.mp3", good},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        write(c.name, c.content);
        const int before = engine::errorsLogged();
        EXPECT_TRUE(sounds().loadSound(c.name, 100, false, 1));
        for (int i = 0; i < 3; ++i) sounds().playSound(c.name, true, 100, 1);
        EXPECT_TRUE(sounds().getSoundInfo(c.name).checkType(BValue::NONE));
        EXPECT_EQ(heard(), 0);
        EXPECT_FALSE(sounds().isSoundPlaying(c.name));
        EXPECT_EQ(engine::errorsLogged(), before + 1);
    }
    EXPECT_FALSE(sounds().loadSound("missing.wav", 100, false, 1));

    write("4.wav", good);
    sounds().loadSound("4.wav", 100, false, 1);
    sounds().playSound("4.wav", true, 100, 1);
    settle("4.wav");
    EXPECT_EQ(heard(), 500) << "replaced by a good one";
}

} // namespace
