#include "Classes/Locations/Island/LC_Boathouse.h"
#include "Classes/Sessions/Scripts/Room.h"

// The Admiral has been here, and has thrown something into the water.
class CH30_Boathouse : public LC_Boathouse {
    void onLCLogicOpened() override {
        if (between("DLG_CH30_D11@END", "DLG_CH30_D12@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("BB_30_03@END", "DLG_CH30_D12@END")) runStoryDialog("DLG_CH30_D12");
    }

    void onAttentionPointerEnded() override {
        LC_Boathouse::onAttentionPointerEnded();
        runSceneCustomScroll(0.7f, "BEFORE_DLG_CH30_D12");
    }

    void onSceneCustomScrollFinished(Name) override { continueStory(); }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH30_D12@END")) runIdleDialog("DLG_CH30_IDLE_ZIVUZ_17");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH30_D12@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH30_Boathouse> ch30Boathouse{"BOATHOUSE", {"CH30"}};
