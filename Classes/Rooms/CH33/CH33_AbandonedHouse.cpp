#include "Classes/Locations/Island/LC_AbandonedHouse.h"
#include "Classes/Sessions/Scripts/Room.h"

// The antique box is open, and Zivuz knows what its contents mean.
class CH33_AbandonedHouse : public LC_AbandonedHouse {
    static constexpr Flag zivuzPlaced{"CHAR_INIT"};

    void onLCLogicOpened() override {
        if (after("MG_ANTIQUE_BOX@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (between("MG_ANTIQUE_BOX@END", "DLG_CH33_D01@END")) setCharState("CHAR_ZIVUZ", "State1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("MG_ANTIQUE_BOX@END", "CS_WHATS_INSIDE_THE_BOX@END")) return runCutsceneOnArrival("CS_WHATS_INSIDE_THE_BOX");
        if (between("CS_WHATS_INSIDE_THE_BOX@END", "DLG_CH33_D01@END")) return runStoryDialog("DLG_CH33_D01");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH33_D01@END")) runIdleDialog("DLG_CH33_IDLE_ZIVUZ_01");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_AbandonedHouse::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_WHATS_INSIDE_THE_BOX") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH33_D01@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH33_AbandonedHouse> ch33AbandonedHouse{"ABANDONED_HOUSE", {"CH33"}};
