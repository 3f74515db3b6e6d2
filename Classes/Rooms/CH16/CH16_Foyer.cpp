// Kat asks what comes first, Razore's room or the Admiral. The other way stays shut until that is done.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_Foyer : public LC_Foyer {
    static constexpr Flag wayReopened{"SCENE_UNLOCKED"}, katGone{"KAT_MOVED_FROM_SCENE"};

    static bool snoopsFirst() { return after("AROUND_RAZORES_ROOM@CHOICE"); }
    static bool asksFirst() { return after("CONVINCE_THE_ADMIRAL@CHOICE"); }

    void onLCLogicOpened() override {
        profile().setSceneMode("RAZORES_ROOM", "CH16");
        if (snoopsFirst() && after("BB_16_09@END") && once(wayReopened)) unlockScene("PARLOR");
        if (asksFirst() && after("BB_16_10@END") && once(wayReopened)) unlockScene("CORRIDOR");
        if (between("DLG_CH16_D01@END", "DLG_CH16_D02@END")) {
            placeHere("CHAR_KAT");
            loop("CHAR_KAT", "idle");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH16_D01@END", "DLG_CH16_D02@END")) return runStoryDialog("DLG_CH16_D02");
        if (snoopsFirst() && between("DLG_CH16_D02@END", "BB_16_05@END")) return showStoryBBT("BB_16_05");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT" && after("DLG_CH16_D02@END")) runIdleDialog("DLG_CH16_IDLE_KAT_01");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport->checkTeleportSceneID("CORRIDOR")) showIdleBBT("BB_16_33");
        if (teleport->checkTeleportSceneID("PARLOR")) showIdleBBT("BB_16_32");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH16_D02") return;
        if (snoopsFirst()) lockScene("PARLOR");
        else if (asksFirst()) lockScene("CORRIDOR");
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH16_D02@END") && once(katGone)) sendAway("CHAR_KAT");
    }
};

const SceneLogic<CH16_Foyer> ch16Foyer{"FOYER", {"CH16"}};
