/*
 * Opens the table's errand after D02, and shows a short text once the photograph is taken.
 */
#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Sessions/Scripts/Room.h"

// Diruzo's photograph lies among the odds and ends on the table.
class CH28_Terrace : public LC_Terrace {
    void onLCLogicOpened() override {
        // Completion is tested first because D02's mark still holds then; the other way round, a
        // finished errand would be opened again.
        if (after("TERRACE_HO@TPL_3@COMPLETE")) closeErrand("TERRACE_HO", "cr_table_ho");
        else if (after("DLG_CH28_D02@END")) openErrand("TERRACE_HO", "cr_table_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DIRUZO_PHOTO@TAKEN", "BB_28_01@END")) showStoryBBT("BB_28_01");
    }

    void onIBItemAdded(Name item) override {
        LC_Terrace::onIBItemAdded(item);
        continueStory();
    }
};

const SceneLogic<CH28_Terrace> ch28Terrace{"TERRACE", {"CH28"}};
