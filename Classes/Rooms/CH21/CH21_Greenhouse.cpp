/*
 * Shows a text after DLG_CH21_D24, opens the search once that text is over, and shows a second
 * text when the broken wrench is taken.
 */
#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz looks for what Q has hidden among the pots.
class CH21_Greenhouse : public LC_Greenhouse {
    static constexpr Flag searchOffered{"HO_GREENHOUSE_ENABLED"};

    void onLCLogicOpened() override {
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        // Called on opening and again when the first text ends, so the search appears without
        // leaving the room. The flag keeps the two calls from opening it twice.
        if (between("BB_21_02@END", "HO_GREENHOUSE@TPL_3@COMPLETE") && once(searchOffered)) openErrand("HO_GREENHOUSE", "cr_ho_greenhouse");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH21_D24@END", "BB_21_02@END")) return showStoryBBT("BB_21_02");
        if (between("BROKEN_WRENCH@TAKEN", "BB_21_03@END")) return showStoryBBT("BB_21_03");
    }

    void onIBItemAdded(Name item) override {
        LC_Greenhouse::onIBItemAdded(item);
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_21_02") updateSceneStaticState();
    }
};

const SceneLogic<CH21_Greenhouse> ch21Greenhouse{"GREENHOUSE", {"CH21"}};
