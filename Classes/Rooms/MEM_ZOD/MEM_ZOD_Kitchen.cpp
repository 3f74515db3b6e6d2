#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Rooms/MemoryScene.h"

// Bird catches Zod with his midnight snack, and tells him who else is still up.
class MEM_ZOD_Kitchen : public MemoryScene<LC_Kitchen> {
    void setUpScene() override {
        if (after("BB_M_04_06@END") && !isHere("CHAR_BIRD")) placeHere("CHAR_BIRD");
    }

    void updateSceneDynamicState() override {
        if (between("BB_M_04_06@END", "DLG_MEM4_D3@END")) return runStoryDialog("DLG_MEM4_D3");
        if (between("DLG_MEM4_D3@END", "BB_M_04_07@END")) return showStoryBBT("BB_M_04_07");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD" && after("DLG_MEM4_D3@END")) runIdleDialog("DLG_MEM4_IDLE_BIRD_01");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM4_D3") showStoryBBT("BB_M_04_07");
    }
};

const SceneLogic<MEM_ZOD_Kitchen> memZodKitchen{"KITCHEN", {"MEM_ZOD"}};
