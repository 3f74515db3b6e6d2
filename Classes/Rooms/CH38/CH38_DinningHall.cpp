// Out of Diruzo's hearing, Zivuz and the Admiral agree on how to question her.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Rooms/CH38/Takedown.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH38_DinningHall : public LC_DinningHall {
    static constexpr Flag bothPlaced{"CHARS_INIT"};

    static bool isTalkDue() { return takedown::afterDialog("D10") && before("DLG_CH38_D11@END"); }

    void onLCLogicOpened() override {
        const Names both{"CHAR_ADMIRAL", "CHAR_ZIVUZ"};
        if (takedown::afterDialog("D10") && once(bothPlaced)) placeHere(both);
        if (isTalkDue())
            for (const char* character : both) {
                setCharState(character, "State1");
                loop(character, "idle_2");
            }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (isTalkDue()) runStoryDialog("DLG_CH38_D11");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH38_D11@END")) return;
        chat({{character == "CHAR_ADMIRAL", "DLG_CH38_IDLE_ADMIRAL_09"}, {character == "CHAR_ZIVUZ", "DLG_CH38_IDLE_ZIVUZ_08"}});
    }

    void onLeaveCurrentScene(Name) override {
        if (before("DLG_CH38_D11@END")) return;
        removeCharFromCurrentScene("CHAR_ADMIRAL");
        removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH38_DinningHall> ch38DinningHall{"DINNING_HALL", {"CH38"}};
