#include "Classes/Locations/Island/LC_Overlook.h"
#include "Classes/Sessions/Scripts/Room.h"

// From the overlook, Zivuz sees that a window of the lighthouse is broken.
class CH32_Overlook : public LC_Overlook {
    static constexpr Flag zivuzPlaced{"CHAR_INIT"};

    static bool isDialogDue() { return between("DLG_CH32_D06@END", "DLG_CH32_D07@END"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH32_D06@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (isDialogDue()) {
            setCharState("CHAR_ZIVUZ", "State1");
            loop("CHAR_ZIVUZ", "idle_1");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (isDialogDue()) runStoryDialog("DLG_CH32_D07");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH32_D07@END")) runIdleDialog("DLG_CH32_IDLE_ZIVUZ_04");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH32_D07" && mark == "CH32_ATTENT") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH32_D07") return;
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
        profile().setSceneMode("LIGHTHOUSE", "CH32");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH32_D07@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH32_Overlook> ch32Overlook{"OVERLOOK", {"CH32"}};
