// Zivuz keeps the light, and is shown the photo of the door.

#include "Classes/Locations/Island/LC_Lighthouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH17_Lighthouse : public LC_Lighthouse {
    static constexpr Flag zivuzPlaced{"CHAR_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH16_D10@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        else if (after("DLG_CH17_D03@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("BB_17_05@END", "DLG_CH17_D12@END")) return runStoryDialog("DLG_CH17_D12");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{zivuzPlaced && before("BB_17_05@END"), "DLG_CH17_IDLE_ZIVUZ_02"}, {after("DLG_CH17_D12@END"), "DLG_CH17_IDLE_ZIVUZ_01"}});
    }
};

const SceneLogic<CH17_Lighthouse> ch17Lighthouse{"LIGHTHOUSE", {"CH17"}};
