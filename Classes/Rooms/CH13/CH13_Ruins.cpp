#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Rooms/CH13/SearchParty.h"
#include "Classes/Sessions/Scripts/Room.h"

// Freddie's trail leads through the tall grass to the old house, whose lock is a maze under a lid.
class CH13_Ruins : public LC_Ruins {
    enum class eCUDoorState { Closed, Opening, Open };
    enum eAnimationIndex { WeatherTrack, DoorTrack };

    static constexpr Flag zodsPartyPlaced{"ZOD_AND_RAZORE_INITED"}, katsPartyPlaced{"KAT_AND_DIRUZO_INITED"}, houseOpen{"ABANDONED_HOUSE_UNLOCKED"},
        searchOffered{"HO_RUINS_UNLOCKED"}, mazeOffered{"MG_MAZE_PUZZLE_UNLOCK"}, grassSeen{"CU_TALL_GRASS_CATCHERS_ENABLED"};
    static constexpr Saved<eCUDoorState> lid{"CU_DOOR_STATE"}; // open from the moment it begins to move

    struct Grass {
        Flag moved;
        const char *node, *catcher, *hint, *rustle, *swish;
        Thing thing() const { return cu(std::string("anim_clipper/") + node); }
    };
    static constexpr Grass halves[]{
        {{"LEFT_GRASS_MOVED"}, "anim_grass_left", "cr_grass_left", "CHECK_LEFT_GRASS", "CU_TALL_GRASS_LEFT_IDLE", "CU_TALL_GRASS_LEFT_MOVE"},
        {{"RIGHT_GRASS_MOVED"}, "anim_grass_right", "cr_grass_right", "CHECK_RIGHT_GRASS", "CU_TALL_GRASS_RIGHT_IDLE", "CU_TALL_GRASS_RIGHT_MOVE"},
    };

    static SearchParty party() { return SearchParty::chosen(); }
    static bool isGrassParted() { return halves[0].moved && halves[1].moved; }

    void onLCLogicOpened() override {
        sideScenesDependencies();
        for (const char* character : {party().leader, party().second}) loop(character, party().hasEnded("DLG_CH13_D06") ? "idle_2" : "idle_1");
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("MG_MAZE_PUZZLE@END") && once(houseOpen)) {
            openErrand("ABANDONED_HOUSE", "cr_abandoned_house");
            disable("cr_mg_maze_lock");
        }
        if (party().hasEnded("DLG_CH13_D09") && once(searchOffered)) {
            openErrand("HO_RUINS", "cr_ho_ruins");
            report("CH13_ABANDONED_LEAVE");
        }
        if (party().hasEnded("DLG_CH13_D05") && once(party().isZods() ? zodsPartyPlaced : katsPartyPlaced)) placeHere({party().leader, party().second});
    }

    void updateSceneStaticState() {
        setShown("tall_grass", before("BB_13_15@END"));
        if (after("BB_13_05@END")) loop("anim_door", "opened_light_off");
    }

    void updateSceneDynamicState() override {
        if (party().hasEnded("DLG_CH13_D05") && !party().hasEnded("DLG_CH13_D06")) return runStoryDialog(party().its("DLG_CH13_D06"));
        if (isGrassParted() && before("BB_13_15@END")) return showStoryBBT("BB_13_15");
        if (after("BB_13_15@END") && !party().hasEnded("DLG_CH13_D07")) return runStoryDialog(party().its("DLG_CH13_D07"));
        if (party().hasEnded("DLG_CH13_D07") && lid != eCUDoorState::Open) return enable("cr_cu_door");
        if (lid == eCUDoorState::Open && before("BB_13_37@END")) {
            disable("cr_cu_door");
            return showStoryBBT("BB_13_37");
        }
        if (between("BB_13_37@END", "MG_MAZE_PUZZLE@END")) {
            if (once(mazeOffered)) unlockScene("MG_MAZE_PUZZLE");
            return enable("cr_mg_maze_lock");
        }
        if (between("MG_MAZE_PUZZLE@END", "BB_13_05@END")) return showStoryBBT("BB_13_05");
    }

    // --- Characters, taps and items

    void onQVCharSATouched(Name character, Name) override {
        if (!party().hasEnded("DLG_CH13_D06") || party().hasEnded("CS_FREDDIE_DEAD")) return;
        const bool atDoor = party().hasEnded("DLG_CH13_D07");
        chat({{character == "CHAR_ZOD", atDoor ? "DLG_CH13_IDLE_ZOD_08" : "DLG_CH13_IDLE_ZOD_07"},
              {character == "CHAR_RAZORE", atDoor ? "DLG_CH13_IDLE_RAZORE_07" : "DLG_CH13_IDLE_RAZORE_06"},
              {character == "CHAR_KAT", atDoor ? "DLG_CH13_IDLE_KAT_08" : "DLG_CH13_IDLE_KAT_07"},
              {character == "CHAR_DIRUZO", atDoor ? "DLG_CH13_IDLE_DIRUZO_07" : "DLG_CH13_IDLE_DIRUZO_06"}});
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (isOneOf(teleport->getName(), {"cr_cu_door", "cr_abandoned_house"})) play("anim_door", "shake").locked().thenLoop("closed");
    }

    void onIBItemAdded(Name item) override {
        LC_Ruins::onIBItemAdded(item);
        if (item == "ROPE") showStoryBBT("BB_13_24");
    }

    // --- Close-ups

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_tall_grass") updateCUTallGrass();
        if (closeup != "cu_door") return;
        loop(cu("anim_clipper/cu_anim_rain"), "idle", WeatherTrack);
        loop(door(), "rain", WeatherTrack);
        updateCUDoorState();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        for (const Grass& half : halves)
            if (catcher == half.catcher) half.moved ? showIdleBBT("BB_13_13") : moveGrass(half);
        if (catcher == "cr_cover") openLid();
        if (catcher == "cr_whole_cu") lid == eCUDoorState::Open ? enterMaze() : showIdleBBT("BB_13_36");
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_tall_grass") return;
        for (const Grass& half : halves) stopSound(half.rustle);
        if (after("BB_13_15@END")) leaveGrass();
    }

    // --- The tall grass

    void updateCUTallGrass() {
        if (once(grassSeen)) enable(cu("cr_grass_left"), cu("cr_grass_right"));
        for (const Grass& half : halves) {
            loop(half.thing(), half.moved ? "idle_2" : "idle_1");
            if (!half.moved) playSound(half.rustle);
        }
        loop(cu("anim_clipper/anim_background"), "idle");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_Ruins::onSpineAnimTrackComplete(node, track);
        for (const Grass& half : halves)
            if (node == half.node && track == "idle_1") playSound(half.rustle);
    }

    void moveGrass(const Grass& half) {
        half.moved.set();
        completeHint("CH13_RUINS_SEARCHING", half.hint);
        stopSound(half.rustle);
        playSound(half.swish);
        play(half.thing(), "action").locked().thenLoop("idle_2").then([this] { lookIntoGrass(); });
    }

    void lookIntoGrass() {
        if (!isGrassParted()) return showIdleBBT("BB_13_12");
        lockTouches(); // until the find has been commented on
        act(cu("anim_clipper"), "zoom_in").then([this] { showIdleBBT("BB_13_14"); });
    }

    void onNodeActionTrackCompleted(Node*, Name track) override {
        if (track != "hide_grass") return;
        updateCUTallGrass();
        lookIntoGrass();
    }

    void leaveGrass() {
        disable("cr_cu_tall_grass");
        continueStory();
    }

    // --- The door

    static Thing door() { return cu("anim_clipper/cu_anim_door"); }

    void updateCUDoorState() {
        const bool isOpen = lid == eCUDoorState::Open;
        loop(door(), isOpen ? "idle_2" : "idle_1", DoorTrack);
        setSwipeable(cu("cr_cover"), !isOpen);
        enable(cu("cr_whole_cu"));
    }

    void openLid() {
        completeHint("CH13_RUINS_DOOR_OP", "CU_DOOR_INSIDE");
        lid.set(eCUDoorState::Open);
        playSound("CU_ABANDONED_DOOR_OPEN_LID");
        play(door(), "action", DoorTrack).locked().then([this] {
            updateCUDoorState();
            continueStory();
        });
    }

    void enterMaze() {
        if (after("BB_13_37@END") && payForPuzzle("MG_MAZE_PUZZLE")) teleportToScene("MG_MAZE_PUZZLE", "DEFAULT");
    }

    // --- Dialogs, texts and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != party().its("DLG_CH13_D06") || mark != "SWITCH_STATE") return;
        for (const char* character : {party().leader, party().second}) play(character, "action_1").thenLoop("idle_2");
        playSound(party().isZods() ? "ZOD_TURN_HEAD" : "KAT_TURN_HEAD");
        playSound(party().isZods() ? "RAZORE_TURN_HEAD" : "DIRUZO_TURN_HEAD");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == party().its("DLG_CH13_D06")) enable("cr_cu_tall_grass");
        if (dialog == party().its("DLG_CH13_D07")) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        LC_Ruins::onBlackBarFinish(text);
        if (text == "BB_13_14") act(cu("anim_clipper"), "zoom_out").then([this] { continueStory(); });
        if (text == "BB_13_37") continueStory();
        if (text == "BB_13_05") play("anim_door", "action_light_off").locked().thenLoop("opened_light_off");
        if (text != "BB_13_15") return;
        unlockTouches();
        updateSceneStaticState();
        isRoomCUOpen() ? closeCU() : leaveGrass();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("BB_13_05@END")) report("CH13_AH_DOOR_OPEN");
    }
};

const SceneLogic<CH13_Ruins> ch13Ruins{"RUINS", {"CH13"}};
