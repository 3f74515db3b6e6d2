#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz and the Admiral listen in on the brooch. The way to the safari suite leads through a comic.
class CH35_DinningHall : public LC_DinningHall {
    static constexpr const char* men[]{"CHAR_ADMIRAL", "CHAR_ZIVUZ"};

    void onLCLogicOpened() override {
        for (const char* man : men) {
            if (between("BB_35_01@END", "CS_GARDEN_1@END") && !isHere(man)) placeHere(man);
            if (after("CS_GARDEN_1@END")) removeCharFromCurrentScene(man);
            loop(man, after("DLG_CH35_D09@END") ? "idle_2" : "idle_1");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("BB_35_01@END", "DLG_CH35_D09@END")) runStoryDialog("DLG_CH35_D09");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH35_D09@END")) return;
        chat({{character == "CHAR_ADMIRAL", "DLG_CH35_IDLE_ADMIRAL_06"}, {character == "CHAR_ZIVUZ", "DLG_CH35_IDLE_ZIVUZ_04"}});
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH35_D09" || mark != "ON_RADOZ_1") return;
        for (const char* man : men) play(man, "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH35_D09") addTransitionCS("SAFARI", "CH35", "CS_GARDEN_1", OnTheWay::Mandatory);
    }
};

const SceneLogic<CH35_DinningHall> ch35DinningHall{"DINNING_HALL", {"CH35"}};
