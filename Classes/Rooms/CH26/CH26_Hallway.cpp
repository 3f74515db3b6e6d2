#include "Classes/Locations/House/LC_Hallway.h"
#include "Classes/Rooms/CH26/HavenParty.h"
#include "Classes/Sessions/Scripts/Room.h"

// The guests wait while Zivuz opens the creative hub with his palm. Later he misses his phone here.
class CH26_Hallway : public LC_Hallway {
    static constexpr const char* door = "anim_clip_right_door/anim_right_door_cp";

    static bool isPartyWaiting() { return between("DLG_CH26_D01@END", "CS_ITS_CHIMPANZEE@END"); }
    static bool isPhoneMissed() { return between("DLG_CH26_D12@END", "DLG_CH26_D13@END"); }

    void onLCLogicOpened() override {
        if (between("DLG_CH26_D02_1@END", "CH26_HALLWAY")) {
            openHub();
            removeCharFromCurrentScene("CHAR_ZIVUZ");
        }
        sideScenesDependencies();
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void sideScenesDependencies() {
        if (between("DLG_CH26_D01@END", "DLG_CH26_D02@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        if (isPartyWaiting() && !isHere("CHAR_ZOD"))
            for (const char* guest : havenParty) placeHere(guest);
        if (after("CS_ITS_CHIMPANZEE@END")) moveOnToKeep();
        if (isPhoneMissed() && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ", "State2");
        if (after("DLG_CH26_D14@END")) lockScene("RAVODAVU_KEEP");
    }

    void openHub() {
        unlockScene("CREATIVE_HUB");
        report("CH26_HALLWAY");
    }

    void moveOnToKeep() {
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        for (const char* guest : havenParty) removeCharFromCurrentScene(guest);
        lockScene("CREATIVE_HUB");
        unlockScene("RAVODAVU_KEEP");
    }

    void updateSceneStaticState() {
        if (after("CS_ITS_CHIMPANZEE@END")) hide("anim_clip_right_door");
        else if (after("DLG_CH26_D02@END")) loop(door, "idle_2");
    }

    void updateCharIdleStates() {
        if (isPartyWaiting()) {
            loop("CHAR_ZIVUZ", before("DLG_CH26_D02@END") ? "idle_1" : "idle_3");
            for (const char* guest : havenParty) loop(guest, "idle_1");
        } else if (isPhoneMissed()) {
            loop("CHAR_ZIVUZ", "idle_1");
        }
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH26_D01@END", "DLG_CH26_D02@END")) return runStoryDialog("DLG_CH26_D02");
        if (between("DLG_CH26_D02@END", "DLG_CH26_D02_1@END")) return runStoryDialog("DLG_CH26_D02_1");
        if (isPhoneMissed()) return runStoryDialog("DLG_CH26_D13");
    }

    // --- Zivuz and the guests

    void onQVCharSATouched(Name character, Name) override {
        if (!between("DLG_CH26_D02@END", "CS_ITS_CHIMPANZEE@END"))
            return chat({{character == "CHAR_ZIVUZ" && after("DLG_CH26_D13@END"), "DLG_CH26_IDLE_ZIVUZ_07"}});
        chat({{character == "CHAR_Q", "DLG_CH26_IDLE_Q_02"},
              {character == "CHAR_ZOD", "DLG_CH26_IDLE_ZOD_02"},
              {character == "CHAR_KAT", "DLG_CH26_IDLE_KAT_02"},
              {character == "CHAR_BIRD", "DLG_CH26_IDLE_BIRD_02"},
              {character == "CHAR_DIRUZO", "DLG_CH26_IDLE_DIRUZO_02"},
              {character == "CHAR_ADMIRAL", "DLG_CH26_IDLE_ADMIRAL_02"}});
    }

    void scanPalm() {
        play("CHAR_ZIVUZ", "action_3").locked().hudLocked().thenLoop("idle_3").then([this] { continueStory(); });
        act("wall_right3_cp", "scanner").then([this] { play(door, "action_1").then([this] { updateSceneStaticState(); }); });
    }

    // --- Dialogs, the curtain and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if ((dialog == "DLG_CH26_D02" && mark == "NEED") || (dialog == "DLG_CH26_D13" && mark == "NO_PHONE"))
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH26_D02") play("CHAR_ZIVUZ", "action_2").locked().hudLocked().then([this] { scanPalm(); });
        if (dialog != "DLG_CH26_D02_1") return;
        runCurtain("HIDE_ZIVUZ");
        updateCharIdleStates();
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        if (curtain != "HIDE_ZIVUZ") return LC_Hallway::onSceneCurtainFadeInFinish(curtain);
        lockTouches();
        removeCharFromCurrentScene("CHAR_ZIVUZ");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        if (curtain != "HIDE_ZIVUZ") return LC_Hallway::onSceneCurtainFadeOutFinish(curtain);
        unlockTouches();
        openHub();
    }

    void onCSEnded(Name cutscene) override {
        LC_Hallway::onCSEnded(cutscene);
        if (cutscene == "CS_ITS_CHIMPANZEE") moveOnToKeep();
    }

    void onLeaveCurrentScene(Name) override {
        if (between("DLG_CH26_D02_1@END", "DLG_CH26_D12@END") || after("DLG_CH26_D13@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH26_Hallway> ch26Hallway{"HALLWAY", {"CH26"}};
