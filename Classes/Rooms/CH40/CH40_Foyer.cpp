// Vovir waits among her bags for Radoz to come by with hers.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH40_Foyer : public LC_Foyer {
    static bool isVovirWaiting() { return between("CARLAS_LUGGAGE@TAKEN", "DLG_CH40_D04@END"); }

    void onLCLogicOpened() override {
        if (!isVovirWaiting()) {
            removeCharFromCurrentScene("CHAR_VOVIR");
            hide("bags");
        } else if (!isHere("CHAR_VOVIR")) {
            placeHere("CHAR_VOVIR");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (isVovirWaiting()) runStoryDialog("DLG_CH40_D04");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_VOVIR" && after("DLG_CH40_D04@END")) runIdleDialog("DLG_CH40_IDLE_VOVIR_01");
    }
};

const SceneLogic<CH40_Foyer> ch40Foyer{"FOYER", {"CH40"}};
