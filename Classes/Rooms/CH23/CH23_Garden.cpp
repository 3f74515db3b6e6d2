// Bird stops Radoz in the garden: the food is running out.

#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH23_Garden : public LC_Garden {
    void onLCLogicOpened() override {
        if (between("ZIVUZ@BLOCK_ID9@END", "DLG_CH23_03@END")) {
            placeHere("CHAR_BIRD");
            loop("CHAR_BIRD", "idle");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("ZIVUZ@BLOCK_ID9@END", "DLG_CH23_03@START")) runStoryDialog("DLG_CH23_03");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD" && after("DLG_CH23_03@END")) runIdleDialog("DLG_CH23_IDLE_BIRD_01");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH23_03@END")) removeCharFromCurrentScene("CHAR_BIRD");
    }
};

const SceneLogic<CH23_Garden> ch23Garden{"GARDEN", {"CH23"}};
