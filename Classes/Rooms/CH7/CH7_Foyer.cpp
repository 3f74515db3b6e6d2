// Zod and Freddie are quarrelling. One of them is needed to lift the Admiral.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_Foyer : public LC_Foyer {
    static constexpr Flag guestsPlaced{"STATE_INITED"}, guestsGone{"FREDDIE_AND_ZOD_CAME_OUT"};

    void onLCLogicOpened() override {
        if (between("DLG_CH7_D03@END", "DLG_CH7_D04@END")) {
            guestsPlaced.set();
            placeHere({"CHAR_FREDDIE", "CHAR_ZOD"});
        }
        if (after("DLG_CH7_D04@END") && !guestsGone) placeHere({"CHAR_FREDDIE", "CHAR_ZOD"}, "State2");
        if (after("DLG_CH7_D01@END")) report("CH7_FOYER_ENTER");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH7_D03@END", "DLG_CH7_D04@END")) return runStoryDialog("DLG_CH7_D04");
    }

    void onQVCharSATouched(Name character, Name) override {
        const bool choseZod = after("CHOSE_ZOD@CHOICE"), choseFreddie = after("CHOSE_FREDDIE@CHOICE");
        if (character == "CHAR_ZOD") chat({{choseZod, "DLG_CH7_IDLE_ZOD_01"}, {choseFreddie, "DLG_CH7_IDLE_ZOD_02"}});
        if (character == "CHAR_FREDDIE") chat({{choseZod, "DLG_CH7_IDLE_FREDDIE_02"}, {choseFreddie, "DLG_CH7_IDLE_FREDDIE_01"}});
    }

    void onDialogSpeechMarkTriggered(Name, Name mark) override {
        if (mark != "CHANGE_POSE") return;
        placeHere({"CHAR_FREDDIE", "CHAR_ZOD"}, "State2");
        act("CHAR_FREDDIE", "action_2");
        act("CHAR_ZOD", "action_1");
        playSound("ZOD_FREDDIE_CROSSES_HANDS");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        LC_Foyer::onLeaveCurrentScene(nextScene);
        if (before("DLG_CH7_D04@END") || !once(guestsGone)) return;
        for (const char* guest : {"CHAR_FREDDIE", "CHAR_ZOD"}) dismiss(guest, "State2");
    }
};

const SceneLogic<CH7_Foyer> ch7Foyer{"FOYER", {"CH7", "CH7_DAY"}};
