// The inquiry has found nothing. Kat goes off to work on the rash, and Zivuz asks for company in Razore's room.

#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_Study : public LC_Study {
    static constexpr Flag charsPlaced{"SCENE_LOGIC_INITED"}, katGone{"KAT_TO_VOID"};
    static constexpr const char* curtain = "KAT_TO_VOID";

    void onLCLogicOpened() override {
        if (before("DLG_CH22_D01_1@END") && once(charsPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_KAT"});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (charsPlaced && before("DLG_CH22_D01@END")) return runStoryDialog("DLG_CH22_D01");
        if (after("DLG_CH22_D01@END") && !katGone) return runCurtain(curtain);
        if (katGone && before("DLG_CH22_D01_1@END")) return runStoryDialog("DLG_CH22_D01_1");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH22_D01_1@END")) runIdleDialog("DLG_CH22_IDLE_ZIVUZ_11");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH22_D01") return;
        lockScene("STARSHIP");
        continueStory();
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id != curtain) return;
        katGone.set();
        removeCharFromCurrentScene("CHAR_KAT");
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH22_D01_1@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH22_Study> ch22Study{"STUDY", {"CH22"}};
