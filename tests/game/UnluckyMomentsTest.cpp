// A player acts just as something else shows, moves or ends, and loses nothing by it.

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/MemorySessionTimer.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/MiniGames/Arcade/MGMazePuzzle.h"
#include "Classes/MiniGames/Arcade/MGMemory.h"
#include "Classes/MiniGames/Circuits/MGElectricPanel.h"
#include "Classes/MiniGames/Circuits/MGUSBHack.h"
#include "Classes/MiniGames/Lab/MGBoathouse.h"
#include "Classes/MiniGames/Lab/MGCheckInfection.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Phone/Map/PhoneMapScreen.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "tests/game/GameTest.h"
#include "tools/walker/puzzles/Solver.h"

namespace {

struct UnluckyMomentsTest : GameTest {
    static PlayerProfile& profile() { return PlayerProfile::getInstance(); }
    static void setEnergy(int energy) { InventorySystem::getInstance().setEnergy(energy, eEnergyOperationType::SET_BY_DEBUG); }
    template <class Game> static const Game& puzzle() { return dynamic_cast<const Game&>(*walker::openPuzzle()); }

    testing::AssertionResult showsText(const std::string& text) {
        return did(player().await(text, [&] { return sight::hud() && sight::hud()->getBlackBar() && sight::hud()->getBlackBar()->getStringID() == text; }));
    }

    bool beginRound(const std::string& mode) {
        if (!start()) return false;
        player().ignoring = {"memories-round"};
        TutorialsSystem::getInstance().setTutorialsEnabled(false);
        MemoriesManager::getInstance().setCurrentZoneTemplate({6, 7, 10, 11});
        return open("HO_MEMORIES", mode);
    }

    static HOMemories& round() { return *HOMemories::getCurrent(); }
    static auto result() { return MemoriesManager::getInstance().getMemoriesProgress().getPendingHOResult(); }

    // The objects that are still asked for.
    static std::vector<HiddenObject*> listed() {
        std::vector<HiddenObject*> objects;
        for (const sGHObjInfo& object : round().getRecordedHOList())
            if (!object.taken) objects.push_back(object.instances.front());
        return objects;
    }

    // The second finger moves, and stays down for that long.
    void pinch(const engine::Vec2& first, float from, float to, double heldFor) {
        const auto touch = [](engine::TouchPhase phase, long finger, const engine::Vec2& place) { engine::Stage::get().events().touch(phase, finger, place); };
        for (const long finger : {0, 1}) touch(engine::TouchPhase::Began, finger, first + engine::Vec2(finger * from, 0));
        for (int step = 1; step <= 10; ++step) {
            for (const long finger : {0, 1}) touch(engine::TouchPhase::Moved, finger, first + engine::Vec2(finger * (from + (to - from) * step / 10), 0));
            game().step();
        }
        pass(heldFor);
        for (const long finger : {0, 1}) touch(engine::TouchPhase::Ended, finger, first + engine::Vec2(finger * to, 0));
    }

    // Out of the menu, while that text shows.
    testing::AssertionResult leaveMemoryUnder(const std::string& text) {
        TutorialsSystem::getInstance().setTutorialCompleted(memoryWindows::menuTutorial, true);
        player().ignoring = {"texts", "WND_PAUSE"};
        const auto left = play("expect " + text + "@START\ntap btn_menu btn_exit");
        player().ignoring.clear();
        return left ? play("expect chapter CH40\nwait") : left;
    }
};

// --- A memory is left under a text

TEST_F(UnluckyMomentsTest, nightFallsOnlyInTheMemory) {
    options.storyJump = "CH40";
    ASSERT_TRUE(start());
    MemoriesManager::getInstance().playMemoryAct("MEM_RAZORE", "ACT_3", true);
    ASSERT_TRUE(play("expect scene BASEMENT_HALL"));
    reach({"CS_MEM_RAZORE_BLACKMAILS_VOVIR@END"});
    ASSERT_TRUE(open("DINNING_HALL", "MEM_RAZORE"));
    ASSERT_TRUE(leaveMemoryUnder("BB_M_03_18"));
    EXPECT_EQ(profile().getSceneMode("FOYER"), "CH40");
}

TEST_F(UnluckyMomentsTest, nobodyStaysBehindInTheMemorysPatio) {
    options.storyJump = "CH40";
    ASSERT_TRUE(start());
    const std::string place = sight::sceneID();
    MemoriesManager::getInstance().playMemoryAct("MEM_DIRUZO", "ACT_1", true);
    ASSERT_TRUE(play("expect BB_M_05_01@END"));
    reach({"CU_SATELITE_DISH_COMPLETED", "DLG_MEM5_D1@END", "BB_M_05_02@END"});
    ASSERT_TRUE(open("COURTYARD", "MEM_DIRUZO"));
    ASSERT_TRUE(leaveMemoryUnder("BB_M_05_03"));
    EXPECT_EQ(sight::sceneID(), place);
}

TEST_F(UnluckyMomentsTest, noActEndsUnseenBehindThePlayer) {
    options.storyJump = "CH40";
    ASSERT_TRUE(start());
    MemoriesManager::getInstance().playMemoryAct("MEM_RAZORE", "ACT_3", true);
    ASSERT_TRUE(play("expect scene BASEMENT_HALL\nwait"));
    reach({"CS_MEM_RAZORE_BLACKMAILS_VOVIR@END", "BB_M_03_18@END", "DLG_MEM3_D4@END"});
    profile().setSceneUnlock("CORRIDOR", true);
    player().ignoring = {"texts"};
    ASSERT_TRUE(open("STUDY", "MEM_RAZORE_N"));
    ASSERT_TRUE(showsText("BB_M_03_05"));
    ASSERT_TRUE(play("go CORRIDOR\nwait 3"));
    player().ignoring.clear();
    EXPECT_TRUE(MemoriesManager::getInstance().isCurrentlyInMemories());
    EXPECT_TRUE(play("hint STUDY\ngo STUDY\nexpect chapter CH40"));
}

// He would have the snack, and find nobody in the club room after it.
TEST_F(UnluckyMomentsTest, zodCannotRaidTheColdRoomBeforeHisNightcap) {
    options.storyJump = "CH40";
    ASSERT_TRUE(start());
    MemoriesManager::getInstance().playMemoryAct("MEM_ZOD", "ACT_2", true);
    ASSERT_TRUE(play("expect BB_M_04_03@END\ngo GARDEN\nwait"));
    EXPECT_FALSE(profile().isSceneUnlock("DINNING_HALL"));
    EXPECT_TRUE(play("go SAFARI\ntap cr_cu_glass_whiskey cr_bottle\nexpect BB_M_04_04@END\ngo DINNING_HALL"));
}

// --- A thing is used under a text

TEST_F(UnluckyMomentsTest, theLampIsLitAsSoonAsItIsReady) {
    options.storyJump = "CH17";
    ASSERT_TRUE(start());
    reach({"BB_17_02@END"});
    ASSERT_TRUE(open("SECRET_TUNNEL", "CH17"));
    ASSERT_TRUE(play("expect BB_17_12@END\ntap cr_cu_oil_lamp cr_lamp\nexpect BB_17_18@END\nclose\ntap cr_bottle\nexpect item OIL_BOTTLE"));
    ASSERT_TRUE(play("tap cr_cu_oil_lamp\nswipe cr_lamp\nswipe cr_circle\nuse OIL_BOTTLE on cu_oil_lamp/cr_bottle_consumer\nwait"));
    player().ignoring = {"texts"};
    ASSERT_TRUE(play("drag cr_cover to anim_tunnel"));
    ASSERT_TRUE(showsText("BB_17_37"));
    EXPECT_TRUE(play("drag cr_fire_n_flint to anim_tunnel\nexpect BB_17_64@END"));
}

// --- A room is left under a text

TEST_F(UnluckyMomentsTest, whatWouldFollowTheTextCountsAsReadForWhoeverWalksOff) {
    options.storyJump = "CH9";
    ASSERT_TRUE(start());
    const struct {
        const char *text, *scene, *mode;
        std::initializer_list<const char*> points;
        const char *way, *next;
    } departures[] = {
        {"BB_11_01", "AQUA_ROOM", "CH11", {"BB_10_09@END"}, "POOL_PATIO", "BB_11_02"},
        {"BB_9_05", "BACKYARD", "CH9", {"CS_JUNGLE_PASSAGE@END", "BB_9_21@END", "CAMERA@BACKYARD_CLOTH@END", "Q_FIRST@CHOICE"}, "GARDEN", "BB_9_06"},
        {"BB_12_12", "SECURITY", "CH12", {"BB_12_28@END", "CH12_CU_OPN_PRT_DOOR_OPENED"}, "BASEMENT_HALL", "BB_12_02"},
        {"BB_26_01", "ENTRANCE_HALL", "CH26", {"CS_HAVEN_DOOR@END", "DLG_CH26_D01@END", "DLG_CH26_D14@END", "DLG_CH26_D15@END", "CS_SEARCHING_KAT@END"}, "WINE_CELLAR", "BB_26_36"},
        {"BB_28_02", "CLUB_ROOM", "CH28", {"BB_28_01@END", "DLG_CH28_D03@END"}, "DINNING_HALL", "BB_28_17"},
    };
    for (const auto& departure : departures) {
        reach(departure.points);
        profile().setSceneUnlock(departure.way, true);
        player().ignoring = {"texts"};
        ASSERT_TRUE(open(departure.scene, departure.mode));
        ASSERT_TRUE(showsText(departure.text));
        ASSERT_TRUE(did(player().go(departure.way)));
        player().ignoring.clear();
        EXPECT_TRUE(StoryLine::getInstance().isPointReached(departure.next + std::string("@END"))) << departure.scene;
    }
}

TEST_F(UnluckyMomentsTest, aHintLeadsBackToThePhotoThatIsStillToBeTaken) {
    options.storyJump = "CH25";
    launch();
    player().ignoring = {"texts"};
    ASSERT_TRUE(showsText("BB_25_01"));
    ASSERT_TRUE(play("go SECRET_TUNNEL"));
    player().ignoring.clear();
    EXPECT_TRUE(play("hint CAVERN\ngo CAVERN\nexpect BB_25_05@END"));
}

TEST_F(UnluckyMomentsTest, aHintLeadsBackToTheMessageThatHasNotComeYet) {
    options.storyJump = "CH31";
    launch();
    player().ignoring = {"texts"};
    ASSERT_TRUE(showsText("BB_31_35"));
    ASSERT_TRUE(play("go POOL_PATIO"));
    player().ignoring.clear();
    EXPECT_TRUE(play("hint AQUA_ROOM\ngo AQUA_ROOM\nexpect ZIVUZ@BLOCK_ID14@END"));
}

TEST_F(UnluckyMomentsTest, zivuzWaitsWhereHeDidAlsoAfterALookIntoTheKeep) {
    options.storyJump = "CH29";
    ASSERT_TRUE(start());
    reach({"CS_OUT_COLD@END", "DLG_CH29_D03@END", "DLG_CH29_D06@END", "DLG_CH29_D14@END", "DLG_CH29_D16@END", "DLG_CH29_D17@END"});
    for (const char* scene : {"CREATIVE_HUB", "RAVODAVU_KEEP", "CREATIVE_HUB"}) ASSERT_TRUE(open(scene, "CH29"));
    EXPECT_TRUE(play("expect sight CHAR_ZIVUZ"));
    reach({"CS_WATCH_OUT@END", "BB_29_09@END", "DLG_CH29_D21@END"});
    for (const char* scene : {"HALLWAY", "RAVODAVU_KEEP", "HALLWAY"}) ASSERT_TRUE(open(scene, "CH29"));
    EXPECT_TRUE(play("expect sight CHAR_ZIVUZ"));
}

TEST_F(UnluckyMomentsTest, theDoorTakesBothInsigniasThoughTheGameEndedBeforeItHadTheFirst) {
    options.storyJump = "CH17";
    ASSERT_TRUE(start());
    reach({"BB_17_02@END", "BB_17_12@END", "BB_17_64@END", "BB_17_16@END", "BB_17_21@END", "CAMERA@SECRET_TUNNEL_DOOR@END", "BB_17_05@END", "SKULL_INSIGNIA@USED", "TREE_INSIGNIA@USED"});
    ASSERT_TRUE(open("SECRET_TUNNEL", "CH17"));
    QVCatcherNode* door = sight::session()->getCatcherNode("cr_cu_door");
    door->setVisible(true);
    door->setIsTouchEnabled(true);
    EXPECT_TRUE(play("tap cr_cu_door\nexpect BB_17_35@END\ntap cr_ring\nturn anim_outer_circle by cr_outer_circle to 180\nturn anim_inner_circle by cr_inner_circle to 180\nexpect BB_17_36@END"));
}

TEST_F(UnluckyMomentsTest, theStoryFollowsHoweverSoonAFindIsCarriedOff) {
    options.storyJump = "CH19";
    ASSERT_TRUE(start());
    const struct {
        const char *scene, *mode;
        std::initializer_list<const char*> points;
        const char *item, *text, *way, *next;
    } finds[] = {
        {"SAFARI", "CH27", {"TELL_ZOD@CHOICE", "DLG_CH27_D05@END", "CS_SPEAKING_OUT_LOUD_B@END", "BB_27_04@END"}, "FAKE_NAIL", "BB_27_05", "GARDEN", "BB_27_06@END"},
        {"CASTLE_SUITE", "CH19", {"KAT_LATER@CHOICE"}, "ADMIRALS_KNIFE", "BB_19_06", "COURTYARD", "BB_19_07@END"},
    };
    for (const auto& find : finds) {
        reach(find.points);
        profile().setSceneUnlock(find.way, true);
        ASSERT_TRUE(open(find.scene, find.mode));
        InventorySystem::getInstance().addReceivedItemID(find.item);
        sight::hud()->showPickUpReceivedItemAnim();
        player().ignoring = {"texts"};
        ASSERT_TRUE(showsText(find.text));
        ASSERT_TRUE(did(player().go(find.way)));
        player().ignoring.clear();
        EXPECT_TRUE(StoryLine::getInstance().isPointReached(find.next)) << find.scene;
    }
}

// The panel that names the next task keeps a find waiting for a while, and only the room where it was made knows what it is for.
TEST_F(UnluckyMomentsTest, aFindIsTakenBeforeThePlayerLeavesHoweverSoonHeWantsTo) {
    options.storyJump = "CH19";
    ASSERT_TRUE(start());
    reach({"KAT_NOW@CHOICE", "DLG_CH19_04@END", "DLG_CH19_06@END", "HO_WORKSHOP@TPL_4@COMPLETE", "PETRI_DISH@TAKEN", "PETRI_DISH@USED", "DLG_CH19_10@END", "TT_CH19_01@END",
           "CS_ONE_PUNCH@END"});
    ASSERT_TRUE(open("WORKSHOP", "CH19"));
    player().restsFor = walker::GameRun::frameTime;
    player().ignoring = {"texts", "badges"};
    ASSERT_TRUE(play("expect DLG_CH19_11@END\ntap cr_cu_cell_accelerator cr_big_btn_lighted cr_petri_dish"));
    ASSERT_TRUE(sight::hud()->getElement<QuestsVisualisationOrderController>(MGE_QUESTS)->isAutoUpdateActive());
    ASSERT_TRUE(play("go BASEMENT_HALL\nexpect item CULTIVATED_CELLS"));
    EXPECT_TRUE(play("go WORKSHOP\nuse CULTIVATED_CELLS on cr_cells_consumer"));
}

TEST_F(UnluckyMomentsTest, whoLeftUnderTheTextThatShutsAWayFindsItShutOnReturning) {
    options.storyJump = "CH22";
    ASSERT_TRUE(start());
    const struct {
        const char *scene, *mode, *text, *way;
    } rooms[] = {
        {"POOL_PATIO", "CH22", "BB_22_16@END", "FOYER"},
        {"ENTRANCE_HALL", "CH28", "BB_28_08@END", "HALLWAY"},
        {"CREATIVE_HUB", "CH37", "BB_37_08@END", "HALLWAY"},
    };
    for (const auto& room : rooms) {
        reach({room.text});
        profile().setSceneUnlock(room.way, true);
        ASSERT_TRUE(open(room.scene, room.mode));
        EXPECT_FALSE(profile().isSceneUnlock(room.way)) << room.scene;
    }
}

// --- Energy

TEST_F(UnluckyMomentsTest, aMessageThatCouldNotBePaidForIsAnsweredWhereItCame) {
    options.storyJump = "CH8";
    ASSERT_TRUE(start());
    reach({"DLG_CH8_D09@END", "BB_8_05@END", "BB_8_28@END"});
    setEnergy(1);
    player().ignoring = {"messages", "phone"};
    ASSERT_TRUE(open("GAME_ROOM", "CH8"));
    ASSERT_TRUE(play("tap chats_list/ZIVUZ\nwait\ntap text_field\nwait\nhold variant_tmp_btn 0.5\nwait\ntap btn_exit\ngo PARLOR"));
    EXPECT_TRUE(play("tap btn_phone btn_messages chats_list/ZIVUZ\nexpect sight no_signal\ntap btn_exit\nwait")) << "he could write to nobody, and pay for it";
    setEnergy(100);
    player().ignoring.clear();
    EXPECT_TRUE(play("hint GAME_ROOM\ngo GAME_ROOM\nexpect ZIVUZ@BLOCK_ID3@END\ngo PARLOR\nexpect chapter CH9"));
}

TEST_F(UnluckyMomentsTest, whoCannotPayForTheLaptopsComicIsToldOnce) {
    options.storyJump = "CH16";
    ASSERT_TRUE(start());
    TutorialsSystem::getInstance().setTutorialsEnabled(false);
    reach({"AROUND_RAZORES_ROOM@CHOICE", "BB_16_05@END", "BB_16_07@END", "BB_16_17@END"});
    ASSERT_TRUE(open("RAZORES_ROOM", "CH16"));
    InventorySystem::getInstance().addReceivedItemID("USB_SECURITY_KEY");
    sight::hud()->showPickUpReceivedItemAnim();
    ASSERT_TRUE(play("expect item USB_SECURITY_KEY\nuse USB_SECURITY_KEY on cr_usb_consumer\ntap cr_files_icon admiral_folder\nslide files_scroll 0.5,0.1 0.5,0.9"));
    setEnergy(4);
    player().ignoring = {"WND_NO_ENERGY"};
    struct : GuiManagerListener {
        void onWindowOpened(const std::string& id) override { times += id == "WND_NO_ENERGY"; }
        int times = 0;
    } told;
    GuiManager::getInstance().addGuiManagerListener(&told);
    EXPECT_TRUE(did(player().tap("quest_folder")));
    pass(3);
    player().pressBackKey();
    pass(3);
    EXPECT_EQ(told.times, 1);
}

TEST_F(UnluckyMomentsTest, aKeyIsKeptWhereTheLookAtItsDoorCannotBePaid) {
    options.storyJump = "CH1";
    ASSERT_TRUE(start() && play("expect sight btn_menu"));
    TutorialsSystem::getInstance().setTutorialsEnabled(false);
    reach({"CS_LUKAS_MURDER@END", "SATELLITE_PHONE@USED", "CS_LUKAS_DEAD@END", "BB_1_09@END", "PP_EVIDENCES_SENT_JOURNAL", "BB_1_10@END", "BLANKET@USED",
           "DLG_CH1_D8@END", "DLG_CH1_D9@END", "SCREWDRIVER@USED", "GLOSSY_PIN@TAKEN", "CS_ZIVUZ_RETURN@END"});
    ASSERT_TRUE(open("POOL_PATIO", "CH1"));
    InventorySystem::getInstance().addReceivedItemID("AQUARIUM_KEY");
    sight::hud()->showPickUpReceivedItemAnim();
    ASSERT_TRUE(play("expect item AQUARIUM_KEY\nwait"));
    sight::innermost()->setCatcherEnabled("cr_cu_aquarium_door", true);
    setEnergy(5); // for using it
    ASSERT_TRUE(play("use AQUARIUM_KEY on cr_cu_aquarium_door\nwait\nexpect item AQUARIUM_KEY"));
    setEnergy(100);
    EXPECT_TRUE(play("use AQUARIUM_KEY on cr_cu_aquarium_door\nexpect CH1_AR_TRIGER_UNLOCK"));
}

TEST_F(UnluckyMomentsTest, theFlowerWaitsForTheEnergyOfTheSynthesizerToo) {
    options.storyJump = "CH11";
    ASSERT_TRUE(start());
    reach({"DLG_CH11_D10@END"});
    InventorySystem::getInstance().addItem("MIRACULUS", {});
    ASSERT_TRUE(open("WORKSHOP", "CH11"));
    setEnergy(14); // 5 for using it, and 10 for the puzzle
    ASSERT_TRUE(play("use MIRACULUS on cr_miraculus_consumer\nwait\nexpect item MIRACULUS"));
    setEnergy(15);
    EXPECT_TRUE(play("use MIRACULUS on cr_miraculus_consumer\nexpect scene MG_SYNTHESIZER"));
    EXPECT_EQ(InventorySystem::getInstance().getEnergy(), 0);
}

TEST_F(UnluckyMomentsTest, whatHasBeenPaidForOpensWithoutEnergy) {
    options.storyJump = "CH24";
    ASSERT_TRUE(start());
    reach({"DLG_CH24_01@END"});
    ASSERT_TRUE(open("GARDEN", "CH24"));
    ASSERT_TRUE(play("tap cr_mg\nexpect scene MG_NETWORK_LOGIN\ngo GARDEN"));
    setEnergy(0);
    EXPECT_TRUE(play("tap cr_mg\nexpect scene MG_NETWORK_LOGIN"));

    reach({"DLG_CH30_D06@END"});
    ASSERT_TRUE(open("CLIFFSIDE", "CH30"));
    ASSERT_TRUE(play("expect DLG_CH30_D07@END"));
    setEnergy(5);
    ASSERT_TRUE(InventorySystem::getInstance().payForCutScene("CS_BEHIND_LOCKED_DOOR")); // the game has ended in the middle of it
    EXPECT_TRUE(play("tap cr_starship_suite_fake\nexpect CS_BEHIND_LOCKED_DOOR@END"));
}

// --- From chapter to chapter

TEST_F(UnluckyMomentsTest, aChapterBeginsInItsFirstRoomAndOnlyOnce) {
    options.storyJump = "CH30";
    ASSERT_TRUE(start());
    const struct {
        const char *scene, *mode, *last, *way, *first;
    } ends[] = {
        {"POOL_PATIO", "CH30", "DLG_CH30_D17@END", "cr_aquarium", "AQUA_ROOM"},
        {"LABORATORY", "CH31", "DLG_CH31_D08@END", "cr_to_control_room", "PARLOR"},
        {"AQUA_ROOM", "CH31", "DLG_CH31_D12@END", "cr_to_pool_patio", "PARLOR"},
        {"CLUB_ROOM", "CH38", "DLG_CH38_D12@END", "cr_to_dinning_hall", "GOTHIC_ROOM"},
        {"OVERLOOK", "CH39", "ZIVUZ@BLOCK_ID20@END", "cr_to_ruins", "DINNING_HALL"},
    };
    for (const auto& end : ends) {
        reach({end.last});
        for (const char* next : {"AQUA_ROOM", "CONTROL_ROOM", "POOL_PATIO", "DINNING_HALL", "RUINS"}) profile().setSceneUnlock(next, true);
        ASSERT_TRUE(open(end.scene, end.mode));
        std::vector<std::string> rooms;
        engine::WeakPtr<GameSession> last(sight::session());
        ASSERT_TRUE(did(player().tap(end.way)));
        game().passUntil([&] {
            GameSession* session = sight::session();
            if (session && last.get() != session) rooms.push_back(sight::sceneID());
            last = session;
            return false;
        },
                         8);
        EXPECT_THAT(rooms, testing::ElementsAre(end.first)) << "after " << end.last;
    }
}

// --- Taps that come early

TEST_F(UnluckyMomentsTest, theMapOpensOnceAndTheSuiteStaysOpenToTouches) {
    options.storyJump = "CH2";
    ASSERT_TRUE(start());
    ASSERT_TRUE(open("AQUA_ROOM", "CH2_DAY"));
    ASSERT_TRUE(play("expect BB_2_01@END\ntap cr_cu_mirror_qr cr_qr_code\nwait"));
    player().ignoring = {"texts"};
    ASSERT_TRUE(play("tap cr_mirror\ntap cr_run_scan"));
    player().ignoring.clear();
    EXPECT_TRUE(play("expect BB_2_11@END\ntap cr_ho_suitcase"));
}

TEST_F(UnluckyMomentsTest, theLaptopMayBeClosedBeforeItsTextEnds) {
    options.storyJump = "CH16";
    ASSERT_TRUE(start());
    reach({"AROUND_RAZORES_ROOM@CHOICE", "BB_16_05@END"});
    ASSERT_TRUE(open("RAZORES_ROOM", "CH16"));
    player().ignoring = {"texts"};
    ASSERT_TRUE(play("tap cr_cu_laptop cr_lockscreen\nclose"));
    player().ignoring.clear();
    EXPECT_TRUE(play("expect BB_16_17@END"));
}

TEST_F(UnluckyMomentsTest, theMenAreHeardThoughTheKeysTextWasCutShort) {
    options.storyJump = "CH3";
    launch();
    player().ignoring = {"texts"};
    ASSERT_TRUE(showsText("BB_3_01"));
    ASSERT_TRUE(play("go FOYER"));
    player().ignoring.clear();
    reach({"DLG_CH3_D5@END"});
    EXPECT_TRUE(play("go DINNING_HALL\nexpect DLG_CH3_D6@END"));
}

TEST_F(UnluckyMomentsTest, theMapStaysAsTheFingersHaveLeftIt) {
    ASSERT_TRUE(start());
    reach({"PHONE_BTN_UNLOCK", "MAP_SCREEN_UNLOCK"});
    player().ignoring = {"phone"};
    ASSERT_TRUE(open("FOYER"));
    ASSERT_TRUE(play("tap btn_phone\nwait 1\ntap screen_map/btn_info\nwait"));
    const auto& map = dynamic_cast<PhoneMapScreen&>(*sight::find("screen_map"));
    for (const auto& [from, to, wanted] : {std::tuple(900.f, 200.f, PhoneMapScreen::OVERVIEW), {200.f, 900.f, PhoneMapScreen::ZOOMED}}) {
        if (map.getMapViewState() == wanted) continue;
        pinch(sight::middleOf(map) - engine::Vec2(300, 0), from, to, 1.5);
        pass(1.5);
        EXPECT_EQ(map.getMapViewState(), wanted);
    }
}

// --- Puzzles

TEST_F(UnluckyMomentsTest, whatIsDraggedSlowlyStaysUnderTheFinger) {
    ASSERT_TRUE(start());
    const struct {
        const char *puzzle, *catcher, *thing;
        engine::Vec2 step; // in a frame
    } drags[] = {
        {"MG_BOATHOUSE", "photo", "photo", {-2, 0}},
        {"MG_CRACK_THE_SAFE", "cr_1", "game_screen/1_1", {0, 2}},
    };
    for (const auto& drag : drags) {
        ASSERT_TRUE(open(drag.puzzle));
        ASSERT_TRUE(did(player().settle()));
        const engine::Node& thing = *walker::openPuzzle()->getNode(drag.thing);
        const engine::Vec2 from = sight::middleOf(thing);
        engine::Vec2 finger = sight::middleOf(*walker::openPuzzle()->getNode(drag.catcher));
        constexpr int frames = 80;
        player().touch(engine::TouchPhase::Began, finger);
        for (int frame = 0; frame < frames; ++frame) {
            player().touch(engine::TouchPhase::Moved, finger += drag.step);
            game().step();
        }
        EXPECT_LT(sight::middleOf(thing).distance(from + drag.step * frames), 50) << drag.puzzle << " has moved by " << sight::middleOf(thing).distance(from);
        player().touch(engine::TouchPhase::Ended, finger);
    }
}

TEST_F(UnluckyMomentsTest, whereAFingerOnlySlidesToNothingIsTapped) {
    ASSERT_TRUE(start());
    TutorialsSystem::getInstance().setTutorialsEnabled(false);
    ASSERT_TRUE(open("MG_BOATHOUSE"));
    ASSERT_TRUE(did(player().settle()));
    const engine::Node* anchor = puzzle<MGBoathouse>().getUnmarkedObject();
    player().slide(std::array{sight::middleOf(*anchor) + engine::Vec2(0, 200), sight::middleOf(*anchor)});
    EXPECT_EQ(puzzle<MGBoathouse>().getUnmarkedObject(), anchor);

    ASSERT_TRUE(open("MG_MEMORY"));
    ASSERT_TRUE(did(game().passUntil([] { return puzzle<MGMemory>().isAwaitingTap(); })));
    const auto& cells = puzzle<MGMemory>().getCells();
    player().slide(std::array{sight::middleOf(*cells[0].tile), sight::middleOf(*cells[1].tile)});
    EXPECT_TRUE(std::ranges::none_of(cells, &MGMemory::sCell::opened));
}

TEST_F(UnluckyMomentsTest, aPuzzleIsAsItWasWhenTheWindowWasClosed) {
    const std::pair<const char*, const char*> puzzles[] = {
        {"MG_CHECK_INFECTION", "solve 3\nwait"}, {"MG_ELECTRIC_PANEL", "solve 1\nwait"}, {"MG_USB_HACK", "solve 2\nwait"}, {"MG_MAZE_PUZZLE", "solve 1\nwait"}};
    for (const auto& [puzzle, moves] : puzzles)
        inAnEarlierLife([&] {
            ASSERT_TRUE(start());
            TutorialsSystem::getInstance().setTutorialsEnabled(false);
            ASSERT_TRUE(open(puzzle));
            ASSERT_TRUE(play(moves));
        });
    ASSERT_TRUE(start("MG_CHECK_INFECTION"));
    EXPECT_TRUE(std::ranges::any_of(puzzle<MGCheckInfection>().getTargets(), &MGCheckInfection::sTargetPoint::found));
    ASSERT_TRUE(open("MG_ELECTRIC_PANEL"));
    EXPECT_TRUE(std::ranges::any_of(puzzle<MGElectricPanel>().getAdapters(), [](const auto& adapter) { return adapter.second.cellId > 0; }));
    ASSERT_TRUE(open("MG_USB_HACK"));
    EXPECT_FALSE(puzzle<MGUSBHack>().getCurLevelInfo()->commandPanel.isExecPanelInDefState());
    ASSERT_TRUE(open("MG_MAZE_PUZZLE"));
    EXPECT_NE(puzzle<MGMazePuzzle>().getNode("lock_1")->getRotation(), 0);
}

TEST_F(UnluckyMomentsTest, aProgramThatWasResetIsStillSoAfterARestart) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        TutorialsSystem::getInstance().setTutorialsEnabled(false);
        ASSERT_TRUE(open("MG_USB_HACK"));
        ASSERT_TRUE(play("solve 2\nwait\ntap cr_reset\nwait"));
    });
    ASSERT_TRUE(start("MG_USB_HACK"));
    EXPECT_TRUE(puzzle<MGUSBHack>().getCurLevelInfo()->commandPanel.isExecPanelInDefState());
}

TEST_F(UnluckyMomentsTest, theMazesBallStaysInTheDiscHoweverFastThatTurns) {
    ASSERT_TRUE(start());
    TutorialsSystem::getInstance().setTutorialsEnabled(false);
    ASSERT_TRUE(open("MG_MAZE_PUZZLE"));
    while (!puzzle<MGMazePuzzle>().isBallInInnerCircle()) ASSERT_TRUE(play("solve 1"));
    const engine::Node &disc = *puzzle<MGMazePuzzle>().getNode("lock_2"), &ball = *puzzle<MGMazePuzzle>().getNode("arm");
    const engine::Vec2 centre = sight::middleOf(disc);
    const float radius = centre.distance(disc.convertToWorldSpaceFromAnchor({disc.getContentSize().width / 2, 0}));
    float furthest = 0;
    for (const float turns : {3, -3}) {
        std::vector<engine::Vec2> path;
        for (float angle = 0; angle < 2 * std::numbers::pi_v<float> * 3; angle += 0.1f)
            path.push_back(centre + engine::Vec2(std::cos(angle), turns > 0 ? std::sin(angle) : -std::sin(angle)) * radius * 0.8f);
        player().slide(path, 6.3);
        furthest = std::max(furthest, sight::middleOf(ball).distance(centre));
    }
    EXPECT_LT(furthest, radius);
}

TEST_F(UnluckyMomentsTest, theMazesRingFollowsAFingerThatMovesInEveryThirdFrameOnly) {
    ASSERT_TRUE(start());
    TutorialsSystem::getInstance().setTutorialsEnabled(false);
    ASSERT_TRUE(open("MG_MAZE_PUZZLE"));
    const engine::Node& ring = *puzzle<MGMazePuzzle>().getNode("lock_1");
    std::vector<engine::Vec2> path; // 69 degrees
    for (int step = 0; step <= 24; ++step) path.push_back(ring.convertToWorldSpaceFromAnchor(engine::Vec2(std::cos(step * 0.05f), std::sin(step * 0.05f)) * 560));
    for (const double frameTime : {1 / 60.0, 1 / 20.0}) {
        const float before = ring.getRotation();
        player().touch(engine::TouchPhase::Began, path.front());
        for (const engine::Vec2& place : path) {
            player().touch(engine::TouchPhase::Moved, place);
            for (int frame = 0; frame < 3; ++frame) engine::Stage::get().advance(frameTime);
        }
        player().touch(engine::TouchPhase::Ended, path.back());
        EXPECT_GT(std::abs(ring.getRotation() - before), 50) << "in frames of " << frameTime << " s";
        std::ranges::reverse(path);
    }
}

// --- Hints

TEST_F(UnluckyMomentsTest, aHintIsPaidOnlyIfItShowsSomethingAndLeadsOutOfAnEmptyCloseup) {
    ASSERT_TRUE(start());
    TutorialsSystem::getInstance().setTutorialsEnabled(false);
    InventorySystem& owned = InventorySystem::getInstance();
    owned.addHints(3, eHintsOperationType::SET_BY_DEBUG);
    const int hints = owned.getHintsAmount();
    EXPECT_FALSE(InterestPointsManager::getInstance().generateHint());
    EXPECT_EQ(owned.getHintsAmount(), hints);

    ASSERT_TRUE(open("TEST_ATTIC", "TPL_1"));
    auto& search = dynamic_cast<HOSessionLogic&>(*sight::hud()->getSessionLogic());
    search.setHOGatherable("ring", false);
    ASSERT_TRUE(play("tap cr_cu_box\nwait"));
    EXPECT_TRUE(InterestPointsManager::getInstance().generateHint());
    pass(1.5);
    EXPECT_FALSE(sight::isInCloseup());
    EXPECT_NE(search.getProcessingHintID(), "");
    EXPECT_EQ(owned.getHintsAmount(), hints - 1);
}

// --- Rounds of a memory

TEST_F(UnluckyMomentsTest, aFingerLiftedAfterTheTimeIsUpWinsNoRound) {
    ASSERT_TRUE(beginRound("HO_MEM_WORDS"));
    player().isCalledAway = [] { return round().getSessionMode()->getRemainingItemsCount() == 1; };
    (void)play("search");
    player().isCalledAway = nullptr;
    ASSERT_EQ(listed().size(), 1u);
    const engine::Vec2 place = sight::middleOf(*listed().front()->getVisualNode());
    player().touch(engine::TouchPhase::Began, place);
    GuiManager::getInstance().getMainGui()->getMemoryTimer()->setTimer(1);
    ASSERT_TRUE(game().passUntil([] { return result() != HOR_NONE; }, 5));
    player().touch(engine::TouchPhase::Ended, place);
    pass(2);
    EXPECT_EQ(result(), HOR_LOST);
}

TEST_F(UnluckyMomentsTest, aPairThatTheClockOvertakesIsPutDown) {
    ASSERT_TRUE(beginRound("HO_MEM_PAIRS"));
    player().isCalledAway = [] { return listed().size() == 2; };
    (void)play("search");
    player().isCalledAway = nullptr;
    ASSERT_EQ(listed().size(), 2u);
    MemorySessionTimer& clock = *GuiManager::getInstance().getMainGui()->getMemoryTimer();
    if (round().getSessionMode()->getPresavedSetObjectID() != listed().front()->getObjectName()) player().tapAt(sight::middleOf(*listed().front()->getVisualNode()));
    const engine::Vec2 last = sight::middleOf(*listed().back()->getVisualNode());
    clock.setTimer(1);
    ASSERT_TRUE(game().passUntil([&] { return clock.getCurrentTimeLeft() < 0.1; }, 5));
    player().tapAt(last);
    pass(2);
    EXPECT_EQ(result(), HOR_LOST);
}

TEST_F(UnluckyMomentsTest, afterAPinchTheTappedObjectIsPicked) {
    ASSERT_TRUE(beginRound("HO_MEM_PAIRS"));
    const engine::Vec2 first = sight::middleOf(*listed().front()->getVisualNode());
    pinch(first, 100, 250, 0);
    pass(2);
    // At the edges, the HUD's buttons may lie over them.
    const float middle = engine::Stage::get().screen().getDesignSize().width / 2;
    const auto isInTheOpen = [=](const HiddenObject* object) { return std::abs(sight::middleOf(*object->getVisualNode()).x - middle) < middle / 2; };
    const std::vector<HiddenObject*> objects = listed();
    const auto second = std::find_if(objects.begin() + 2, objects.end(), isInTheOpen);
    ASSERT_NE(second, objects.end());
    player().tapAt(sight::middleOf(*(*second)->getVisualNode()));
    EXPECT_EQ(round().getSessionMode()->getPresavedSetObjectID(), (*second)->getObjectName());
}

} // namespace
