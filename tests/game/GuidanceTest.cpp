#include "tests/game/GameTest.h"

#include "Classes/Hints/HintsServiceBase.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Hints/LocationLinks.h"
#include "Classes/Hints/SceneAlignmentComp.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "engine/files/Files.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Cabin : public LCSessionLogic {
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        setAllCatchersEnabled(true);
        setCUStateFunc("cu_trunk", [this] { setCUAllCatchersEnabled(true); });
    }
};

const SceneLogic<LCSessionLogic> pier{"TEST_PIER", {"DEFAULT"}}, lane{"TEST_LANE", {"DEFAULT"}};
const SceneLogic<Cabin> cabin{"TEST_CABIN", {"DEFAULT"}};

StoryLine& story() { return StoryLine::getInstance(); }
InterestPointsManager& points() { return InterestPointsManager::getInstance(); }
const std::string& runningHint() { return points().getHintsService().getProcessingHintID(); }
QuestsVisualisationOrderController& quests() { return *sight::hud()->getElement<QuestsVisualisationOrderController>(MGE_QUESTS); }

// The header and the rows; nothing while the panel is shut.
std::vector<std::string> panelTexts() {
    std::vector<std::string> texts;
    const auto add = [&](engine::Node* label) { if (label) texts.push_back(dynamic_cast<engine::Label&>(*label).getString()); };
    add(sight::find("lbl_quest_name"));
    if (const engine::Node* rows = sight::find("tasks_row_parent"))
        for (const auto& row : rows->getChildren()) add(sight::find("lbl_task_text", row.get()));
    return texts;
}

class Guidance : public GameTest {
protected:
    bool arrive(const std::string& scene) {
        options.window = {800, 600}; // so that the room has to scroll
        if (!start()) return false;
        for (const char* point : {"HINT_BTN_UNLOCK", "QUESTS_BTN_UNLOCK", "INVENTORY_BAR_UNLOCK"}) story().notifyStoryPointReached(point);
        for (const char* place : {"TEST_PIER", "TEST_LANE", "TEST_CABIN"}) PlayerProfile::getInstance().setSceneUnlock(place, true);
        InventorySystem::getInstance().setHintTutorialEnabled(true);
        return open(scene);
    }

    bool setOut(const std::string& scene) {
        if (!arrive(scene)) return false;
        story().notifyStoryPointReached("TEST_ERRAND");
        return true;
    }
};

} // namespace

TEST_F(Guidance, hintsLeadFromTwoRoomsAwayToTheLastStep) {
    ASSERT_TRUE(setOut("TEST_PIER"));
    ASSERT_TRUE(play("hint TEST_LANE\ngo TEST_LANE\nhint TEST_CABIN\ngo TEST_CABIN\ntap cr_cu_trunk\nhint safe"));
    EXPECT_FALSE(sight::isInCloseup());
    const engine::Node& zone = *sight::find("hint_safe");
    EXPECT_LT(zone.convertToWorldSpace(zone.getContentSize().toVec()).x, engine::Stage::get().screen().getDesignSize().width);

    points().setHintCompleted("TEST_SAFE", "LOOK");
    EXPECT_EQ(runningHint(), "");
    ASSERT_TRUE(play("hint cr_crowbar\ntap cr_cu_trunk\nhint cr_crowbar"));
    EXPECT_TRUE(sight::find("cu_trunk/hint_cr_crowbar"));

    points().setHintCompleted("TEST_SAFE", "TAKE");
    ASSERT_TRUE(play("tap cr_crowbar\nhint TEST_CROWBAR"));
    pass(0.5);
    picture("hint-item");
    EXPECT_EQ(runningHint(), "TEST_SAFE_USE");
    InventorySystem::getInstance().removeItem("TEST_CROWBAR");
    EXPECT_EQ(runningHint(), "");
    EXPECT_FALSE(sight::find("hint_cr_safe"));
}

TEST_F(Guidance, aHintThatIsCutShortWhileTheRoomScrollsLeavesNothingBehind) {
    ASSERT_TRUE(setOut("TEST_CABIN"));
    ASSERT_TRUE(points().generateHint());
    pass(0.05);
    EXPECT_THAT(sight::locks(), testing::Not(IsEmpty()));
    points().setHintCompleted("TEST_SAFE", "LOOK");
    EXPECT_THAT(sight::locks(), IsEmpty());
    ASSERT_TRUE(play("hint cr_crowbar"));
    EXPECT_FALSE(sight::find("hint_safe"));
}

TEST_F(Guidance, aHintThatClosesACloseUpIsNotLostWithIt) {
    ASSERT_TRUE(setOut("TEST_CABIN"));
    ASSERT_TRUE(play("tap cr_cu_trunk\nwait"));
    ASSERT_TRUE(points().generateHint());
    for (int slowFrames = 0; slowFrames < 3; ++slowFrames) engine::Stage::get().advance(0.25);
    const auto isLit = [] {
        const engine::Node* zone = sight::find("hint_safe");
        return zone && zone->getNumberOfRunningActions() > 0;
    };
    EXPECT_TRUE(game().passUntil(isLit, 3));
}

TEST_F(Guidance, theStoryWaitsForThePanelWhichWaitsForTheCloseUp) {
    ASSERT_TRUE(setOut("TEST_CABIN"));
    pass(1.5);
    EXPECT_THAT(panelTexts(), ElementsAre("The safe in the cabin", "Find something to prise it open with", "Keep an eye on the tide"));
    picture("quest-begins");

    ASSERT_TRUE(play("wait 4\ntap cr_cu_trunk\ntap cr_crowbar\nwait"));
    EXPECT_THAT(panelTexts(), IsEmpty());
    ASSERT_TRUE(play("tap btn_quests\nwait 1"));
    EXPECT_THAT(panelTexts(), ElementsAre("The safe in the cabin", "Open the safe", "Keep an eye on the tide")) << "who asks is told at once";
    ASSERT_TRUE(play("hold btn_quests 0.5\nwait 1"));
    player().pressBackKey();
    pass(3);
    EXPECT_THAT(panelTexts(), ElementsAre("The safe in the cabin", "Keep an eye on the tide", "Open the safe"));
    EXPECT_FALSE(story().isPointReached("TEST_CROWBAR@TAKEN"));
    ASSERT_TRUE(play("expect TEST_CROWBAR@TAKEN"));
    EXPECT_THAT(panelTexts(), IsEmpty());

    // However long its button is pressed, it closes.
    ASSERT_TRUE(play("tap btn_quests\nwait 1"));
    EXPECT_FALSE(panelTexts().empty());
    ASSERT_TRUE(play("hold btn_quests 0.5\nwait 1"));
    EXPECT_THAT(panelTexts(), IsEmpty());

    // A change takes the panel from the player who has opened it.
    ASSERT_TRUE(play("tap btn_quests\nwait 1"));
    story().notifyStoryPointReached("TEST_CROWBAR@USED");
    pass(3);
    EXPECT_TRUE(quests().isAutoUpdateActive());
    EXPECT_EQ(panelTexts().front(), "Back to the boat");
}

TEST_F(Guidance, aTaskIsStruckOffAlsoForWhatASearchHasGiven) {
    ASSERT_TRUE(setOut("TEST_LANE"));
    ASSERT_TRUE(play("wait 5"));
    player().habits.push_back([] { // it comes while the scenes change
        InventorySystem& inventory = InventorySystem::getInstance();
        const bool isDark = sight::hud()->getCurrentMainGuiViewState() == MGVS_HIDDEN;
        if (isDark && inventory.getLastReceivedItemID().empty()) inventory.addReceivedItemID("TEST_CROWBAR");
        return false;
    });
    ASSERT_TRUE(play("go TEST_CABIN"));
    ASSERT_TRUE(did(player().await("the news", [] { return quests().isAutoUpdateActive(); })));
    pass(3);
    EXPECT_THAT(panelTexts(), ElementsAre("The safe in the cabin", "Keep an eye on the tide", "Open the safe"));
}

TEST_F(Guidance, withoutAQuestItsButtonOpensNothing) {
    ASSERT_TRUE(arrive("TEST_CABIN"));
    ASSERT_TRUE(play("tap btn_quests\nwait 1"));
    EXPECT_THAT(panelTexts(), IsEmpty());
}

TEST_F(Guidance, aRestartKeepsTheQuestAndTheStepsThatAreDone) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(setOut("TEST_CABIN"));
        points().setHintCompleted("TEST_SAFE", "LOOK");
        pass(1);
    });
    ASSERT_TRUE(start());
    ASSERT_TRUE(play("tap btn_quests\nwait 1"));
    EXPECT_THAT(panelTexts(), ElementsAre("The safe in the cabin", "Find something to prise it open with", "Keep an eye on the tide"));
    ASSERT_TRUE(play("hint cr_crowbar"));
    EXPECT_THAT(panelTexts(), IsEmpty());
}

TEST(LocationLinks, pathsFollowTheFileEvenWhereItNamesAPlaceTwice) {
    const walker::Home home;
    const std::string path = home.path / "links.json";
    ASSERT_TRUE(engine::Files::get().write(R"({"A": {"D": {}, "B": {"C": {}}}, "X": {"Y": {"Z": {"X": {}}}}})", path));
    LocationLinks links;
    links.parseLocationsLinks(path);
    EXPECT_THAT(links.getNeighborScenes("A"), ElementsAre("D", "B"));
    EXPECT_THAT(links.getPath("C", "D"), ElementsAre("B", "A", "D"));
    EXPECT_THAT(links.getPath("X", "A"), IsEmpty());
}

TEST(SceneAlignment, movesTheLeastAndCentresWhatIsTooWide) {
    const struct { float left, right, shift; } cases[] = {{100, 500, 0}, {100, 900, -200}, {700, 800, -200}, {-50, -50, 50}};
    for (const auto& c : cases) EXPECT_EQ(SceneAlignmentComp::calcShift({0, 0, 600, 100}, c.left, c.right), c.shift) << c.left;
}
