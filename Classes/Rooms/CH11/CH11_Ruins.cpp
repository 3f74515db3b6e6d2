// Across the bridge, Razore and Radoz find the flower of Q's sketch.

#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_Ruins : public LC_Ruins {
    static constexpr Flag razorePlaced{"RAZORE_INITED"};

    void onLCLogicOpened() override {
        if (between("DLG_CH11_D08@END", "DLG_CH11_D10@END") && once(razorePlaced)) placeHere("CHAR_RAZORE", "State2");
        if (after("HO_RUINS@TPL_1@COMPLETE")) loop("CHAR_RAZORE", "idle_2");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_BRIDGE_FALL@END", "DLG_CH11_D09@END")) return runStoryDialog("DLG_CH11_D09");
        if (between("MIRACULUS@TAKEN", "DLG_CH11_D10@END")) return runStoryDialog("DLG_CH11_D10");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_RAZORE") runIdleDialog(between("DLG_CH11_D09@END", "MIRACULUS@TAKEN") ? "DLG_CH11_IDLE_RAZORE_08" : "DLG_CH11_IDLE_RAZORE_09");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport && teleport->checkTeleportSceneID("ABANDONED_HOUSE")) act("door_left", "shake");
    }

    void onIBItemAdded(Name item) override {
        LC_Ruins::onIBItemAdded(item);
        if (item != "MIRACULUS") return;
        closeErrand("HO_RUINS", "cr_ho_ruins");
        continueStory();
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH11_D10") play("CHAR_RAZORE", "action_2").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH11_D09") return;
        openErrand("HO_RUINS", "cr_ho_ruins");
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH11_D10@END")) dismiss("CHAR_RAZORE", "State2");
    }
};

const SceneLogic<CH11_Ruins> ch11Ruins{"RUINS", {"CH11"}};
