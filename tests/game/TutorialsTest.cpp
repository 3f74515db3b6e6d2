#include "tests/game/GameTest.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Widget.h"

namespace {

TutorialsSystem& tutorials() { return TutorialsSystem::getInstance(); }

class Tutorials : public GameTest {
protected:
    bool startInCabin() {
        if (!start()) return false;
        for (const char* point : {"HINT_BTN_UNLOCK", "PHONE_BTN_UNLOCK"}) StoryLine::getInstance().notifyStoryPointReached(point);
        return open("TEST_CABIN");
    }

    // Twice, on the flight.
    testing::AssertionResult letsGoOfTheFirstAnswer() {
        options.storyJump = "CH1";
        launch();
        if (const auto begun = play("tap cr_hide_hand"); !begun) return begun;
        if (const auto asked = playsTo("SEAPLANE_CHOICE", 2); !asked) return asked;
        pass(1);
        for (int tooShort = 0; tooShort < 2; ++tooShort) {
            player().tapAt(sight::middleOf(*sight::find("btn_select_1")), 0.1);
            pass(1);
        }
        return comesTo("SEAPLANE_CHOICE", 5);
    }

    // After Lucas' death, with the phone still on the shelf.
    bool startInFoyer() {
        options.storyJump = "CH1";
        if (!start()) return false;
        reach({"CS_SEAPLANE_INTRO@END", "DLG_CH1_D5@END", "CS_ZIVUZ_WELCOME@END", "AQUARIUM_KEY@TAKEN", "CS_LUKAS_MURDER@START", "CS_LUKAS_MURDER@END"});
        for (const char* id : {"SCENE_HINT_PRIMARY", "SCENE_SCROLLING"}) tutorials().terminateTutorial(id);
        return open("FOYER", "CH1") && isAt("FOYER", 1);
    }

    static bool isAt(const std::string& id, int step) {
        return tutorials().getRunningTutorialID() == id && tutorials().getRunningTutorial()->getCurrentStep() == step;
    }

    // Through dialogs and comics.
    testing::AssertionResult playsTo(const std::string& id, int step) {
        player().ignoring.insert("tutorials");
        const bool arrived = player().await(id, [&] { return isAt(id, step); });
        player().ignoring.clear();
        return arrived ? comesTo(id, step) : did(false) << "  running: " << tutorials().getRunningTutorialID();
    }

    // Without a touch.
    testing::AssertionResult comesTo(const std::string& id, int step) {
        if (!game().passUntil([&] { return isAt(id, step); }, 25))
            return testing::AssertionFailure() << "running: " << tutorials().getRunningTutorialID() << "\n" << sight::describe();
        pass(1.2);
        if (std::getenv("PICTURES")) picture(id + "-" + std::to_string(step));
        return testing::AssertionSuccess();
    }
};

} // namespace

TEST_F(Tutorials, noneLeavesAnythingLockedWhereverItIsCutShort) {
    ASSERT_TRUE(startInCabin());
    const std::string atRest = sight::describe();
    const float timeScale = sight::session()->getSessionParallaxer()->getParallaxerTimeScale();
    for (const char* id : {"SCENE_HINT_PRIMARY", "HO_HINT_SECONDARY", "HO_SEAPLANE", "INVENTORY_ITEM_USE", "SCENE_SCROLLING", "FOYER", "SEAPLANE",
                           "TERRACE_SELFIE", "JOURNAL_MANAGMENT", "MAP_EXPLANATION", "PHONE_MESSAGES", "NO_ENERGY", "COLLECTIBLES_TRACK",
                           "COLLECTIBLES_X1", "COLLECTIBLES_X2", "COLLECTIBLES_X3", "MEMORIES_HO_NEW_ZONE"})
        for (const double seconds : {0.1, 1.8, 7.5}) {
            SCOPED_TRACE(std::string(id) + " after " + std::to_string(seconds));
            tutorials().resetTutorial(id);
            tutorials().runTutorial(id);
            ASSERT_EQ(tutorials().getRunningTutorialID(), id);
            pass(seconds);
            if (seconds > 7 && std::getenv("PICTURES")) picture(std::string("cabin-") + id);
            tutorials().interruptActiveTutorials();
            pass(0.05);
            ASSERT_EQ(sight::describe(), atRest);
            EXPECT_FALSE(sight::session()->getSessionParallaxer()->isLocked());
            EXPECT_FLOAT_EQ(sight::session()->getSessionParallaxer()->getParallaxerTimeScale(), timeScale);
            EXPECT_TRUE(sight::hud()->getElement<engine::Widget>(MGE_BTN_MENU)->isTouchEnabled());
        }
}

TEST_F(Tutorials, whoCannotActOrIsReadingDoesNotHesitate) {
    ASSERT_TRUE(startInCabin());
    GameScene& scene = *GameDirector::getInstance().getGameScene();
    for (const char* id : {"SCENE_HINT_PRIMARY", "FOYER"}) {
        SCOPED_TRACE(id);
        tutorials().resetTutorial(id);
        tutorials().runTutorial(id);
        pass(1);
        scene.showError(SSE_NO_CONNECTION, "", 0);
        pass(12);
        scene.hideError();
        EXPECT_TRUE(isAt(id, 1)) << "without a connection";

        player().ignoring = {"tutorials", "texts", "history"};
        ASSERT_TRUE(play("tap btn_dialog_history"));
        pass(12);
        EXPECT_TRUE(isAt(id, 1) && sight::find("dialog_history_viewer")) << "in the history";
        player().pressBackKey();

        ASSERT_TRUE(play("wait\ntap cr_cu_trunk"));
        sight::hud()->showBlackBar("BB_PASSAGE_1", 1, false);
        const bool isAboutHints = id == std::string("SCENE_HINT_PRIMARY"); // which may be needed there, too
        pass(isAboutHints ? 3 : 12);
        EXPECT_TRUE(isAt(id, 1)) << "in a close-up";
        if (isAboutHints) EXPECT_TRUE(play("close") && comesTo(id, 2));
        tutorials().interruptActiveTutorials();
        player().ignoring.clear();
        pass(1);
    }
}

TEST_F(Tutorials, theBackKeyClosesWhatIsOpenBeforeTheFoyersLessonHelps) {
    ASSERT_TRUE(startInCabin());
    tutorials().runTutorial("FOYER");
    player().ignoring = {"tutorials", "phone", "WND_STORE", "WND_PAUSE"};
    for (const char* opener : {"cr_cu_trunk", "btn_phone", "btn_menu"}) {
        ASSERT_TRUE(play(std::string("tap ") + opener));
        pass(1);
        ASSERT_FALSE(sight::isInPlainView());
        player().pressBackKey();
        pass(1);
        EXPECT_TRUE(sight::isInPlainView() && isAt("FOYER", 1)) << opener;
    }

    // Nor does it hold him in the store, where it begins again.
    ASSERT_TRUE(comesTo("FOYER", 2));
    tutorials().interruptActiveTutorials();
    ASSERT_TRUE(play("tap btn_energy\nwait"));
    tutorials().runTutorial("FOYER");
    for (int press = 0; press < 2; ++press) {
        pass(1);
        player().pressBackKey();
    }
    pass(1);
    EXPECT_TRUE(sight::isInPlainView());
}

TEST_F(Tutorials, aVisitToTheStoreDoesNotEndTheFirstSearchsLesson) {
    ASSERT_TRUE(start("RADOZ_BAGGAGE_HO", "TPL_1"));
    tutorials().terminateTutorial("NO_ENERGY");
    tutorials().resetTutorial("HO_SEAPLANE");
    tutorials().runTutorial("HO_SEAPLANE");
    ASSERT_TRUE(play("wait"));
    ASSERT_TRUE(isAt("HO_SEAPLANE", 2));
    player().ignoring = {"WND_STORE", "WND_PAUSE"};
    ASSERT_TRUE(play("tap btn_energy\nwait\ntap btn_back\nwait"));
    EXPECT_TRUE(isAt("HO_SEAPLANE", 2));
}

TEST_F(Tutorials, thePhoneIsPointedAtOnlyWhereItIs) {
    ASSERT_TRUE(startInCabin());
    tutorials().terminateTutorial("NO_ENERGY");
    player().ignoring = {"windows", "tutorials"};
    // As after a selfie that couldn't be paid for: the window opens over the lesson, or the lesson begins in the store.
    tutorials().runTutorial("JOURNAL_MANAGMENT");
    GuiManager::getInstance().addOpenWndAction("WND_NO_ENERGY", 15);
    pass(2);
    EXPECT_TRUE(isAt("JOURNAL_MANAGMENT", 1));
    ASSERT_TRUE(play("tap btn_add_energy\nwait"));
    tutorials().interruptActiveTutorials();
    tutorials().runTutorial("JOURNAL_MANAGMENT");
    pass(2);
    EXPECT_TRUE(isAt("JOURNAL_MANAGMENT", 1));
    EXPECT_TRUE(play("tap btn_back\nwait"));
    player().pressBackKey();
    ASSERT_TRUE(comesTo("JOURNAL_MANAGMENT", 2));
    player().tapNode(*sight::find("btn_phone"));
    EXPECT_TRUE(comesTo("JOURNAL_MANAGMENT", 3));
}

TEST_F(Tutorials, whoOpensTheWrongChatIsShownTheWayBack) {
    ASSERT_TRUE(startInCabin());
    tutorials().terminateTutorial("NO_ENERGY");
    player().ignoring = {"tutorials", "messages", "phone"};
    reach({"CS_SEAPLANE_INTRO@END"});
    sight::hud()->openPhone(PGST_MESSAGES, {});
    ASSERT_TRUE(play("expect sight chats_list/EDITOR\nwait"));
    tutorials().runTutorial("PHONE_MESSAGES");
    ASSERT_TRUE(comesTo("PHONE_MESSAGES", 2));
    const engine::Node* ring = sight::find("hand_anim_chats/ripple");
    ASSERT_TRUE(ring && game().passUntil([ring] { return ring->getOpacity() > 200; }, 3));
    player().tapAt(sight::middleOf(*sight::find("chats_list/EDITOR")));
    EXPECT_EQ(ring->getOpacity(), 0) << "a hand that comes back begins anew";
    ASSERT_TRUE(comesTo("PHONE_MESSAGES", 6));
    EXPECT_TRUE(sight::find("hand_anim_conversation"));
    ASSERT_TRUE(play("tap btn_back"));
    EXPECT_TRUE(game().passUntil([] { return isAt("PHONE_MESSAGES", 2); }, 2));
}

TEST_F(Tutorials, whoEntersTheShelfUnderATextHasNoMoreToLearn) {
    ASSERT_TRUE(startInFoyer());
    player().ignoring = {"texts"};
    ASSERT_TRUE(play("tap cr_room\ngo FOYER_SHELF_HO"));
    EXPECT_TRUE(tutorials().isTutorialCompleted("FOYER"));
}

TEST_F(Tutorials, aRoomThatStillGlidesStopsWhereALessonPoints) {
    options.window = {1024, 768};
    ASSERT_TRUE(startInFoyer());
    pass(4.5);
    const engine::Vec2 middle = engine::Stage::get().screen().getDesignSize().toVec() / 2;
    player().slide(std::array{middle + engine::Vec2(500, 0), middle - engine::Vec2(500, 0)}, 0.1);
    ASSERT_TRUE(comesTo("FOYER", 2));
    EXPECT_NEAR(sight::middleOf(*sight::find("spotlight")).x, sight::middleOf(*sight::find("cr_ho_shelf")).x, 1);
}

TEST_F(Tutorials, aLessonMakesWayForAWindowAndComesBack) {
    ASSERT_TRUE(letsGoOfTheFirstAnswer());
    InventorySystem& inventory = InventorySystem::getInstance();
    const auto spendAll = [&] { inventory.setEnergy(0, eEnergyOperationType::SET_BY_DEBUG); };

    // The lesson on energy is known: the window's buttons lie where this one lets nothing but the answer be touched.
    tutorials().terminateTutorial("NO_ENERGY");
    spendAll();
    player().ignoring = {"windows", "dialogs"};
    player().tapAt(sight::middleOf(*sight::find("btn_select_1")), 3);
    ASSERT_TRUE(play("tap btn_add_energy\nwait"));
    EXPECT_FALSE(sight::find("advice"));
    for (const char* window : {"WND_STORE", "WND_PAUSE"}) {
        EXPECT_TRUE(GuiManager::getInstance().isWindowOpen(window));
        player().pressBackKey();
        ASSERT_TRUE(play("wait"));
    }
    EXPECT_TRUE(isAt("SEAPLANE_CHOICE", 5) && sight::find("advice"));
    player().ignoring.clear();
    inventory.setEnergy(100, eEnergyOperationType::SET_BY_DEBUG);

    // It isn't: the lesson on the luggage begins anew while the store is open.
    ASSERT_TRUE(play("choose GUM\nexpect BB_1_45@END"));
    ASSERT_TRUE(comesTo("SEAPLANE", 2));
    tutorials().resetTutorial("NO_ENERGY");
    spendAll();
    player().ignoring = {"windows"};
    ASSERT_TRUE(play("tap cr_ho_seaplane_swiper btn_add_energy"));
    pass(1.5);
    ASSERT_TRUE(player().tapNode(*sight::find("free_offer/btn_action")));
    pass(1.5);
    EXPECT_TRUE(isAt("SEAPLANE", 1));
    EXPECT_TRUE(play("tap btn_back"));
    player().ignoring.clear();
    EXPECT_TRUE(play("wait") && comesTo("SEAPLANE", 2));
}

TEST_F(Tutorials, theMoreImportantGoesFirstAndHeldStoryPointsAreNotLost) {
    ASSERT_TRUE(startInCabin());
    tutorials().runTutorial("SCENE_HINT_PRIMARY");
    ASSERT_TRUE(comesTo("SCENE_HINT_PRIMARY", 2));
    tutorials().runTutorial("SCENE_SCROLLING");
    EXPECT_EQ(tutorials().getRunningTutorialID(), "SCENE_SCROLLING");

    ASSERT_TRUE(comesTo("SCENE_HINT_PRIMARY", 2));
    const int hints = InventorySystem::getInstance().getHintsAmount();
    ASSERT_TRUE(play("wait\ntap cr_cu_trunk\nclose"));
    EXPECT_EQ(InventorySystem::getInstance().getHintsAmount(), hints);
    tutorials().resetProgress();
    tutorials().loadProgress();
    for (const char* id : {"SCENE_SCROLLING", "SCENE_HINT_PRIMARY", "SCENE_HINT_SECONDARY"}) EXPECT_TRUE(tutorials().isTutorialCompleted(id)) << id;

    tutorials().runTutorial("JOURNAL_MANAGMENT");
    StoryLine::getInstance().notifyStoryPointReached("SELFIE_MADE");
    pass(1);
    EXPECT_FALSE(StoryLine::getInstance().isPointReached("SELFIE_MADE"));
    ASSERT_TRUE(open("TEST_LANE"));
    EXPECT_TRUE(StoryLine::getInstance().isPointReached("SELFIE_MADE"));
}

TEST_F(Tutorials, aPlayerWhoOnlyDoesAsToldGetsFromTheFlightToTheShelf) {
    ASSERT_TRUE(letsGoOfTheFirstAnswer());
    ASSERT_TRUE(play("choose GUM\nexpect BB_1_45@END"));
    EXPECT_TRUE(tutorials().isTutorialCompleted("SEAPLANE_CHOICE"));

    ASSERT_TRUE(comesTo("SEAPLANE", 2));
    InventorySystem& inventory = InventorySystem::getInstance();
    const int energy = inventory.getEnergy();
    tutorials().setTutorialCompleted("NO_ENERGY", true);
    inventory.setEnergy(0, eEnergyOperationType::SET_FROM_POINT);
    ASSERT_TRUE(play("tap cr_ho_seaplane_swiper\nwait 2"));
    inventory.setEnergy(energy, eEnergyOperationType::SET_FROM_POINT);
    EXPECT_TRUE(isAt("SEAPLANE", 2)) << "the luggage is still shut";
    ASSERT_TRUE(play("tap cr_ho_seaplane_swiper"));
    ASSERT_TRUE(comesTo("SEAPLANE", 3));
    ASSERT_TRUE(play("tap cr_ho_seaplane"));
    ASSERT_TRUE(comesTo("HO_SEAPLANE", 1));
    player().tapAt({900, 900});
    ASSERT_TRUE(comesTo("HO_SEAPLANE", 1));
    ASSERT_TRUE(play("wait 12"));
    ASSERT_TRUE(comesTo("HO_SEAPLANE", 2));
    EXPECT_TRUE(sight::find("hand_anim") || sight::find("hand_anim_left"));
    ASSERT_TRUE(play("search RADOZ_BAGGAGE_HO\nexpect item CHEWING_GUM"));

    ASSERT_TRUE(comesTo("INVENTORY_ITEM_USE", 3));
    ASSERT_TRUE(play("use CHEWING_GUM on cr_consumer\nexpect DLG_CH1_D2@END"));

    ASSERT_TRUE(playsTo("TERRACE_SELFIE", 1));
    player().tapAt({900, 900});
    ASSERT_TRUE(comesTo("TERRACE_SELFIE", 4));
    player().tapAt(sight::middleOf(*sight::find("hand_anim_layer")));
    ASSERT_TRUE(comesTo("TERRACE_SELFIE", 6));
    ASSERT_TRUE(playsTo("JOURNAL_MANAGMENT", 2));
    ASSERT_TRUE(play("expect CS_LUKAS_GREETING@END\ntap CHAR_KAT\ngo MG_KAT_SUITCASE\nsolve\nexpect DLG_CH1_D5@END"));
    ASSERT_TRUE(playsTo("FORWARD_TRANSITION", 2));
    ASSERT_TRUE(play("go FOYER\ntap cr_cu_envelopes cr_shift cr_shift cr_shift cr_shift cr_shift cr_open cr_take"));
    ASSERT_TRUE(playsTo("BACK_TRANSITION", 2));
    EXPECT_TRUE(tutorials().isTutorialCompleted("FOYER")) << "the help with the luggage stands for it";
    tutorials().resetTutorial("FOYER");
    ASSERT_TRUE(play("go FOYER"));
    ASSERT_TRUE(playsTo("FOYER", 2));
    ASSERT_TRUE(play("go FOYER_SHELF_HO"));
    ASSERT_TRUE(playsTo("HO_HINT_PRIMARY", 2));
    ASSERT_TRUE(play("wait"));
    for (const char* id : {"SEAPLANE", "HO_SEAPLANE", "INVENTORY_ITEM_USE", "TERRACE_SELFIE", "JOURNAL_MANAGMENT", "FORWARD_TRANSITION", "BACK_TRANSITION",
                           "SCENE_SCROLLING", "FOYER", "HO_HINT_PRIMARY"})
        EXPECT_TRUE(tutorials().isTutorialCompleted(id)) << id;
}

TEST_F(Tutorials, theMapIsExplainedATapForEachPage) {
    ASSERT_TRUE(startInCabin());
    StoryLine::getInstance().notifyStoryPointReached("MAP_SCREEN_UNLOCK");
    tutorials().runTutorial("MAP_EXPLANATION");
    sight::hud()->openPhone(PGST_MAP, {});
    // The player pinches before the tutorial zooms in: a second finger gets past the lock layer.
    ASSERT_TRUE(game().passUntil([] { return isAt("MAP_EXPLANATION", 2); }, 10));
    engine::EventDispatcher& fingers = engine::Stage::get().events();
    const engine::Vec2 middle = engine::Stage::get().screen().getDesignSize().toVec() / 2;
    const auto place = [&](engine::TouchPhase phase, float apart) {
        for (const int finger : {0, 1}) fingers.touch(phase, finger, middle + engine::Vec2(finger == 0 ? -apart : apart, 0));
        game().step();
    };
    place(engine::TouchPhase::Began, 50);
    for (float apart = 60; apart < 300; apart += 20) place(engine::TouchPhase::Moved, apart);
    place(engine::TouchPhase::Ended, 300);
    for (const int page : {4, 5, 6}) {
        ASSERT_TRUE(comesTo("MAP_EXPLANATION", page));
        player().tapAt({900, 900});
    }
    ASSERT_TRUE(comesTo("MAP_EXPLANATION", 7));
    player().pressBackKey();
    pass(2);
    EXPECT_TRUE(tutorials().isTutorialCompleted("MAP_EXPLANATION"));
}
