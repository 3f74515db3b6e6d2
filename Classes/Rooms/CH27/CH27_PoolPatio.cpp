#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

// Q stands in the rain, and has seen where Diruzo went.
class CH27_PoolPatio : public LC_PoolPatio {
    static constexpr Flag qPlaced{"LOGIC_INITED"}, qAddressed{"Q_IS_TOUCHED"};

    void onLCLogicOpened() override {
        if (after("BB_27_11@END")) {
            if (once(qPlaced)) placeHere("CHAR_Q");
            setCharState("CHAR_Q", "State1");
            loop("CHAR_Q", qAddressed && before("DLG_CH27_D09@END") ? "idle_2" : "idle_1");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("BB_27_11@END", "BB_27_12@END")) return showStoryBBT("BB_27_12");
        if (qAddressed && before("DLG_CH27_D09@END")) return runStoryDialog("DLG_CH27_D09");
        if (between("DLG_CH27_D09@END", "BB_27_13@END")) return showStoryBBT("BB_27_13");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_Q") return;
        if (before("BB_27_12@END") || !once(qAddressed)) return chat({{after("DLG_CH27_D09@END"), "DLG_CH27_IDLE_Q_01"}});
        play("CHAR_Q", "action_1").thenLoop("idle_2");
        continueStory();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH27_D09") return;
        play("CHAR_Q", "action_2").thenLoop("idle_1");
        continueStory();
    }
};

const SceneLogic<CH27_PoolPatio> ch27PoolPatio{"POOL_PATIO", {"CH27"}};
