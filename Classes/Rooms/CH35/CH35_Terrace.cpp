/*
 * Leads from a cutscene through a dialog and a phone exchange to a second dialog, in that fixed
 * order. The end of the first dialog shuts two exits and the end of the second opens them, so
 * setWaysShut brackets the phone exchange. Cutscene, dialog and phone handlers call continueStory
 * to move on.
 */
#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Sessions/Scripts/Room.h"

// The last file is gone. Radoz may not leave the terrace before she has answered Zivuz's message.
class CH35_Terrace : public LC_Terrace {
    void onLCLogicOpened() override {
        if (before("DLG_CH35_D02@END") && !isHere("CHAR_ADMIRAL")) placeHere("CHAR_ADMIRAL");
        continueStory();
    }

    void updateSceneDynamicState() override {
        // The checks have no lower bound and rely on their order: each is reached only when the
        // steps above it are over.
        if (before("CS_LAST_FILE_IS_GONE@END")) return runCutsceneOnArrival("CS_LAST_FILE_IS_GONE");
        if (before("DLG_CH35_D01@END")) return runStoryDialog("DLG_CH35_D01");
        if (before("ZIVUZ@BLOCK_ID16@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID16");
        if (before("DLG_CH35_D02@END")) return runStoryDialog("DLG_CH35_D02");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ADMIRAL") return;
        chat({{after("DLG_CH35_D02@END"), "DLG_CH35_IDLE_ADMIRAL_01"}, {between("DLG_CH35_D01@END", "ZIVUZ@BLOCK_ID16@END"), "DLG_CH35_IDLE_ADMIRAL_09"}});
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport && isOneOf(teleport->getTeleportSceneID(), {"FOYER", "DOCKS"})) showIdleBBT("BB_35_17");
    }

    // The locker catchers and the scene locks move in opposite directions: shut enables both
    // catchers and takes away both unlocks.
    void setWaysShut(bool shut) {
        for (const char* catcher : {"cr_foyer_locker", "cr_docks_locker"}) setEnabled(catcher, shut);
        for (const char* scene : {"FOYER", "DOCKS"}) profile().setSceneUnlock(scene, !shut);
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH35_D02") setWaysShut(false);
        if (dialog != "DLG_CH35_D01") return;
        setWaysShut(true);
        continueStory();
    }

    void onCSEnded(Name cutscene) override {
        LC_Terrace::onCSEnded(cutscene);
        continueStory();
    }

    void onPhoneFinishClose() override {
        LC_Terrace::onPhoneFinishClose();
        // Closing the phone before the block is finished does not move the story on.
        if (between("ZIVUZ@BLOCK_ID16@END", "DLG_CH35_D02@END")) continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH35_D02@END")) removeCharFromCurrentScene("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH35_Terrace> ch35Terrace{"TERRACE", {"CH35"}};
