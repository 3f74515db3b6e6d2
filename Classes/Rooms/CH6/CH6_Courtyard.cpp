// Nobody answers at the Admiral's door. Chapter 7 begins behind it.

#include "Classes/Locations/Island/LC_Courtyard.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_Courtyard : public LC_Courtyard {
    static constexpr Flag doorSeen{"CASTLE_SUITE_DOOR_INITED"};

    void onLCLogicOpened() override {
        if (after("CASTLE_SUITE_DOOR_OPENED")) return loop("anim_door_castle", "idle_2");
        if (before("DLG_CH6_D18@END")) return;
        enable("cr_cu_castle_suite_door");
        setCUStateFunc("cu_castle_suite_door", [this] { updateCUCastleSuiteDoor(); });
    }

    // --- The door

    void updateCUCastleSuiteDoor() { loop(cu("clipping_back/anim_door"), after("CASTLE_SUITE_DOOR_OPENED") ? "idle_2" : "idle_1"); }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_castle_suite_door" && once(doorSeen)) enable(cu("cr_open"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name) override {
        if (closeup == "cu_castle_suite_door" && reportOnce("CASTLE_SUITE_DOOR_OPENED")) openDoor();
    }

    void openDoor() {
        unlockScene("CASTLE_SUITE");
        profile().setSceneMode("CASTLE_SUITE", "CH7_DAY");
        addTransitionCS("CASTLE_SUITE", "CH7_DAY", "CS_ADMIRAL_DOWN", OnTheWay::Optional);
        admiralDownSet.set();
        disable("cr_cu_castle_suite_door", cu("cr_open"));
        playSound("CU_CASTLE_DOOR_OPEN");
        play(cu("clipping_back/anim_door"), "action_1").locked().then([this] { updateCUCastleSuiteDoor(); });
        showIdleBBT("BB_6_20");
    }

    void onCloseupClosed(Name) override {
        if (after("CASTLE_SUITE_DOOR_OPENED")) play("anim_door_castle", "action").thenLoop("idle_2");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_6_20") closeCU();
    }

    // --- Leaving

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_Courtyard::onBeforeTeleportToScene(scene, mode);
        if (doorSeen && scene == "CASTLE_SUITE") enterChapter("CH7");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("CASTLE_SUITE_DOOR_OPENED")) reportOnce("CH6_CS_DOOR_OPEN");
    }
};

const SceneLogic<CH6_Courtyard> ch6Courtyard{"COURTYARD", {"CH6"}};
