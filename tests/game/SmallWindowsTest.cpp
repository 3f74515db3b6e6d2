#include "tests/game/GameTest.h"

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/text/Label.h"

using testing::ElementsAre;

namespace {

GuiManager& gui() { return GuiManager::getInstance(); }

std::string textOf(const std::string& name) {
    const auto* label = dynamic_cast<engine::Label*>(sight::find(name));
    return label ? label->getString() : "";
}

struct Asker : QuestionWindowListener {
    void onQuestionDialogButtonPressed(eButtonType button, eQuestionDialogView, const BValue& data) override {
        heard.push_back("pressed " + std::to_string(button) + " " + data.getString());
        if (onPressed) std::exchange(onPressed, nullptr)();
    }
    void onQuestionDialogFinishClosing(eButtonType button, eQuestionDialogView, const BValue& data) override {
        heard.push_back("closed " + std::to_string(button) + " " + data.getString());
        if (onClosed) std::exchange(onClosed, nullptr)();
    }

    std::vector<std::string> heard;
    std::function<void()> onPressed, onClosed;
};

class SmallWindowsTest : public GameTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(start());
        player().ignoring = {"WND_QUESTION_DIALOG", "WND_AUTO_PLAY", "WND_INFO", "WND_EXPLORATION_WELCOME"};
    }
    void show(const std::string& id) {
        gui().addOpenWndAction(id);
        pass(1);
        picture(id);
    }
};

TEST_F(SmallWindowsTest, aQuestionThatIsAskedWhileTheLastOneClosesGetsItsOwnAnswer) {
    Asker asker;
    asker.onPressed = [&] { gui().openQuestionDialog(&asker, QDV_MG_SKIP_CONFIRM, "second"); };
    gui().openQuestionDialog(&asker, QDV_SIGN_OUT, "first");
    ASSERT_TRUE(play("tap btn_yes\nwait 1"));
    picture("question");
    EXPECT_EQ(textOf("lbl_question3"), std::to_string(InventorySystem::getInstance().getEnergyConsumptionByType(eEnergyOperationType::PAY_FOR_MINIGAME_SKIP)));

    asker.onClosed = [&] { gui().openQuestionDialog(&asker, QDV_RATE_US, "third"); };
    ASSERT_TRUE(play("tap btn_no\nwait 1\nback\nwait 1"));
    EXPECT_THAT(asker.heard, ElementsAre("pressed 1 first", "closed 1 first", "pressed 2 second", "closed 2 second", "closed 0 third"));
    EXPECT_FALSE(PlayerProfile::getInstance().getBoolFromTag("PLAYER", "RATE_US_SHOW_AGAIN", true));
    EXPECT_FALSE(gui().isWindowActionRunning());
}

TEST_F(SmallWindowsTest, aQuestionOutlivesWhoeverAskedItAndMayBeReplacedAsItOpens) {
    auto gone = std::make_unique<Asker>();
    gui().openQuestionDialog(gone.get(), QDV_SIGN_OUT);
    pass(0.1);
    gui().openQuestionDialog(gone.get(), QDV_DEFAULT);
    gone = nullptr;
    ASSERT_TRUE(play("tap btn_yes\nwait 1"));
    EXPECT_TRUE(gui().getOpennedWindows().empty());
    EXPECT_FALSE(gui().isWindowActionRunning());
}

TEST_F(SmallWindowsTest, autoPlayIsSwitchedOnlyByConfirming) {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    const bool comics = profile.loadAutoPlayComicsEnable(), dialogs = profile.loadAutoPlayDialogEnable();
    show("WND_AUTO_PLAY");
    ASSERT_TRUE(play("tap btn_comics\nback\nwait 1"));
    show("WND_AUTO_PLAY");
    EXPECT_EQ(bool(sight::find("btn_comics/bg_turn_on")), comics);
    ASSERT_TRUE(play("tap btn_dialogues btn_yes\nwait 1"));
    EXPECT_EQ(profile.loadAutoPlayComicsEnable(), comics);
    EXPECT_EQ(profile.loadAutoPlayDialogEnable(), !dialogs);
}

TEST_F(SmallWindowsTest, theInfoPageTellsTheServersCosts) {
    show("WND_INFO");
    const InventorySystem& inventory = InventorySystem::getInstance();
    EXPECT_EQ(textOf("cost_1"), std::to_string(inventory.getEnergyInfoMapSorted().at(0).second));
    EXPECT_NE(textOf("lbl_1"), "");
    EXPECT_THAT(textOf("lbl_energy_8"), testing::StartsWith("All " + std::to_string(inventory.getMaxEnergyAmount()) + " energy"));
}

TEST_F(SmallWindowsTest, theWelcomeToExploringIsLeftOnlyByItsButton) {
    TutorialsSystem::getInstance().terminateTutorial("COLLECTIBLES_TRACK"); // nothing can be tracked here
    show("WND_EXPLORATION_WELCOME");
    EXPECT_TRUE(sight::find("welcome_story"));
    EXPECT_FALSE(sight::find("welcome"));
    ASSERT_TRUE(play("back\nwait 1"));
    EXPECT_TRUE(gui().isWindowOpen("WND_EXPLORATION_WELCOME"));
    player().ignoring.insert("WND_PAUSE");
    ASSERT_TRUE(play("tap btn_yes\nwait 2"));
    EXPECT_FALSE(gui().isWindowOpen("WND_EXPLORATION_WELCOME"));
    EXPECT_TRUE(gui().isWindowOpen("WND_PAUSE"));
}

TEST_F(SmallWindowsTest, aWindowFindsItsPartsWhereTheyLieInItAndNotInItsContent) {
    for (const auto& [id, shown, hidden] : {std::tuple{"WND_NO_ENERGY", "popup_tutorial", "popup"}, {"WND_STORE", "scroll_view", "scroll_view_new"}}) {
        SCOPED_TRACE(id);
        BaseWindow* window = gui().getWindow(id);
        const engine::RefPtr<engine::Node> content(window->getContent());
        content->removeFromParent(false);
        for (const char* part : {shown, hidden}) {
            const engine::RefPtr<engine::Node> node(content->getChildByName(part));
            node->removeFromParent(false);
            node->setVisible(part == std::string(hidden));
            window->addChild(node);
        }
        show(id);
        EXPECT_TRUE(window->getChildByName(shown)->isVisible());
        EXPECT_FALSE(window->getChildByName(hidden)->isVisible());
        gui().addCloseWndAction(id);
        pass(1);
    }
}

} // namespace
