#include "Classes/Data/ContentFiles.h"
#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataSurroundings.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Log.h"
#include "engine/host/Platform.h"
#include "engine/text/Label.h"
#include "tests/Classes/ContentCheck.h"
#include "tests/corvel/FrameworkTest.h"
#include "tests/engine/JavaMachineForTests.h"

#include <nlohmann/json.hpp>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <atomic>
#include <fstream>
#include <thread>

namespace {

struct Game : DataSurroundings, IConditionsChecker {
    int ratio = 3;
    bool wide = true;
    std::set<std::string> reached;
    std::vector<BValue::Map> tempoParams;

    int nearestScreenRatio() override { return ratio; }
    bool isScreenWide() override { return wide; }
    IConditionsChecker* storyLine() override { return this; }
    bool checkCondition(const std::string& condition) override { return reached.contains(condition); }
    void applyTempoParams(const BValue::Map& params) override { tempoParams.push_back(params); }
    std::string withPlayerID(const std::string& link) override { return link.empty() ? link : link + "&pid=7"; }
};

using Names = std::vector<std::string>;

class DataTest : public FrameworkTest {
protected:
    DataTest() {
        startJava(); // lists the app package
        manager().createStringManager(false);
        for (const auto language : {LanguageType::ENGLISH, LanguageType::FRENCH, LanguageType::RUSSIAN, LanguageType::KOREAN})
            manager().getStringManager()->addSupportedLanguage(language, "", "", "");
        manager().getStringManager()->setupLanguage(LanguageType::ENGLISH, true);
        data.emplace();
        data->setSurroundings(&game);
    }

    // Every kind of file, its loader and where the sample has it, in the game's own order.
    struct Kind {
        void (DataManager::*load)(const std::string& path);
        std::string place; // a folder or a file
    };
    static std::vector<Kind> kinds() {
        const auto configured = [](const char* id) { return manager().getResourceManager()->getResPath(id); };
        return {{&DataManager::loadStoryJumpsConfig, "data/story_jumps_config.json"},
                {&DataManager::parseGameMainConfig, "data/main_config.json"},
                {&DataManager::loadSingleItemInfo, "data/items"},
                {&DataManager::loadSingleCharInfo, "data/chars"},
                {&DataManager::loadSingleDayJournalNotesInfo, "data/journal_notes"},
                {&DataManager::loadSingleWindowInfo, "data/windows"},
                {&DataManager::loadPhoneCameraTemplates, configured("PHONE_CAMERA_TEMPLATES_CONFIG")},
                {&DataManager::loadCSDialogsIDs, configured("CS_DIALOGS_CONFIG")},
                {&DataManager::loadPhoneMapConfig, configured("PHONE_MAP_CONFIG")},
                {&DataManager::loadSingleSceneInfo, "data/scenes"},
                {&DataManager::loadTransitionEffectConfig, configured("TRANSITION_EFFECT_CONFIG")},
                {&DataManager::parseChaptersSwitchersConfig, "data/chapters_switchers_config.json"},
                {&DataManager::parseSlotMachineConfig, "data/configs/slot_machine_config.json"},
                {&DataManager::parseSlotMachineChancesConfig, "data/configs/slot_machine_chances.json"}};
    }
    static Names filesOf(const Kind& kind) { return kind.place.ends_with(".json") ? Names{kind.place} : filesIn(kind.place); }

    void loadEverything() {
        for (const Kind& kind : kinds()) {
            EXPECT_FALSE(filesOf(kind).empty()) << kind.place;
            for (const std::string& path : filesOf(kind)) ((*data).*kind.load)(path);
        }
        data->loadDialogs("data/dialogs");
    }

    // Reads a text as if it were a file. Written plainly: thousands of safe writes would take long.
    void load(void (DataManager::*loader)(const std::string&), const std::string& content) {
        std::filesystem::create_directories(folder);
        std::ofstream(folder + "it.json") << content;
        ((*data).*loader)("it.json");
    }

    Game game;
    std::optional<DataManager> data;
};

TEST_F(DataTest, theSampleRefersToNothingThatIsMissing) {
    const int errors = engine::errorsLogged();
    loadEverything();
    EXPECT_EQ(engine::errorsLogged(), errors) << "a file was skipped";
    for (const std::string& path : filesIn("data/views")) views->loadSingleViewInfo("", path, true);
    manager().getResourceManager()->loadResFile("data/resdb/effects.json");
    for (const auto language : {LanguageType::ENGLISH, LanguageType::FRENCH, LanguageType::RUSSIAN, LanguageType::KOREAN}) {
        manager().getStringManager()->setupLanguage(language, false);
        ContentCheck check(*data);
        for (const Kind& kind : kinds())
            for (const std::string& path : filesOf(kind)) check.checkFile(path);
        for (const std::string& path : filesIn("data/views")) check.checkFile(path);
        check.checkRecords();
        EXPECT_EQ(check.complaints(), Names()) << BStringManager::getStringFromLanguageType(language);
    }
}

TEST_F(DataTest, theContentCheckNamesWhatIsMissing) {
    loadEverything();
    write("jump.json", R"({"start_scene": "CELLAR", "items_inv": ["ATTIC_KEY", "SPOON"], "view_id": "nowhere", "header_str_id": "NOTHING", "res_id": "LOST",
                           "scenes_states": {"FOYER": {"mode": "FLOOD"}, "ATTIC": [{"mode": "TPL_1"}, {"mode": "DUSK"}], "MOON": {}}, "characters_states": {"CHAR_CAT": {"scene_id": "ATTIC", "mode_id": "TPL_9"}},
                           "world_state": "FLOOD", "game_parts_switchers": {"STORY_1": {"start_chapter": "CH3"}}})");
    ContentCheck check(*data);
    check.checkFile("jump.json");
    check.checkFile("none.json");
    const auto missing = [](const std::string& what) { return "jump.json: " + what + ", which isn't there"; };
    EXPECT_EQ(check.complaints(), (Names{missing("start_scene names \"CELLAR\""), missing("items_inv names \"SPOON\""), missing("view_id names \"nowhere\""),
                                         missing("header_str_id names \"NOTHING\""), missing("res_id names \"LOST\""),
                                         missing("FOYER's mode names \"FLOOD\""), missing("ATTIC's mode names \"DUSK\""), missing("scenes_states names \"MOON\""),
                                         missing("ATTIC's mode names \"TPL_9\""), missing("world_state names \"FLOOD\""),
                                         missing("STORY_1's start_chapter names \"CH3\""), "none.json: can't be read"}));
}

TEST_F(DataTest, everythingLoadsOnAnotherThreadWhileTheScreenIsDrawn) {
    std::atomic<bool> loaded = false;
    std::thread loader([&] {
        loadEverything();
        loaded = true;
    });
    while (!loaded) {
        frames(1);
        EXPECT_EQ(data->getGameMainInfo().servers.size(), data->getGameMainInfo().hintReloadTime == 20 ? 1u : 0u) << "all at once, or not yet";
    }
    loader.join();
    frames(1);
    EXPECT_EQ(data->getGameMainInfo().hintReloadTime, 20);
    EXPECT_EQ(data->getScenesInfos().size(), 5u);
    EXPECT_EQ(data->getDialogInfo("DLG_CAT_STAIRS")->speeches.at(1).choices.size(), 2u);
}

TEST_F(DataTest, windowsCanBeShownWhileOthersLoad) {
    std::thread([&] { data->loadSingleWindowInfo("data/windows/wnd_error_popup.json"); }).join();
    EXPECT_TRUE(data->getWindowsInfo().empty()) << "changed under the main thread's hands";
    frames(1);
    EXPECT_TRUE(data->getWindowInfo("WND_ERROR_POPUP"));
}

TEST_F(DataTest, dialogsFollowTheLanguageAlsoIfTheDataWasThereFirst) {
    manager().create();
    for (const auto language : {LanguageType::ENGLISH, LanguageType::FRENCH}) manager().getStringManager()->addSupportedLanguage(language, "", "", "");
    data->loadDialogs("data/dialogs");
    const std::string english = data->getDialogInfo("DLG_CAT_STAIRS")->speeches.at(1).text;
    manager().getStringManager()->setupLanguage(LanguageType::FRENCH, false);
    EXPECT_NE(data->getDialogInfo("DLG_CAT_STAIRS")->speeches.at(1).text, english);
}

// Puts another value in the place of each one at a depth.
void damage(rapidjson::Value& json, int depth, const char* replacement, rapidjson::Document::AllocatorType& allocator) {
    if (!depth) {
        rapidjson::Document other;
        other.Parse(replacement);
        json.CopyFrom(other, allocator);
        return;
    }
    if (json.IsObject())
        for (auto& member : json.GetObject()) damage(member.value, depth - 1, replacement, allocator);
    if (json.IsArray())
        for (auto& element : json.GetArray()) damage(element, depth - 1, replacement, allocator);
}

TEST_F(DataTest, damagedFilesAreSkippedAndLoseNothing) {
    loadEverything();
    const auto count = [&] { return std::tuple(data->getScenesInfos().size(), data->getItemInfosMap().size(), data->getCharacterAvatarInfos().size()); };
    const auto before = count();
    for (const Kind& kind : kinds()) {
        const std::string path = filesOf(kind).at(0), whole = engine::Files::get().readText(path);
        SCOPED_TRACE(path);
        for (const std::string& text : {std::string(), whole.substr(0, whole.size() / 2), std::string("[]"), std::string("7"), std::string(100000, '['),
                                        R"({"id": "DEEP", "scene_id": "DEEP", "scene_type": "LC", "params": )" + std::string(100000, '[') + std::string(100000, ']') + "}"})
            load(kind.load, text);
        for (int depth = 1; depth <= 4; ++depth) {
            for (const char* replacement : {"null", "true", "-1", "1e300", "\"?x\"", "[{}, 5]"}) {
                rapidjson::Document document;
                document.Parse(whole.c_str());
                damage(document, depth, replacement, document.GetAllocator());
                rapidjson::StringBuffer buffer;
                rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
                document.Accept(writer);
                load(kind.load, buffer.GetString());
            }
        }
    }
    EXPECT_GE(count(), before);
    EXPECT_FALSE(data->getSceneInfo("DEEP"));
    const int errors = engine::errorsLogged();
    for (const char* text : {"{\"id\": ", R"({"ID": "CUP"})", ""}) load(&DataManager::loadSingleItemInfo, text);
    EXPECT_EQ(engine::errorsLogged(), errors + 2) << "whoever writes files is told; one that isn't there needn't be";
    EXPECT_EQ(data->getItemInfo("SPLINTER")->nameID, "SPLINTER_NAME");
}

TEST_F(DataTest, filesOfOneSceneAddUp) {
    const auto reader = &DataManager::loadSingleSceneInfo;
    load(reader, R"({"scene_id": "HALL", "scene_type": "LC", "sounds_groups": ["A", "B", "C"], "scene_params": {"a": 1, "b": 2}, "random_generators": {"birds": 1},
        "scene_modes": {"DEFAULT": {"view_id": "hall", "ambient": "WIND", "required_dlc_groups": ["x", 5, "y"], "cached_cu_nodes": [{"cu_name": "box"}],
            "chars_states": {"CAT": {"IDLE": {"touchable": 1, "cached": 1}}},
            "attention_points": [{"point_id": "P", "bbt_id": "HELLO", "action_data": {"relative_pos": "0.5,0.25", "delay": 2}, "action_data_4x3": {"delay": 3}}]},
            "TEXT": "no mode"}})");
    load(reader, R"({"scene_id": "HALL", "scene_type": "lc", "sounds_groups": [7, "D"], "scene_params": {"b": 3}, "random_generators": {"cats": 1},
        "scene_modes": {"DEFAULT": {"ambients_play_rules": {"defalult_abmient": "RAIN"}, "required_dlc_group": "z",
            "attention_points": [{"bbt_id": "HELLO"}]}, "NIGHT": {}}})");
    const sSceneInfo& hall = *data->getSceneInfo("HALL");
    EXPECT_EQ(hall.type, ST_CUSTOM);
    EXPECT_EQ(hall.soundsGroups, (Names{"A", "D"}));
    EXPECT_EQ(hall.params, (BValue::Map{{"a", 1}, {"b", 3}}));
    EXPECT_EQ(hall.randomGenerators, (BValue::Map{{"cats", 1}}));
    ASSERT_EQ(hall.modes.size(), 2u);
    const sSceneModeInfo& mode = hall.modes.at("DEFAULT");
    EXPECT_EQ(mode.viewID + mode.ambient, "hallRAIN");
    EXPECT_EQ(mode.requiredGroups, Names{"z"});
    EXPECT_TRUE(mode.cachedCloseupNodes[0].paused);
    const sCharacterLogicState& cat = mode.charactersStates.at("CAT").at("IDLE");
    EXPECT_TRUE(cat.touchable && !cat.cached);
    const sSceneAttentionPoint& point = mode.attentionPoints[0];
    EXPECT_EQ(point.relativePos, engine::Vec2(0.5f, 0.25f));
    EXPECT_EQ(point.delay, 2);
    ASSERT_EQ(point.actions.size(), 1u) << "said once, also when a second file says it again";
    EXPECT_EQ(point.actions[0].type, SAT_BLACK_BAR_TEXT);

    const SceneLogicFactory factory = [](const sSceneInfo*, const sSceneModeInfo*) -> SessionLogic* { return nullptr; };
    for (const char* unknown : {"HALL", "NOWHERE"}) data->registerSceneLogic(unknown, "NO_MODE", factory);
    data->registerSceneLogic("HALL", "NIGHT", factory);
    EXPECT_EQ(hall.modes.at("NIGHT").logicFactory, factory);
    EXPECT_EQ(hall.modes.size(), 2u);
}

TEST_F(DataTest, hiddenObjectsAndMinigamesComeFromTheirScenes) {
    loadEverything();
    const sHiddenInfo& attic = *data->getHiddenInfo("ATTIC");
    EXPECT_EQ(attic.objects.at("mask").strID, "OBJECT_MASK");
    EXPECT_EQ(attic.objects.at("mask").pickupSoundID, "DEF_PICK_UP") << "heard though the file names no sound";
    EXPECT_EQ(attic.templates.at("TPL_1").objects.size(), 6u);
    EXPECT_EQ(attic.templates.at("TPL_2").objectsSets.at(0).objects, (Names{"letter", "feather"}));
    const sMinigameInfo& clock = *data->getMinigameInfo("CLOCK");
    EXPECT_EQ(clock.rewardItemID, "ATTIC_KEY");
    EXPECT_EQ(clock.infoPosition, engine::Vec2(420, 0));
    EXPECT_EQ(clock.config.at("hours").getInt(), 13);
    EXPECT_TRUE(data->getSceneInfo("CLOCK")->params.empty());
    EXPECT_FALSE(data->getMinigameInfo("FOYER") || data->getHiddenInfo("CLOCK"));
}

TEST_F(DataTest, aFileWithAnIdAloneGivesTheUsual) {
    load(&DataManager::loadSingleItemInfo, R"({"id": "CUP", "is_need_to_show_anim": 0, "max_count": 2.5, "additional_actions_before_use": [{"type": "pay_for_mg"}]})");
    const sInvItemInfo& cup = *data->getItemInfo("CUP");
    EXPECT_TRUE(cup.showAnimation);
    EXPECT_EQ(cup.maxCount, 1);
    EXPECT_EQ(cup.useEnergy, -1);
    EXPECT_EQ(cup.actionsBeforeUse.at(0).type, IIAA_NONE);
    load(&DataManager::loadSingleWindowInfo, R"({"id": "W", "open_time": 1, "blackout_opacity": 1.5, "open_animation_type": "fade", "widgets_info": [{}, 4]})");
    const sWindowInfo& window = *data->getWindowInfo("W");
    EXPECT_EQ(window.openTime, 1);
    EXPECT_EQ(window.blackoutOpacity, 100);
    EXPECT_EQ(window.widgets.size(), 2u);
    load(&DataManager::parseSlotMachineConfig, R"({"slot_machine": {"zone_slot": {"ease_rate": 1, "action_duration": 1.0}, "mode_slot": {}}})");
    EXPECT_EQ(data->getSingleSlotParams(SBI_ZONE).easeRate, 0) << "whole numbers don't count";
    EXPECT_EQ(data->getSingleSlotParams(SBI_ZONE).actionDuration, 1);
    EXPECT_EQ(data->getSlotMachineParams().bars.at(0).barID, SBI_MODE);
    EXPECT_EQ(data->getDialogIDByCSID("NONE"), "");
}

TEST_F(DataTest, itemsAskTheStoryWhatTheyCost) {
    loadEverything();
    const sInvItemAdditionalAction action = data->getItemInfo("LANTERN_OIL")->actionsBeforeUse.at(0);
    EXPECT_FALSE(action.enableGoal.isReached());
    game.reached = {"CLOCK@START"};
    EXPECT_TRUE(action.enableGoal.isReached());
    game.reached.insert("CLOCK@COMPLETE");
    EXPECT_FALSE(action.enableGoal.isReached());
}

TEST(Goal, readsExpressionsAsTheDataRelyOnIt) {
    struct : IConditionsChecker {
        bool checkCondition(const std::string& name) override { return name == "T" || name == "DLG_1@END"; }
    } checker;
    const struct { const char* expression; bool reached; } cases[] = {
        {"T", true}, {"F", false}, {"!F", true}, {"T & F", false}, {"T&&T", true}, {"F||T", true}, {"!F&T|F", true}, {"T&!F|T", true},
        {"!!T", false}, {"(F|T", true}, {"T&(T", false}, {"T T", false}, {"T)", false}, {")", false}, {"", false}, {"  ", false},
        {"DLG_1@END & !F", true}, {"DLG_1 @END", false}, {"F|T&T|F", true}, {"&", false}, {"!", false},
    };
    for (const auto& c : cases) {
        Goal goal;
        goal.setupCheckedExpression(c.expression);
        EXPECT_FALSE(Goal(goal).isReached() && c.expression[0] != '!') << "nobody to ask";
        goal.setConditionsChecker(&checker);
        EXPECT_EQ(goal.isReached(), c.reached) << c.expression;
        EXPECT_EQ(goal.getGoalExpression(), c.expression);
    }
}

TEST_F(DataTest, theMainConfigurationFollowsTheScreenAndTheServer) {
    const auto config = &DataManager::parseGameMainConfig;
    game.ratio = 5;
    data->cacheTempoParamsResponce(BValue::Map{{"tparams", BValue::Map{{"starting_hints_amount", 4}}}});
    load(config, "damaged");
    ASSERT_EQ(game.tempoParams.size(), 1u) << "also where the file can't be read";
    load(config, R"({"dialog_box_rpos_y_19_9": 0.25, "dialog_box_rpos_y_16_9": 0.5, "item_drag_roffsets_19x9": "0.1 0.2", "hint_reload_time": true, "cu_appearance_time": "x",
        "ads_amount_to_receive_hint": 2.9, "other_info": {"a": [1.5]}, "server_settings": {"servers_infos": {"STAGING": {"domain": "s"}, "X": {"port": 9}}, "server_to_connect": 3}})");
    const sGameMainInfo& info = data->getGameMainInfo();
    EXPECT_EQ(info.dialogBoxPosY, 250);
    EXPECT_EQ(info.itemDragRoffsets, engine::Vec2(0.1f, 0.2f));
    EXPECT_EQ(info.hintReloadTime, 1);
    EXPECT_EQ(info.cuAppearanceTime, 0.4f);
    EXPECT_EQ(info.adsAmountToReceiveHint, 2);
    EXPECT_EQ(info.serverToConnect, SRV_PRODUCTION);
    EXPECT_EQ(info.servers.at(SRV_STAGING).port, 8080);
    EXPECT_EQ(data->getMainConfigValueByID("a").getValueVector().at(0).getFloat(), 1.5f);
    load(config, "{}");
    EXPECT_EQ(info.dialogBoxPosY, 0);
    EXPECT_EQ(game.tempoParams.size(), 1u) << "once for each answer";

    data->parseAutoPlayInfo({{"enable_comics", 1}, {"enable_dialogues", true}});
    EXPECT_TRUE(data->getDialogAutoPlayEnable() && !data->getComicsAutoPlayEnable());
    data->parseVXNOffersNames({{"3", "lamp"}, {"x", "none"}, {"4", 5}});
    EXPECT_EQ(data->getVXNOfferName(3) + data->getVXNOfferName(0) + data->getVXNOfferName(4), "lampnone");
}

TEST_F(DataTest, linksAreReadAndBuiltWhateverTheyHold) {
    load(&DataManager::parseGameMainConfig, R"({"zuq_eb_claim_deeplink": "zuq://play?x=1", "adj_token": "a&b", "adj_campaign": "50%25 off", "adj_creative_eb": "eb"})");
    std::string link = data->getZUQDeeplink(ZDT_EB_CLAIM);
    EXPECT_EQ(link, "zuq://play?x=1&pid=7");
    EXPECT_TRUE(engine::platform::openUrl(link));
    data->makeDeeplinkRedirectedToStore(link, CPT_ENERGY_BANK);
    EXPECT_TRUE(link.ends_with(".example/play?x=1&pid=7&adj_t=a%26b&adj_campaign=50%25%20off&adj_adgroup=&adj_creative=eb")) << link;
    EXPECT_EQ(data->getZUQDeeplink(eZUQDeeplinkType(6)), "");

    const std::string whole = "qmr://shop_offer?offer_id=12&adj_t=tok&adj_adgroup=g";
    EXPECT_EQ(data->parseIngameDeeplink(whole), (BValue::Map{{"link_id", "shop_offer"}, {"offer_id", "12"}, {"adj_t", "tok"}, {"adj_adgroup", "g"}}));
    EXPECT_EQ(data->parseIngameDeeplink("qmr://shop_offer/?offer_id=12&adj_t=a/b?c"), (BValue::Map{{"link_id", "shop_offer"}, {"offer_id", "12"}, {"adj_t", "a/b?c"}}));
    for (size_t length = 0; length <= whole.size(); ++length) { // cut anywhere
        data->parseIngameDeeplink(whole.substr(0, length));
        dataHelper::parseDeeplink(whole.substr(0, length));
        dataHelper::getElementFromDeeplink(whole.substr(0, length), "adj_t");
    }
    EXPECT_EQ(dataHelper::parseDeeplink("qmr://shop/a/"), (Names{"shop", "a", ""}));
    EXPECT_EQ(dataHelper::getElementFromDeeplink("x?name=a&name2=b&zuq_pid=9", "name"), "a");
    EXPECT_EQ(dataHelper::getElementFromDeeplink("x?name=a&zuq_pid=9", "zuq_pid"), "9");
    EXPECT_EQ(dataHelper::getElementFromDeeplink("x?name=a", "name"), "") << "the last one counts only for the sibling game's";
}

TEST(DataHelper, valuesTravelToTheServerAndBack) {
    const BValue value = BValue::Map{{"b", 1}, {"a", BValue::Vector{true, 2.5f}}, {"lost", 0.5}, {"empty", BValue::Map()}};
    nlohmann::json json;
    dataHelper::BValueToVXNJson(value, json);
    EXPECT_EQ(json, nlohmann::json::parse(R"({"a": [true, 2.5], "b": 1})"));
    dataHelper::BValueToVXNJson(BValue::Vector{1}, json["b"]); // of another kind: left alone
    EXPECT_EQ(json["b"], 1);

    BValue::Map back{{"x", 5}};
    dataHelper::VXNJsonToBValue(nlohmann::json::parse(R"({"x": null, "big": 4294967297, "list": [1.5, "t"]})"), back);
    EXPECT_EQ(back, (BValue::Map{{"x", 5}, {"big", 1}, {"list", BValue::Vector{1.5f, "t"}}}));
    BValue deep;
    dataHelper::VXNJsonToBValue(nlohmann::json::parse(std::string(100000, '[') + std::string(100000, ']')), deep);

    EXPECT_EQ(dataHelper::JSONToString("a\"b"), "a\\b");
    EXPECT_EQ(dataHelper::JSONToString("\xff"), "\xEF\xBF\xBD");
    const struct { const char* text; bool whole; int number; } numbers[] = {{"", true, 0}, {" 42", true, 42}, {"42 ", false, 42}, {"abc", false, 0}};
    for (const auto& c : numbers) EXPECT_EQ(dataHelper::tryConvertStringToInt(c.text), std::pair(c.whole, c.number)) << c.text;
}

TEST_F(DataTest, koreanBreaksBetweenWords) {
    auto label = engine::Label::create("", engine::TrueTypeFont{"fonts/NotoSansCJK-Regular.otf", 20});
    const std::string text = "모두 서둘러 들어갔다. 캣의 가방이 걸려서, 나는 그녀를 도우려고 밖에 남았다.";
    for (float width = 120; width < 600; width += 40) {
        const std::string broken = dataHelper::preformatKoreanString(text, *label, width);
        label->setString(broken);
        EXPECT_LE(label->getContentSize().width, width);
        EXPECT_GT(label->getContentSize().width, width - 80) << "there was room for a word more";
        std::string joined = broken;
        std::ranges::replace(joined, '\n', ' ');
        EXPECT_EQ(joined, text);
    }
    EXPECT_EQ(dataHelper::preformatKoreanString("", *label, 100), "");
}

} // namespace
