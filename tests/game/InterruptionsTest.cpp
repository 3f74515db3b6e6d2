// What lies over a scene for a while leaves it as it was, and the story goes on after it.

#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hints/SceneAlignmentComp.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "tests/game/GameTest.h"

namespace {

// Two texts, of which the second opens a way. Then a light, and somebody to be seen by it.
class TestPassage : public RoomLogic {
    static constexpr Flag wayOpened{"WAY_OPENED"}, lit{"LIT"}, seen{"SEEN"};

    void onLCLogicOpened() override {
        enable("cr_bell");
        continueStory();
    }
    void updateSceneDynamicState() override {
        if (before("BB_PASSAGE_1@END")) return showStoryBBT("BB_PASSAGE_1");
        if (before("BB_PASSAGE_2@END")) return showStoryBBT("BB_PASSAGE_2");
        if (once(lit)) return report("PASSAGE_LIT");
        if (once(seen)) return report("PASSAGE_SEEN");
        if (before("BB_PASSAGE_3@END")) return showStoryBBT("BB_PASSAGE_3");
    }
    void onBlackBarFinish(Name text) override {
        if (text == "BB_PASSAGE_2" && once(wayOpened)) report("PASSAGE_OPENED");
        continueStory();
    }
};

const SceneLogic<TestPassage> passage{"TEST_PASSAGE", {"DEFAULT"}};

struct InterruptionsTest : GameTest {
    static GuiManager& windows() { return GuiManager::getInstance(); }
    static TutorialsSystem& tutorials() { return TutorialsSystem::getInstance(); }
    static MainSessionGui& hud() { return *sight::hud(); }
    static DialogElementsContainer& dialogs() { return *sight::session()->getDialogElementsContainer(); }
    static bool reached(const char* point) { return StoryLine::getInstance().isPointReached(point); }

    bool enterHall() {
        if (!start("TEST_HALL")) return false;
        reach({"PHONE_BTN_UNLOCK"});
        return true;
    }

    testing::AssertionResult opens(const std::string& id) {
        return did(player().await(id, [&] { return windows().isWindowOpen(id) && !windows().isWindowActionRunning(); }));
    }

    // To the one that begins where the tracked piece lies, and is left to the test.
    bool exploreToSecondLesson() {
        options.storyJump = "EXPLORATION_1";
        if (!start() || !play("go FOYER")) return false;
        if (!player().await("the first lesson", [] { return tutorials().isTutorialCompleted("COLLECTIBLES_X1"); }) || !play("wait")) return false;
        player().ignoring = {"tutorials"};
        return player().go(CollectiblesManager::getInstance().getTrackedCollectibleInfo()->locationID) &&
               game().passUntil([] { return tutorials().getRunningTutorialID() == "COLLECTIBLES_X2"; }, 5);
    }

    bool takesTouch(const char* name) {
        engine::Node* node = sight::find(name);
        return node && player().press(*node, sight::middleOf(*node));
    }
};

// --- Windows

TEST_F(InterruptionsTest, noEnergyLiesOverTheHintButtonAlsoAfterAVisitToTheMemoriesMap) {
    options.storyJump = "CH10";
    ASSERT_TRUE(start());
    for (const char* lesson : {"MEMORIES_BEFORE_HO", "MEMORIES_HO_OPEN"}) tutorials().setTutorialCompleted(lesson, true);
    tutorials().terminateTutorial("NO_ENERGY");
    player().ignoring = {"WND_PAUSE", "WND_MEMORIES_MENU", "WND_MEMORIES_MAP", "memories-menu", "memories-round"};
    ASSERT_TRUE(play("tap btn_menu btn_memories_menu background/btn_play\nwait"));
    player().ignoring = {"WND_NO_ENERGY"};
    ASSERT_TRUE(play("wait"));
    windows().addOpenWndAction("WND_NO_ENERGY", 15);
    ASSERT_TRUE(opens("WND_NO_ENERGY"));
    EXPECT_FALSE(takesTouch("btn_hint"));
}

TEST_F(InterruptionsTest, noWayLeadsOutOfAPuzzleBeneathASpecialOffer) {
    ASSERT_TRUE(start("MG_FREDDIE_GAME"));
    SOffersManager::getInstance().runOfferManually("STARTER_PACK");
    player().ignoring = {"WND_SPECIAL_OFFER"};
    windows().addOpenWndAction("WND_SPECIAL_OFFER");
    ASSERT_TRUE(opens("WND_SPECIAL_OFFER"));
    pass(0.5);
    EXPECT_FALSE(takesTouch("btn_back"));
    player().ignoring.clear();
    EXPECT_TRUE(play("tap btn_back"));
}

TEST_F(InterruptionsTest, aWindowCanBeClosedThoughAHintWasScrollingTheRoom) {
    ASSERT_TRUE(enterHall());
    tutorials().terminateTutorial("NO_ENERGY");
    const auto scroll = SceneAlignmentComp::create();
    scroll->addAlignmentPointXPos(sight::session()->convertToWorldSpace({}).x); // its left end
    struct : HintComponentsExecutorListener {
        void onComponentsExecutingFinish() override {}
    } nobody;
    HintComponentsExecutor hint(nobody);
    hint.addExecutingComponent(scroll);
    hint.executeComponents();
    ASSERT_GT(scroll->getLockingAmount(), 0);
    player().ignoring = {"WND_NO_ENERGY"};
    windows().addOpenWndAction("WND_NO_ENERGY", 15);
    ASSERT_TRUE(opens("WND_NO_ENERGY"));
    player().ignoring.clear();
    EXPECT_TRUE(play("wait"));
}

TEST_F(InterruptionsTest, theEnergyBarComesBackFromTheDeletionOfAnAccount) {
    ASSERT_TRUE(start());
    player().ignoring = {"windows"};
    ASSERT_TRUE(play("tap btn_menu btn_settings btn_support btn_delete_account btn_proceed\nback\nwait\nback\nwait"));
    EXPECT_TRUE(sight::find("btn_energy"));
}

TEST_F(InterruptionsTest, whoHasCompletedTheStorysCollectionsLearnsToExplore) {
    options.storyJump = "EXPLORATION_1";
    ASSERT_TRUE(start());
    CollectiblesManager& collections = CollectiblesManager::getInstance();
    for (const sCollectionInfo* collection : collections.getCollectionsPackInfo("STORY_PACK_1")->collections)
        for (sCollectibleInfo& piece : collections.getCollectionInfo(collection->id)->collectibles) collections.takeCollectible(&piece);
    EXPECT_TRUE(play("go FOYER\nwait 3"));
    EXPECT_TRUE(collections.getTrackedCollectibleInfo());
}

TEST_F(InterruptionsTest, theLessonOnTrackingFindsItsButtonWhereverTheListWasLeft) {
    options.storyJump = "EXPLORATION_1";
    ASSERT_TRUE(start());
    tutorials().setTutorialCompleted("MEMORIES_BEFORE_HO", true);
    CollectiblesManager& collections = CollectiblesManager::getInstance();
    for (const sCollectionInfo* collection : collections.getCollectionsPackInfo("STORY_PACK_1")->collections)
        for (sCollectibleInfo& piece : collections.getCollectionInfo(collection->id)->collectibles)
            if (piece.id != "AMPHORA") collections.takeCollectible(&piece);
    player().ignoring = {"windows"};
    ASSERT_TRUE(play("tap btn_menu btn_collectibles tab_memories\nwait"));
    player().ignoring.clear();
    EXPECT_TRUE(play("go FOYER\nwait 3"));
    EXPECT_TRUE(collections.getTrackedCollectibleInfo());
}

TEST_F(InterruptionsTest, theLessonOnTrackingPointsAtWhatIsTrackedAlready) {
    options.storyJump = "EXPLORATION_1";
    ASSERT_TRUE(start());
    tutorials().setTutorialCompleted("MEMORIES_BEFORE_HO", true);
    CollectiblesManager& collections = CollectiblesManager::getInstance();
    const std::string chosen = collections.getCollectionsPackInfo("STORY_PACK_1")->collections.back()->id;
    collections.setCollectionTracked(chosen);
    EXPECT_TRUE(play("go FOYER\nwait 3"));
    EXPECT_TRUE(tutorials().isTutorialCompleted("COLLECTIBLES_TRACK"));
    ASSERT_TRUE(collections.getTrackedCollectibleInfo());
    EXPECT_EQ(collections.getTrackedCollectibleInfo()->collectionID, chosen);
}

TEST_F(InterruptionsTest, aLessonWaitsForTheMenuAndTheMapOnTheWayBackFromAMemory) {
    options.storyJump = "EXPLORATION_1";
    ASSERT_TRUE(start() && play("go FOYER"));
    ASSERT_TRUE(player().await("the lesson on tracking", [] { return tutorials().isTutorialCompleted("COLLECTIBLES_TRACK"); }));
    // He has a look at the map before he closes it.
    player().habits.emplace_back([this, wasThere = false]() mutable {
        const bool isThere = MemoriesManager::getInstance().isCurrentlyInMemories();
        if (std::exchange(wasThere, isThere) && !isThere) player().ignoring = {"windows", "memories-menu", "memories-round"};
        return false;
    });
    ASSERT_TRUE(player().visitMemory());
    ASSERT_TRUE(play("tap background/btn_play"));
    ASSERT_TRUE(opens("WND_MEMORIES_MAP"));
    pass(3);
    player().ignoring.clear();
    EXPECT_TRUE(play("wait 3"));
    EXPECT_TRUE(tutorials().isTutorialCompleted("COLLECTIBLES_X1"));
}

TEST_F(InterruptionsTest, aLessonOnHintsCantBePressedAwayBeforeItShows) {
    ASSERT_TRUE(exploreToSecondLesson());
    const int hints = InventorySystem::getInstance().getHintsAmount();
    pass(1);
    player().tapNode(*sight::find("btn_hint"));
    pass(1);
    EXPECT_EQ(tutorials().getRunningTutorialID(), "COLLECTIBLES_X2");
    EXPECT_EQ(InventorySystem::getInstance().getHintsAmount(), hints);
}

TEST_F(InterruptionsTest, noWindowOpensBetweenTwoLessonsOnHintsNorOverTheLastHint) {
    ASSERT_TRUE(exploreToSecondLesson());
    AdsManager::getInstance().handleDeeplink("tollmere://shop");
    player().ignoring = {"WND_STORE", "WND_PAUSE"};
    ASSERT_TRUE(did(player().await("the last lesson's end", [] { return tutorials().isTutorialCompleted("COLLECTIBLES_X3"); })));
    pass(2.5);
    EXPECT_TRUE(windows().getOpennedWindows().empty());
    EXPECT_TRUE(opens("WND_STORE"));
}

TEST_F(InterruptionsTest, invitationsWaitForTheRoomAfterTheLastLesson) {
    ASSERT_TRUE(exploreToSecondLesson());
    player().ignoring = {"windows"};
    ASSERT_TRUE(did(player().await("the last lesson's end", [] { return tutorials().isTutorialCompleted("COLLECTIBLES_X3"); })));
    pass(10);
    EXPECT_TRUE(windows().getOpennedWindows().empty());
    player().ignoring = {"WND_END_GAME_INVITATION"};
    ASSERT_TRUE(open("FOYER", "EXPLORATION"));
    EXPECT_TRUE(opens("WND_END_GAME_INVITATION"));
}

TEST_F(InterruptionsTest, noWelcomeOpensOverTheMemoriesMapOrARound) {
    options.storyJump = "EXPLORATION_1";
    launch();
    player().ignoring = {"MEM_Q_POPUP", "WND_EXPLORATION_WELCOME", "WND_PAUSE", "WND_MEMORIES_MENU", "WND_MEMORIES_MAP", "memories-menu", "memories-round"};
    ASSERT_TRUE(opens("MEM_Q_POPUP"));
    ASSERT_TRUE(play("tap btn_continue"));
    ASSERT_TRUE(opens("WND_MEMORIES_MAP"));
    pass(5);
    EXPECT_FALSE(windows().isWindowOpen("WND_EXPLORATION_WELCOME"));
    ASSERT_TRUE(play("expect scene HO_MEMORIES\nwait"));
    pass(10);
    EXPECT_FALSE(windows().isWindowOpen("WND_EXPLORATION_WELCOME"));
}

TEST_F(InterruptionsTest, theLessonOnTrackingNeedsTheCollections) {
    options.storyJump = "EXPLORATION_1";
    ASSERT_TRUE(start());
    for (const char* memory : {"MEM_Q", "MEM_BIRD", "MEM_RAZORE", "MEM_ZOD", "MEM_DIRUZO"}) MemoriesManager::getInstance().addShownMemoryPopupID(memory);
    tutorials().setTutorialCompleted("MEMORIES_BEFORE_HO", true);
    player().ignoring = {"WND_EXPLORATION_WELCOME"};
    ASSERT_TRUE(open("FOYER", "EXPLORATION") && opens("WND_EXPLORATION_WELCOME"));
    AdsManager::getInstance().handleDeeplink("tollmere://shop");
    player().ignoring.clear();
    EXPECT_TRUE(play("wait 3\ngo PARLOR\nwait 3"));
    EXPECT_TRUE(CollectiblesManager::getInstance().getTrackedCollectibleInfo());
}

// --- The history of dialogs

TEST_F(InterruptionsTest, theStoryGoesOnAfterTheHistoryWasOpenedInACloseup) {
    options.storyJump = "CH14";
    ASSERT_TRUE(start());
    ASSERT_TRUE(play("go DINNING_HALL\nexpect DLG_CH14_D01@END\ngo CLIFFSIDE\ntap cr_cu_starship_door cr_handle\nexpect BB_14_52@END"));
    EXPECT_TRUE(play("tap btn_dialog_history\nexpect BB_14_30@END"));
}

TEST_F(InterruptionsTest, aWindowOverTheHistoryLeavesTheScenesButtons) {
    ASSERT_TRUE(enterHall());
    player().ignoring = {"history"};
    ASSERT_TRUE(play("tap cr_bell btn_dialog_history\nwait"));
    windows().showMemStoryPopup("MEM_Q");
    ASSERT_TRUE(opens("MEM_Q_POPUP"));
    player().ignoring.clear();
    ASSERT_TRUE(play("wait"));
    EXPECT_TRUE(sight::find("btn_phone"));
}

TEST_F(InterruptionsTest, theStoryWaitsForTheEndOfAChatAndOfTheHistory) {
    ASSERT_TRUE(start("TEST_PASSAGE") && play("expect PASSAGE_LIT"));
    player().ignoring = {"dialogs", "history", "texts"};
    auto& room = dynamic_cast<LCSessionLogic&>(*sight::session()->getSessionLogic());
    for (const auto& [button, waiting] : {std::pair("cr_bell", "PASSAGE_SEEN"), std::pair("btn_dialog_history", "BB_PASSAGE_3@START")}) {
        ASSERT_TRUE(play(std::string("tap ") + button + "\nwait"));
        room.continueStory();
        pass(1);
        EXPECT_FALSE(reached(waiting)) << button;
        player().ignoring = {"texts"};
        EXPECT_TRUE(play("wait") && reached(waiting)) << button;
        player().ignoring = {"dialogs", "history", "texts"};
    }
}

// --- Dialogs and texts

TEST_F(InterruptionsTest, whoWalksOffHasReadWhatFollowsAndNothingElseHappensUnseen) {
    options.draw = false;
    ASSERT_TRUE(start("TEST_HALL"));
    PlayerProfile::getInstance().setSceneUnlock("TEST_HALL", true);
    player().ignoring = {"texts"};
    ASSERT_TRUE(open("TEST_PASSAGE") && play("expect BB_PASSAGE_1@START\ngo TEST_HALL"));
    EXPECT_TRUE(reached("BB_PASSAGE_2@END") && reached("PASSAGE_OPENED"));
    EXPECT_FALSE(reached("PASSAGE_LIT") || reached("PASSAGE_SEEN") || reached("BB_PASSAGE_3@START"));
}

TEST_F(InterruptionsTest, noDialogPassesByBehindThePhone) {
    ASSERT_TRUE(enterHall());
    DataManager::getInstance().setDialogAutoPlayEnable(true);
    player().ignoring = {"dialogs", "phone"};
    ASSERT_TRUE(play("tap cr_bell"));
    hud().openPhone(PGST_JOURNAL, BValue::Null);
    pass(20);
    EXPECT_TRUE(dialogs().isDialogActive());
    ASSERT_TRUE(play("tap btn_exit"));
    pass(10);
    EXPECT_FALSE(dialogs().isDialogActive());
}

TEST_F(InterruptionsTest, aDialogWaitsBeneathTheMenuAlsoWhenAnErrorHasGone) {
    ASSERT_TRUE(enterHall());
    DataManager::getInstance().setDialogAutoPlayEnable(true);
    player().ignoring = {"dialogs", "WND_PAUSE"};
    ASSERT_TRUE(play("tap cr_bell btn_menu\nwait"));
    GameScene& scene = *GameDirector::getInstance().getGameScene();
    for (int line = 0; line < 2; ++line) {
        scene.showError(SSE_NO_CONNECTION, "", 0);
        scene.hideError();
        pass(2);
    }
    player().ignoring.clear();
    ASSERT_TRUE(play("wait"));
    EXPECT_TRUE(sight::find("btn_phone"));
}

TEST_F(InterruptionsTest, aTextThatGivesWayToAnotherTakesNoFurtherStep) {
    options.storyJump = "CH10";
    ASSERT_TRUE(start());
    reach({"DLG_CH10_D5@END", "DLG_CH10_D6@END", "BB_10_02@END", "MG_BOATHOUSE@END", "DLG_CH10_D7@END", "SEARCH_WRECKAGE@CHOICE"});
    ASSERT_TRUE(open("BOATHOUSE", "CH10"));
    player().ignoring = {"texts"};
    ASSERT_TRUE(play("tap cr_cu_scuba_gear cr_damaged_balloon cr_whole_balloon cr_whole_balloon\nexpect BB_10_19@END\nwait"));
    EXPECT_FALSE(reached("DLG_CH10_D11@START"));
    EXPECT_TRUE(play("close\nexpect DLG_CH10_D11@END"));
}

TEST_F(InterruptionsTest, aCloseupThatClosesUnderADialogBringsNoButtons) {
    options.storyJump = "CH11";
    ASSERT_TRUE(start());
    reach({"BB_11_24@END", "CS_LOUD_KNOCKING@END"});
    ASSERT_TRUE(open("KITCHEN", "CH11") && play("expect BB_11_06@END"));
    reach({"HO_KITCHEN@TPL_3@COMPLETE"});
    InventorySystem::getInstance().addItem("KNIFE", {});
    ASSERT_TRUE(open("TEST_START") && open("KITCHEN", "CH11"));
    player().ignoring = {"dialogs", "texts"};
    ASSERT_TRUE(play("use KNIFE on cr_knife_consumer\nexpect BB_11_13@START\nclose\ntap cr_cu_fridge_door\nexpect DLG_CH11_D03@START"));
    pass(1);
    EXPECT_FALSE(sight::find("btn_phone"));
}

TEST_F(InterruptionsTest, aNoticeUnderACloseupLeavesTheRoomItsSizeAndIsOver) {
    options.storyJump = "CH10";
    ASSERT_TRUE(start());
    reach({"DLG_CH10_D1@END"});
    player().ignoring = {"texts"};
    ASSERT_TRUE(open("FOYER", "CH10"));
    ASSERT_TRUE(play("expect BB_10_44@START\ntap cr_cu_fire_extinguisher\nexpect BB_10_44@END\nwait 2\nclose\nwait"));
    EXPECT_NEAR(sight::session()->getScale(), 1, 0.001);
    ASSERT_TRUE(open("TEST_START"));
    GameDirector::getInstance().openGameScene("FOYER", "CH10", false);
    EXPECT_FALSE(game().passUntil([] { return sight::session() && sight::session()->getScale() > 1.01; }, 5)) << "the notice comes again";
}

// --- The phone and the inventory

TEST_F(InterruptionsTest, theRoomHearsOfAPhotoAlsoWhereThePhoneIsOpen) {
    struct : MainSessionGuiListener {
        void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override { isCameraOpen = screen == PGST_CAMERA; }
        bool isCameraOpen = false;
    } room;
    ASSERT_TRUE(enterHall());
    hud().addMainGuiListener(&room);
    player().ignoring = {"phone", "photos"};
    ASSERT_TRUE(play("tap btn_phone\nwait"));
    hud().openPhone(PGST_CAMERA, BValue::Map{{"template", "TEST_SELFIE"}});
    EXPECT_TRUE(room.isCameraOpen);
    hud().delMainGuiListener(&room);
}

TEST_F(InterruptionsTest, aFindWaitsUntilThePhoneIsPutAway) {
    options.storyJump = "CH16";
    ASSERT_TRUE(start() && play("expect BB_16_01@END\ntap cr_cu_brush_hair_mirror cr_mirror\nexpect BB_16_03@END\nclose\ntap cr_cu_table_near_window\nwait"));
    player().ignoring = {"phone", "gifts"};
    for (const char* name : {"cr_hairbrush", "btn_phone"}) ASSERT_TRUE(player().tapNode(*sight::find(name)));
    pass(3);
    ASSERT_TRUE(hud().isPhoneGuiOpened());
    EXPECT_FALSE(hud().getElement<InventoryBar>(MGE_BAR_INVENTORY)->getReceivedItemButton());
    player().ignoring.clear();
    EXPECT_TRUE(play("expect item HAIRBRUSH"));
}

TEST_F(InterruptionsTest, aTextThatBeginsOverThePhoneLeavesItItsTaps) {
    ASSERT_TRUE(start("TEST_PASSAGE"));
    reach({"PHONE_BTN_UNLOCK"});
    player().ignoring = {"texts", "phone"};
    ASSERT_TRUE(did(player().await("a text", [] { return hud().getBlackBar(); }) && player().tapNode(*sight::find("btn_phone"))));
    ASSERT_TRUE(did(player().await("the next", [] { return reached("BB_PASSAGE_2@START") && hud().getBlackBar(); })));
    pass(1);
    picture("text-over-phone");
    ASSERT_TRUE(hud().isPhoneGuiOpened() && hud().getBlackBar());
    player().tapAt(sight::middleOf(*sight::find("btn_messages")));
    pass(0.5);
    EXPECT_TRUE(sight::find("chats_list"));

    hud().showBlackBar("BB_PASSAGE_1", 10, false);
    ASSERT_TRUE(play("tap btn_exit"));
    pass(1);
    ASSERT_TRUE(hud().getBlackBar());
    EXPECT_TRUE(dynamic_cast<engine::Widget&>(*hud().getBlackBar()->getChildByName("background")).isSwallowingTouches()) << "in the room it keeps them again";
}

TEST_F(InterruptionsTest, whoLacksTheEnergyForAReplyCanPutThePhoneAway) {
    ASSERT_TRUE(enterHall());
    tutorials().terminateTutorial("NO_ENERGY");
    player().ignoring = {"phone", "messages"};
    hud().openPhone(PGST_MESSAGES, BValue::Map{{"abonent_id", "TEST_MUM"}, {"block_id", "OARS"}});
    ASSERT_TRUE(play("tap chats_list/TEST_MUM\nwait\ntap text_field\nwait"));
    InventorySystem::getInstance().setEnergy(0, eEnergyOperationType::SET_BY_DEBUG);
    EXPECT_TRUE(play("hold variant_tmp_btn 0.6\ntap btn_exit\nwait"));
    EXPECT_FALSE(hud().isPhoneGuiOpened());
}

TEST_F(InterruptionsTest, anEmptyCellIsNoGift) {
    ASSERT_TRUE(start());
    tutorials().setTutorialsEnabled(false);
    reach({"INVENTORY_BAR_UNLOCK", "AQUARIUM_KEY@TAKEN", "CS_LUKAS_MURDER@END"});
    player().ignoring = {"texts"};
    ASSERT_TRUE(open("POOL_PATIO", "CH1") && play("wait"));
    const engine::Vec2 cell = sight::middleOf(*sight::find("bar_inventory"));
    player().slide(std::array{cell, cell + engine::Vec2(300, 0), sight::middleOf(*sight::find("cr_phone_consumer"))});
    EXPECT_FALSE(hud().getBlackBar());
}

} // namespace
