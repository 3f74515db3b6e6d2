#include "Classes/Debug/DebugConfig.h"
#include "Classes/Debug/TestScene.h"
#include "Classes/Debug/TextureCacheProfiler.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/toolkit/FilterPanel.h"
#include "corvel/toolkit/HTEdBase.h"
#include "corvel/toolkit/HTEdWndSelect.h"
#include "corvel/toolkit/HTEditHelper.h"
#include "engine/files/Files.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Image.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"
#include "tests/game/GameTest.h"

#include <fstream>

using engine::Vec2;
using testing::ElementsAre;

namespace {

using Heard = std::vector<std::string>;

struct Tool : HTEdBase {
    void onSelectorViewSelect(ID, ID, HTEdSelectorView*, ID entry) override { heard.push_back("select " + entry); }
    void onSelectorViewDoubleSelect(ID, ID, HTEdSelectorView*, ID entry) override { heard.push_back("again " + entry); }
    void onSelectorViewDeselect(ID, ID, HTEdSelectorView*, ID entry) override { heard.push_back("deselect " + entry); }
    void onDADSelectorViewDropElement(ID, ID, HTEdDADSelectorView*, ID entry, const Vec2&, ID zone) override { heard.push_back(entry + " on " + zone); }
    void onDropBoxSelectElement(ID id, ID, HTEdDropBox*, const std::string& element) override { heard.push_back(id + " " + element); }
    void onDropBoxClosed(ID, ID, HTEdDropBox*) override { heard.push_back("closed"); }
    Heard take() { return std::exchange(heard, {}); }
    Heard heard;
};

class DeveloperTools : public GameTest {
protected:
    void tap(const std::string& name) {
        engine::Node* node = sight::find(name);
        ASSERT_TRUE(node) << name;
        EXPECT_TRUE(did(player().tapNode(*node))) << name;
    }

    void pressEnter() {
        for (const bool down : {true, false}) engine::Stage::get().events().dispatchKey(engine::KeyCode::Enter, down);
    }
};

TEST_F(DeveloperTools, aPanelPassesOnWhatItsListsAndBoxesReport) {
    ASSERT_TRUE(start());
    const auto tool = engine::make<Tool>();
    HTEditHelper::addOverScene(tool, -10);
    tool->open();
    tool->createBasePanel(HTEditHelper::designSize());
    HTEdPanel& panel = *tool->getBasePanel();
    EXPECT_EQ(panel.getPosFromGrid(-1, 0), panel.getPosFromGrid(0, 0));
    EXPECT_EQ(panel.getPosFromGrid(9.995f, 0), Vec2());

    HTEdDADSelectorView& list = *panel.createDADSelectorView("list", {600, 600});
    panel.setDADSelectorViewPos("list", {1, 5});
    list.setIsFillFromTop(true);
    for (const char* id : {"ANCHOR", "BUOY", "COMPASS"}) list.addElement(id, true);
    for (const char* id : {"BUOY", "BUOY", "ANCHOR"}) tap(id);
    list.setIsSingleDeselectEnabled(true);
    for (const char* id : {"ANCHOR", "BUOY"}) tap(id);
    list.setIsDoubleSelectEnabled(true);
    tap("BUOY");
    EXPECT_THAT(tool->take(), ElementsAre("select BUOY", "select ANCHOR", "deselect ANCHOR", "select BUOY", "again BUOY"));
    list.setMultiSelect(true);
    for (const char* id : {"COMPASS", "NOTHING", "BUOY"}) list.selectElement(id, false);
    list.delElement("COMPASS");
    EXPECT_THAT(list.getMultiSelectedElementsIds(), ElementsAre("BUOY"));

    HTEdDropBox& box = *panel.createDropBox("box", "Arial", 20, {300, 80});
    panel.setDropBoxPos("box", {9, 7});
    box.setExtendableEnable(true);
    box.setElementsList({"OAR", "A VERY LONG BOATHOOK"}, true, true);
    tap("box");
    const engine::Node& widest = *sight::find("A VERY LONG BOATHOOK");
    EXPECT_NEAR(widest.convertToWorldSpace(widest.getContentSize().toVec()).x, HTEditHelper::designSize().width, 1);
    picture("tools-drop-box");
    tap("A VERY LONG BOATHOOK");
    tap("box");
    player().tapAt({1500, 200});
    EXPECT_THAT(tool->take(), ElementsAre("box A VERY LONG BOATHOOK", "closed", "closed"));

    list.addDropZone("deck", {1500, 500, 400, 400});
    const auto dragTo = [&](const Vec2& place) {
        player().touch(engine::TouchPhase::Began, sight::middleOf(*list.getElement("ANCHOR")));
        player().touch(engine::TouchPhase::Moved, place);
        pass(0.1);
    };
    for (const Vec2& place : {Vec2(1200, 700), Vec2(1700, 700)}) {
        dragTo(place);
        if (!list.checkZone(place).empty()) picture("tools-drag");
        player().touch(engine::TouchPhase::Ended, place);
    }
    EXPECT_THAT(tool->take(), ElementsAre("ANCHOR on deck"));

    // Nothing of a tool stays over the scene.
    dragTo({1700, 700});
    box.openDropBox();
    tool->close();
    EXPECT_FALSE(sight::find("ANCHOR") || sight::find("OAR") || tool->getBasePanel());
}

TEST_F(DeveloperTools, typingNarrowsAChoice) {
    struct Listener : HTEdWndSelectListener, FilterPanelListener {
        void onHTEdWndSelectElementSelected(HTEdWndSelect*, const std::string& id) override { heard.push_back(id); }
        void onFilterPanelUpdateText(FilterPanel*, const std::string& text) override { heard.push_back(text); }
        void onFilterPanelApply(FilterPanel*, const std::string& text) override { heard.push_back("apply " + text); }
        Heard heard;
    } listener;
    ASSERT_TRUE(start());
    const engine::WeakPtr<HTEdWndSelect> window = [&] {
        const auto made = HTEdWndSelect::create({"OLD_KEY", "Close", "NEW_KEY", "OLD_MAP"}, "Items", "item");
        made->addHTEdWndSelectListener(&listener);
        HTEditHelper::addOverScene(made, 0);
        return made.get();
    }();
    tap("NEW_KEY");
    tap("search_filter");
    engine::TextInput::get().insert("old ");
    EXPECT_FALSE(sight::find("NEW_KEY"));
    for (const char* name : {"Select", "OLD_KEY", "OLD_MAP"}) tap(name);
    picture("tools-select");
    tap("Select");
    EXPECT_FALSE(window);

    const auto filter = FilterPanel::create({900, 100});
    filter->setFilterPanelListener(&listener);
    filter->setPosition(1200, 700);
    HTEditHelper::addOverScene(filter, 0);
    tap("TextEdit");
    engine::TextInput::get().insert("a b!");
    pressEnter();
    EXPECT_FALSE(engine::TextInput::get().target());
    EXPECT_THAT(listener.heard, ElementsAre("OLD_MAP", "A_B", "apply A_B"));
    filter->setFilterString(std::string(40, 'W'));
    EXPECT_LE(filter->getTextEdit()->getBoundingBox().size.width, 788);
    picture("tools-filter");
}

TEST_F(DeveloperTools, theProfilerFreesWhatNobodyUses) {
    ASSERT_TRUE(start());
    engine::TextureCache& textures = engine::Stage::get().textures();
    const std::string key = "/somewhere/Resources/unused.png";
    textures.addImage(*engine::Image::decode(engine::Files::get().readBytes(BGameManager::getInstance()->getResourceManager()->getResPath("WHITE"))), key);
    HTEditHelper::addOverScene(engine::make<TextureCacheProfiler>(), 0);
    tap("TCPROFILER");
    const auto& list = dynamic_cast<HTEdSelectorView&>(*sight::find("TEX_ITEMS"));
    EXPECT_THAT(list.getMultiSelectedElementsIds(), testing::Contains(testing::StartsWith("[Refs: 1] Resources/unused.png")));
    EXPECT_LT(list.getMultiSelectedElementsIds().size() + 1, list.getElementsIDs().size());
    picture("tools-profiler");
    tap("TCCLEANUP");
    EXPECT_FALSE(textures.find(key));
    tap("TCPROFILER");
    tap("btn_menu");
}

TEST_F(DeveloperTools, theTestSceneHoldsItsSkeletonAndPlaysItsSound) {
    ASSERT_TRUE(start());
    const auto scene = engine::refCast<TestScene>(TestScene::create({}));
    HTEditHelper::addOverScene(scene, 0);
    scene->open();
    scene->setAnimPercent(50);
    pass(0.2);
    EXPECT_FLOAT_EQ(dynamic_cast<BSpineAnimation&>(*sight::find("TEST/lock")).getCurTrackTime(), 0.5f);
    for (const auto& [button, state] : {std::pair{"play", scene->SS_PLAYING}, {"pause", scene->SS_PAUSED}, {"resume", scene->SS_PLAYING}, {"stop", scene->SS_STOPPED}}) {
        tap(std::string("TEST/") + button);
        EXPECT_EQ(scene->getSpecSoundState(SSG_TRANSITIONS, "DEF_STEPS"), state) << button;
    }
    picture("tools-scene");
    scene->removeFromParent();
}

TEST_F(DeveloperTools, theDebugConfigurationSkipsWhatIsOfAnotherKind) {
    ASSERT_TRUE(start());
    DebugConfig& config = DebugConfig::getInstance();
    config.parceConfig();
    EXPECT_EQ(config.getWindowsSize(), engine::Size(1950, 900));

    std::ofstream(options.home / "debug_config.json") << R"({
        "required_items": {"A": ["x"], "B": ["y", 1, "z"], "C": [2]}, "chapters_cutscenens": {"CH1": ["INTRO", 2], "CH2": 3},
        "cheats_menu_elements": {"checkbox_panel": {"b": "on", "a": 1}, "buttons_panel": [{"z": "1", "m": 2}, {}, 3]},
        "achievements_panel_plus_btn_values": {"WHOLE": 5, "BROKEN": 2.5},
        "windows_sizes_aliases": {"HD": "1280 720"}, "windows_size": "HD"})";
    engine::Files::get().addSearchPath(options.home.string());
    config.parceConfig();
    config.parceConfig();
    EXPECT_THAT(config.getRequiredInventoryItems("B"), ElementsAre("y", "z", "x"));
    EXPECT_THAT(config.getRequiredInventoryItems("C"), ElementsAre());
    EXPECT_EQ(config.getChaptersCutscenes(), DebugConfig::Lists({{"CH1", {"INTRO", "2"}}}));
    EXPECT_THAT(config.getCheatsMenuCheckboxPanelElements(), ElementsAre(testing::Pair("b", "on")));
    EXPECT_THAT(config.getCheatsMenuButtonPanelElements(), ElementsAre(testing::Pair("m", "2")));
    EXPECT_EQ(config.getBtnPlusValueForAchievement("WHOLE"), 5);
    EXPECT_EQ(config.getBtnPlusValueForAchievement("BROKEN"), 1);
    EXPECT_EQ(config.getWindowsSize(), engine::Size(1280, 720));
}

} // namespace
