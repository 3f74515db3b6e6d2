// Diruzo is overpowered, tied up and questioned. Leaving her ends the chapter.

#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Rooms/CH38/Takedown.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH38_ClubRoom : public LC_ClubRoom {
    static constexpr Flag seatedAfterTakedown{"INIT_LOGIC_A"}, seatedForRope{"INIT_LOGIC_B"}, seatedForWaking{"INIT_LOGIC_C"},
        seatedForQuestions{"INIT_LOGIC_D"}, zivuzGone{"RUB_REMOVED"}, bothGone{"ADM_RUB_REMOVED"};

    static bool ended(Name dialog) { return takedown::afterDialog(dialog); }

    void onLCLogicOpened() override {
        sideSceneDependencies();
        updateCharIdleStates();
        continueStory();
    }

    void sideSceneDependencies() {
        const Names three{"CHAR_ADMIRAL", "CHAR_ZIVUZ", "CHAR_DIRUZO"};
        if (takedown::isOver() && once(seatedAfterTakedown)) {
            inventory().removeItem("STUN_GUN");
            placeHere(three);
            if (ended("D02")) placeHere(after("DLG_CH38_D02A@END") ? "CHAR_Q" : "CHAR_ZOD");
        } else if (after("BB_38_09@END") && once(seatedForRope)) {
            placeHere("CHAR_ADMIRAL", "State2");
            placeHere("CHAR_DIRUZO");
            if (takedown::withQ()) placeHere("CHAR_Q", "State2");
            else if (takedown::withZod()) placeHere("CHAR_ZOD");
        } else if (ended("D09") && once(seatedForWaking)) {
            placeHere("CHAR_ADMIRAL", "State3");
            placeHere({"CHAR_ZIVUZ", "CHAR_DIRUZO"}, "State2");
            removeCharFromCurrentScene(takedown::withQ() ? "CHAR_Q" : "CHAR_ZOD");
        } else if (after("DLG_CH38_D11@END") && once(seatedForQuestions)) {
            placeHere(three, "State3");
        }
    }

    void updateSceneDynamicState() override {
        if (seatedAfterTakedown) {
            const bool byZivuz = after("ZIVUZ_TAKE@CHOICE");
            if (byZivuz && between("DLG_CH38_D02A@END", "DLG_CH38_D04A_R@END")) return runStoryDialog("DLG_CH38_D04A_R");
            if (between("Q_TAKE@CHOICE", "DLG_CH38_D04A_Q@END")) return runStoryDialog("DLG_CH38_D04A_Q");
            if (byZivuz && between("DLG_CH38_D02B@END", "DLG_CH38_D04B_R@END")) return runStoryDialog("DLG_CH38_D04B_R");
            if (between("ZOD_TAKE@CHOICE", "DLG_CH38_D04B_J@END")) return runStoryDialog("DLG_CH38_D04B_J");
        }
        if (takedown::withQ() && between("BB_38_09@END", "DLG_CH38_D07A@END")) return runStoryDialog("DLG_CH38_D07A");
        if (takedown::withZod() && between("BB_38_09@END", "DLG_CH38_D07B@END")) return runStoryDialog("DLG_CH38_D07B");
        if (between("ROPE_NEW@USED", "DLG_CH38_D08@END")) return runStoryDialog("DLG_CH38_D08");
        if (ended("D09") && between("Q_GUN@CHOICE", "DLG_CH38_D10A@END")) return runStoryDialog("DLG_CH38_D10A");
        if (ended("D09") && between("ZOD_GUN@CHOICE", "DLG_CH38_D10B@END")) return runStoryDialog("DLG_CH38_D10B");
        if (between("DLG_CH38_D11@END", "DLG_CH38_D12@END")) return runStoryDialog("DLG_CH38_D12");
    }

    // --- Characters

    void updateCharIdleStates() {
        const bool awaitsRope = ended("D07") && before("ROPE_NEW@USED"), awaitsWaking = ended("D09") && !ended("D10");
        loop("CHAR_DIRUZO", ended("D09") ? "idle_1" : "idle");
        if (ended("D10") && before("DLG_CH38_D11@END")) return;
        loop("CHAR_ADMIRAL", awaitsRope || awaitsWaking ? "idle_2" : "idle_1");
        loop("CHAR_ZIVUZ", "idle_1");
        loop("CHAR_Q", "idle_1");
        loop("CHAR_ZOD", ended("D04") ? "idle_2" : "idle_1");
    }

    void onQVCharSATouched(Name character, Name) override {
        const bool ropeWanted = ended("D04") && before("BB_38_09@END"), ropeBrought = ended("D07") && before("DLG_CH38_D08@END"),
                   tied = after("DLG_CH38_D08@END") && !ended("D09"), awake = ended("D10") && before("DLG_CH38_D11@END"),
                   questioned = after("DLG_CH38_D12@END");
        if (character == "CHAR_ADMIRAL")
            chat({{ropeWanted, "DLG_CH38_IDLE_ADMIRAL_05"}, {ropeBrought, "DLG_CH38_IDLE_ADMIRAL_06"}, {tied, "DLG_CH38_IDLE_ADMIRAL_07"},
                  {awake, "DLG_CH38_IDLE_ADMIRAL_08"}, {questioned, "DLG_CH38_IDLE_ADMIRAL_10"}});
        if (character == "CHAR_ZIVUZ")
            chat({{ropeWanted, "DLG_CH38_IDLE_ZIVUZ_05"}, {awake, "DLG_CH38_IDLE_ZIVUZ_07"}, {questioned, "DLG_CH38_IDLE_ZIVUZ_09"}});
        if (character == "CHAR_DIRUZO") chat({{questioned, "DLG_CH38_IDLE_DIRUZO_01"}});
        if (character == "CHAR_Q") chat({{ropeWanted, "DLG_CH38_IDLE_Q_05"}, {ropeBrought || tied, "DLG_CH38_IDLE_Q_06"}});
        if (character == "CHAR_ZOD") chat({{ropeWanted, "DLG_CH38_IDLE_ZOD_05"}, {ropeBrought, "DLG_CH38_IDLE_ZOD_08"}, {tied, "DLG_CH38_IDLE_ZOD_09"}});
    }

    // --- Items, dialogs and leaving

    void onInvItemConsumed(Name item) override {
        if (item != "ROPE_NEW" || !nodeOf("cr_admiral_item")) return;
        disable("cr_admiral_item");
        play("CHAR_ADMIRAL", "action_2").thenLoop("idle_1");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH38_D12" && mark == "TO_RADOZ_A") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH38_D12" && mark == "TO_RADOZ_R") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (isOneOf(dialog, {"DLG_CH38_D04B_R", "DLG_CH38_D04B_J"}) && mark == "TO_RADOZ") play("CHAR_ZOD", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (!isOneOf(dialog, {"DLG_CH38_D07A", "DLG_CH38_D07B"})) return;
        enable("cr_admiral_item");
        play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_ClubRoom::onBeforeTeleportToScene(scene, mode);
        if (after("DLG_CH38_D12@END")) leaveForChapter("CH39", scene, mode);
    }

    void onLeaveCurrentScene(Name) override {
        if (ended("D04") && once(zivuzGone)) return removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (after("DLG_CH38_D12@END") || (ended("D10") && once(bothGone)))
            for (const char* character : {"CHAR_ADMIRAL", "CHAR_ZIVUZ"}) removeCharFromCurrentScene(character);
    }
};

const SceneLogic<CH38_ClubRoom> ch38ClubRoom{"CLUB_ROOM", {"CH38"}};
