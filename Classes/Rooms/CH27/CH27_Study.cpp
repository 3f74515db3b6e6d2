#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz looks for Zivuz at his desk, in vain.
class CH27_Study : public LC_Study {
    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (between("TELL_ZIVUZ@CHOICE", "BB_27_02@END")) showStoryBBT("BB_27_02");
    }
};

const SceneLogic<CH27_Study> ch27Study{"STUDY", {"CH27"}};
