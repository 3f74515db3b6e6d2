// Razore sends Radoz to the parlor. Later Q gets his harmonica back and Diruzo has a question; then it is time to dress for dinner.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH2_PoolPatioDarkDay : public LC_PoolPatio {
    static constexpr Flag razorePlaced{"FIX_STATE_1"}, diruzoPlaced{"FIX_STATE_2"}, razoreGone{"RAZORE_GONE"};
    static constexpr const char* curtain = "AFTER_DLG_CH2_D1";

    static bool isEvening() { return after("DLG_CH2_D3@END") && after("DLG_CH2_D5@END"); }

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateCharIdleStates();
        if (after("DLG_CH2_D1@END") && !razoreGone) razoreLeaves();
        if (after("CS_LUKAS_MURDER@END")) show("blood_floor", "blood_corner");
        continueStory();
    }

    void sideScenesDependences() {
        if (after("CS_REVIEW_FILE@END") && once(razorePlaced)) placeHere({"CHAR_RAZORE", "CHAR_Q"}, "State1");
        if (after("HARMONICA@TAKEN") && once(diruzoPlaced)) {
            placeHere("CHAR_Q", "State2");
            placeHere("CHAR_DIRUZO");
            enable("cr_harmonica_consumer");
        }
    }

    void updateCharIdleStates() {
        if (between("CS_REVIEW_FILE@END", "DLG_CH2_D1@END")) {
            loop("CHAR_RAZORE", "idle");
            playSound("RAZORE_PHONE");
        }
        if (!diruzoPlaced) return loop("CHAR_Q", "idle_1");
        loop("CHAR_DIRUZO", "idle_1");
        loop("CHAR_Q", {{after("DLG_CH2_D3@END"), "idle_3"}, {after("DLG_CH2_D3@START"), "idle_2"}, {true, "idle_1"}});
        if (before("DLG_CH2_D3@END")) return;
        show("anim_board");
        loop("anim_board", "idle");
    }

    void updateSceneDynamicState() override {
        if (between("CS_REVIEW_FILE@END", "DLG_CH2_D1@END")) return runStoryDialog("DLG_CH2_D1");
        if (between("DLG_CH2_D1@END", "BB_2_14@END")) return showStoryBBT("BB_2_14");
        if (between("DLG_CH2_D2_01@END", "BB_2_15@END")) return showStoryBBT("BB_2_15");
        if (between("DLG_CH2_D2_00@END", "BB_2_16@END")) return showStoryBBT("BB_2_16");
        if (between("HARMONICA@USED", "DLG_CH2_D3@END")) {
            act("CHAR_Q", "dlg_start");
            runStoryDialog("DLG_CH2_D3");
            if (before("DLG_CH2_D5@END")) report("DLG_CH2_D3_PLAY_FIRST");
            return;
        }
        if (isEvening() && before("BB_2_19@END")) return showStoryBBT("BB_2_19");
    }

    void onStoryPointReached(Name point) override {
        if (point == "DLG_CH2_D2_00@END" || point == "DLG_CH2_D2_01@END") continueStory();
    }

    // --- Characters and items

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_Q") talkToQ();
        if (character == "CHAR_DIRUZO" && after("HARMONICA@TAKEN")) talkToDiruzo();
    }

    void talkToQ() {
        if (after("HARMONICA@TAKEN"))
            return chat({{before("HARMONICA@USED"), "DLG_CH2_IDLE_Q_01"}, {after("DLG_CH2_D3@END"), "DLG_CH2_IDLE_Q_02"}});
        if (after("CS_RAZORE_NEUTRAL@END")) {
            if (after("DLG_CH2_D2_00@END")) return runIdleDialog("DLG_CH2_IDLE_Q_01");
            act("CHAR_Q", "dlg_start");
            return runIdleDialog("DLG_CH2_D2_00");
        }
        if (after("DLG_CH2_D1@END")) after("DLG_CH2_D2_01@END") ? runIdleDialog("DLG_CH2_IDLE_Q_01") : runStoryDialog("DLG_CH2_D2_01");
    }

    void talkToDiruzo() {
        if (after("DLG_CH2_D5@END")) return runIdleDialog("DLG_CH2_IDLE_DIRUZO_01");
        act("CHAR_DIRUZO", "dlg_start");
        runIdleDialog("DLG_CH2_D5");
        if (before("DLG_CH2_D3@END")) report("DLG_CH2_D5_PLAY_FIRST");
    }

    // Only one who has finished turning to the player; for the other, the end of that turn does it.
    bool turnsAway(Name character) {
        const Node* avatar = nodeOf(character);
        if (!avatar || avatar->getNumberOfRunningActions() > 0) return false;
        act(character, "dlg_end");
        return true;
    }

    void onNodeActionTrackCompleted(Node* node, Name track) override {
        if (track != "dlg_start") return;
        const std::string& name = node->getName();
        if ((name == "c_q_s2" && after("DLG_CH2_D3@END")) || (name == "c_diruzo_s1" && after("DLG_CH2_D5@END"))) act(node, "dlg_end");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_PoolPatio::onSpineAnimTrackComplete(node, track);
        if (node == "c_razore_s1" && track == "idle") replaySound("RAZORE_PHONE");
    }

    void onSpineAnimTrackEnd(Name node, Name track) override {
        if (node == "c_razore_s1" && track == "idle") stopSound("RAZORE_PHONE");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "HARMONICA") return;
        disable("cr_harmonica_consumer");
        continueStory();
        playSound("Q_TAKES_HARMONICA");
    }

    // --- Dialogs

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH2_D2_01") act("CHAR_Q", "dlg_start");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH2_D1") runCurtain(curtain);
        // These two are played as idle dialogs, which report nothing.
        if (dialog == "DLG_CH2_D2_00" || dialog == "DLG_CH2_D5") report(dialog + "@END");
        if (dialog == "DLG_CH2_D2_00" || dialog == "DLG_CH2_D2_01") act("CHAR_Q", "dlg_end");
        if (dialog == "DLG_CH2_D3" && turnsAway("CHAR_Q")) playSound("Q_HARMONICA_TO_POOL");
        if (dialog == "DLG_CH2_D5") turnsAway("CHAR_DIRUZO");
        if ((dialog == "DLG_CH2_D3" || dialog == "DLG_CH2_D5") && isEvening()) continueStory();
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id != curtain) return;
        razoreLeaves();
        stopSound("RAZORE_PHONE");
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    static void razoreLeaves() {
        razoreGone.set();
        unlockScene("PARLOR");
        sendAway("CHAR_RAZORE");
    }

    // --- Leaving

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_PoolPatio::onBeforeTeleportToScene(scene, mode);
        if (!isEvening() || scene != "AQUA_ROOM") return;
        profile().applyMidChapterSwitchByName("TO_NIGHT");
        mode = "CH2_NIGHT";
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (isEvening() && nextScene == "AQUA_ROOM") showTitleCard("TT_CH2_02");
    }
};

const SceneLogic<CH2_PoolPatioDarkDay> ch2PoolPatioDarkDay{"POOL_PATIO", {"CH2_DARK_DAY"}};
