#include "Classes/Audio/AudioManager.h"
#include "Classes/Cutscenes/CSPlayer.h"
#include "Classes/Cutscenes/Nodes/QVCSBubble.h"
#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/host/Window.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"
#include "tests/game/GameTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

const SceneLogic<LCSessionLogic> shore{"TEST_SHORE", {"DEFAULT", "PACKED"}};

class CutscenesTest : public GameTest, public CSPlayerListener, public StoryLineListener {
protected:
    void TearDown() override {
        if (comic) comic->delCSPlayerListener(this);
        GameTest::TearDown();
    }

    void onCSFinishShowLastPage(const std::string&) override { events.push_back("last page"); }
    void onCSEnded(const std::string&) override { events.push_back("ended"); }
    void onStoryPointReached(const std::string& point) override {
        if (point.starts_with("CS_") || point.starts_with("TT_")) events.push_back(point.substr(point.find('@')));
    }

    // Once its first page is there.
    bool watch(const std::string& id) {
        game().passUntil([&] { return bool(comic = dynamic_cast<CSPlayer*>(sight::find(id))); }, 5);
        if (comic) comic->addCSPlayerListener(this);
        return comic && game().passUntil([&] { return comic->getCurrentFrame(); }, 5);
    }
    bool playInRoom(const std::string& id) {
        StoryLine::getInstance().addStoryLineListener(this);
        dynamic_cast<LCSessionLogic&>(*sight::hud()->getSessionLogic()).runCSPlayer(id);
        return watch(id);
    }
    void tap() { player().tapAt({1000, 700}); }
    // Deaf while the HUD makes way for the comic, which comes as soon as its pictures are there.
    void pressBackKey() {
        EXPECT_TRUE(game().passUntil([] { return sight::locks().empty(); }, 5));
        player().pressBackKey();
    }
    // Slowly enough not to bring the skip button out.
    void readOn(int taps) {
        for (int i = 0; i < taps; ++i) {
            tap();
            pass(1.8);
        }
    }
    std::string place() const {
        const engine::Node *frame = comic->getCurrentFrame(), *bubble = comic->getCurrentBubble();
        return frame ? frame->getParent()->getName() + " " + frame->getName() + " " + (bubble ? bubble->getName() : "") : "";
    }
    // Of the red in the middle of the screen.
    int brightness(const std::string& name) {
        picture(name);
        const engine::Image seen = engine::Window::current()->capture();
        return *seen.pixel(seen.width() / 2, seen.height() / 2);
    }
    bool ends(double seconds = 3) { return game().passUntil([&] { return !comic; }, seconds); }

    engine::WeakPtr<CSPlayer> comic;
    std::vector<std::string> events;
};

class ComicOnScreens : public CutscenesTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Cutscenes, ComicOnScreens, testing::Values(1300, 1066, 800), testing::PrintToStringParamName());

TEST_P(ComicOnScreens, isReadTapByTapWithOnePageAlive) {
    options.window = {static_cast<float>(GetParam()), 600};
    const std::string name = "comic-" + std::to_string(GetParam());
    ASSERT_TRUE(start() && playInRoom("CS_TEST_ARRIVAL"));
    pass(1.5);
    EXPECT_EQ(place(), "page_1 frame_1 bubble_1");
    EXPECT_EQ(comic->getCasualSoundState("CS_TEST_ARRIVAL", "ENGINE"), AudioProvider::SS_PLAYING);
    readOn(1);
    EXPECT_EQ(comic->getCasualSoundState("CS_TEST_ARRIVAL", "ENGINE"), AudioProvider::SS_STOPPED);
    tap();
    pass(0.1);
    picture(name + "-fading");
    pass(1);
    EXPECT_EQ(place(), "page_1 frame_2 bubble_2");

    tap();
    pass(0.8);
    tap();
    EXPECT_EQ(place(), "page_1 frame_3 bubble_1") << "the last words of a page can't be tapped away at once";
    EXPECT_EQ(comic->getCurrentAmbient(), "TEST_COMIC_SHORE");
    pass(1);
    picture(name + "-page-1");
    ASSERT_TRUE(game().passUntil([] { return !engine::Stage::get().textures().isLoading(); }));
    readOn(1);
    EXPECT_EQ(place(), "page_2 frame_1 bubble_1");
    EXPECT_FALSE(comic->getChildByName("page_1"));
    picture(name + "-page-2");

    const auto volume = [] { return AudioManager::getInstance()->getCasualSoundVolume("CS_TEST_ARRIVAL", "ENGINE"); };
    const int loud = volume();
    int left = loud;
    player().tapAt(sight::middleOf(*comic->getChildByName("continue")));
    ASSERT_TRUE(game().passUntil([&] {
        if (comic) left = volume();
        return !comic;
    }, 3));
    EXPECT_LT(left, loud / 4) << "it would break off";
    EXPECT_THAT(events, ElementsAre("@START", "@END", "last page", "@END_TRANSITION", "ended"));
    EXPECT_TRUE(did(player().settle()));
}

TEST_F(CutscenesTest, twoQuickTapsOfferToSkipAndAutoPlayDoesNotOutliveThat) {
    ASSERT_TRUE(start());
    DataManager::getInstance().setComicsAutoPlayEnable(true);
    ASSERT_TRUE(playInRoom("CS_TEST_ARRIVAL"));
    ASSERT_TRUE(game().passUntil([&] { return comic->isWaitingForTap(); }));
    const engine::Node& skip = *comic->getChildByName("skip");
    tap();
    EXPECT_FALSE(skip.isVisible());
    tap();
    pass(0.3);
    ASSERT_TRUE(skip.isVisible());
    picture("comic-skip");

    player().tapAt(sight::middleOf(skip));
    game().passUntil([&] {
        if (comic) comic->resumeAutoPlay();
        EXPECT_FALSE(comic && comic->getChildByName("page_2"));
        return !comic;
    }, 2);
    EXPECT_FALSE(comic);
    EXPECT_THAT(events, ElementsAre("@START", "@END", "last page", "@END_TRANSITION", "ended"));
}

TEST_F(CutscenesTest, autoPlayGetsThroughWithoutATap) {
    ASSERT_TRUE(start());
    DataManager::getInstance().setComicsAutoPlayEnable(true);
    ASSERT_TRUE(playInRoom("CS_TEST_ARRIVAL"));
    comic->resumeAutoPlay(); // an error's popup has gone while the first frame appears
    EXPECT_FALSE(ends(10)) << "there must be time to read";
    EXPECT_TRUE(ends(30)) << place();
}

TEST_F(CutscenesTest, autoPlayWaitsForTheAnswerWhetherToQuit) {
    options.storyJump = "CH1"; // with comics of several pages
    ASSERT_TRUE(start());
    DataManager::getInstance().setComicsAutoPlayEnable(true);
    ASSERT_TRUE(playInRoom("CS_ZIVUZ_WELCOME") && game().passUntil([&] { return comic->isWaitingForTap(); }));
    pressBackKey();
    EXPECT_FALSE(ends(40));
    pressBackKey();
    EXPECT_TRUE(ends(40));

    pressBackKey();
    EXPECT_FALSE(playInRoom("CS_ZIVUZ_WELCOME")) << "its first page comes after the answer";
    pressBackKey();
    EXPECT_TRUE(ends(40));
}

TEST_F(CutscenesTest, voicesAndOwnDurationsBringTheNextBubbleButTheLastOneWaits) {
    ASSERT_TRUE(start() && playInRoom("CS_TEST_VOICES"));
    pass(1);
    EXPECT_EQ(place(), "page_1 frame_1 bubble_1");
    pass(2.5);
    EXPECT_EQ(place(), "page_1 frame_1 bubble_2");
    pass(10);
    EXPECT_EQ(place(), "page_1 frame_1 bubble_3");
}

TEST_F(CutscenesTest, aPageWithoutFramesIsPassedOver) {
    ASSERT_TRUE(start() && playInRoom("CS_TEST_NO_FRAMES"));
    pass(1.5);
    EXPECT_EQ(place(), "page_2 frame_1 ");
    tap();
    EXPECT_TRUE(ends());
    EXPECT_THAT(takeErrors(), ElementsAre(HasSubstr("CS_TEST_NO_FRAMES")));
}

TEST_F(CutscenesTest, theLastPageGoesDarkAsAWhole) {
    ASSERT_TRUE(start() && playInRoom("CS_TEST_DUSK"));
    pass(1.5);
    EXPECT_GT(brightness("comic-lit"), 250);
    tap();
    pass(0.15);
    EXPECT_LT(brightness("comic-dusk"), 100);
}

TEST_F(CutscenesTest, aBubbleFadesAsOnePictureAndTakesNoTint) {
    ASSERT_TRUE(start());
    engine::Stage::get().runningScene()->addChild(ViewsLoader::getInstance().createView("TEST_FADED_BUBBLE", ""), 100000);
    pass(0.1);
    EXPECT_GT(brightness("comic-faded-bubble"), 240);
}

TEST_F(CutscenesTest, bubblesWrapWithinTheirLimits) {
    ASSERT_TRUE(start());
    const auto view = ViewsLoader::getInstance().createView("TEST_BUBBLES", "");
    const auto body = [&](const char* name) { return NodeHelper::getChild<QVCSBubble>(name, view.get())->getBodyBox(); };
    EXPECT_LT(body("short").size.width, 760);
    EXPECT_GT(body("long").size.width, 760);
    EXPECT_LE(body("long").size.height, 260);
    EXPECT_NEAR(body("long").minX(), 50 - 760 / 2, 0.01) << "it may only grow to the right";
    EXPECT_GT(body("cramped").size.height, 260) << "no word fits, and that must not hang";
}

TEST_F(CutscenesTest, thePageStandsStillUnderTheQuestionWhetherToQuit) {
    ASSERT_TRUE(start() && playInRoom("CS_TEST_VOICES"));
    ASSERT_TRUE(game().passUntil([&] { return place() == "page_1 frame_1 bubble_2"; }));
    pressBackKey();
    pass(6);
    picture("comic-quit");
    EXPECT_EQ(place(), "page_1 frame_1 bubble_2");
    pressBackKey();
    pass(5);
    EXPECT_EQ(place(), "page_1 frame_1 bubble_3");
}

// --- Between two scenes

TEST_F(CutscenesTest, oneOnTheWayIsPaidOnceAndHoldsTheSceneBack) {
    ASSERT_TRUE(start());
    StoryLine::getInstance().addStoryLineListener(this);
    TranstionCSManager& ways = TranstionCSManager::getInstance();
    InventorySystem& inventory = InventorySystem::getInstance();
    ways.addTransitionCS("TEST_SHORE", "DEFAULT", "CS_TEST_ARRIVAL", TranstionCSManager::TT_MANDATORY);
    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY"); // its window can't be closed
    inventory.setEnergy(0, eEnergyOperationType::PAY_FOR_CUTSCENE);
    EXPECT_FALSE(ways.transitionTo("TEST_SHORE", "DEFAULT"));
    EXPECT_EQ(ways.getLastNotCompleteTransition().sceneID, "TEST_SHORE");
    player().ignoring.insert("interruptions");
    ASSERT_TRUE(did(player().settle()));
    inventory.setEnergy(50, eEnergyOperationType::PAY_FOR_CUTSCENE);
    ASSERT_TRUE(ways.transitionTo("TEST_SHORE", "DEFAULT"));
    EXPECT_EQ(ways.getLastNotCompleteTransition().sceneID, "");
    const int left = inventory.getEnergy();

    GameDirector::getInstance().openGameScene("TEST_SHORE", "DEFAULT", true);
    ASSERT_TRUE(watch("CS_TEST_ARRIVAL"));
    pass(2);
    picture("comic-on-the-way");
    EXPECT_EQ(sight::sceneID(), "");
    EXPECT_EQ(comic->getCasualSoundState("CS_TEST_ARRIVAL", "ENGINE"), AudioProvider::SS_PLAYING);
    ASSERT_TRUE(did(player().await("the shore", [] { return sight::sceneID() == "TEST_SHORE"; }) && player().settle()));
    EXPECT_THAT(events, ElementsAre("@START", "@END", "last page", "ended", "@END_TRANSITION"));
    EXPECT_EQ(inventory.getEnergy(), left);
    EXPECT_EQ(ways.getCSForTrasition("TEST_SHORE", "DEFAULT"), "");
}

TEST_F(CutscenesTest, oneThatCannotPlayLeavesNobodyInTheDark) {
    ASSERT_TRUE(start());
    for (const std::string id : {"CS_TEST_MISSING", "CS_TEST_NO_PAGES"}) {
        TranstionCSManager::getInstance().addTransitionCS("TEST_SHORE", "DEFAULT", id, TranstionCSManager::TT_OPTIONAL);
        ASSERT_TRUE(open("TEST_SHORE") && did(player().settle()));
        EXPECT_TRUE(StoryLine::getInstance().isPointReached(id + "@END_TRANSITION"));
        EXPECT_THAT(takeErrors(), ElementsAre(HasSubstr(id)));
    }

    TranstionCSManager::getInstance().addTransitionCS("TEST_SHORE", "DEFAULT", "CS_TEST_ARRIVAL", TranstionCSManager::TT_OPTIONAL);
    InventorySystem::getInstance().setEnergy(0, eEnergyOperationType::PAY_FOR_CUTSCENE);
    EXPECT_TRUE(open("TEST_SHORE"));
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("CS_TEST_ARRIVAL@START"));
}

// --- Title cards

TEST_F(CutscenesTest, aTitleCardRollsItsClockAndEndsOnlyWhenItIsGone) {
    ASSERT_TRUE(start("TEST_SHORE"));
    StoryLine::getInstance().addStoryLineListener(this);
    DataManager::getInstance().loadTransitionEffectConfig("data/configs/test_title_cards.json");
    // What lies in the middle of a window.
    const auto shownIn = [](const char* path) {
        engine::Node* window = NodeHelper::getChild(path, sight::find("TRANSITION_EFFECT"));
        engine::Node* carrier = window->getChildByName("convar") ? window->getChildByName("convar") : window;
        std::string text;
        for (const auto& child : carrier->getChildren())
            if (auto* label = dynamic_cast<engine::LabelProtocol*>(child.get()); label && sight::middleOf(*child).distance(sight::middleOf(*window)) < 5)
                text += label->getString();
        return text;
    };
    const auto card = [&] {
        return shownIn("big_header|clipper") + " " + shownIn("mid_header|clipper") + " " + shownIn("small_header|h_dozens") + shownIn("small_header|h_units") +
               shownIn("small_header|m_dozens") + shownIn("small_header|m_units");
    };

    sight::hud()->runTransitionEffect("TT_TEST_NIGHT", "TRANSITION_EFFECT");
    pass(1.8);
    EXPECT_EQ(card(), "Monday Evening 2145");
    pass(1.45);
    picture("title-card-rolling");
    pass(2.3);
    picture("title-card");
    EXPECT_EQ(card(), "Tuesday Morning 0715");
    EXPECT_THAT(events, ElementsAre("@START"));
    pass(1.5);
    EXPECT_THAT(events, ElementsAre("@START", "@END"));

    for (const std::string id : {"TT_TEST_STOPPED_CLOCK", "TT_TEST_LATER"}) {
        sight::hud()->runTransitionEffect(id, "TRANSITION_EFFECT");
        pass(1.2);
        picture(id);
        EXPECT_TRUE(game().passUntil([&] { return StoryLine::getInstance().isPointReached(id + "@END"); }, 4)) << id;
    }
    EXPECT_TRUE(did(player().settle()));
}

} // namespace
