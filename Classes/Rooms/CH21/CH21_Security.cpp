#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz brings the monitors back, and she and Zivuz watch the last that the cameras saw.
class CH21_Security : public LC_Security {
    static constexpr Flag comicTried{"TRIED_TO_OPEN_CS"};

    static bool isFirstTalkDue() { return between("DLG_CH21_D10@END", "DLG_CH21_D11@START"); }

    void onLCLogicOpened() override {
        if (isFirstTalkDue()) {
            openErrand("MG_SECURITY_SWITCHERS", "cr_mg_security");
            placeHere("CHAR_ZIVUZ");
        }
        if (after("MG_SECURITY_SWITCHERS@END")) disable("cr_mg_security");
        updateSceneStaticState();
        loop("CHAR_ZIVUZ", between("DLG_CH21_D11@END", "DLG_CH21_D12@END") ? "idle_2" : "idle_1");
        continueStory();
    }

    void updateSceneStaticState() {
        const bool isTripped = between("DLG_CH21_D10@END", "MG_SECURITY_SWITCHERS@END"), isPlaying = between("CS_LAST_VIEW@END", "DLG_CH21_D12@END");
        setShown("switchers_1", isTripped);
        setShown("switchers_2", !isTripped);
        setShown("screen_all", isPlaying);
        if (isPlaying) act("screen_all", "action");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Security::onAnimateSceneAppearanceEnded();
        if (between("MG_SECURITY_SWITCHERS@END", "CS_LAST_VIEW@START")) continueStory();
    }

    void updateSceneDynamicState() override {
        if (isFirstTalkDue()) return runStoryDialog("DLG_CH21_D11");
        if (between("CS_LAST_VIEW@END", "DLG_CH21_D12@END")) return runStoryDialog("DLG_CH21_D12");
        if (between("MG_SECURITY_SWITCHERS@END", "CS_LAST_VIEW@END")) return playRecording();
    }

    // One who can't pay for it sees the room first.
    void playRecording() {
        const bool hasBegun = after("CS_LAST_VIEW@START");
        if (hasBegun || isAnimatedSceneAppearanceEnded() || inventory().isEnoughEnergyForCutscene()) runCSPlayer("CS_LAST_VIEW", comicTried && !hasBegun);
        comicTried.set();
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") chat({{after("DLG_CH21_D12@END"), "DLG_CH21_IDLE_ZIVUZ_08"}, {after("DLG_CH21_D11@END"), "DLG_CH21_IDLE_ZIVUZ_07"}});
    }

    // --- Dialogs, the comic and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH21_D12" && mark == "ZIVUZ_C21_SECURITY") play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH21_D11") return;
        enable("cr_mg_security");
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Security::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_LAST_VIEW") return;
        continueStory();
        updateSceneStaticState();
    }

    void onCSEnded(Name cutscene) override {
        LC_Security::onCSEnded(cutscene);
        continueStory();
        updateSceneStaticState();
        playSound("SECURITY_NOISE");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH21_D12@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH21_Security> ch21Security{"SECURITY", {"CH21"}};
