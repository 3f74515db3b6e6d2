// Zod and Vovir have run into each other in the dark.

#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_BasementHall : public LC_BasementHall {
    static constexpr Flag guestsPlaced{"CHARS_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH7_D10@END") && once(guestsPlaced)) placeHere({"CHAR_ZOD", "CHAR_VOVIR"});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_ZOD_VOVIR_FIGHT@END", "DLG_CH7_D11@END")) return runStoryDialog("DLG_CH7_D11");
    }

    void onLeaveCurrentScene(Name) override {
        if (before("DLG_CH7_D11@END")) return;
        for (const char* guest : {"CHAR_ZOD", "CHAR_VOVIR"}) dismiss(guest, "State1");
        reportOnce("CH7_LEAVE_BASEMENT_AFTER_CS");
    }
};

const SceneLogic<CH7_BasementHall> ch7BasementHall{"BASEMENT_HALL", {"CH7"}};
