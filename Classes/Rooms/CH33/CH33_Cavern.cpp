#include "Classes/Locations/Island/LC_Cavern.h"
#include "Classes/Sessions/Scripts/Room.h"

// The Overseers' book should be in the cavern's hoard. It isn't.
class CH33_Cavern : public LC_Cavern {
    static constexpr Flag zivuzPlaced{"SCENE_STATE_INIT"}, zivuzGone{"SCENE_LOGIC_ENDED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH33_D01@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (after("HO_CAVERN@TPL_3@COMPLETE")) disable("cr_ho_cavern");
        if (zivuzPlaced && !zivuzGone) setCharState("CHAR_ZIVUZ", "State1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (zivuzPlaced && before("DLG_CH33_D10@END")) return runStoryDialog("DLG_CH33_D10");
        if (between("HO_CAVERN@TPL_3@COMPLETE", "DLG_CH33_D02@END")) return runStoryDialog("DLG_CH33_D02");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{after("DLG_CH33_D02@END"), "DLG_CH33_IDLE_ZIVUZ_02"}, {after("DLG_CH33_D10@END"), "DLG_CH33_IDLE_ZIVUZ_07"}});
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH33_D10") openErrand("HO_CAVERN", "cr_ho_cavern");
        if (dialog == "DLG_CH33_D02") profile().setSceneMode("ENTRANCE_HALL", "CH33");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH33_D02@END") && once(zivuzGone)) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH33_Cavern> ch33Cavern{"CAVERN", {"CH33"}};
