// The code of the security door is somewhere on Zivuz's desk. Razore catches Radoz with it.

#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH4_Study : public LC_Study {
    static constexpr Flag visited{"FIRST_VISIT"}, searchClosed{"STUDY_HO_COMPLETE"};

    void onLCLogicOpened() override {
        if (after("NEED_CODE@CHOICE")) sideScenesDependences();
        continueStory();
    }

    void sideScenesDependences() {
        if (once(visited)) return showIdleBBT("BB_4_12");
        if (before("STUDY_HO@TPL_1@COMPLETE")) return openErrand("STUDY_HO", "cr_study_ho");
        if (!once(searchClosed)) return;
        closeErrand("STUDY_HO", "cr_study_ho");
        // No slipping out before Razore comes in.
        if (isLastReceived("SECURITY_CODE") || between("SECURITY_CODE@TAKEN", "CS_RAZORE_CONFRONT@END")) lockTouches();
    }

    void updateSceneDynamicState() override {
        if (between("SECURITY_CODE@TAKEN", "CS_RAZORE_CONFRONT@END")) return runCutscene("CS_RAZORE_CONFRONT");
        if (between("CS_RAZORE_CONFRONT@END", "BB_4_50@END")) return showStoryBBT("BB_4_50");
    }

    void onIBItemAdded(Name item) override {
        LC_Study::onIBItemAdded(item);
        if (item == "SECURITY_CODE") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_4_12") openErrand("STUDY_HO", "cr_study_ho");
    }

    void onCSStarted(Name cutscene) override {
        LC_Study::onCSStarted(cutscene);
        if (cutscene == "CS_RAZORE_CONFRONT") unlockTouches();
    }

    void onCutSceneNotPaid(Name cutscene) override {
        LC_Study::onCutSceneNotPaid(cutscene);
        unlockTouches();
    }

    void onCSEnded(Name cutscene) override {
        LC_Study::onCSEnded(cutscene);
        if (cutscene == "CS_RAZORE_CONFRONT") continueStory();
    }
};

const SceneLogic<CH4_Study> ch4Study{"STUDY", {"CH4"}};
