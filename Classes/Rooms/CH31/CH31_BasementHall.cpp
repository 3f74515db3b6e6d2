#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// The workshop is shut while Zivuz works there, and again once Radoz has walked out on him.
class CH31_BasementHall : public LC_BasementHall {
    void onLCLogicOpened() override {
        const bool walkedOut = between("DLG_CH31_D10@END", "CS_FAMILY_MEMORIES@END") && before("AQ_AFTER_LABORATORY");
        const bool isBlocked = between("DLG_CH31_D04@END", "PICTURE_OF_MOM@TAKEN") || walkedOut;
        profile().setSceneUnlock("WORKSHOP", !isBlocked);
        setEnabled("cr_workshop_blocker", isBlocked);
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_BasementHall::onAnimateSceneAppearanceEnded();
        if (between("DLG_CH31_D10@END", "AQ_AFTER_LABORATORY")) reportOnce("AQ_AFTER_WORKSHOP");
        if (between("AQ_AFTER_WORKSHOP", "BB_31_14@END")) showStoryBBT("BB_31_14");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_workshop_blocker") showIdleBBT(after("DLG_CH31_D10@END") ? "BB_31_20" : "BB_31_19");
    }
};

const SceneLogic<CH31_BasementHall> ch31BasementHall{"BASEMENT_HALL", {"CH31"}};
