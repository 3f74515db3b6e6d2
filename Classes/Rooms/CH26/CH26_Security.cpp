#include "Classes/Locations/House/LC_Security.h"
#include "Classes/SceneTools/SessionElementDraggerNodeListener.h"
#include "Classes/Sessions/Scripts/Room.h"

// Lucas's computer has been unplugged, and the one free socket has a cover on it.
class CH26_Security : public LC_Security {
    enum class Power { Covered, Uncovered, PluggedIn, Running };
    using enum Power;
    static constexpr Saved<Power> power{"SCENE_STATE"};
    static constexpr Deed uncovering{"PLUG_START", "PLUG_FINISH", "CH26_IN_SECURITY_PLUG", {"26_SECURITY_CU_OPEN"}};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_lukas_pc", [this] { setSwipeable(cu("cr_button"), power != Running); });
        setCUStateFunc("cu_pc_cable", [this] { updateCUPCCable(); });
        repair(uncovering);
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("socket_cover", power == Covered);
        setShown("cable", power < PluggedIn);
        if (power >= PluggedIn) reportOnce("CH27_CU_FINISHED");
    }

    void updateSceneDynamicState() override {
        if (between("BB_26_03@END", "BB_26_12@END")) return showStoryBBT("BB_26_12");
        if (power == Running && before("BB_26_05@END")) return showStoryBBT("BB_26_05");
        if (between("BB_26_05@END", "BB_26_06@END")) return showStoryBBT("BB_26_06");
    }

    // --- The computer

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_lukas_pc" && catcher == "cr_button") onPCPowerButtonPressed();
        if (closeup == "cu_pc_cable" && catcher == "cr_socket_cover") removeSocketCover();
    }

    void onPCPowerButtonPressed() {
        if (power < PluggedIn) {
            after("BB_26_04@END") ? showIdleBBT("BB_26_11") : showStoryBBT("BB_26_04");
            act(cu("button"), "push").locked();
            playSound("CU_PC_ON_NO_ELEC");
        } else if (power == PluggedIn) {
            power.set(Running);
            disable("cr_cu_lukas_pc");
            updateSceneStaticState();
            act(cu("diode_1"), "blink").locked().then([this] { continueStory(); });
            playSound("CU_PC_ON");
        }
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_lukas_pc" && power == Running) continueStory();
    }

    // --- The cable

    void updateCUPCCable() {
        // A cable that comes back meanwhile cuts the cover's movement short.
        if (power != Covered) repair(uncovering);
        setEnabled(cu("cr_cable"), power < PluggedIn);
        for (const char* catcher : {"cr_socket_cover", "cr_busy_sockets_l", "cr_busy_sockets_r"}) setEnabled(cu(catcher), power == Covered);
        hide(cu("cable_drag"));
        setShown(cu("cable"), power < PluggedIn);
        loop(cu("anim_cover"), power == Covered ? "ilde_1" : "idle_2");
        loop(cu("anim_cable"), power < PluggedIn ? "idle_1" : "idle_2");
    }

    void removeSocketCover() {
        power.set(Uncovered);
        disable(cu("cr_socket_cover"));
        begin(uncovering);
        play(cu("anim_cover"), "action_1").locked().then([this] {
            finish(uncovering);
            updateSceneStaticState();
            updateCUPCCable();
        });
    }

    void onCloseupCatcherClickDown(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override {
        Node* plug = nodeOf(cu("cable_drag"));
        if (!catcher->checkCatcherName("cr_cable") || !plug || !isDraggerEmpty()) return;
        hide(cu("cable"));
        show(plug);
        const int z = plug->getLocalZ();
        constexpr auto tracking = eDragTrackingType::NODE_ANCHOR_OR_TOUCH;
        if (power == Covered) startMultipleDestDragger(touch->location, plug, catcher, {}, {"DRAG_FAKE"}, tracking);
        else startDragNodeByDragger(touch->location, plug, catcher, "DRAG_DEST_POLY", tracking);
        setDraggerLocalZOrder(z);
        playSound("CU_CABLE_UP");
    }

    void onMultipleDraggerFakedDrag(Node*, Name) override { showIdleBBT("BB_26_19"); }

    void onDraggerReturnDragNodeToOrigin(Node*) override {
        updateCUPCCable();
        playSound("CU_CABLE_BACK");
    }

    void onDraggerSuccessDragNodeToDest(Node* plug) override {
        power.set(PluggedIn);
        disable("cr_cu_pc_cable", cu("cr_cable"));
        hide(plug);
        play(cu("anim_cable"), "action_1").locked().then([this] {
            updateSceneStaticState();
            updateCUPCCable();
            closeCU(0.5f);
        });
    }

    // --- Texts

    void onBlackBarFinish(Name text) override {
        if (text == "BB_26_12") enable("cr_cu_lukas_pc", "cr_cu_pc_cable");
        if (text == "BB_26_05") checkCUName("cu_lukas_pc") ? closeCU() : continueStory();
    }
};

const SceneLogic<CH26_Security> ch26Security{"SECURITY", {"CH26"}};
