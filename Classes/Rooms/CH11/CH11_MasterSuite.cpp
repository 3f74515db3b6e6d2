// Zivuz is failing. Razore takes Q's sketch and goes after the flower; later Kat gives him what was made of it.

#include "Classes/Data/ValueFields.h"
#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_MasterSuite : public LC_MasterSuite {
    static constexpr Flag placedAtDawn{"LOGIC_A_INITED"}, placedForNews{"LOGIC_B_INITED"}, leftForFlower{"LOGIC_B5_SCENE_LEAVED"},
        razoreGone{"LOGIC_B5_INITED"}, placedForAntidote{"LOGIC_C_INITED"};
    static constexpr Flag razorePosedAtDawn{"MS_A1_RAZORE"}, razorePosedForNews{"MS_B1_RAZORE"}, zivuzAsleep{"MS_B5_ZIVUZ"};

    static bool isDawn() { return between("BB_11_02@END", "DLG_CH11_D03@END"); }
    static bool hasNews() { return between("DLG_CH11_D03@END", "DLG_CH11_D04@END"); }
    static bool awaitsSketch() { return between("DLG_CH11_D04@END", "DLG_CH11_D05@END"); }
    static bool awaitsFlower() { return between("DLG_CH11_D05@END", "BB_11_10@END"); }
    static bool awaitsAntidote() { return between("DLG_CH11_D11@END", "NECTAR_ANTIDOTE@USED"); }
    static bool isOver() { return after("BB_11_26@END"); }

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateCharsIdleStates();
        continueStory();
    }

    void sideScenesDependences() {
        if (after("BB_11_02@END") && once(placedAtDawn)) placeHere({"CHAR_ZIVUZ", "CHAR_RAZORE", "CHAR_KAT"});
        if (after("DLG_CH11_D03@END") && once(placedForNews)) placeHere({"CHAR_ZIVUZ", "CHAR_KAT", "CHAR_RAZORE"});
        if (after("DLG_CH11_D05@END") && leftForFlower && once(razoreGone)) {
            placeHere("CHAR_ZIVUZ");
            removeCharFromCurrentScene("CHAR_RAZORE");
        }
        if (after("BB_11_10@END") && once(placedForAntidote)) {
            placeHere({"CHAR_ZIVUZ", "CHAR_RAZORE"}, "State2");
            placeHere("CHAR_KAT");
        }
    }

    void updateCharsIdleStates() {
        if (isHere("CHAR_RAZORE", "State2") && ((isDawn() && once(razorePosedAtDawn)) || (hasNews() && once(razorePosedForNews)))) placeHere("CHAR_RAZORE");
        if (awaitsFlower() && leftForFlower && isHere("CHAR_ZIVUZ", "State1") && once(zivuzAsleep)) placeHere("CHAR_ZIVUZ", "State2");
        loop("CHAR_KAT", {{awaitsAntidote(), "idle_claim"}, {between("NECTAR_ANTIDOTE@USED", "CS_ZIVUZ_PASSED_AWAY@END"), "idle_2"}});
    }

    void updateSceneDynamicState() override {
        if (between("MIRACULUS_SKETCH@USED", "DLG_CH11_D05@START")) return runStoryDialog("DLG_CH11_D05");
        if (between("BB_11_10@END", "DLG_CH11_D11@START")) return runStoryDialog("DLG_CH11_D11");
        if (between("NECTAR_ANTIDOTE@USED", "CS_ZIVUZ_PASSED_AWAY@END")) return runCutscene("CS_ZIVUZ_PASSED_AWAY");
        if (between("CS_ZIVUZ_PASSED_AWAY@END", "DLG_CH11_D12@START")) return runStoryDialog("DLG_CH11_D12");
        if (between("DLG_CH11_D12@END", "BB_11_26@END")) return showStoryBBT("BB_11_26");
    }

    // --- Characters, taps and items

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT")
            return chat({{isDawn() || hasNews(), "DLG_CH11_IDLE_KAT_01"},
                         {awaitsSketch(), "DLG_CH11_IDLE_KAT_02"},
                         {awaitsFlower(), "DLG_CH11_IDLE_KAT_03"},
                         {awaitsAntidote(), "DLG_CH11_IDLE_KAT_05"},
                         {isOver(), "DLG_CH11_IDLE_KAT_06"}});
        if (character == "CHAR_RAZORE")
            return chat({{isDawn() || hasNews(), "DLG_CH11_IDLE_RAZORE_01"},
                         {awaitsSketch(), "DLG_CH11_IDLE_RAZORE_02"},
                         {awaitsFlower(), "DLG_CH11_IDLE_RAZORE_03"},
                         {awaitsAntidote(), "DLG_CH11_IDLE_RAZORE_11"},
                         {isOver(), "DLG_CH11_IDLE_RAZORE_12"}});
        if (character != "CHAR_ZIVUZ") return;
        if (hasNews()) return runStoryDialog("DLG_CH11_D04");
        chat({{isDawn() || isOver(), "DLG_CH11_IDLE_ZIVUZ_03"},
              {awaitsSketch(), "DLG_CH11_IDLE_ZIVUZ_01"},
              {awaitsFlower() && !leftForFlower, "DLG_CH11_IDLE_ZIVUZ_02"}});
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_zivuz_bbt") showIdleBBT("BB_11_21");
    }

    void onInvItemConsumed(Name item) override {
        if (item == "MIRACULUS_SKETCH") {
            razoreMoves("State4", "take", "RAZORE_TAKES_MIRACULUS_PAGE");
            disable("cr_sketch");
            continueStory();
        }
        if (item != "NECTAR_ANTIDOTE") return;
        disable("cr_antidote");
        play("CHAR_KAT", "take").thenLoop("idle_2");
        lockTouches();
        runAfter(numberOf(getSessionParam("run_cs_delay")), [this] {
            unlockTouches();
            continueStory();
        });
    }

    void razoreMoves(Name state, Name track, Name sound) {
        placeHere("CHAR_RAZORE", state);
        act("CHAR_RAZORE", track);
        playSound(sound);
    }

    // --- Dialogs, comics and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH11_IDLE_KAT_03" && leftForFlower && before("CS_ZIVUZ_PASSED_AWAY@END")) placeHere("CHAR_KAT");
        if (dialog == "DLG_CH11_D04") {
            enable("cr_sketch");
            razoreMoves("State3", "claim", "RAZORE_HAND_OUT");
        }
        if (dialog == "DLG_CH11_D11") {
            enable("cr_antidote");
            play("CHAR_KAT", "claim").thenLoop("idle_claim");
        }
        if (dialog == "DLG_CH11_D12") {
            disable("cr_zivuz_bbt");
            continueStory();
        }
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_MasterSuite::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_ZIVUZ_PASSED_AWAY") return;
        placeHere("CHAR_ZIVUZ", "State3");
        placeHere("CHAR_KAT", "State4");
        placeHere("CHAR_RAZORE");
    }

    void onCSEnded(Name cutscene) override {
        LC_MasterSuite::onCSEnded(cutscene);
        if (cutscene == "CS_ZIVUZ_PASSED_AWAY") continueStory();
    }

    void onBeforeTeleportToScene(std::string&, std::string&) override {
        if (!leavesAfter("BB_11_26")) return;
        report("CH11_MASTER_LEAVE");
        openChapter("CH12");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH11_D05@END") && once(leftForFlower)) enable("cr_zivuz_bbt");
    }
};

const SceneLogic<CH11_MasterSuite> ch11MasterSuite{"MASTER_SUITE", {"CH11"}};
