#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogHistory.h"
#include "Classes/Dialogs/DialogHistoryViewer.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Text.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "tests/game/GameTest.h"

using engine::TouchPhase;
using testing::HasSubstr;

namespace {

class TestParlour : public LCSessionLogic {
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        CharactersManager::getInstance().switchCharScene("CHAR_KAT", "TEST_PARLOUR", "TEST", "State1");
        setCatcherEnabled("cr_cu_teapot", true);
    }
};

const SceneLogic<TestParlour> parlour{"TEST_PARLOUR", {"TEST"}};

class DialogTest : public GameTest, private DialogElementsContainerListener {
protected:
    bool enter() {
        if (!start("TEST_PARLOUR", "TEST")) return false;
        layer().addDialogElementsContainerListener(this);
        return true;
    }
    void TearDown() override {
        if (sight::session()) layer().removeDialogElementsContainerListener(this);
        GameTest::TearDown();
    }

    static DialogElementsContainer& layer() { return *sight::session()->getDialogElementsContainer(); }
    static DialogHistoryViewer& viewer() { return *layer().getDialogHistoryViewer(); }
    static engine::Node& seen(const char* name) { return *sight::find(name, &layer()); }
    static std::string textOf(const char* name) { return dynamic_cast<engine::Label&>(seen(name)).getString(); }
    static bool isCameraFree() { return !sight::session()->getSessionParallaxer()->isLocksExist("DIALOG_ELEMENTS_CONTAINER"); }

    void rest() {
        EXPECT_TRUE(game().passUntil([] { return !layer().isDialogActive() || layer().getDialogNode()->getActionCount() == 0; }, 10));
        pass(0.4);
    }
    void run(const std::string& dialogID, bool story = false) {
        auto& room = dynamic_cast<LCSessionLogic&>(*sight::session()->getSessionLogic());
        if (story) room.runStoryDialog(dialogID);
        else room.runIdleDialog(dialogID);
        rest();
    }
    void tapOn(int times = 1) {
        for (int i = 0; i < times; ++i) player().tapAt({900, 1300}), rest();
    }
    void hold(const char* button, double seconds) { player().tapAt(sight::middleOf(seen(button)), seconds); }
    std::string takeHeard() { return std::exchange(heard_, ""); }

    // The newest last, each by its first word.
    static std::string history() {
        std::string words;
        for (int i = DialogHistory::getInstance().getViewedSpeechesCount() - 1; i >= 0; --i) {
            const std::string& text = DialogHistory::getInstance().getViewedSpeechInfo(i)->speech.text;
            words += text.substr(0, text.find(' ')) + " ";
        }
        return words;
    }

    std::string speakers;

private:
    void onDialogStarts(DialogNode*, const std::string&) override { heard_ += "start "; }
    void onDialogCharacterChanged(DialogNode*, const std::string& id) override { speakers += id + " "; }
    void onDialogShowNextSpeech(DialogNode*, const sDialogSpeechInfo* speech) override { heard_ += std::to_string(speech->id) + " "; }
    void onDialogSpeechMarkTriggered(DialogNode*, const std::string& mark) override { heard_ += mark + " "; }
    void onDialogChoicesStartToShow(DialogNode*, const std::string&, const sDialogSpeechInfo*) override { heard_ += "ask "; }
    void onDialogChoiceUnfinished(engine::Node*, engine::Node*) override { heard_ += "let-go "; }
    void onDialogChoiceSelected(DialogNode*, const std::string&, const std::string& id, const std::string&) override { heard_ += id + " "; }
    void onDialogCompleted(DialogNode*, const std::string&) override { heard_ += "end "; }

    std::string heard_;
};

TEST_F(DialogTest, aChoiceIsHeldAndPaidForOnce) {
    ASSERT_TRUE(enter());
    InventorySystem& inventory = InventorySystem::getInstance();
    const int energy = inventory.getEnergy(), price = inventory.getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_DIALOG_CHOICE);
    run("DLG_TEST_TEA", true);
    EXPECT_FALSE(isCameraFree());
    tapOn();
    // The second comes while the text still fades in.
    player().tapAt({900, 1300});
    tapOn();
    EXPECT_EQ(takeHeard(), "start 0 KNOCK 1 2 ");
    EXPECT_EQ(speakers, "CHAR_KAT CHAR_KAT ") << "the camera looks for whom the player addresses";

    tapOn(2);
    hold("btn_select_1", 0.5);
    pass(2);
    EXPECT_EQ(takeHeard(), "ask 2 let-go ");
    EXPECT_EQ(seen("btn_select_1/fill_clip").getContentSize().width, 0);
    EXPECT_EQ(inventory.getEnergy(), energy);

    hold("btn_select_2", 1.2);
    rest();
    EXPECT_EQ(textOf("message_text_tight"), "The kettle goes on whistling.");
    EXPECT_TRUE(textOf("char_name").empty() && seen("avatar_box").getChildren().empty()) << "nobody says it";
    tapOn();
    EXPECT_EQ(takeHeard(), "NO 4 end ");
    EXPECT_TRUE(isCameraFree());
    EXPECT_TRUE(StoryLine::getInstance().isPointReached("TEST_NO_TEA@CHOICE") && StoryLine::getInstance().isPointReached("DLG_TEST_TEA@END"));
    EXPECT_THAT(PlayerProfile::getInstance().getSignificantForStoryChoicesVariants(), testing::ElementsAre("BRAVE"));

    run("DLG_TEST_TEA");
    tapOn(4);
    EXPECT_EQ(takeHeard(), "start 0 KNOCK 1 2 4 end ");
    EXPECT_GT(price, 0);
    EXPECT_EQ(inventory.getEnergy(), energy - price);
    EXPECT_EQ(history(), "Is Come Will The ");
}

TEST_F(DialogTest, aChoiceThatIsPausedOrRefusedStaysOpen) {
    options.energy = 1;
    ASSERT_TRUE(enter());
    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY"); // its window can't be closed
    run("DLG_TEST_TEA");
    tapOn(3);
    takeHeard();
    const engine::Vec2 button = sight::middleOf(seen("btn_select_1"));
    // The history lies over the answers, and closes at the touch.
    hold("dialog_box/btn_dialog_history", 0);
    pass(0.6);
    player().tapAt(button, 1.2);
    pass(0.6);
    EXPECT_EQ(takeHeard(), "");
    EXPECT_TRUE(seen("btn_select_1").isVisible());

    player().touch(TouchPhase::Began, button);
    pass(0.5);
    layer().setDialogPaused(true);
    player().touch(TouchPhase::Ended, button);
    layer().setDialogPaused(false);
    pass(2);
    EXPECT_EQ(takeHeard(), "let-go ");

    hold("btn_select_1", 1.2);
    pass(1);
    player().pressBackKey(); // closes the offer of more energy
    pass(1);
    EXPECT_EQ(takeHeard(), "");
    EXPECT_TRUE(layer().getDialogNode()->checkDialogState(DialogNode::DS_CHOICES));
    EXPECT_EQ(seen("btn_select_2").getOpacity(), 255);
}

TEST_F(DialogTest, theHistoryFollowsTheAnswersAfterARestartAndInAnotherLanguage) {
    inAnEarlierLife([this] {
        ASSERT_TRUE(enter());
        player().answers = {"NO", "TEST_NO_TEA"};
        for (const char* dialog : {"DLG_TEST_TEA", "DLG_TEST_PAST"}) {
            run(dialog, true);
            ASSERT_TRUE(did(player().settle()));
        }
    });
    ASSERT_TRUE(enter());
    EXPECT_TRUE(StoryLine::getInstance().isPointReached("DLG_TEST_TEA@END") && StoryLine::getInstance().isPointReached("TEST_NO_TEA@CHOICE"));
    EXPECT_EQ(history(), "Is Come Will The I ");

    // A dialog that goes round in a ring is remembered once.
    DialogHistory::getInstance().addCompletedDialog("DLG_TEST_ROUND");
    DialogHistory::getInstance().loadProgress();
    BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    strings.addSupportedLanguage(LanguageType::KOREAN, "", "", "");
    strings.setupLanguage(LanguageType::KOREAN, false);
    EXPECT_EQ(history(), "Is Come Will The 그때 Round and ");
}

TEST_F(DialogTest, aDialogThatBeginsAgainIsWrittenDownOnce) {
    ASSERT_TRUE(enter());
    run("DLG_TEST_TEA", true);
    tapOn(2);
    const std::string before = history();
    EXPECT_NE(before, "");
    layer().reset(); // the language is changed
    run("DLG_TEST_TEA", true);
    tapOn(2);
    EXPECT_EQ(history(), before);
}

TEST_F(DialogTest, theHistorySaysSoWhereNothingWasSaidYet) {
    ASSERT_TRUE(enter());
    for (const bool isEmpty : {true, false}) {
        hold("btn_dialog_history", 0);
        pass(0.6);
        if (isEmpty) picture("history-empty");
        ASSERT_EQ(viewer().getViewerState(), DHVS_OPENED);
        EXPECT_EQ(sight::find("lbl_empty", &viewer()) != nullptr, isEmpty);
        player().pressBackKey();
        pass(0.6);
        run("DLG_TEST_PAST", true);
        ASSERT_TRUE(did(player().settle()));
    }
}

TEST_F(DialogTest, theHistoryScrollsUnderASwipeAndClosesAtATap) {
    options.window = {1280, 720};
    ASSERT_TRUE(enter());
    run("DLG_TEST_ROUND");
    const int most = DialogHistory::getInstance().getMaxViewedSpeechesCount();
    for (int i = 0; i < most + 3; ++i) layer().continueDialog(), pass(0.5);
    takeHeard();
    hold("dialog_box/btn_dialog_history", 0);
    pass(0.6);
    ASSERT_EQ(viewer().getViewerState(), DHVS_OPENED);
    auto& list = dynamic_cast<VerticalContentReplacementScrollview&>(seen("scroll_panel"));
    EXPECT_EQ(list.getPanelCount(), most);
    EXPECT_TRUE(list.isIndexInVisibleBounds(most - 1));

    const engine::Vec2 swipe[] = {sight::middleOf(list) + engine::Vec2(0, 300), sight::middleOf(list) - engine::Vec2(0, 300)};
    player().slide(swipe);
    pass(1);
    EXPECT_FALSE(list.isIndexInVisibleBounds(most - 1));
    EXPECT_EQ(viewer().getViewerState(), DHVS_OPENED);
    EXPECT_EQ(takeHeard(), "");

    // Opened again in the middle of closing.
    player().pressBackKey();
    EXPECT_EQ(viewer().getViewerState(), DHVS_CLOSING);
    viewer().open();
    pass(0.6);
    EXPECT_TRUE(viewer().getViewerState() == DHVS_OPENED && viewer().getOpacity() == 255 && list.isIndexInVisibleBounds(most - 1));
    player().rolls = {0, 24};
    tapOn();
    player().rolls = {};
    EXPECT_EQ(viewer().getViewerState(), DHVS_CLOSED);
    EXPECT_FALSE(isCameraFree()) << "the dialog still runs";

    layer().getDialogNode()->stop();
    ASSERT_TRUE(did(player().tap("cr_cu_teapot") && player().settle()));
    ASSERT_TRUE(did(player().tap("btn_dialog_history")));
    pass(1.5);
    EXPECT_TRUE(viewer().getViewerState() == DHVS_OPENED && !sight::isInCloseup());
    hold("btn_close", 0);
    pass(1);
    EXPECT_TRUE(viewer().getViewerState() == DHVS_CLOSED && isCameraFree());
}

TEST_F(DialogTest, whatIsMissingOrBrokenOffLeavesNoLock) {
    ASSERT_TRUE(enter());
    const auto isFree = [] { return !layer().isDialogActive() && isCameraFree() && !dynamic_cast<engine::Widget&>(seen("lock_layer")).isTouchEnabled(); };
    run("DLG_TEST_MUTE");
    EXPECT_EQ(takeHeard(), "start end ");
    run("DLG_TEST_TEA");
    layer().reset();
    EXPECT_TRUE(isFree());

    BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    views.getNodeInfo(std::vector<std::string>{"DLG_NODE", "dialog_container"}, "dialog_box", "LONG")->tracks.clear();
    run("DLG_TEST_PAST");
    tapOn();
    EXPECT_TRUE(isFree());
    EXPECT_THAT(takeErrors(), testing::ElementsAre(HasSubstr("dlg_box_show"), HasSubstr("dlg_box_hide")));

    views.getViewInfo("DLG_NODE")->nodeInfo.customId.clear();
    EXPECT_EQ(layer().createDialogFromInfo("DLG_TEST_PAST"), nullptr);
    EXPECT_EQ(layer().createDialogFromInfo("DLG_TEST_NONE"), nullptr);
    EXPECT_TRUE(isFree());
    EXPECT_THAT(takeErrors(), testing::ElementsAre(HasSubstr("DLG_NODE"), HasSubstr("DLG_TEST_NONE")));
}

TEST_F(DialogTest, playsByItselfUpToAChoiceAlsoAfterTheHistoryAndTheMenu) {
    ASSERT_TRUE(enter());
    DataManager::getInstance().setDialogAutoPlayEnable(true);
    player().ignoring = {"dialogs", "history", "WND_PAUSE"};
    run("DLG_TEST_TEA", true);
    hold("dialog_box/btn_dialog_history", 0);
    pass(20);
    EXPECT_EQ(takeHeard(), "start 0 KNOCK ");
    ASSERT_TRUE(play("tap btn_menu\nwait"));
    player().pressBackKey();
    pass(30);
    EXPECT_EQ(takeHeard(), "1 2 ask 2 ");
    layer().reset();
    run("DLG_TEST_TEA", true);
    pass(30);
    EXPECT_EQ(takeHeard(), "start 0 KNOCK 1 2 ask 2 ");
}

TEST_F(DialogTest, koreanBreaksBetweenWords) {
    options.device = {"language=ko"};
    ASSERT_TRUE(enter());
    run("DLG_TEST_PAST");
    picture("dialog-korean");
    std::string shown = textOf("message_text_tight");
    EXPECT_THAT(shown, HasSubstr("\n"));
    std::ranges::replace(shown, '\n', ' ');
    EXPECT_EQ(engine::trimmed(shown), layer().getDialogNode()->getCurrentSpeechInfo()->text);
}

class DialogLookTest : public DialogTest, public testing::WithParamInterface<int> {};

TEST_P(DialogLookTest, fitsTheScreen) {
    options.window = {static_cast<float>(GetParam()), 600};
    ASSERT_TRUE(enter());
    const auto look = [&](const std::string& name, std::initializer_list<const char*> parts) {
        picture("dialog-" + std::to_string(GetParam()) + "-" + name);
        const engine::Rect screen = engine::Stage::get().screen().getVisibleRect();
        for (const char* part : parts) {
            const engine::Rect box = seen(part).getNodeToWorldTransform().apply(engine::Rect({}, seen(part).getContentSize()));
            EXPECT_TRUE(screen.contains(box.origin) && screen.contains({box.maxX(), box.maxY()})) << part;
        }
    };
    run("DLG_TEST_PAST");
    look("past", {"avatar_box"});
    tapOn();
    run("DLG_TEST_TEA");
    tapOn();
    look("speech", {"dialog_box", "avatar_box", "message_text_tight"});
    tapOn(2);
    player().touch(TouchPhase::Began, sight::middleOf(seen("btn_select_2")));
    pass(0.3);
    look("choice", {"btn_select_1", "btn_select_2"});
    pass(1);
    player().touch(TouchPhase::Ended, {});
    rest();
    hold("dialog_box/btn_dialog_history", 0);
    pass(1);
    look("history-over-box", {"scroll_panel", "slider", "btn_close"});
    tapOn();
    ASSERT_TRUE(did(player().tap("btn_dialog_history")));
    pass(1);
    look("history", {"scroll_panel", "slider", "btn_close"});
}

INSTANTIATE_TEST_SUITE_P(Ratios, DialogLookTest, testing::Values(1300, 1067, 800));

} // namespace
