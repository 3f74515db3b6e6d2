// Vovir is questioned, harshly or gently. What she says makes Zivuz give up his last secret.

#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH25_Terrace : public LC_Terrace {
    static constexpr Flag charsPlaced{"INIT_CHARS"};
    static constexpr const char* curtain = "VOVIR_GONE";

    static bool isAllSaid() { return after("DLG_CH25_11@END") || after("DLG_CH25_12@END"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH25_07@END") && once(charsPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_VOVIR"});
        if (after("DLG_CH25_08@END")) removeCharFromCurrentScene("CHAR_VOVIR"); // the game may have been closed before the curtain fell
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() {
        if (before("DLG_CH25_07@END") || isAllSaid()) return;
        setCharState("CHAR_ZIVUZ", "State1");
        if (after("DLG_CH25_08@END")) return loop("CHAR_ZIVUZ", "idle_2");
        setCharState("CHAR_VOVIR", "State1");
        loop("CHAR_ZIVUZ", "idle_1");
        loop("CHAR_VOVIR", "idle_1");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH25_07@END", "DLG_CH25_08@END")) return runStoryDialog("DLG_CH25_08");
        if (before("DLG_CH25_08@END") || isAllSaid()) return;
        if (after("PUSH@CHOICE")) return runStoryDialog("DLG_CH25_11");
        if (after("SOFT@CHOICE")) return runStoryDialog("DLG_CH25_12");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") runIdleDialog(isAllSaid() ? "DLG_CH25_IDLE_ZIVUZ_06" : "DLG_CH25_IDLE_ZIVUZ_05");
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH25_08") play("CHAR_VOVIR", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH25_08") runCurtain(curtain, 0.25f, 0.25f, 0.25f);
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id != curtain) return;
        loop("CHAR_ZIVUZ", "idle_2");
        removeCharFromCurrentScene("CHAR_VOVIR");
        if (getSession()) getSession()->applyCurrentSceneModeSPAlignment();
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH25_08@END")) removeCharFromCurrentScene("CHAR_VOVIR");
        if (isAllSaid()) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH25_Terrace> ch25Terrace{"TERRACE", {"CH25"}};
