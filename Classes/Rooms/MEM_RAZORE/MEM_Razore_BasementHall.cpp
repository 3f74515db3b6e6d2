#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Rooms/MemoryScene.h"

// Razore catches Vovir alone, and takes her upstairs for a talk.
class MEM_Razore_BasementHall : public MemoryScene<LC_BasementHall> {
    void setUpScene() override {
        if (isAct(2) && after("CS_MEM_JANETS_PHONE_CALL@END_TRANSITION")) return finishAct();
        if (!isAct(3) || after("DLG_MEM3_D3@END")) return;
        if (after("CS_MEM_RAZORE_BLACKMAILS_VOVIR@END")) removeCharFromCurrentScene("CHAR_VOVIR");
        else placeHere("CHAR_VOVIR");
    }

    void updateSceneDynamicState() override {
        if (!isAct(3)) return;
        if (before("DLG_MEM3_D3@END")) return runStoryDialog("DLG_MEM3_D3");
        if (after("CS_MEM_RAZORE_BLACKMAILS_VOVIR@END")) return;
        addTransitionCS("DINNING_HALL", "MEM_RAZORE", "CS_MEM_RAZORE_BLACKMAILS_VOVIR", OnTheWay::Mandatory);
        teleportToScene("DINNING_HALL", "MEM_RAZORE");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM3_D3") continueStory();
    }
};

const SceneLogic<MEM_Razore_BasementHall> memRazoreBasementHall{"BASEMENT_HALL", {"MEM_RAZORE"}};
