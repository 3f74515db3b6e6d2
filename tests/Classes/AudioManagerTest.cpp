#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/AudioProvider.h"
#include "Classes/Audio/HoldSound.h"
#include "Classes/Audio/MusicCollages.h"
#include "engine/core/Log.h"
#include "tests/corvel/SoundForTests.h"

#include <optional>

namespace {

struct Device : AudioSurroundings {
    std::map<std::string, BValue> values;
    std::string fadeType;
    BValue loadDeviceValue(const std::string& key, const BValue& otherwise) override { return values.try_emplace(key, otherwise).first->second; }
    void saveDeviceValue(const std::string& key, const BValue& value) override { values[key] = value; }
    std::string musicFadeInType() override { return fadeType; }
};

// Sounds of known levels, configured as below; a sound's file is named after its level in thousandths.
class AudioManagerTest : public SoundTest {
protected:
    AudioManagerTest() {
        for (const int level : {1, 2, 4, 8, 16, 32, 64, 100, 200, 400}) writeSteady(file(level), static_cast<float>(level) / 1000, 20);
        audio.emplace();
        audio->setSurroundings(device);
        audio->initManager();
        audio->loadLocalProgress();
        configure(R"({
            "music": {"A": "100.wav", "B": "200.wav", "C": "400.wav",
                      "SLOW": {"path": "400.wav", "fade_in_duration": 1, "fade_out_duration": 2},
                      "SLOW2": {"path": "200.wav", "fade_in_duration": 1, "fade_out_duration": 2}},
            "ambients": {"WIND": {"path": "8.wav", "looped": false}, "RAIN": "16.wav"},
            "special_groups": {"GUI": {"TAP": {"path": "1.wav", "always_cached": true}, "BELL": {"path": "2.wav", "looped": true}},
                               "HO_MEM_ITEMS": {"single": {"CUP": {"1": "32.wav"}}}},
            "casual_groups": {"KITCHEN": {"POT": {"path": "4.wav", "looped": true}, "LATE": {"path": "2.wav", "delay_before_start": 1},
                                          "CS_P1": {"path": "64.wav", "voice_acting": true}, "CS_P1_A": {"path": "1.wav", "voice_acting": true},
                                          "CS_P10": {"path": "2.wav", "voice_acting": true}}}})");
        audio->resetAudioManagerState();
    }

    static std::string file(int level) { return std::to_string(level) + ".wav"; }
    void configure(const std::string& json) {
        write("sounds.json", json);
        audio->loadSingleSoundsResConfig("sounds.json");
    }
    // What plays of a group is heard once it is loaded.
    int heardAfter(double seconds) {
        for (const int level : {1, 2, 4, 8, 16, 32, 64}) sounds().getSoundInfo(file(level));
        return SoundTest::heardAfter(seconds);
    }
    int heard() { return heardAfter(0); }

    Device device;
    std::optional<AudioManager> audio;
};

TEST_F(AudioManagerTest, musicFadesOverIntoTheNext) {
    audio->playMusic("SLOW", true);
    EXPECT_EQ(heard(), 0) << "no bang before the fade";
    EXPECT_NEAR(heardAfter(0.5), 200, 8);
    EXPECT_EQ(heardAfter(0.6), 400);

    audio->playMusic("SLOW2", true);
    EXPECT_NEAR(heardAfter(0.5), 300 + 100, 12);
    EXPECT_NEAR(heardAfter(0.5), 200 + 200, 12);
    // A third cuts the first short, and the first's fade doesn't touch it.
    audio->playMusic("A", true);
    EXPECT_NEAR(heard(), 200 + 100, 4);
    EXPECT_NEAR(heardAfter(1), 100 + 100, 4);
    EXPECT_EQ(heardAfter(3), 100);
    EXPECT_FALSE(sounds().isBackgroundMusicPlaying(SMMC_2));

    audio->playMusic("SLOW", true);
    heardAfter(0.5);
    audio->stopMusic(1);
    EXPECT_NEAR(heard(), 200, 8) << "it fades out from where it is";
    EXPECT_NEAR(heardAfter(0.5), 100, 8);
    EXPECT_EQ(heardAfter(0.6), 0);

    audio->playMusic("SLOW", true);
    heardAfter(1.1);
    audio->stopMusic(0);
    audio->playMusic("SLOW", true);
    heardAfter(2.1);
    audio->onAdVideoOpened("");
    audio->onAdClosed("");
    EXPECT_EQ(heard(), 400) << "the end of its old fade leaves its new beginning alone";
    audio->stopMusic(0.01f);
    heardAfter(0.1);

    device.fadeType = "EXPONENTIAL";
    audio->playMusic("SLOW", true);
    EXPECT_EQ(heardAfter(0.5), 12) << "3 of 100";
}

TEST_F(AudioManagerTest, theBackgroundSilencesEverything) {
    AudioProvider provider(&*audio);
    provider.cacheCasualSoundGroup("KITCHEN");
    provider.cacheSpecSound(SSG_GUI, "BELL");
    provider.cacheSpecSound(SSG_HO_MEM_ITEMS, "CUP|1");
    provider.playMusic("A", true);
    provider.playAmbient("WIND");
    provider.playCasualSound("KITCHEN", "POT");
    provider.playSpecSound(SSG_GUI, "BELL");
    provider.playSpecSound(SSG_GUI, "TAP");
    provider.playSpecSound(SSG_HO_MEM_ITEMS, "CUP|1");
    EXPECT_EQ(heard(), 100 + 8 + 4 + 2 + 1 + 32);
    provider.pauseSpecSound(SSG_GUI, "BELL");

    audio->suspendManager();
    EXPECT_EQ(heardAfter(1), 0);
    provider.cacheAmbient("RAIN");
    EXPECT_TRUE(sounds().getSoundInfo(file(16)).checkType(BValue::NONE)) << "nothing loads meanwhile";
    audio->resumeManager();
    EXPECT_FALSE(sounds().getSoundInfo(file(16)).checkType(BValue::NONE));
    EXPECT_EQ(heard(), 100 + 8 + 4 + 1 + 32) << "what the game had paused stays so";

    provider.playCasualSound("KITCHEN", "CS_P10");
    EXPECT_EQ(heard(), 100 + 8 + 4 + 1 + 32 + 2) << "the same file as the paused one";
    audio->suspendManager();
    EXPECT_EQ(heard(), 0);
    audio->resumeManager();
    EXPECT_EQ(heard(), 100 + 8 + 4 + 1 + 32 + 2);

    EXPECT_EQ(heardAfter(21), 100 + 8 + 4);
    audio->suspendManager();
    audio->resumeManager();
    EXPECT_EQ(heard(), 100 + 8 + 4) << "what has ended doesn't come back";
}

TEST_F(AudioManagerTest, whatBeginsInTheBackgroundIsHeardOnReturn) {
    AudioProvider provider(&*audio);
    provider.cacheSpecSound(SSG_GUI, "BELL");
    audio->suspendManager();
    provider.playMusic("A", true);
    provider.playAmbient("WIND");
    provider.playSpecSound(SSG_GUI, "BELL");
    provider.resumeAllSounds();
    EXPECT_EQ(heard(), 0);
    audio->resumeManager();
    EXPECT_EQ(heard(), 100 + 8 + 2);
}

TEST_F(AudioManagerTest, soundsOfOneFileLeaveEachOtherAlone) {
    AudioProvider provider(&*audio), other(&*audio);
    provider.cacheSpecSound(SSG_GUI, "BELL");
    other.cacheCasualSoundGroup("KITCHEN");
    other.playCasualSound("KITCHEN", "CS_P10");
    other.runCasualSoundAction("KITCHEN", "CS_P10", FadeSoundTo::create(1, 0, FadeSoundTo::LINEAR).get());
    provider.playSpecSound(SSG_GUI, "BELL");
    EXPECT_EQ(heardAfter(1.1), 2);
    other.stopCasualSound("KITCHEN", "CS_P10");
    EXPECT_EQ(heard(), 2);
    other.freeAllSounds();
    EXPECT_EQ(heard(), 2);
    provider.freeAllSounds();
    EXPECT_EQ(heard(), 0);
    EXPECT_TRUE(sounds().getSoundInfo(file(2)).checkType(BValue::NONE)) << "nobody needs it any more";
}

TEST_F(AudioManagerTest, soundsStayAsLongAsSomebodyKeepsThem) {
    AudioProvider stranger(&*audio);
    std::optional<AudioProvider> first(std::in_place, &*audio), second(std::in_place, &*audio);
    first->cacheCasualSoundGroup("KITCHEN");
    second->cacheCasualSoundGroup("KITCHEN");
    stranger.playCasualSound("KITCHEN", "POT");
    EXPECT_EQ(heard(), 0) << "only who has loaded the group may play it";
    second->playCasualSound("KITCHEN", "POT");
    second->cacheAmbient("WIND");
    second->playAmbient("WIND");
    first.reset();
    EXPECT_EQ(heard(), 4 + 8);
    const auto hold = HoldSound::create(1);
    audio->runCasualSoundAction("KITCHEN", "POT", hold.get());
    second.reset();
    EXPECT_EQ(heard(), 4 + 8) << "held for a second, and an ambient that plays stays";
    EXPECT_EQ(heardAfter(1.1), 8);
    EXPECT_FALSE(audio->isCasualSoundCached("KITCHEN", "POT"));

    stranger.playSpecSound(SSG_GUI, "TAP");
    EXPECT_EQ(heard(), 8 + 1) << "always there";
}

TEST_F(AudioManagerTest, aSoundWithADelayCanBeStoppedPausedOrSilencedBeforeItBegins) {
    AudioProvider provider(&*audio);
    provider.cacheCasualSoundGroup("KITCHEN");
    provider.playCasualSound("KITCHEN", "LATE");
    EXPECT_EQ(heardAfter(0.9), 0);
    EXPECT_EQ(heardAfter(0.2), 2);
    provider.playCasualSound("KITCHEN", "LATE");
    provider.stopCasualSound("KITCHEN", "LATE");
    EXPECT_EQ(heardAfter(1.5), 0);
    provider.playCasualSound("KITCHEN", "LATE");
    provider.pauseAllSounds();
    EXPECT_EQ(heardAfter(1.5), 0);
    provider.resumeAllSounds();
    EXPECT_EQ(heard(), 2);
    provider.playCasualSound("KITCHEN", "LATE");
    provider.setCasualSoundVolume("KITCHEN", "LATE", 0);
    EXPECT_EQ(heardAfter(1.5), 0);
    provider.playCasualSound("KITCHEN", "LATE");
    EXPECT_EQ(heardAfter(1.5), 2);
}

TEST_F(AudioManagerTest, aSoundThatBeginsAnewWhileItFadesOutIsHeard) {
    AudioProvider provider(&*audio);
    provider.cacheCasualSoundGroup("KITCHEN");
    provider.cacheSpecSound(SSG_GUI, "BELL");
    const auto play = [&] {
        provider.playCasualSound("KITCHEN", "POT");
        provider.playSpecSound(SSG_GUI, "BELL");
    };
    play();
    provider.runCasualSoundAction("KITCHEN", "POT", FadeSoundTo::create(1, 0, FadeSoundTo::LINEAR).get());
    provider.runSpecSoundAction(SSG_GUI, "BELL", FadeSoundTo::create(1, 0, FadeSoundTo::LINEAR).get());
    EXPECT_EQ(heardAfter(0.5), 2 + 1);
    play();
    EXPECT_EQ(heardAfter(1), 4 + 2);
}

TEST_F(AudioManagerTest, theLastFadeHasTheLastWord) {
    AudioProvider provider(&*audio);
    provider.cacheSpecSound(SSG_GUI, "BELL");
    provider.playSpecSound(SSG_GUI, "BELL");
    provider.playMusic("A", true);
    provider.playAmbient("WIND");
    const auto fadeAll = [&](float seconds, int volume) {
        provider.runSpecSoundAction(SSG_GUI, "BELL", FadeSoundTo::create(seconds, volume, FadeSoundTo::LINEAR).get());
        provider.runMusicAction(FadeSoundTo::create(seconds, volume, FadeSoundTo::LINEAR).get());
        provider.runAmbientAction(FadeSoundTo::create(seconds, volume, FadeSoundTo::LINEAR).get());
    };
    fadeAll(2, 0);
    fadeAll(1, 50);
    EXPECT_EQ(heardAfter(2.1), 50 + 4 + 1);
    for (const float seconds : {1.f, 0.f}) {
        fadeAll(seconds, 0);
        provider.playSpecSound(SSG_GUI, "BELL");
        provider.playMusic("A", true);
        provider.playAmbient("WIND");
        EXPECT_EQ(heardAfter(1.1), 100 + 8 + 2) << "asked for again";
    }
}

TEST_F(AudioManagerTest, anAmbientComesBackAsLoudAsItWasAndLeavesTheNextRoomsAlone) {
    AudioProvider provider(&*audio);
    audio->setGlobalSoundVolume(50, 50);
    provider.playAmbient("RAIN");
    provider.setAmbientVolume(100);
    EXPECT_EQ(heard(), 8);
    provider.pauseAmbient();
    EXPECT_EQ(heard(), 0);
    provider.resumeAmbient();
    EXPECT_EQ(heard(), 8);

    provider.setAmbientVolume(0);
    provider.runAmbientAction(FadeSoundTo::create(1, 100, FadeSoundTo::LINEAR).get());
    EXPECT_EQ(heardAfter(0.5), 4);
    provider.resumeAmbient();
    EXPECT_EQ(heard(), 4);
    EXPECT_EQ(heardAfter(0.6), 8);
}

TEST_F(AudioManagerTest, anAmbientThatFadesOutLeavesTheNextAlone) {
    AudioProvider provider(&*audio);
    provider.playAmbient("WIND");
    provider.runAmbientFadeStop(1);
    EXPECT_EQ(heardAfter(0.5), 4);
    provider.playAmbient("RAIN");
    EXPECT_EQ(heardAfter(1), 16);
    provider.runAmbientFadeStop(1);
    heardAfter(0.5);
    provider.playAmbient("RAIN");
    EXPECT_EQ(heardAfter(1), 16) << "asked for again";
    provider.runAmbientFadeStop(1);
    EXPECT_EQ(heardAfter(1.1), 0);
    EXPECT_EQ(provider.getCurrentAmbient(), "");

    std::optional<AudioProvider> window(std::in_place, &*audio);
    window->playAmbient("WIND");
    window->runAmbientFadeStop(1);
    window.reset();
    heardAfter(1.1);
    EXPECT_EQ(provider.getCurrentAmbient(), "") << "also when who asked for it has closed meanwhile";
}

TEST_F(AudioManagerTest, thePlayersSettingsTurnEverythingDown) {
    AudioProvider provider(&*audio);
    provider.cacheCasualSoundGroup("KITCHEN");
    provider.playMusic("C", true);
    provider.playCasualSound("KITCHEN", "POT");
    provider.playCasualSound("KITCHEN", "CS_P1");
    ASSERT_EQ(heard(), 400 + 4 + 64);
    audio->onAdVideoOpened("");
    EXPECT_EQ(heard(), 64) << "spoken lines go on under an ad";
    audio->onAdClosed("");
    EXPECT_EQ(heard(), 400 + 4 + 64);
    audio->setGlobalMusicVolume(50);
    EXPECT_EQ(heard(), 100 + 4 + 64);
    audio->setGlobalMusicVolume(101);
    audio->setGlobalSoundVolume(50, 50);
    EXPECT_EQ(heard(), 100 + 1 + 64);
    audio->setVoiceActingEnabled(false);
    provider.playCasualSound("KITCHEN", "CS_P1");
    EXPECT_EQ(heard(), 100 + 1);
    audio->setMusicEnabled(false);
    audio->setAMSoundsEnable(false);
    EXPECT_EQ(heard(), 0);
    EXPECT_EQ(device.values["AM_MUSIC_VOL"].getInt(), 50);

    AudioManager next;
    next.setSurroundings(device);
    next.loadLocalProgress();
    EXPECT_FALSE(next.isMusicEnabled() || next.isAMSoundsEnable() || next.isVoiceActingEnabled());
    EXPECT_EQ(next.getGlobalSoundVolume(), 50);
}

TEST_F(AudioManagerTest, linesFallSilentWithTheirSetting) {
    std::optional<AudioProvider> provider(std::in_place, &*audio);
    provider->cacheCasualSoundGroup("KITCHEN");
    provider->playCasualSound("KITCHEN", "CS_P1");
    provider->runCasualSoundAction("KITCHEN", "CS_P1", HoldSound::create(5).get());
    provider.reset();
    ASSERT_EQ(heard(), 64);
    audio->suspendManager();
    audio->setVoiceActingEnabled(false);
    audio->resumeManager();
    EXPECT_EQ(heard(), 0);
    EXPECT_FALSE(audio->isCasualSoundCached("KITCHEN", "CS_P1")) << "the line alone held its group";
}

// As in the settings, which pause the room.
TEST_F(AudioManagerTest, aPausedVoiceFollowsItsSliderAndStaysAsSoftAsItWas) {
    AudioProvider provider(&*audio);
    provider.cacheCasualSoundGroup("KITCHEN");
    provider.playCasualSound("KITCHEN", "CS_P1");
    provider.setCasualSoundVolume("KITCHEN", "CS_P1", 50);
    provider.pauseCasualSound("KITCHEN", "CS_P1");
    audio->setGlobalVoiceVolume(50);
    provider.resumeCasualSound("KITCHEN", "CS_P1");
    EXPECT_EQ(heard(), 16);
}

// What plays in the middle of each second, for ten seconds.
TEST_F(AudioManagerTest, collagesPlayTheirPieces) {
    const std::string a = R"({"type": "TIME_PLAY", "music_id": "A", "duration": 1})", b = R"({"type": "TIME_PLAY", "music_id": "B", "duration": 2.0})",
                      loop = R"({"type": "LOOP_PLAY", "music_id": "C"})";
    const auto repeat = [](const std::string& what, const std::string& how) { return R"({"type": "REPEAT", "repeated_collage": )" + what + ", " + how + "}"; };
    const auto sequence = [](const std::string& what) { return R"({"type": "SEQUENCE", "nested_collages": [)" + what + "]}"; };
    const struct { std::string collage, heard; } cases[] = {
        {a, "A---------"},
        {loop, "CCCCCCCCCC"},
        {sequence(a + "," + b + "," + a), "ABBA------"},
        {sequence(a + R"(, 5, {"type": "NO"}, )" + loop + "," + b), "ACCCCCCCCC"},
        {sequence(""), "----------"},
        {repeat(b, R"("repeat_count": 2)"), "BBBB------"},
        {sequence(repeat(b, R"("repeat_count": 2.0)") + "," + a), "A---------"},
        {repeat(sequence(a + "," + b), R"("repeat_forever": true)"), "ABBABBABBA"},
        {repeat("{}", R"("repeat_forever": true)"), "----------"},
        {R"({"music_id": "A"})", "----------"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.collage);
        configure(R"({"music_collages": {")" + c.heard + R"(": )" + c.collage + "}}");
        audio->runMusicCollage(c.heard);
        std::string heard;
        for (int second = 0; second < 10; ++second) {
            const int level = SoundTest::heardAfter(0.5);
            heard += level == 100 ? 'A' : level == 200 ? 'B' : level == 400 ? 'C' : level == 0 ? '-' : '?';
            SoundTest::heardAfter(0.5);
        }
        EXPECT_EQ(heard, c.heard);
        audio->stopCurrentlyPlayingMusicCollage();
        EXPECT_EQ(SoundTest::heard(), 0);
    }
}

TEST_F(AudioManagerTest, aResetKeepsOnlyTheLoadingScreensMusic) {
    configure(R"({"music_collages": {"WAIT": {"type": "LOOP_PLAY", "music_id": "SLOW"}, "PLAY": {"type": "LOOP_PLAY", "music_id": "A"}}})");
    AudioProvider provider(&*audio);
    for (const bool loading : {false, true}) {
        provider.cacheCasualSoundGroup("KITCHEN");
        provider.playCasualSound("KITCHEN", "POT");
        provider.playAmbient("WIND");
        provider.runMusicCollage("PLAY");
        if (loading) provider.runLoadingScreenCollage("WAIT");
        heardAfter(0.5);
        audio->onAdVideoOpened("");
        audio->resetAudioManagerState();
        EXPECT_EQ(heardAfter(0.5), loading ? 400 : 0);
        EXPECT_FALSE(provider.isCasualGroupCached("KITCHEN"));
        provider.playSpecSound(SSG_GUI, "TAP");
        EXPECT_EQ(heard(), loading ? 401 : 1);
        provider.stopSpecSound(SSG_GUI, "TAP");
    }
}

TEST_F(AudioManagerTest, theLoadingScreensMusicComesBackAfterOther) {
    configure(R"({"music_collages": {"WAIT": {"type": "LOOP_PLAY", "music_id": "A"}}})");
    AudioProvider provider(&*audio);
    provider.runLoadingScreenCollage("WAIT");
    EXPECT_EQ(heardAfter(0.5), 100);
    provider.playMusic("B", true);
    EXPECT_EQ(heardAfter(0.5), 200);
    provider.runLoadingScreenCollage("WAIT");
    EXPECT_EQ(heardAfter(0.5), 100);
}

TEST_F(AudioManagerTest, aPageLastsAsLongAsItsLines) {
    AudioProvider provider(&*audio);
    EXPECT_EQ(provider.getCasualSoundGroupDurationForCSPage("KITCHEN", "P1"), 0);
    provider.cacheCasualSoundGroup("KITCHEN");
    EXPECT_FLOAT_EQ(provider.getCasualSoundGroupDurationForCSPage("KITCHEN", "P1"), 40);
    EXPECT_EQ(provider.getCasualSoundGroupDurationForCSPage("KITCHEN", ""), 0);
    EXPECT_EQ(audio->getMemHoPickUpSound("CUP"), "CUP|1");
}

TEST_F(AudioManagerTest, laterFilesChangeOnlyWhatTheyName) {
    configure(R"({"casual_groups": {"KITCHEN": {"POT": {"start_volume": 50}, "LID": "8.wav"}}, "ambients": 7, "music": {"A": [1]}})");
    for (const char* damaged : {"", "[]", "{\"music\": {\"A\": ", "null"}) configure(damaged);
    configure(R"({"music_collages": {"DEEP": {"a": )" + std::string(100000, '[') + std::string(100000, ']') + "}}}");
    AudioProvider provider(&*audio);
    provider.cacheCasualSoundGroup("KITCHEN");
    provider.playCasualSound("KITCHEN", "POT");
    provider.playCasualSound("KITCHEN", "LID");
    provider.playMusic("A", false);
    EXPECT_EQ(heard(), 2 + 8 + 100);
}

TEST_F(AudioManagerTest, theSoundsOfTheSampleAreHeard) {
    const int errors = engine::errorsLogged();
    audio.emplace();
    audio->loadSoundsResConfigs("data/resdb/sounds/");
    audio->loadLocalProgress();
    audio->resetAudioManagerState();
    AudioProvider provider(&*audio);
    provider.cacheAmbient("NIGHT");
    for (const char* file : {"night", "tap", "chime"}) EXPECT_GT(sounds().getSoundInfo("sounds/" + std::string(file) + ".ogg").at("Duration").getFloat(), 0.2f) << file;
    for (const char* piece : {"GARDEN", "ATTIC"}) {
        provider.runMusicCollage(piece);
        SoundTest::heardAfter(4);
        EXPECT_TRUE(sounds().isBackgroundMusicPlaying(audio->getCurrentMusicChannel())) << piece;
    }
    EXPECT_EQ(engine::errorsLogged(), errors);
}

} // namespace
