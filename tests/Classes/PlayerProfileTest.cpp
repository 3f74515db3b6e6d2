/*
 * Runs the player profile on stored progress, chapters and settings, and checks what it saves,
 * reports and tells its listeners. Game serves as the surroundings of both the profile and the
 * data manager: it keeps the values of an act in maps and logs opened scenes and reports as text.
 * ProgressForTests holds the saved tags, the clock and counts of writes and requests, which tests
 * set or read directly. Tests about chapters call loadStory first, and those in which a scene
 * opens need a Stage whose frame is run. The last two tests work with LocalStorage and real files.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "Classes/Profile/LocalStorage.h"
#include "Classes/Profile/PlayerProfile.h"
#include "corvel/game/BGameManager.h"
#include "engine/scene/Stage.h"
#include "tests/Classes/ProgressForTests.h"
#include "tests/corvel/FilesTest.h"

#include <set>

namespace {

struct Game : ProfileSurroundings, DataSurroundings {
    ProgressForTests progress;
    // Tests set this to null to act as if nobody had signed in; progress itself stays in place.
    ServerCommunicator* server = &progress;
    // Values saved in a memory go to act. Only getMemSaveBValue falls back to earlierAct;
    // getMemSaveString ignores it, which lets a test tell which of the two the profile asked.
    BValue::Map earlierAct, act, actDialogs;
    std::set<std::string> reached;
    std::vector<std::string> events;

    ServerCommunicator* getServerCommunicator() override { return server; }
    void setMemSaveValue(const std::string& name, const BValue& value) override { act[name] = value; }
    std::string getMemSaveString(const std::string& name, const std::string& otherwise) override { return act.contains(name) ? act[name].getString() : otherwise; }
    BValue getMemSaveBValue(const std::string& name, const BValue& otherwise) override {
        if (act.contains(name)) return act[name];
        return earlierAct.contains(name) ? earlierAct[name] : otherwise;
    }
    void setMemDialogHistory(const std::string& key, const BValue& value) override { actDialogs[key] = value; }
    BValue getMemDialogHistory(const std::string& key, const BValue& otherwise) override { return actDialogs.contains(key) ? actDialogs[key] : otherwise; }
    void openGameScene(const std::string& scene, bool) override { events.push_back("open " + scene); }
    // Logs the type and the first parameter, such as "117 B", and so needs at least one parameter.
    void reportEvent(int type, const BValue::Map& parameters) override { events.push_back(std::to_string(type) + " " + parameters.begin()->second.getString()); }
    void reportEpisodeStart(const std::string& episode) override { events.push_back("episode " + episode); }
    bool isStoryPointReached(const std::string& point) override { return reached.contains(point); }

    // Empties the log as it returns it, so a check sees what happened since the last call.
    std::vector<std::string> heard() { return std::exchange(events, {}); }
};

struct Listener : PlayerProfileListener {
    std::vector<std::string> heard;
    void onPlayerProfileGamePartSwitched(const std::string& part) override { heard.push_back(part); }
    void onPlayerProfileSceneChangeUnlockState(const std::string& scene, bool unlocked) override { heard.push_back(scene + (unlocked ? " open" : " closed")); }
    void onPlayerProfileSceneChangeMode(const std::string& scene, const std::string& mode) override { heard.push_back(scene + " " + mode); }
};

using Heard = std::vector<std::string>;

class PlayerProfileTest : public FilesTest {
protected:
    PlayerProfileTest() {
        data.setSurroundings(&game);
        profile.setSurroundings(&game);
    }
    void loadStory() {
        for (const char* scene : {R"({"scene_id": "FOYER", "scene_type": "LC", "scene_modes": {"DEFAULT": {}, "NIGHT": {}}})",
                                  R"({"scene_id": "CLOCK", "scene_type": "MG", "scene_modes": {"DEFAULT": {}}})"}) {
            write("scene.json", scene);
            data.loadSingleSceneInfo("scene.json");
        }
        // The story is built for its edge cases. BROKEN starts with a chapter that doesn't exist.
        // DARK asks for FOG, which no scene has, and NIGHT, which FOYER alone has. MEM_CAT belongs
        // to another game part and names no start scene. In CH1 the switch fire waits for a
        // trigger, while named has none.
        write("chapters.json", R"({
            "chapters_count": 2,
            "world_states": {"DAY": {"default_modes": ["SUN"]}, "DARK": {"default_modes": ["FOG", "NIGHT"]}},
            "opened_state_switchers": {"FOYER": [{"switcher": "CH1", "opened": true}]},
            "game_parts_switchers": {"STORY_1": {"start_chapter": "CH1"}, "BROKEN": {"start_chapter": "NOWHERE"}},
            "chapters_switchers": {
                "CH1": {"game_part": "STORY_1", "world_state": "DAY", "start_scene": "FOYER", "scenes_states": {"CLOCK": {"mode": "WOUND"}},
                        "mid_chapter_switches": {"fire": {"world_state": "DARK", "trigger": "FIRE"}, "named": {"world_state": "DAY", "scenes_modes": {"CLOCK": "BURNT"}}}},
                "CH2": {"game_part": "STORY_1", "world_state": "DARK", "start_scene": "FOYER", "scenes_states": {}},
                "MEM_CAT": {"game_part": "MEMORIES", "world_state": "DARK", "scenes_states": {}}}})");
        data.parseChaptersSwitchersConfig("chapters.json");
    }

    // Declared before data and profile, which are given its address, so that it outlives them.
    Game game;
    ProgressForTests& progress = game.progress;
    DataManager data;
    PlayerProfile profile{data};
};

TEST_F(PlayerProfileTest, sessionValuesLieUnderTheOpenScene) {
    profile.setSessionBool("door", true);
    profile.setSessionSavesPrefix("FOYER");
    profile.setSessionInt("steps", 3);
    // Keys are the prefix, a bar and the name. The door was saved before a prefix was set, so it
    // lies under "|door" and isn't found from FOYER.
    EXPECT_EQ(profile.getValueTag("SESSION"), (BValue::Map{{"|door", true}, {"FOYER|steps", 3}}));
    EXPECT_FALSE(profile.getSessionBool("door", false));
    EXPECT_EQ(profile.getSessionInt("steps", 0), 3);
    // A value of another kind counts as missing: the stored 3 is not turned into text.
    EXPECT_EQ(profile.getSessionString("steps", "none"), "none");

    game.server = nullptr; // before the player has signed in
    // Without a server the value is dropped and reading gives the default. Progress still counts
    // as loaded, so nothing waits for it.
    profile.setSessionInt("steps", 4);
    EXPECT_EQ(profile.getSessionInt("steps", 7), 7);
    EXPECT_TRUE(profile.isProgressLoaded());
    EXPECT_TRUE(profile.getValueTag("SESSION").checkType(BValue::NONE));
}

TEST_F(PlayerProfileTest, aNewPlayerBeginsTheStoryOnceTheClockRuns) {
    loadStory();
    EXPECT_FALSE(profile.isNeedToRestoreIncompatibleProgress());
    // This call has no clock yet, the next one has a clock but no loaded progress. Neither may
    // write, or a wrong first day would stay in the save.
    profile.firstPlayInit();
    progress.loaded = false;
    progress.now = 1000;
    profile.firstPlayInit();
    progress.loaded = true;
    EXPECT_EQ(progress.writes, 0) << "neither without a clock nor without progress";

    progress.testGroup = "B";
    profile.firstPlayInit();
    EXPECT_EQ(profile.getFirstPlayedTime(), 1000);
    EXPECT_EQ(profile.getCurrentGamePart(), "STORY_1");
    EXPECT_EQ(profile.getCurrentChapterID(), "CH1");
    EXPECT_EQ(game.heard(), (Heard{"episode 1", "117 B"}));

    profile.setCurrentChapter("CH2");
    progress.writes = 0;
    // The first play time is set by now, so another call neither writes nor puts the player back
    // to CH1.
    profile.firstPlayInit();
    EXPECT_EQ(progress.writes, 0);
    EXPECT_TRUE(game.heard().empty());

    // A missing game part means damaged progress only for someone who has played; the new player
    // at the top has none either.
    profile.setCurrentGamePart("");
    EXPECT_TRUE(profile.isNeedToRestoreIncompatibleProgress());
}

TEST_F(PlayerProfileTest, chaptersChangeScenesAndOpenTheFirstOne) {
    loadStory();
    engine::Stage stage;
    Listener listener;
    profile.addPlayerProfileListener(&listener);
    // Adding a listener twice must not make it hear everything twice.
    profile.addPlayerProfileListener(&listener);
    profile.switchGamePart("STORY_1", true, true);
    // The order counts: scenes already have their modes and locks when listeners learn of the new
    // game part.
    EXPECT_EQ(listener.heard, (Heard{"FOYER DEFAULT", "CLOCK WOUND", "FOYER open", "STORY_1"}));
    EXPECT_EQ(game.heard(), Heard{"episode 1"}) << "the scene opens later";
    // The switch only queues the opening; it happens in the stage's next frame.
    stage.frame(0);
    EXPECT_EQ(game.heard(), Heard{"open FOYER"});
    EXPECT_EQ(profile.loadLastVisitScene(), "FOYER");
    EXPECT_EQ(profile.getPreviousGamePartChapterID(), "");

    listener.heard.clear();
    profile.switchChapter("CH2", false, false, false, true);
    EXPECT_EQ(profile.getSceneMode("FOYER"), "NIGHT");
    // DARK gives FOYER its NIGHT. CLOCK has no such mode and CH2 doesn't mention it, so it goes
    // back from WOUND to DEFAULT.
    EXPECT_EQ(listener.heard, (Heard{"FOYER NIGHT", "CLOCK DEFAULT"}));
    EXPECT_EQ(profile.getPreviousGamePartChapterID(), "") << "the game part is the same";

    profile.delPlayerProfileListener(&listener);
    // Comparing all the tags shows that unknown names are turned down before anything is written.
    // BROKEN is the hard case, as the game part is found and just its chapter is missing.
    const auto before = progress.tags;
    profile.switchChapter("CH99", false, true, false, true);
    profile.switchGamePart("NOWHERE", false, true);
    profile.switchGamePart("BROKEN", false, true);
    profile.applyMidChapterSwitchByName("NOWHERE");
    EXPECT_EQ(progress.tags, before);
}

TEST_F(PlayerProfileTest, memoriesLeaveTheStoryWhereItWas) {
    loadStory();
    engine::Stage stage;
    profile.switchGamePart("STORY_1", false, false);
    profile.setCurrentLocationID("FOYER");
    profile.saveLastNotFinishDialogID("CAT");
    profile.saveSpeechChoiceNextID("CAT", 1, 5);

    // Leftovers of an earlier act, which must not show up in the new memory: both loads below give
    // an empty string.
    game.earlierAct = {{"NOT_FINISH_DLG_ID", "DOG"}, {"last_visit_scene", "ATTIC"}};
    profile.switchChapter("MEM_CAT", false, true, true, false);
    EXPECT_EQ(profile.getPreviousGamePartLocation(), "FOYER");
    EXPECT_EQ(profile.loadLastNotFinishDialogID(), "");
    EXPECT_EQ(profile.loadLastVisitScene(), "") << "each act begins in its own scene";
    // The story's answer 5 is hidden in the memory, and -1 stands for no choice yet.
    EXPECT_EQ(profile.getSpeechChoiceNextID("CAT", 1), -1);
    // Saved after the switch but before the frame, and still GARDEN is opened: the queued opening
    // reads the last scene when it runs.
    profile.saveLastVisitScene("GARDEN");
    profile.saveSpeechChoiceNextID("CAT", 1, 6);
    EXPECT_EQ(profile.getSpeechChoiceNextID("CAT", 1), 6);
    EXPECT_EQ(profile.getSceneMode("CLOCK"), "DEFAULT") << "by the memory, not by what the story stored";
    game.heard();
    stage.frame(0);
    EXPECT_EQ(game.heard(), Heard{"open GARDEN"});

    // CH1 starts in DAY, but its switch fire has a trigger that is already reached, so returning
    // to the chapter applies it at once. The story's own values, CAT and 5, come back untouched by
    // the memory.
    game.reached = {"FIRE"};
    profile.switchChapter("CH1", false, false, true, false);
    EXPECT_EQ(profile.loadLastVisitScene(), "FOYER");
    EXPECT_EQ(profile.loadLastNotFinishDialogID(), "CAT");
    EXPECT_EQ(profile.getSpeechChoiceNextID("CAT", 1), 5);
    EXPECT_EQ(profile.getCurrentWorldState(), "DARK") << "the fire has broken out already";
    profile.applyMidChapterSwitchByName("named");
    EXPECT_EQ(profile.getCurrentWorldState(), "DAY");
    EXPECT_EQ(profile.getSceneMode("CLOCK"), "BURNT");
}

TEST_F(PlayerProfileTest, onlyChangedLocationsAreReported) {
    loadStory();
    Listener listener;
    profile.addPlayerProfileListener(&listener);
    // The scene is closed from the start, so nothing changes and nobody is told.
    profile.setSceneUnlock("FOYER", false);
    EXPECT_TRUE(listener.heard.empty());
    profile.setSceneUnlock("FOYER", true);
    profile.setSceneUnlock("CLOCK", true);
    profile.setSceneUnlock("FOYER", false);
    // This variant tells the listeners even though the scene is closed already, hence the second
    // "FOYER closed".
    profile.setSceneUnlockWithoutSendingMetric("FOYER", false);
    EXPECT_EQ(listener.heard, (Heard{"FOYER open", "CLOCK open", "FOYER closed", "FOYER closed"}));
    // Reports are 98 for opening and 99 for closing. CLOCK, of type MG, is missing here although
    // its listeners heard of it; FOYER is of type LC.
    EXPECT_EQ(game.heard(), (Heard{"98 FOYER", "99 FOYER"}));
}

TEST_F(PlayerProfileTest, recordsSurviveValuesOfOtherKinds) {
    progress.tags["PLAYER"]["NOT_PAID_CS_INFO"] = BValue::Map{{"id", 7}, {"scene_id", "FOYER"}};
    // The number in id reads as an empty string without spoiling the scene beside it.
    EXPECT_EQ(profile.loadLastNotPaidCSInfo().id, "");
    EXPECT_EQ(profile.loadLastNotPaidCSInfo().sceneID, "FOYER");
    profile.saveLastNotPaidCSInfo({"CS_1", "FOYER", "NIGHT"});
    EXPECT_EQ(profile.loadLastNotPaidCSInfo().modeID, "NIGHT");

    // A list may come back as a map with its positions as keys. It is read in that order, and the
    // 7 keeps its place as an empty string.
    progress.tags["PLAYER"]["SEGNIFICANT_VARS"] = BValue::Map{{"0", "A"}, {"1", 7}, {"2", "B"}};
    profile.addNewSignificantForStoryChoiceVariant("C");
    EXPECT_EQ(profile.getSignificantForStoryChoicesVariants(), (Heard{"A", "", "B"}));

    progress.tags["MESSAGES"]["MUM"] = "damaged";
    EXPECT_TRUE(profile.getMsgAbonentSaveParam("MUM", "block").checkType(BValue::NONE));
    // The damaged text gives way to a new record, and the second save must add to that record, not
    // replace it.
    profile.saveMsgAbonentParam("MUM", "block", 2);
    profile.saveMsgAbonentParam("MUM", "read", true);
    EXPECT_EQ(profile.getMsgAbonentSaveParam("MUM", "block"), 2);

    EXPECT_FALSE(profile.getHintCompleteProgress("DOOR", "KEY"));
    // Asking alone has already stored an empty list for DOOR, so this getter writes.
    EXPECT_EQ(progress.tags["HINTS"]["DOOR"], BValue::Vector());
    profile.saveHintCompleteProgress("DOOR", "KEY");
    profile.saveHintCompleteProgress("DOOR", "KEY");
    EXPECT_EQ(progress.tags["HINTS"]["DOOR"], BValue::Vector{"KEY"});
    // Saving into a list kept as a map must carry the old entries over, and saving the same hint
    // twice, as above, must not double it.
    progress.tags["HINTS"]["DOOR"] = BValue::Map{{"0", "KEY"}};
    profile.saveHintCompleteProgress("DOOR", "OIL");
    EXPECT_TRUE(profile.getHintCompleteProgress("DOOR", "KEY") && profile.getHintCompleteProgress("DOOR", "OIL"));

    profile.incrementTakenCollectionsCount();
    profile.incrementTakenCollectionsCount();
    EXPECT_EQ(profile.getTakenCollectionsCount(), 2);
}

TEST_F(PlayerProfileTest, daysAreCountedFromTheFirstPlay) {
    // A day is 86400 seconds from the first play: at 87399 it is 86399 seconds old and still day
    // 1, at 87400 day 2. The last two cases pass the 32-bit limit; 2200000000 is stored as a
    // negative int and must be read back as unsigned.
    const struct { int64_t first, now; int day; } cases[] = {{0, 1000, 1}, {1000, 87399, 1}, {1000, 87400, 2}, {2147483000, 2147742200, 4}, {2200000000, 2200086400, 2}};
    for (const auto& c : cases) {
        progress.tags["PLAYER"]["FIRST_PLAY_TIME"] = static_cast<int>(c.first);
        progress.now = c.now;
        EXPECT_EQ(profile.getCurrentPlayedDay(), c.day) << c.first;
    }
    // Too large for 32 bits, so this time must survive in a wider form; text that is no number
    // gives 0.
    profile.savePlayerLastSessionStartTime(5000000000);
    EXPECT_EQ(profile.getPlayerLastSessionStartTime(), 5000000000);
    progress.tags["PLAYER"]["LAST_SESSION_START_TIME"] = "never";
    EXPECT_EQ(profile.getPlayerLastSessionStartTime(), 0);
    // Milliseconds with a fraction; the result is in whole seconds, cut and not rounded up.
    progress.tags["ZUQ"]["ts"] = "1700000000999.5";
    EXPECT_EQ(profile.getZUQLastPlayedTs(), 1700000000u);
}

TEST_F(PlayerProfileTest, watchedAdsWaitInLine) {
    progress.now = 12;
    profile.saveLastViewedAdResourceType(eGivenResourceType::SHARDS);
    // It still takes a place in the queue, under an empty name, and makes a request. As the newest
    // entry it decides the answer below, NONE.
    profile.saveLastViewedAdResourceType(eGivenResourceType::XP); // no ad gives it
    EXPECT_EQ(progress.requests, 2);
    EXPECT_EQ(profile.getLastViewedAdResourceType(), eGivenResourceType::NONE);
    profile.removeFirstFromAdQueue();
    EXPECT_EQ(progress.tags["PLAYER"]["AD_QUEUE"], (BValue::Vector{BValue::Map{{"name", ""}, {"timestamp", "12"}}}));
    profile.removeFirstFromAdQueue();
    progress.writes = 0;
    // Removing from an empty queue must not cost a write.
    profile.removeFirstFromAdQueue();
    EXPECT_EQ(progress.writes, 0);
}

TEST_F(PlayerProfileTest, aPlayersIdCannotChangeALink) {
    progress.playerID = "a&reward=9%20";
    // Escaping & and = keeps the id inside its own parameter, and the first {pid} alone is
    // replaced.
    std::string link = "game://play?id={pid}&again={pid}";
    profile.setPlayerIDToDeeplink(link);
    EXPECT_EQ(link, "game://play?id=a%26reward%3D9%20&again={pid}");
}

TEST_F(PlayerProfileTest, switchesOutliveTheProgramAndVolumesWaitForThem) {
    // Drops what is held in memory by putting a new manager in place, then creates the storage on
    // the same folder. The remembered file paths are forgotten too, so files written since then
    // are found.
    const auto restart = [&] {
        struct Fresh : BGameManager {};
        BGameManager::forceSharedInstance(new Fresh);
        BGameManager::getInstance()->createProfileManager(path("saves"), LocalStorage::create);
        engine::Files::get().forgetFoundPaths();
    };
    restart();
    EXPECT_TRUE(profile.loadAMMusicEnable() && !profile.isCurrentLanguageKorean() && !profile.loadAutoPlayDialogEnable());
    profile.saveAutoPlayEnable(false, true);
    EXPECT_TRUE(data.getDialogAutoPlayEnable());
    // A volume isn't written out by itself: after the restart it is back at 100. The second time
    // determineCurrentLoadingScreenType writes after it and takes the 30 along.
    profile.saveMusicVolume(30);
    restart();
    EXPECT_TRUE(profile.loadAutoPlayDialogEnable());
    EXPECT_EQ(profile.loadMusicVolume(), 100);
    profile.saveMusicVolume(30);
    profile.setCurrentGamePart("EXPLORATION_1");
    profile.determineCurrentLoadingScreenType();
    restart();
    EXPECT_EQ(profile.loadMusicVolume(), 30);
    EXPECT_EQ(profile.getCurrentLoadingScreenTypeLocal(), LST_EXPLORATION);
    EXPECT_EQ(profile.getCurrentLoadingScreenTypeInPlayerSave(), LST_EXPLORATION);
}

TEST_F(PlayerProfileTest, aSaveTakesThePlayersPlaceOrLeavesTheOldOne) {
    const std::unique_ptr<LocalStorage> storage(LocalStorage::create());
    storage->init(path("saves"));
    const auto apply = [&](const char* json) {
        rapidjson::Document save;
        save.Parse(json);
        storage->applySave(save);
    };
    apply(R"({"meta": 1, "data": {"coins": 5, "old": true}, "meta": 2})");
    // A save replaces the old one as a whole, so "old" must be gone afterwards and not merged in.
    // The one before also shows that a doubled meta does no harm.
    apply(R"({"data": {"coins": 6}})");
    // No object, no data, data of the wrong kind, and JSON that doesn't parse: each must leave the
    // coins at 6.
    for (const char* broken : {"7", "{}", R"({"data": 7})", R"({"meta": {}, "data": )"}) apply(broken);
    storage->setInt("volume", 30);
    storage->parentSafelyFlushData();

    engine::Files::get().forgetFoundPaths();
    struct Checked : LocalStorage {} checked; // only the player's slot has a digest that fits
    checked.init(path("saves"));
    EXPECT_EQ(checked.getTagData("Player"), (BProfileManager::Profile{{"coins", 6}}));

    const std::unique_ptr<LocalStorage> again(LocalStorage::create());
    again->init(path("saves"));
    // Reading the player's data first must not move the settings to that slot; the volume is then
    // still read from their own.
    again->getTagData("Player");
    EXPECT_EQ(again->getInt("volume", 0), 30) << "settings stay in their own slot";
    rapidjson::Document slot;
    again->getProfileSave(slot, slot.GetAllocator());
    // Comes after getProfileSave because it works on the data filled in there; meta is then the
    // second and last member.
    again->recalcSaveMetaData(slot, slot.GetAllocator());
    ASSERT_EQ(slot.MemberCount(), 2u);
    EXPECT_STREQ((slot.MemberEnd() - 1)->name.GetString(), "meta");
    EXPECT_EQ(slot["data"]["volume"].GetInt(), 30);
}

} // namespace
