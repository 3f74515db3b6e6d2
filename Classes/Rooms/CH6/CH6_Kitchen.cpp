// Bird knows where the samples are, and later where they can be tested.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_Kitchen : public LC_Kitchen {
    static constexpr Flag birdStays{"PREV_STATE_INITED"}, katPlaced{"STATE_A_INITED"}, birdBack{"STATE_B_INITED"}, bothBack{"STATE_C_INITED"},
        birdGone{"BIRD_CAME_OUT"}, katGoneToFridge{"KAT_CAME_OUT1"}, katGoneToWorkshop{"KAT_CAME_OUT2"};

    void onLCLogicOpened() override {
        sideScenesDependencies();
        if (isHere("CHAR_BIRD", "State2") || isHere("CHAR_BIRD", "State3")) placeHere("CHAR_BIRD");
        if (between("DLG_CH6_D07@START", "DLG_CH6_D07@END")) placeHere("CHAR_KAT");
        continueStory();
    }

    void sideScenesDependencies() {
        if (before("DLG_CH6_D01@END")) birdStays.set();
        if (birdStays && !birdGone && !isHere("CHAR_BIRD", "State1")) placeHere("CHAR_BIRD");
        if (after("DLG_CH6_D01@END") && once(katPlaced)) placeHere("CHAR_KAT");
        if (after("FOOD_SAMPLES@TAKEN") && once(birdBack)) placeHere("CHAR_BIRD");
        if (after("DLG_CH6_D06@END") && once(bothBack)) placeHere({"CHAR_BIRD", "CHAR_KAT"});
        if (after("CS_MURDER_ANNOUNCEMENT@END")) {
            birdGone.set();
            dismiss("CHAR_BIRD", "State1");
        }
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH6_D01@END", "DLG_CH6_D02@END")) return runStoryDialog("DLG_CH6_D02");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT")
            return chat({{after("DLG_CH6_D07@END"), "DLG_CH6_IDLE_KAT_11"},
                         {after("DLG_CH6_D06@END"), "DLG_CH6_IDLE_KAT_13"},
                         {after("DLG_CH6_D02@END"), "DLG_CH6_IDLE_KAT_02"}});
        if (character != "CHAR_BIRD") return;
        if (between("DLG_CH6_D06@END", "DLG_CH6_D07@END")) return runStoryDialog("DLG_CH6_D07");
        chat({{before("DLG_CH6_D01@END"), "DLG_CH5_IDLE_BIRD_07"},
              {after("DLG_CH6_D07@END"), "DLG_CH6_IDLE_BIRD_02"},
              {after("FOOD_SAMPLES@TAKEN"), "DLG_CH6_IDLE_BIRD_04"},
              {after("DLG_CH6_D02@END"), "DLG_CH6_IDLE_BIRD_01"}});
    }

    // --- Dialogs and leaving

    void birdTurns(Name state) {
        placeHere("CHAR_BIRD", state);
        act("CHAR_BIRD", "action_1");
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH6_D02") birdTurns("State2");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH6_D07" && mark == "CHANGE_POSE_1") birdTurns("State3");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH6_D02@END") && once(katGoneToFridge)) dismiss("CHAR_KAT", "State1");
        if (after("DLG_CH6_D07@END") && once(katGoneToWorkshop)) dismiss("CHAR_KAT", "State1");
    }
};

const SceneLogic<CH6_Kitchen> ch6Kitchen{"KITCHEN", {"CH6"}};
