// Vovir's desk has two doors and a drawer that jams. In the drawer is her diary, whose key is elsewhere in the suite.

#include "Classes/Hints/HighlightInvItemComp.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_ForestSuite.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH23_ForestSuite : public LC_ForestSuite {
    // A movement is saved as the state that it ends in, and nothing can be touched until then.
    enum eDrawerState { DRAWER_CLOSED = 0, DRAWER_OPEN = 2 };
    enum eUpperBoxState { BOX_CLOSED = 0, BOX_HALF_OPEN = 2, BOX_OPEN = 6 };
    enum eDiaryState { DIARY_LOCKED = 0, DIARY_KEY_GIVEN = 1, DIARY_UNLOCKED = 3 };
    enum eAnimDrawerIndex { DRAWER_TRACK_BASE, DRAWER_TRACK_ACTION };

    struct DeskDoor {
        const char* side;
        Saved<eDrawerState> state;

        std::string name(const char* before, const char* after = "") const { return before + std::string(side) + after; }
        Thing leaf() const { return cu(name("anim_clipper/anim_door_")); }
    };
    static constexpr DeskDoor doors[]{{"left", {"LEFT_DRAWER"}}, {"right", {"RIGHT_DRAWER"}}};
    static constexpr Saved<eUpperBoxState> box{"UPPER_BOX"};
    static constexpr Saved<eDiaryState> diary{"DIARY_STATE"};
    static constexpr const char *drawer = "anim_clipper/anim_drawer", *comic = "CS_GHOSTWRITER_DIARIES";

    void onLCLogicOpened() override {
        setCUStateFunc("cu_forest_drawer", [this] { updateCUForestDrawer(); });
        updateDiary();
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        for (const DeskDoor& door : doors) {
            setShown(door.name("drawer_", "_door"), door.state == DRAWER_CLOSED);
            setShown(door.name("drawer_", "_door_op"), door.state == DRAWER_OPEN);
        }
        setShown("drawer_up_box", box == BOX_CLOSED);
        setShown("drawer_up_box_half_op", box == BOX_HALF_OPEN);
        setShown("drawer_up_box_op", box == BOX_OPEN);
        if (after("ZIVUZ@BLOCK_ID9@END")) unlockScene("GARDEN");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH23_02@END", "BB_23_01@END")) return showStoryBBT("BB_23_01");
        if (box == BOX_HALF_OPEN && before("BB_23_10@END")) return showStoryBBT("BB_23_10");
        if (between("BB_23_11@END", "BB_23_14@END")) return showStoryBBT("BB_23_14");
        if (between("SMALL_KEY@TAKEN", "BB_23_03@END")) return showStoryBBT("BB_23_03");
        if (diary == DIARY_UNLOCKED && before("CS_GHOSTWRITER_DIARIES@END")) return runCutscene(comic);
        if (between("RAZORE_PHOTO@TAKEN", "BB_23_04@END")) return showStoryBBT("BB_23_04");
        if (between("BB_23_04@END", "ZIVUZ@BLOCK_ID9@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID9");
        if (between("ZIVUZ@BLOCK_ID9@END", "BB_23_05@END")) return showStoryBBT("BB_23_05");
    }

    // --- What is seen in the close-up

    void updateCUForestDrawer() {
        for (const DeskDoor& door : doors) updateDoor(door);
        updateBox();
        enable(cu("cr_coffee_bbt"));
    }

    void updateDoor(const DeskDoor& door) {
        const bool isOpen = door.state == DRAWER_OPEN;
        setSwipeable(cu(door.name("cr_", "_door")), !isOpen);
        setSwipeable(cu(door.name("cr_", "_door_bbt")), isOpen);
        setSwipeable(cu(door.name("cr_", "_door_op")), isOpen);
        loop(door.leaf(), isOpen ? "idle_2" : "idle_1");
    }

    void updateBox() {
        setSwipeable(cu("cr_up_box"), box == BOX_CLOSED);
        setSwipeable(cu("cr_upper_box_half_op"), box == BOX_HALF_OPEN);
        setEnabled(cu("cr_drawer_half_bbt"), box == BOX_HALF_OPEN);
        setSwipeable(cu("cr_up_box_op"), box == BOX_OPEN);
        setEnabled(cu("cr_invite_bbt"), box == BOX_OPEN);
        loop(cu(drawer), {{box == BOX_CLOSED, "idle_1"}, {box == BOX_HALF_OPEN, "idle_2"}, {diary == DIARY_UNLOCKED, "idle_4"}, {true, "idle_3"}});
        updateDiary();
    }

    void updateDiary() {
        const bool isInReach = diary == DIARY_LOCKED && box == BOX_OPEN, takesKey = isInReach && holds("SMALL_KEY");
        setEnabled("cr_cu_drawer_consumer", takesKey);
        if (diary == DIARY_UNLOCKED) disable("cr_cu_forest_drawer");
        if (!checkCUName("cu_forest_drawer")) return;
        setEnabled(cu("cr_diary_lock"), isInReach && !takesKey);
        setEnabled(cu("cr_diary_bbt"), takesKey);
        setEnabled(cu("cr_diary_lock_consumer"), takesKey);
    }

    // --- Taps

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_forest_drawer") return;
        for (const DeskDoor& door : doors) {
            if (catcher == door.name("cr_", "_door")) swing(door, DRAWER_OPEN);
            if (catcher == door.name("cr_", "_door_op")) swing(door, DRAWER_CLOSED);
        }
        if (catcher == "cr_up_box") after("BB_23_10@END") ? slideBox(BOX_OPEN, "open") : jamBox();
        if (catcher == "cr_upper_box_half_op") moveBox(BOX_OPEN, play(cu(drawer), "action_2"));
        if (catcher == "cr_up_box_op") slideBox(BOX_CLOSED, "close");
        if (catcher == "cr_diary_lock") after("BB_23_11@END") ? showIdleBBT("BB_23_15") : showStoryBBT("BB_23_11");
        if (catcher != "cr_drawer_half_bbt") return;
        moveBox(BOX_HALF_OPEN, play(cu(drawer), "action_wrong"));
        showIdleBBT("BB_23_27");
    }

    void swing(const DeskDoor& door, eDrawerState to) {
        door.state.set(to);
        play(door.leaf(), to == DRAWER_OPEN ? "action_1" : "action_2").locked().then([this, &door] {
            updateDoor(door);
            updateSceneStaticState();
        });
    }

    void moveBox(eUpperBoxState to, Playing track, std::function<void()> sequel = [] {}) {
        box.set(to);
        track.locked().then([this, sequel] {
            updateBox();
            updateSceneStaticState();
            sequel();
        });
    }

    void jamBox() {
        moveBox(BOX_HALF_OPEN, play(cu(drawer), "action_1"), [this] { continueStory(); });
    }

    void slideBox(eUpperBoxState to, Name track) {
        const bool showsKey = diary == DIARY_UNLOCKED;
        if (!showsKey) loop(cu(drawer), "idle_nokey", DRAWER_TRACK_BASE);
        moveBox(to, showsKey ? play(cu(drawer), track + "_key") : play(cu(drawer), track, DRAWER_TRACK_ACTION));
    }

    // --- The key

    void onIBItemAdded(Name item) override {
        LC_ForestSuite::onIBItemAdded(item);
        if (item == "SMALL_KEY") updateDiary();
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "SMALL_KEY") return;
        diary.set(DIARY_KEY_GIVEN);
        openCloseupFrom("cu_forest_drawer");
    }

    void onCloseupOpened(Name) override {
        if (diary == DIARY_KEY_GIVEN) unlockDiary();
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "SMALL_KEY") unlockDiary();
    }

    // The comic asks for its energy in the room, not over the close-up.
    void unlockDiary() {
        diary.set(DIARY_UNLOCKED);
        disable(cu("cr_diary_lock_consumer"), "cr_cu_drawer_consumer");
        moveBox(BOX_OPEN, play(cu(drawer), "action_3"), [this] { inventory().isEnoughEnergyForCutscene() ? continueStory() : closeCU(); });
    }

    void onCloseupClosed(Name) override {
        if (between("BB_23_11@END", "BB_23_14@END") || (diary == DIARY_UNLOCKED && before("CS_GHOSTWRITER_DIARIES@START"))) continueStory();
    }

    // --- Hints

    static std::string getHintedNodeID() { return firstOf({{box == BOX_CLOSED, "hint_drawer"}, {box == BOX_HALF_OPEN, "hint_remove"}, {true, "hint_diary"}}); }

    void generateHintComponents(Name hint, HintComponents& components) override {
        const bool isForKey = hint == "CH23_TO_FOREST_3_23_OPEN_DIARY";
        if (!isForKey && hint != "CH23_TO_FOREST_1_23_OPEN_DRAWER") return;
        if (getCU()) {
            const auto zone = zoneHint(*getCU(), getHintedNodeID());
            zone->setIsRotated(isForKey);
            components.push_back(zone);
        }
        if (isForKey && box == BOX_OPEN) components.push_back(HighlightInvItemComp::create("SMALL_KEY"));
    }

    // --- Texts, the comic, the phone and the door

    void onBlackBarFinish(Name text) override {
        if (text == "BB_23_01" || text == "BB_23_03") enable("cr_cu_forest_drawer");
        if (text == "BB_23_14") openErrand("HO_FOREST_SUITE", "cr_ho_forest_suite");
        if (text == "BB_23_04") continueStory();
        if (text != "BB_23_11" || before("BB_23_11@END")) return;
        disable("cr_cu_forest_drawer");
        if (!getCU()) continueStory();
    }

    void onCSStartShowFirstPage(Name cutscene) override {
        if (cutscene == comic) closeCU();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_ForestSuite::onCSFinishShowLastPage(cutscene);
        if (cutscene != comic) return;
        lockScene("GARDEN");
        receive("RAZORE_PHOTO");
        for (const DeskDoor& door : doors) door.state.set(DRAWER_CLOSED);
        box.set(BOX_CLOSED);
        updateSceneStaticState();
    }

    void onCSEnded(Name cutscene) override {
        LC_ForestSuite::onCSEnded(cutscene);
        if (cutscene == comic) checkReceivedItems();
        continueStory();
    }

    void onPhoneFinishClose() override {
        LC_ForestSuite::onPhoneFinishClose();
        updateSceneStaticState();
        if (after("ZIVUZ@BLOCK_ID9@END")) continueStory();
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport->checkTeleportSceneID("GARDEN")) showIdleBBT("BB_23_16");
    }
};

const SceneLogic<CH23_ForestSuite> ch23ForestSuite{"FOREST", {"CH23"}};
