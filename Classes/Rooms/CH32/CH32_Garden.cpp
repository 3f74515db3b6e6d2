#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

// Vovir has seen somebody make for the jungle. Then lightning strikes the lighthouse.
class CH32_Garden : public LC_Garden {
    static constexpr const char* vovirGone = "VOVIR_GONE";

    void onLCLogicOpened() override {
        if (between("BB_32_03@END", "DLG_CH32_D04@END") && !isHere("CHAR_VOVIR")) placeHere("CHAR_VOVIR");
        if (between("BB_32_03@END", "DLG_CH32_D06@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        if (after("DLG_CH32_D04@END")) removeCharFromCurrentScene("CHAR_VOVIR");
        if (isHere("CHAR_ZIVUZ")) setCharState("CHAR_ZIVUZ", after("DLG_CH32_D04@END") ? "State2" : "State1");
        loop("CHAR_VOVIR", "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("BB_32_03@END", "DLG_CH32_D04@END")) return runStoryDialog("DLG_CH32_D04");
        if (between("DLG_CH32_D04@END", "DLG_CH32_D05@END")) return runStoryDialog("DLG_CH32_D05");
        if (between("DLG_CH32_D05@END", "CS_UNEXPECTED_STRIKE@END")) return runCutscene("CS_UNEXPECTED_STRIKE");
        if (between("CS_UNEXPECTED_STRIKE@END", "DLG_CH32_D06@END")) return runStoryDialog("DLG_CH32_D06");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH32_D06@END")) runIdleDialog("DLG_CH32_IDLE_ZIVUZ_03");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH32_D04") runCurtain(vovirGone, 0.25f, 0.25f, 0.25f);
        if (dialog == "DLG_CH32_D05") continueStory();
        if (dialog != "DLG_CH32_D06") return;
        profile().setSceneMode("OVERLOOK", "CH32");
        unlockScene("FOREST");
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        LC_Garden::onSceneCurtainFadeInFinish(curtain);
        if (curtain != vovirGone) return;
        removeCharFromCurrentScene("CHAR_VOVIR");
        stopSound("VOVIR_UMBRELLA");
        setCharState("CHAR_ZIVUZ", "State2");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        LC_Garden::onSceneCurtainFadeOutFinish(curtain);
        if (curtain == vovirGone) continueStory();
    }

    void onCSEnded(Name cutscene) override {
        LC_Garden::onCSEnded(cutscene);
        continueStory();
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport && teleport->checkTeleportSceneID("FOREST")) showIdleBBT("BB_32_13");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH32_D06@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH32_Garden> ch32Garden{"GARDEN", {"CH32"}};
