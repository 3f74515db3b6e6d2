// The ship can't come in, and the dinghy that must take them out to it has no paddles.

#include "Classes/Locations/Island/LC_Docks.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH40_Docks : public LC_Docks {
    static constexpr Flag zodPlaced{"ZOD_INITED"};
    static constexpr const char* paddles[]{"1", "2", "3"};

    static bool isPlaced(Name paddle) { return after("PADDLES" + paddle + "@USED"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH40_D08@END") && once(zodPlaced)) {
            placeHere("CHAR_ZOD");
        } else if (after("BB_40_05@END")) {
            removeCharFromCurrentScene("CHAR_ZOD");
            updateTeleportState();
        }
        if (between("DLG_CH40_D08@END", "BB_40_05@END")) {
            setCharState("CHAR_ZOD", "State1");
            loop("CHAR_ZOD", after("DLG_CH40_D09@END") ? "idle_2" : "idle_1");
        }
        for (const std::string paddle : paddles) setShown("paddle_" + paddle, isPlaced(paddle));
        if (after("BB_40_06@END")) updatePaddleCatcherState();
        continueStory();
    }

    void updatePaddleCatcherState() {
        for (const std::string paddle : paddles) setEnabled("cr_paddles_consumer_" + paddle, !isPlaced(paddle));
    }

    void updateTeleportState() { setEnabled("cr_prev_scene_locked", !std::ranges::all_of(paddles, isPlaced)); }

    void updateSceneDynamicState() override {
        if (between("DLG_CH40_D08@END", "DLG_CH40_D09@END")) runStoryDialog("DLG_CH40_D09");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZOD" && after("DLG_CH40_D09@END")) runIdleDialog("DLG_CH40_IDLE_ZOD_01");
    }

    void onInvItemConsumed(Name item) override {
        if (!item.starts_with("PADDLES")) return;
        const std::string paddle = std::string("paddle_") + item.back();
        show(paddle);
        act(paddle, "show");
        updatePaddleCatcherState();
        updateTeleportState();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH40_D09") play("CHAR_ZOD", "action_1").thenLoop("idle_2");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_40_06") updatePaddleCatcherState();
    }
};

const SceneLogic<CH40_Docks> ch40Docks{"DOCKS", {"CH40"}};
