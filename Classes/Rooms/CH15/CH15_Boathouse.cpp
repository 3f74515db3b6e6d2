// Radoz won't go back to the docks before she has dived for the file and read it.

#include "Classes/Locations/Island/LC_Boathouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Boathouse : public LC_Boathouse {
    static constexpr Flag docksShut{"DOCKS_LOCKED"}, docksReopened{"DOCKS_UNLOCKED"}, commentShown{"IS_BBT_SHOWN"};

    void onLCLogicOpened() override {
        sideScenesDependencies();
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("CS_UNEXPECTED_ARGUMENT@END") && once(docksShut)) {
            setWayBackOpen(false);
            return report("BOATHOUSE_CH15_ENTER");
        }
        if (after("CS_PROJ_RAVODAVU_NOTE@END") && once(docksReopened)) return setWayBackOpen(true);
    }

    void setWayBackOpen(bool open) {
        setEnabled("cr_prev_scene", open);
        setEnabled("cr_docks_locked", !open);
    }

    void updateSceneDynamicState() override {
        if (before("CS_PROJ_RAVODAVU_NOTE@END")) return;
        const std::string comment = firstOf({{between("DLG_CH15_D04@END", "BB_15_38@END"), "BB_15_38"}, {before("BB_15_14@END"), "BB_15_14"}});
        if (!comment.empty() && once(commentShown)) showStoryBBT(comment);
    }
};

const SceneLogic<CH15_Boathouse> ch15Boathouse{"BOATHOUSE", {"CH15"}};
