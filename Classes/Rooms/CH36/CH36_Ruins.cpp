#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz has looked into the old house. Vovir must be further up.
class CH36_Ruins : public LC_Ruins {
    static constexpr Flag zivuzPlaced{"LOGIC_INITED"}, zivuzTurned{"ZIVUZ_TURNED"}, zivuzGone{"LOGIC_ENDED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH36_D03@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (after("DLG_CH36_D05@END")) disable("cr_abandoned_house_bbt");
        if (zivuzPlaced && !zivuzGone) updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        if (zivuzTurned) return loop("CHAR_ZIVUZ", "idle_2");
        play("CHAR_ZIVUZ", "idle_1").then([this] {
            zivuzTurned.set();
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        });
    }

    void updateSceneDynamicState() override {
        if (zivuzPlaced && before("DLG_CH36_D04@END")) runStoryDialog("DLG_CH36_D04");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") runIdleDialog("DLG_CH36_IDLE_ZIVUZ_04_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH36_D04") return;
        enable("cr_abandoned_house_bbt");
        unlockScene("OVERLOOK");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH36_D04@END") && once(zivuzGone)) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH36_Ruins> ch36Ruins{"RUINS", {"CH36"}};
