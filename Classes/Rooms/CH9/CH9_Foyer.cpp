// After dinner Vovir has a favour to ask.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_Foyer : public LC_Foyer {
    static constexpr Flag vovirPlaced{"STATE_INITED"}, vovirGone{"VOVIR_CAME_OUT"};

    void onLCLogicOpened() override {
        if (after("DLG_CH9_D11_01@END") && once(vovirPlaced)) placeHere("CHAR_VOVIR");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (!between("DLG_CH9_D11_01@END", "DLG_CH9_D12@END")) return;
        runStoryDialog("DLG_CH9_D12");
        profile().setSceneMode("CORRIDOR", "CH9");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_VOVIR" && after("DLG_CH9_D12@END")) runIdleDialog("DLG_CH9_IDLE_VOVIR_02");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        LC_Foyer::onLeaveCurrentScene(nextScene);
        if (after("DLG_CH9_D12@END") && once(vovirGone)) dismiss("CHAR_VOVIR", "State1");
    }
};

const SceneLogic<CH9_Foyer> ch9Foyer{"FOYER", {"CH9"}};
