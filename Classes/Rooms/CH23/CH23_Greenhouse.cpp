// Radoz searches the potting bench. The search itself ends the chapter, unless the energy for the comic was lacking.

#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH23_Greenhouse : public LC_Greenhouse {
    static constexpr const char* comic = "CS_FERTILIZER_DOWN";

    void onLCLogicOpened() override {
        if (between("ZIVUZ@BLOCK_ID10@END", "HO_GREENHOUSE@TPL_4@COMPLETE")) openErrand("HO_GREENHOUSE", "cr_ho_greenhouse");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (before("HO_GREENHOUSE@TPL_4@COMPLETE") || !payFor(comic)) return;
        isAnimatedSceneAppearanceEnded() ? endChapter() : runCSPlayer(comic, false, false);
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Greenhouse::onCSFinishShowLastPage(cutscene);
        if (cutscene == comic) endChapter();
    }

    static void endChapter() { openChapter("CH24"); }
};

const SceneLogic<CH23_Greenhouse> ch23Greenhouse{"GREENHOUSE", {"CH23"}};
