// Radoz asks the Admiral's leave to search Razore's room, with Kat at her side; or she tells him afterwards, and Zivuz writes.

#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_Parlor : public LC_Parlor {
    static constexpr Deed asking{"LOGIC_A_INITED", "LOGIC_A_FINISHED"}, confessing{"LOGIC_B_INITED", "LOGIC_B_FINISHED"};

    void onLCLogicOpened() override {
        sideScenesDependencies();
        reopenWays();
        if (isUnfinished(asking) || isUnfinished(confessing)) loop("CHAR_ADMIRAL", "idle_1");
        if (isUnfinished(asking)) loop("CHAR_KAT", "idle");
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("CONVINCE_THE_ADMIRAL@CHOICE")) {
            if (after("DLG_CH16_D02@END")) gather(asking, {"CHAR_KAT", "CHAR_ADMIRAL"});
        } else if (after("AROUND_RAZORES_ROOM@CHOICE") && after("BB_16_09@END")) {
            gather(confessing, {"CHAR_ADMIRAL"});
        }
    }

    void gather(const Deed& talk, Names characters) {
        if (talk.started) return;
        begin(talk);
        placeHere(characters);
        lockScene("GAME_ROOM");
    }

    static void reopenWays() {
        if (before("ZIVUZ@BLOCK_ID4@END")) return;
        unlockScene("FOYER");
        unlockScene("GAME_ROOM");
    }

    void updateSceneDynamicState() override {
        if (asking.started && between("DLG_CH16_D04_02@END", "BB_16_10@END")) return showStoryBBT("BB_16_10");
        if (confessing.started && between("DLG_CH16_D04_01@END", "ZIVUZ@BLOCK_ID4@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID4");
    }

    // --- Characters and taps

    void onQVCharSATouched(Name character, Name) override {
        const bool isKat = character == "CHAR_KAT", isAdmiral = character == "CHAR_ADMIRAL";
        if (asking.started && (isKat || isAdmiral)) {
            if (before("DLG_CH16_D04_02@END")) return runStoryDialog("DLG_CH16_D04_02");
            return runIdleDialog(isKat ? "DLG_CH16_IDLE_KAT_02" : "DLG_CH16_IDLE_ADMIRAL_01");
        }
        if (confessing.started && isAdmiral)
            before("DLG_CH16_D04_01@END") ? runStoryDialog("DLG_CH16_D04_01") : runIdleDialog("DLG_CH16_IDLE_ADMIRAL_02");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        LC_Parlor::onSceneTeleportDisabledClick(teleport);
        if (teleport->checkTeleportSceneID("FOYER")) showIdleBBT("BB_16_44");
        if (teleport->checkTeleportSceneID("GAME_ROOM")) showIdleBBT(after("DLG_CH16_D04_01@END") ? "BB_16_44" : "BB_16_34");
    }

    // --- Dialogs, texts, the phone and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH16_D04_01") lockScene("FOYER");
        if (isOneOf(dialog, {"DLG_CH16_D04_01", "DLG_CH16_D04_02", "DLG_CH16_IDLE_ADMIRAL_01"})) continueStory();
    }

    void onBlackBarFinish(Name) override { continueStory(); }
    void onCameraTemplateFinish(Name) override { continueStory(); }

    void onPhoneFinishClose() override {
        LC_Parlor::onPhoneFinishClose();
        reopenWays();
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("BB_16_10@END") && repair(asking)) return sendAway({"CHAR_ADMIRAL", "CHAR_KAT"});
        if (after("DLG_CH16_D04_01@END") && repair(confessing)) return sendAway("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH16_Parlor> ch16Parlor{"PARLOR", {"CH16"}};
