// An eagle swoops at Radoz on her way to the cliffs. On her way back, Freddie is waiting.

#include "Classes/Locations/Island/LC_Courtyard.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH3_Courtyard : public LC_Courtyard {
    static constexpr Flag freddiePlaced{"START_STATE_INITED"}, hurryTextShown{"BB_3_06_END"};
    static constexpr const char* crow = "birds_crow/before";

    void onLCLogicOpened() override {
        if (after("DIAGNOSTIC_KIT@TAKEN") && once(freddiePlaced)) placeHere("CHAR_FREDDIE");
        updateSceneStaticState();
        loop("CHAR_FREDDIE", after("DLG_CH3_D2@END") ? "idle_2" : "idle_1");
        // Only this text opens the way on, and the scare that leads to it doesn't come twice.
        if (between("BIRD_SCARES", "BB_3_03@END")) pointOutCliffs();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("anim_bird", before("BIRD_SCARES"));
        if (before("BIRD_SCARES")) return setCollectibleGatherable("BIRDS", "CROW", false);
        show(crow);
        loop(crow, "idle_2");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Courtyard::onAnimateSceneAppearanceEnded();
        if (!reportOnce("BIRD_SCARES")) return;
        playSound("EAGLE_JUMPSCARE");
        play(crow, "action_1").thenLoop("idle_2").then([this] { setCollectibleGatherable("BIRDS", "CROW", true); });
        play("anim_bird", "action").locked().then([this] { onBirdAnimationEnd(); });
    }

    void onBirdAnimationEnd() {
        hide("anim_bird");
        pointOutCliffs();
    }

    void pointOutCliffs() {
        unlockScene("CLIFFSIDE");
        showStoryBBT("BB_3_03");
    }

    void updateSceneDynamicState() override {
        if (between("DIAGNOSTIC_KIT@TAKEN", "DLG_CH3_D2@END")) return runStoryDialog("DLG_CH3_D2", 1);
        if (between("DLG_CH3_D2@END", "VISIT_M_SUITE_WITH_DIAGN_KIT") && once(hurryTextShown)) return showIdleBBT("BB_3_06");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_FREDDIE" && after("DLG_CH3_D2@END")) runIdleDialog("DLG_CH3_IDLE_FREDDIE_02");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH3_D2") return;
        playSound("FREDDIE_CROSSING_HANDS");
        play("CHAR_FREDDIE", "action").thenLoop("idle_2");
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH3_D2@END")) dismiss("CHAR_FREDDIE", "State1");
    }
};

const SceneLogic<CH3_Courtyard> ch3Courtyard{"COURTYARD", {"CH3"}};
