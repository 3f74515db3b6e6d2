// Under a box and three planks lies a hatch. Its key bares a lock of gears, and below that is the tunnel.

#include "Classes/Locations/Island/LC_AbandonedHouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH17_AbandonedHouse : public LC_AbandonedHouse {
    static constexpr Flag arrived{"SCENE_LOGIC_INITED"}, tunnelOpened{"TUNEL_UNLOCKED"}, boxMoved{"BOX_MOVED"}, allDesksMoved{"DESKS_MOVED"},
        keyTurned{"KEY_DRAGGED"};
    static constexpr const char* lock = "MG_HATCH_LOCK";

    struct Desk {
        Flag moved;
        const char *catcher, *hint, *skeleton, *before, *after; // the last two as the room shows it
    };
    static constexpr Desk first{{"FIRST_DESK_MOVED"}, "cr_desks", "HT_IN_WOOD_PLATE1", "anim_clipper/anim_door", "desk_3", "desk_3_3"},
        top{{"TOP_DESK_MOVED"}, "cr_desks_top", "HT_IN_WOOD_PLATE2", "anim_clipper/anim_log_3", "desk_1", "desk_3_4"},
        bottom{{"BOTTOM_DESK_MOVED"}, "cr_desks_bottom", "HT_IN_WOOD_PLATE3", "anim_clipper/anim_log_2", "desk_2", "desk_3_2"};
    static constexpr const Desk* desks[]{&first, &top, &bottom};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_cluttered_door", [this] { updateCUClutteredDoor(); });
        enableGestures("cr_box");
        if (after("DLG_CH16_D10@END")) arrived.set();
        if (after("MG_HATCH_LOCK@END") && once(tunnelOpened)) {
            unlockScene("SECRET_TUNNEL");
            disable("cr_mg");
        }
        if (boxMoved && !allDesksMoved) enable("cr_cu_cluttered_door");
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        for (const char* node : {"box", "box_shadow"}) setShown(node, !boxMoved);
        for (const char* node : {"box_2", "box_2_shadow"}) setShown(node, boxMoved);
        for (const Desk* desk : desks) {
            setShown(desk->before, !desk->moved);
            setShown(desk->after, desk->moved);
        }
        if (first.moved) hide("desk_2/board");
        setShown("hatch_closed", before("MG_HATCH_LOCK@END"));
        setShown("hatch_open", after("MG_HATCH_LOCK@END"));
    }

    void updateSceneDynamicState() override {
        if (arrived && before("BB_17_01@END")) return showStoryBBT("BB_17_01");
        if (between("MG_HATCH_LOCK@END", "BB_17_02@END")) return showStoryBBT("BB_17_02");
    }

    // --- The box

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_box" && inventory().payForLocationInteraction()) moveBox();
    }

    void moveBox() {
        boxMoved.set();
        report("CH17_TRAP_DOOR_REVEALED");
        disable("cr_box");
        act("box", "move").then([this] {
            enable("cr_cu_cluttered_door");
            continueStory();
        });
    }

    // --- The close-up

    void onCloseupOpened(Name) override { updateSceneStaticState(); }

    void updateCUClutteredDoor() {
        updateCUClutteredDoorVisualState();
        updateCUClutteredDoorCatchers();
        updateCUClutteredDoorStory();
    }

    void updateCUClutteredDoorVisualState() {
        setShown(cu("key_s1"), !keyTurned);
        for (const Desk* desk : desks) loop(cu(desk->skeleton), {{desk == &first && keyTurned, "idle_3"}, {desk->moved, "idle_2"}, {true, "idle_1"}});
    }

    void updateCUClutteredDoorCatchers() {
        for (const char* catcher : {"cr_bbt", first.catcher}) setEnabled(cu(catcher), !first.moved);
        for (const Desk* desk : {&top, &bottom}) setEnabled(cu(desk->catcher), first.moved && !desk->moved);
        for (const char* catcher : {"cr_key_dragger", "cr_hatch_bbt", "cr_lock_bbt"}) setEnabled(cu(catcher), allDesksMoved && !keyTurned);
    }

    void updateCUClutteredDoorStory() {
        if (allDesksMoved && before("BB_17_55@END")) return showStoryBBT("BB_17_55");
        if (keyTurned && before("BB_17_28@END")) return showStoryBBT("BB_17_28");
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        for (const Desk* desk : desks)
            if (catcher == desk->catcher) return moveDesk(*desk);
        if (catcher == "cr_mg" && payForPuzzle(lock)) teleportToScene(lock, "DEFAULT");
    }

    void moveDesk(const Desk& desk) {
        desk.moved.set();
        completeHint("CH16_GO_TO_ABANDONED", desk.hint);
        if (top.moved && bottom.moved) allDesksMoved.set();
        updateCUClutteredDoorCatchers();
        play(cu(desk.skeleton), "action_1").locked().thenLoop("idle_2").then([this] {
            updateSceneStaticState();
            updateCUClutteredDoorStory();
        });
    }

    // --- The key

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        if (catcher != "cr_key_dragger" || !isDraggerEmpty() || !nodeOf(cu("key_drag")) || !inventory().checkEnergyForHoCombination()) return;
        hide(cu("key_s1"));
        carry(cu("key_drag"));
        playSound("CU_CLUT_DOOR_KEY_UP");
    }

    void onDraggerReturnDragNodeToOrigin(Node* key) override {
        hide(key);
        show(cu("key_s1"));
        playSound("CU_CLUT_DOOR_KEY_BACK");
    }

    void onDraggerSuccessDragNodeToDest(Node* key) override {
        keyTurned.set();
        hide(key);
        updateCUClutteredDoorCatchers();
        play(cu(first.skeleton), "action_2").locked().thenLoop("idle_3").then([this] { updateCUClutteredDoorStory(); });
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_17_01") enable("cr_box");
        if (text == "BB_17_55" && after("BB_17_55@END") && isDraggerEmpty()) updateCUClutteredDoor();
        if (text != "BB_17_28") return;
        openErrand(lock, "cr_mg");
        enable(cu("cr_mg"));
        disable("cr_cu_cluttered_door");
    }
};

const SceneLogic<CH17_AbandonedHouse> ch17AbandonedHouse{"ABANDONED_HOUSE", {"CH17"}};
