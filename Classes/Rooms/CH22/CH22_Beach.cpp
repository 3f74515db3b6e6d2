// The first half of the cure lies among the flotsam, with a note that tells where the second is.

#include "Classes/Locations/Island/LC_Beach.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_Beach : public LC_Beach {
    void onLCLogicOpened() override {
        if (between("DLG_CH22_05@END", "BB_22_06@END")) {
            if (!isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
            loop("CHAR_ZIVUZ", between("DLG_CH22_06@END", "FIRST_VIAL@TAKEN") ? "idle_2" : "idle_1");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH22_05@END", "DLG_CH22_06@END")) return runStoryDialog("DLG_CH22_06");
        if (between("HO_BEACH@TPL_2@COMPLETE", "CS_BEACH_NOTE@END")) return runCutsceneOnArrival("CS_BEACH_NOTE");
        if (before("FIRST_VIAL@TAKEN") && (after("CS_BEACH_NOTE@START") || after("CS_BEACH_NOTE@END_TRANSITION"))) return giveVial();
        if (between("FIRST_VIAL@TAKEN", "DLG_CH22_07@END")) return runStoryDialog("DLG_CH22_07");
        if (between("DLG_CH22_07@END", "BB_22_06@END")) return showStoryBBT("BB_22_06");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") chat({{after("DLG_CH22_07@END"), "DLG_CH22_IDLE_ZIVUZ_03"}, {after("DLG_CH22_06@END"), "DLG_CH22_IDLE_ZIVUZ_09"}});
    }

    void giveVial() {
        receive("FIRST_VIAL");
        checkReceivedItems();
    }

    void onIBItemAdded(Name item) override {
        LC_Beach::onIBItemAdded(item);
        if (item != "FIRST_VIAL") return;
        disable("cr_ho_beach");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
        continueStory();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH22_07") continueStory();
        if (dialog != "DLG_CH22_06") return;
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        openErrand("HO_BEACH", "cr_ho_beach");
    }

    void onCSEnded(Name cutscene) override {
        LC_Beach::onCSEnded(cutscene);
        giveVial();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("BB_22_06@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH22_Beach> ch22Beach{"BEACH", {"CH22"}};
