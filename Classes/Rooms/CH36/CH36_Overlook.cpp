#include "Classes/Locations/Island/LC_Overlook.h"
#include "Classes/Sessions/Scripts/Room.h"

// The lighthouse's door has been wired shut. The cutters are in the shed.
class CH36_Overlook : public LC_Overlook {
    // Cutters that are dropped on the scene are pending until the close-up has opened. From the drop on, the door is saved as open.
    enum class eCUWireOnDoorState { Wired, CuttersAwaited, CuttersPending, Cutting, Open };
    using Door = eCUWireOnDoorState;

    static constexpr Saved<Door> savedDoor{"WIRE_ON_DOOR_STATE"};
    static constexpr Flag doorOffered{"LOGIC_INITED"};
    // The door's skeleton mixes the rain over its pose.
    static constexpr int pose = 0, rain = 1;

    Door door_{};

    static bool isSearchDue() { return between("BB_36_01@END", "BB_36_02@END"); }

    void onLCLogicOpened() override {
        door_ = savedDoor;
        sideScenesDependencies();
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("DLG_CH36_D04@END") && once(doorOffered)) {
            enable("cr_cu_wire_on_door");
        } else if (after("HO_OVERLOOK@TPL_3@COMPLETE") && isEnabled("cr_ho_overlook")) {
            disable("cr_ho_overlook");
            if (before("CS_TIED_UP@END")) placeHere("CHAR_ZIVUZ");
        }
        if (after("CS_TIED_UP@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }

    void updateSceneStaticState() {
        setShown("wire", door_ != Door::Open);
        setShown("open_door", door_ == Door::Open);
    }

    void updateSceneDynamicState() override {
        if (isSearchDue()) return showStoryBBT("BB_36_02");
        if (between("WIRE_CUTTERS@TAKEN", "DLG_CH36_D05@END")) return runStoryDialog("DLG_CH36_D05");
    }

    // --- Zivuz and the cutters

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH36_D05@END")) runIdleDialog("DLG_CH36_IDLE_ZIVUZ_5");
    }

    void onIBItemAdded(Name item) override {
        LC_Overlook::onIBItemAdded(item);
        if (item == "WIRE_CUTTERS") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "WIRE_CUTTERS") return;
        beginCutting();
        door_ = Door::CuttersPending;
        if (!openCloseupFrom("cu_wire_on_door")) finishCutting();
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item != "WIRE_CUTTERS") return;
        beginCutting();
        updateCUWireOnDoorState(Door::Cutting);
    }

    void beginCutting() {
        savedDoor.set(Door::Open);
        disable("cr_cutters_consumer", "cr_cu_wire_on_door");
        lockMainGui();
    }

    void finishCutting() {
        door_ = Door::Open;
        unlockMainGui();
        updateSceneStaticState();
    }

    // --- The close-up

    static Thing door() { return cu("anim_clipper/anim_door"); }

    void updateCUWireOnDoorState(Door state) {
        door_ = state;
        setEnabled(cu("cr_door_bbt"), state == Door::Wired);
        for (const char* catcher : {"cr_wire_handle", "cr_cutters_consumer_cu"}) setEnabled(cu(catcher), state == Door::CuttersAwaited);
        if (state == Door::Open) return show(cu("op_door"), cu("patch_back"), cu("wire_right"));
        if (state == Door::Cutting) {
            play(door(), "action_1", pose).locked().then([this] {
                play(door(), "idle_2", pose);
                finishCutting();
                closeCU(1);
            });
            return;
        }
        play(door(), "idle_1", pose);
        loop(door(), "rain", rain);
        show(cu("op_door"));
        hide(cu("wire_right"));
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_wire_on_door") updateCUWireOnDoorState(door_);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_wire_on_door" && door_ == Door::CuttersPending) updateCUWireOnDoorState(Door::Cutting);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_wire_handle") showIdleBBT("BB_36_05");
        if (catcher == "cr_door_bbt") before("BB_36_01@END") ? showStoryBBT("BB_36_01") : showIdleBBT("BB_36_04");
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_wire_on_door" && isSearchDue()) continueStory();
    }

    // --- Texts and the dialog

    void onBlackBarFinish(Name text) override {
        if (text == "BB_36_01" && !getCU()) continueStory();
        if (text == "BB_36_02") openErrand("HO_OVERLOOK", "cr_ho_overlook");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH36_D05") return;
        door_ = Door::CuttersAwaited;
        savedDoor.set(door_);
        enable("cr_cutters_consumer");
        addTransitionCS("LIGHTHOUSE", "CH36", "CS_TIED_UP", OnTheWay::Optional);
    }
};

const SceneLogic<CH36_Overlook> ch36Overlook{"OVERLOOK", {"CH36"}};
