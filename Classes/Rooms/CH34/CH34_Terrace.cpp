#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Sessions/Scripts/Room.h"

// A last word with the Admiral ends the chapter.
class CH34_Terrace : public LC_Terrace {
    static constexpr Flag admiralPlaced{"LOGIC_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH34_D12@END") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (admiralPlaced && before("DLG_CH34_D13@END")) runStoryDialog("DLG_CH34_D13");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH34_D13") openChapter("CH35");
    }
};

const SceneLogic<CH34_Terrace> ch34Terrace{"TERRACE", {"CH34"}};
