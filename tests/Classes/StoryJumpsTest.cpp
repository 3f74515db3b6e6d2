#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "tests/corvel/FilesTest.h"

#include <set>

namespace {

using Texts = std::vector<std::string>;

struct Story : DataSurroundings {
    std::set<std::string> reached;
    std::string act;
    bool isStoryPointReached(const std::string& point) override { return reached.contains(point); }
    std::string currentMemoryAct() override { return act; }
};

class StoryJumpsTest : public FilesTest {
protected:
    StoryJumpsTest() {
        data.setSurroundings(&story);
        for (const auto& [id, type] : {std::pair{"FOYER", "LC"}, {"CLOCK", "MG"}, {"GARDEN", "LC"}}) {
            write("scene.json", std::string(R"({"scene_id": ")") + id + R"(", "scene_type": ")" + type + "\"}");
            data.loadSingleSceneInfo("scene.json");
        }
    }
    void loadJumps(const std::string& json) {
        write("jumps.json", json);
        data.loadStoryJumpsConfig("jumps.json");
    }
    void loadChapters(const std::string& json) {
        write("chapters.json", json);
        data.parseChaptersSwitchersConfig("chapters.json");
    }
    const sStoryJumpInfo& jump(const std::string& id) { return *data.getStoryJumpInfo(id); }
    const std::vector<sSceneStoryJumpState>& states(const std::string& id, const std::string& scene) { return jump(id).scenesStates.at(scene); }

    Story story;
    DataManager data;
};

TEST_F(StoryJumpsTest, eachJumpKnowsWhatHappenedBefore) {
    loadJumps(R"({"story_jumps": {
            "A": {"require_dlc_groups": ["core"], "background_dlc_groups": ["attic", "cellar"], "items_inv": ["KEY", 7, "OIL"],
                  "generated_story_points_for_next_jumps": ["CAT@END"],
                  "choices_for_next_jumps": [{"choices_id": 3, "A": {"str": "Run", "story_points": ["RUN"]}, "B": 5}, 7],
                  "completed_scripted_sequence_blocks_for_next_jumps": {"MUM": ["hello", 7], "DAD": "none"}},
            "B": {"require_dlc_groups": ["attic"], "background_dlc_groups": ["roof"], "items_inv": "KEY"}},
        "story_jumps_order": ["A", "A", 7, "B", "C", "A"]})");

    EXPECT_EQ(jump("A").items, (Texts{"KEY", "", "OIL"}));
    EXPECT_EQ(jump("A").requiredGroups, Texts{"core"});
    EXPECT_TRUE(jump("A").ownStoryPoints.empty() && jump("A").ownChoices.empty() && jump("A").ownCompletedBlocks.empty());
    EXPECT_TRUE(jump("B").items.empty());
    EXPECT_EQ(jump("B").requiredGroups, (Texts{"core", "attic"}));
    EXPECT_EQ(jump("B").backgroundGroups, (Texts{"cellar", "roof"}));

    const sStoryJumpInfo& last = jump("C"); // only the order names it
    EXPECT_EQ(last.requiredGroups, (Texts{"core", "attic"}));
    EXPECT_EQ(last.storyPointsToAdd, std::set<std::string>{"CAT@END"});
    EXPECT_EQ(last.completedBlocksToApply, (CompletedBlocks{{"MUM", {"hello"}}}));
    ASSERT_EQ(last.earlierChoices.size(), 1u);
    ASSERT_EQ(last.earlierChoices[0].size(), 2u);
    EXPECT_EQ(last.earlierChoices[0][0].choicesID, 3);
    EXPECT_EQ(last.earlierChoices[0][0].variantA.storyPoints, Texts{"RUN"});
    EXPECT_EQ(last.earlierChoices[0][1].choicesID, 0);
}

TEST_F(StoryJumpsTest, damagedFilesChangeNothing) {
    const std::string whole = R"({"chapters_count": 2, "world_states": {"DAY": {"default_modes": ["SUN", "RAIN"]}, "NIGHT": {}},
        "game_parts_switchers": {"STORY_1": {"start_chapter": "CH1"}, "BARE": 7}, "chapters_switchers": {"CH1": {"game_part": "STORY_1"}}})";
    loadChapters(whole);
    for (size_t end = 0; end < whole.size(); end += 5) loadChapters(whole.substr(0, end));
    for (const char* wrong : {R"({"chapters_count": 0})", R"({"chapters_count": "7"})", R"({"chapters_count": 4e9})",
                              R"({"chapters_count": [], "world_states": 1, "opened_state_switchers": {"FOYER": 1}, "game_parts_switchers": 2, "chapters_switchers": []})"})
        loadChapters(wrong);
    loadJumps(R"({"story_jumps": {"CH1": {"game_part": 7, "scenes_states": [], "mid_chapter_switches": {"X": 1}, "characters_states": 3,
        "choices_for_next_jumps": {}}}, "story_jumps_order": {}})");
    EXPECT_EQ(data.getChapters(), (Texts{"CH1", "CH2"}));
    EXPECT_EQ(data.getWorldStateInfo("DAY")->defaultModes, (Texts{"SUN", "RAIN", "DEFAULT"}));
    EXPECT_TRUE(data.getWorldStateInfo("NIGHT")->defaultModes.empty());
    EXPECT_EQ(data.getGamePartInfo("STORY_1")->startChapter, "CH1");
    EXPECT_EQ(data.getGamePartInfo("BARE")->id, "BARE");
    EXPECT_EQ(jump("CH1").gamePart, "STORY_1");
    EXPECT_TRUE(jump("CH1").midChapterSwitches.empty());
}

TEST_F(StoryJumpsTest, chaptersOpenAndCloseTheirLocations) {
    loadChapters(R"({"chapters_count": 8,
        "opened_state_switchers": {"FOYER": [{"switcher": "CH3", "opened": true}, {"switcher": "CH7", "opened": false}],
                                   "GARDEN": [{"switcher": "CH7", "opened": true}, {"switcher": "CH3", "opened": false}]},
        "chapters_switchers": {"CH2": {"scenes_states": {}}, "CH3": {"scenes_states": {}}, "CH6": {"scenes_states": {}},
                               "CH7": {"scenes_states": {}}, "FREE": {"scenes_states": {}, "open_all_scenes": true}, "NONE": {}}})");
    const struct { const char* chapter; bool foyer, garden; } cases[] = {{"CH2", false, false}, {"CH3", true, false}, {"CH6", true, false}, {"CH7", false, true}, {"FREE", true, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.chapter);
        const sSceneStoryJumpState &foyer = states(c.chapter, "FOYER")[0], &clock = states(c.chapter, "CLOCK")[0];
        EXPECT_EQ(foyer.opened, c.foyer);
        EXPECT_EQ(foyer.teleportArrowVisible, c.foyer);
        EXPECT_EQ(states(c.chapter, "GARDEN")[0].opened, c.garden);
        EXPECT_TRUE(foyer.defaultFilled);
        EXPECT_TRUE(!clock.defaultFilled && !clock.opened && clock.teleportArrowVisible);
    }
    EXPECT_TRUE(jump("NONE").scenesStates.empty());
}

TEST_F(StoryJumpsTest, sceneStatesKeepWhatTheFileSays) {
    loadChapters(R"({"chapters_switchers": {"CH1": {"scenes_states": {
        "FOYER": {"mode": "NIGHT", "enabled_catchers": ["DOOR"], "local_valiables_values": {"i": 3, "f": 1.5, "b": true, "t": "x", "n": null, "big": 5000000000}},
        "GARDEN": [], "CLOCK": [{"opened": true}, 7], "NOWHERE": {}}}}})");
    const sSceneStoryJumpState& foyer = states("CH1", "FOYER")[0];
    EXPECT_EQ(foyer.mode, "NIGHT");
    EXPECT_EQ(foyer.savedValues, (ById<BValue>{{"i", 3}, {"f", 1.5f}, {"b", true}, {"t", "x"}, {"n", {}}, {"big", {}}}));
    EXPECT_TRUE(states("CH1", "GARDEN").empty());
    EXPECT_EQ(data.getActualStateForScene(states("CH1", "GARDEN")), nullptr);
    ASSERT_EQ(states("CH1", "CLOCK").size(), 2u);
    EXPECT_EQ(states("CH1", "CLOCK")[1].mode, "DEFAULT");
    EXPECT_FALSE(jump("CH1").scenesStates.contains("NOWHERE"));
}

TEST_F(StoryJumpsTest, theActAndTheStoryChooseASceneState) {
    using Condition = sSceneModeCondition;
    const Condition never{{}, {{"NOT YET", ""}}}, between{{}, {{"DOOR", "FIRE"}}}, otherAct{{"ACT_2"}, {}}, thisAct{{"ACT_1"}, {}};
    const struct { std::vector<std::vector<Condition>> states; int chosen; } cases[] = {
        {{{}, {between}}, 1},
        {{{}, {never}}, 0},
        {{{never}, {otherAct}}, -1},
        {{{between}, {}}, 0},
        {{{between}, {thisAct}, {}}, 1},
        {{{between}, {between}}, 1},
        {{{{{"ACT_2"}, {{"DOOR", ""}}}}}, 0},   // story points count alone
        {{{thisAct}, {never}}, 1},              // after an act has matched, conditions without acts hold
        {{{between}, {{{}, {{"", "DOOR"}}}}}, 0},
    };
    story.reached = {"DOOR"};
    story.act = "ACT_1";
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        std::vector<sSceneStoryJumpState> given(c.states.size());
        for (size_t i = 0; i < given.size(); ++i) given[i].modeConditions = c.states[i];
        EXPECT_EQ(data.getActualStateForScene(given), c.chosen < 0 ? nullptr : &given[static_cast<size_t>(c.chosen)]);
    }
}

TEST_F(StoryJumpsTest, charactersKnownWhenAJumpIsMadeTakeTheirPlaces) {
    loadJumps(R"({"story_jumps": {"EARLY": {}}})");
    write("cat.json", R"({"id": "CAT"})");
    data.loadSingleCharInfo("cat.json");
    ASSERT_TRUE(data.getCharacterAvatarInfo("CAT"));
    loadChapters(R"({"chapters_switchers": {
        "EARLY": {"characters_states": {"CAT": {"state": "ASLEEP"}}},
        "LATE": {"characters_states": {"CAT": {"scene_id": "FOYER"}, "DOG": {"state": "ASLEEP"}}}}})");
    loadJumps(R"({"story_jumps": {"LATE": {"characters_states": {"CAT": {"state": "ASLEEP"}}}}})");
    EXPECT_TRUE(jump("EARLY").charactersStates.empty());
    ASSERT_EQ(jump("LATE").charactersStates.size(), 1u);
    EXPECT_EQ(jump("LATE").charactersStates.at("CAT").sceneID, "FOYER");
    EXPECT_EQ(jump("LATE").charactersStates.at("CAT").state, "ASLEEP");
}

TEST_F(StoryJumpsTest, writtenJumpsReadTheSame) {
    const std::string jumps = R"({"story_jumps": {"J": {
        "start_scene": "FOYER", "hide_story_jump_from_list": true, "items_inv": ["KEY"], "generated_story_points_for_next_jumps": ["CAT@END"],
        "scenes_states": {"FOYER": [{"mode": "NIGHT", "local_valiables_values": {"f": 2.0, "i": 2, "t": "\"x\"", "b": false},
                                     "mode_conditions": [{"acts": ["ACT_1"], "story_points": [{"enable_story_point": "DOOR"}]}]}], "CLOCK": {}},
        "choices_for_next_jumps": [{"choices_id": 2, "choices_str": "?", "A": {"str": "Run", "next_choices_id": 4, "items_inv": ["OIL"]}}],
        "completed_scripted_sequence_blocks_for_next_jumps": {"MUM": ["hello"]}}}})";
    engine::Files::get().setWritableFolder(folder.string());
    loadJumps(jumps);
    data.unloadStoryJumpsConfig();
    const std::string written = read("story_jumps_config.json");

    DataManager second;
    write("scene.json", R"({"scene_id": "FOYER", "scene_type": "LC"})");
    second.loadSingleSceneInfo("scene.json");
    second.loadStoryJumpsConfig("story_jumps_config.json");
    const sStoryJumpInfo* again = second.getStoryJumpInfo("J");
    ASSERT_TRUE(again) << written;
    EXPECT_TRUE(again->hidden);
    EXPECT_EQ(again->items, Texts{"KEY"});
    EXPECT_EQ(again->ownStoryPoints, std::set<std::string>{"CAT@END"});
    EXPECT_EQ(again->ownChoices.at(0).variantA.nextChoicesID, 4);
    EXPECT_EQ(again->ownCompletedBlocks, jump("J").ownCompletedBlocks);
    const sSceneStoryJumpState& foyer = again->scenesStates.at("FOYER").at(0);
    EXPECT_EQ(foyer.mode, "NIGHT");
    EXPECT_EQ(foyer.savedValues, states("J", "FOYER")[0].savedValues);
    EXPECT_EQ(foyer.modeConditions.at(0).storyPoints.at(0).first, "DOOR");
    EXPECT_NE(written.find("\"CLOCK\": []"), std::string::npos) << "a plain state is left out\n" << written;

    loadChapters(R"({"chapters_switchers": {"CH1": {"start_scene": "FOYER", "scenes_states": {"FOYER": {"opened": true}}}}})");
    data.unloadSwitchChaptersConfig();
    const std::string chapters = read("chapters_switchers_config.json");
    EXPECT_NE(chapters.find("\"opened\": true"), std::string::npos) << chapters;
    EXPECT_EQ(chapters.find("\"J\""), std::string::npos);
}

} // namespace
