#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

// Razore and Vovir quarrel. Radoz takes a side; the other walks out, and the one she has backed confides in her.
class CH18_Foyer : public LC_Foyer {
    static constexpr Flag loserGone{"CH18_FOYER_CHARS_MOVE_VOID"}, confided{"FINISH_DIALOG_DONE"};
    static constexpr const char* curtain = "AFTER_DLG_CH18_05";

    void onLCLogicOpened() override {
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() {
        if (between("CS_LOUD_FIGHT@END", "DLG_CH18_05@END")) return placeHere({"CHAR_RAZORE", "CHAR_VOVIR"});
        if (after("DLG_CH18_05@END") && once(loserGone))
            return removeCharFromCurrentScene(firstOf({{after("RAZORE_SIDE@CHOICE"), "CHAR_VOVIR"}, {after("VOVIR_SIDE@CHOICE"), "CHAR_RAZORE"}}));
        if (between("VOVIR_SIDE@CHOICE", "DLG_CH18_05_J@END")) return loop("CHAR_VOVIR", "idle_2");
        if (between("RAZORE_SIDE@CHOICE", "DLG_CH18_05_P@END")) return loop("CHAR_RAZORE", "idle_2");
    }

    void updateSceneDynamicState() override {
        if (between("CS_LOUD_FIGHT@END", "DLG_CH18_05@END")) return runStoryDialog("DLG_CH18_05");
        if (after("DLG_CH18_05@END") && !loserGone) return darken();
        if (!loserGone || confided) return;
        hide("fading");
        if (after("RAZORE_SIDE@CHOICE")) return runStoryDialog("DLG_CH18_05_P");
        if (after("VOVIR_SIDE@CHOICE")) return runStoryDialog("DLG_CH18_05_J");
    }

    void darken() {
        Node* fading = shown("fading");
        if (!fading) return;
        fading->setOpacity(0);
        act(fading, "dark_in");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (confided) chat({{character == "CHAR_VOVIR", "DLG_CH18_IDLE_VOVIR_01"}, {character == "CHAR_RAZORE", "DLG_CH18_IDLE_RAZORE_01"}});
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH18_05") return;
        if (mark == "CHANGE_POSE_RAZORE") play("CHAR_RAZORE", "action_1").locked().thenLoop("idle_2");
        if (mark == "CHANGE_POSE_VOVIR") play("CHAR_VOVIR", "action_1").locked().thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH18_05_P", "DLG_CH18_05_J"})) confided.set();
        if (dialog != "DLG_CH18_05") return;
        const auto seconds = [this](const char* parameter) { return getSessionParam(parameter).getFloat(); };
        runCurtain(curtain, seconds("curtain_fade_in_time"), seconds("curtain_show_time"), seconds("curtain_fade_out_time"));
        unlockScene("ABANDONED_HOUSE");
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == curtain) updateCharIdleStates();
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onLeaveCurrentScene(Name nextScene) override {
        LC_Foyer::onLeaveCurrentScene(nextScene);
        const std::string confidante = firstOf({{after("DLG_CH18_05_P@END"), "CHAR_RAZORE"}, {after("DLG_CH18_05_J@END"), "CHAR_VOVIR"}});
        if (!confidante.empty() && reportOnce("CH18_FOYER_LEAVE")) removeCharFromCurrentScene(confidante);
    }
};

const SceneLogic<CH18_Foyer> ch18Foyer{"FOYER", {"CH18"}};
