#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

// The gothic suite has gates in front of its door. They must be opened before Diruzo's key goes in.
class CH21_PoolPatio : public LC_PoolPatio {
    enum class eDoorState { Untried, GatesRattled, GatesShut, GatesOpening, GatesOpen, DoorRattled, DoorOpening, DoorOpen };
    using enum eDoorState;
    static constexpr Saved<eDoorState> door{"DOOR_STATE"};
    // The layers of the door's skeleton.
    static constexpr int gates = 0, leaf = 1, weather = 2;

    static bool isZivuzWaiting() { return between("DLG_CH21_D15_01@END", "GOTHIC_SUITE_KEY@USED"); }

    void onLCLogicOpened() override {
        if (between("GOTHIC_SUITE_KEY@USED", "GOTHIC_SUITE_OPENED")) {
            door.set(DoorOpen);
            openSuite();
        }
        if (isZivuzWaiting()) {
            placeHere("CHAR_ZIVUZ");
            loop("CHAR_ZIVUZ", "idle_1", 0);
            loop("CHAR_ZIVUZ", "rain", 1);
            enable("cr_cu_gothic_suite_door");
            disable("cr_gothic");
        }
        updateSceneStaticState();
    }

    void updateSceneStaticState() {
        setEnabled("cr_gothic_door_item_fake", door <= GatesOpening);
        setEnabled("cr_gothic_door_item", door == GatesOpen);
        if (!between("GOTHIC_SUITE_OPENED", "DLG_CH21_D16@END")) return;
        showMovingDoor();
        loop("anim_door_left_2", "idle_2");
    }

    void showMovingDoor() {
        hide("anim_door_left");
        show("anim_door_left_2");
    }

    void openSuite() {
        disable("cr_cu_gothic_suite_door");
        openErrand("GOTHIC_ROOM", "cr_gothic");
        report("GOTHIC_SUITE_OPENED");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") chat({{isZivuzWaiting(), "DLG_CH21_IDLE_ZIVUZ_09"}, {after("GOTHIC_SUITE_KEY@USED"), "DLG_CH21_IDLE_ZIVUZ_10"}});
    }

    // --- The key. Dropped where it doesn't fit, it is tried on the gates.

    void onInvItemConsumed(Name item) override {
        if (item == "GOTHIC_SUITE_KEY") takeKeyToDoor(DoorOpening);
    }

    void onWrongInvItemDrop(QVCatcherNode*, Name, Name item, const Vec2&) override {
        if (item == "GOTHIC_SUITE_KEY") takeKeyToDoor(GatesRattled);
    }

    void takeKeyToDoor(eDoorState state) {
        door.set(state);
        openCloseupFrom("cu_gothic_suite_door");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "GOTHIC_SUITE_KEY") changeDoorState(DoorOpening);
    }

    void onCloseupWrongInvItemDrop(Name, QVCatcherNode*, Name, Name item, const Vec2&) override {
        if (item == "GOTHIC_SUITE_KEY") changeDoorState(GatesRattled);
    }

    // --- The close-up

    static Thing skeleton() { return cu("anim_clipper/anim_door"); }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_gothic_suite_door") return;
        loop(skeleton(), "rain", weather);
        if (door >= GatesOpen) loop(skeleton(), "idle_2", gates);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_gothic_suite_door") changeDoorState(door);
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_gothic_suite_door") return;
        if (catcher == "cr_info") changeDoorState(GatesRattled);
        if (catcher == "cr_closed_gates") changeDoorState(GatesOpening);
        if (catcher == "cr_open_gates") changeDoorState(DoorRattled);
    }

    void changeDoorState(eDoorState state) {
        door.set(state);
        setSwipeable(cu("cr_closed_gates"), state < GatesOpening);
        for (const char* catcher : {"cr_gates", "cr_info"}) setEnabled(cu(catcher), state < GatesOpening);
        for (const char* catcher : {"cr_open_gates", "cr_keyhole"}) setEnabled(cu(catcher), state == GatesOpen);
        switch (state) {
        case Untried:
        case GatesShut:
            loop(skeleton(), "idle_1", gates);
            return updateSceneStaticState();
        case GatesRattled:
            showIdleBBT("BB_21_06");
            return moveDoor("action_wrong", leaf, GatesShut);
        case GatesOpening:
            reportOnce("CH21_CU_GATE_OPEN");
            return moveDoor("action_1", gates, GatesOpen);
        case GatesOpen:
            loop(skeleton(), "idle_2", gates);
            return updateSceneStaticState();
        case DoorRattled:
            showIdleBBT("BB_21_09");
            return moveDoor("action_wrong", leaf, GatesOpen);
        case DoorOpening:
            openSuite();
            return moveDoor("action_2", leaf, DoorOpen);
        case DoorOpen:
            loop(skeleton(), "idle_3", gates);
            return closeCU(1);
        }
    }

    void moveDoor(Name track, int layer, eDoorState next) {
        play(skeleton(), track, layer).locked().then([this, next] { changeDoorState(next); });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_gothic_suite_door" || before("GOTHIC_SUITE_OPENED")) return;
        showMovingDoor();
        play("anim_door_left_2", "action_1").locked().thenLoop("idle_2");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("GOTHIC_SUITE_KEY@USED")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH21_PoolPatio> ch21PoolPatio{"POOL_PATIO", {"CH21"}};
