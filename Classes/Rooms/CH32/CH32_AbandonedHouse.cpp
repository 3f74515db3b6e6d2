#include "Classes/Locations/Island/LC_AbandonedHouse.h"
#include "Classes/Sessions/Scripts/Room.h"

// Out of the rain, Radoz may try the box's lock. Opening it ends the chapter.
class CH32_AbandonedHouse : public LC_AbandonedHouse {
    void onLCLogicOpened() override {
        const bool isBoxHere = after("DLG_CH32_D14@END");
        setShown("antique_box", isBoxHere);
        if (isBoxHere) {
            isHere("CHAR_ZIVUZ") ? setCharState("CHAR_ZIVUZ", "State1") : placeHere("CHAR_ZIVUZ");
            for (const char* slot : {"notebook_m15", "notebook_shadow"}) setSlotShown("CHAR_ZIVUZ", slot, false);
            loop("CHAR_ZIVUZ", "idle_1");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH32_D14@END", "DLG_CH32_D15@END")) runStoryDialog("DLG_CH32_D15");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH32_D15@END")) runIdleDialog("DLG_CH32_IDLE_ZIVUZ_11");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH32_D15") openErrand("MG_ANTIQUE_BOX", "cr_mg");
    }
};

const SceneLogic<CH32_AbandonedHouse> ch32AbandonedHouse{"ABANDONED_HOUSE", {"CH32"}};
