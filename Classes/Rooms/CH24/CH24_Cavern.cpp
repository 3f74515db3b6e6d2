// The emblem's other half is in the smugglers' hoard. The chapter ends when Radoz puts the two together.

#include "Classes/Locations/Island/LC_Cavern.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH24_Cavern : public LC_Cavern {
    void onLCLogicOpened() override {
        if (after("DLG_CH24_15@END") && !isHere("CHAR_ADMIRAL")) placeHere("CHAR_ADMIRAL");
        if (after("HO_CAVERN@TPL_2@COMPLETE")) closeErrand("HO_CAVERN", "cr_ho_cavern");
        loop("CHAR_ADMIRAL", after("DLG_CH24_17@END") ? "idle_2" : "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH24_15@END", "DLG_CH24_16@END")) return runStoryDialog("DLG_CH24_16");
        if (between("TRIANGLE_EMBLEM@TAKEN", "DLG_CH24_17@END")) return runStoryDialog("DLG_CH24_17");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ADMIRAL" && after("DLG_CH24_16@END")) runIdleDialog("DLG_CH24_IDLE_ADMIRAL_11");
    }

    void onCatcherClickUp(Name catcher) override {
        LC_Cavern::onCatcherClickUp(catcher);
        if (catcher == "cr_run_cs") openChapter("CH25");
    }

    // Who is asked to put the halves together drags the one to the other.
    void onWrongInvItemDrop(QVCatcherNode*, Name, Name item, const Vec2&) override {
        if (item == "TRIANGLE_EMBLEM") openChapter("CH25");
    }

    void onIBItemAdded(Name item) override {
        LC_Cavern::onIBItemAdded(item);
        if (item == "TRIANGLE_EMBLEM") continueStory();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH24_16") openErrand("HO_CAVERN", "cr_ho_cavern");
        if (dialog != "DLG_CH24_17") return;
        play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        enable("cr_run_cs", "cr_emblem_consumer");
    }
};

const SceneLogic<CH24_Cavern> ch24Cavern{"CAVERN", {"CH24"}};
