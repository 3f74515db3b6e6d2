// The Admiral knows the make of the case from the lighthouse. Radoz breaks its code, and finds binoculars inside.

#include "Classes/Locations/House/LC_GameRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_GameRoom : public LC_GameRoom {
    static constexpr Flag menPlaced{"CHARS_INIT"}, parlorShut{"PARLOR_LOCKED"}, caseOnTable{"INIT_AFTER_MG"}, caseAjar{"CASE_OPENED"},
        caseOpen{"CASE_OPENED_FULL"}, binocularsTaken{"BINOCULARS_TAKEN"};
    static constexpr const char* hints = "CH15_GAME_ROOM_BOX_CU";

    struct Latch {
        Flag removed, wasFirst;
        const char *catcher, *hint, *trackAsFirst, *trackAsSecond;
    };
    static constexpr Latch left{{"LEFT_LATCH_REMOVED"}, {"LEFT_FIRST"}, "cr_left_latch", "BOX_LEFT_LOCKER", "action_1_left", "action_2_left"},
        right{{"RIGHT_LATCH_REMOVED"}, {"RIGHT_FIRST"}, "cr_right_latch", "BOX_RIGHT_LOCKER", "action_2_right", "action_1_right"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_case_opening", [this] { updateCUCaseOpeningState(); });
        sideScenesDependencies();
        if (between("BB_15_10@END", "DLG_CH15_D06@END")) completeLatchHints();
        updateCharIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("MG_BURNT_PICTURE@END") && once(menPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_Q", "CHAR_ADMIRAL"});
        if (after("CS_UNEXPECTED_ARGUMENT@END") && once(parlorShut)) setWayBackOpen(false);
        if (after("MG_ENCRYPTED_CODE@END") && once(caseOnTable)) {
            disable("cr_mg_encrypted_code");
            enable("cr_cu_case_opening");
            placeHere("CHAR_ADMIRAL", "State2");
        }
    }

    void setWayBackOpen(bool open) {
        setEnabled("cr_prev_scene", open);
        setEnabled("cr_prev_scene_locked", !open);
    }

    void updateCharIdleStates() {
        loop("CHAR_Q", "idle_1");
        loop("CHAR_ZIVUZ", after("DLG_CH15_D04@END") ? "idle_2" : "idle_1");
        if (isHere("CHAR_ADMIRAL", "State2"))
            return loop("CHAR_ADMIRAL", {{before("DLG_CH15_D06@END"), "idle_0"},
                                         {before("BINOCULARS@USED"), "idle_1"},
                                         {before("DLG_CH15_D07@END"), "idle_2"},
                                         {true, "idle_0"}});
        loop("CHAR_ADMIRAL", {{before("CS_UNEXPECTED_ARGUMENT@END"), "idle_2"},
                              {before("DLG_CH15_D04@END"), "idle_1"},
                              {before("ELECTRONIC_CASE@USED"), "idle_3"},
                              {before("DLG_CH15_D05@END"), "idle_4"},
                              {true, "idle_5"}});
    }

    void updateSceneStaticState() {
        const bool stands = after("MG_ENCRYPTED_CODE@END");
        for (const char* node : {"case", "case_patch"}) setShown(node, stands);
        setShown("case_closed", stands && !caseAjar);
        setShown("case_ajar", stands && caseAjar && !caseOpen);
        setShown("case_opened", stands && caseOpen);
        setShown("binoculars", caseOpen && !binocularsTaken);
    }

    void updateSceneDynamicState() override {
        if (between("CS_UNEXPECTED_ARGUMENT@END", "DLG_CH15_D04@END")) return runStoryDialog("DLG_CH15_D04");
        if (between("ELECTRONIC_CASE@USED", "DLG_CH15_D05@END")) return runStoryDialog("DLG_CH15_D05");
        if (between("DLG_CH15_D05@END", "DLG_CH15_D05_2@END")) return runStoryDialog("DLG_CH15_D05_2");
        if (between("MG_ENCRYPTED_CODE@END", "BB_15_10@END")) return showStoryBBT("BB_15_10");
        if (caseOpen && before("BB_15_33@END")) return showStoryBBT("BB_15_33");
        if (between("BINOCULARS@TAKEN", "DLG_CH15_D06@END")) return runStoryDialog("DLG_CH15_D06");
        if (between("BINOCULARS@USED", "DLG_CH15_D07@END")) return runStoryDialog("DLG_CH15_D07");
        if (between("DLG_CH15_D07@END", "BB_15_11@END") && before("BB_15_12@END"))
            return showStoryBBT(after("CS_PROJ_RAVODAVU_NOTE@END") ? "BB_15_12" : "BB_15_11");
    }

    // --- Characters and items

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_Q") return showIdleBBT("BB_15_29");
        const std::string stage = firstOf({{before("DLG_CH15_D04@END"), "01"},
                                           {before("DLG_CH15_D05@END"), "02"},
                                           {before("MG_ENCRYPTED_CODE@END"), "03"},
                                           {before("DLG_CH15_D06@END"), "04"},
                                           {before("DLG_CH15_D07@END"), "05"},
                                           {true, "06"}});
        if (character == "CHAR_ADMIRAL") runIdleDialog("DLG_CH15_IDLE_ADMIRAL_" + stage);
        if (character == "CHAR_ZIVUZ") runIdleDialog("DLG_CH15_IDLE_ZIVUZ_" + stage);
    }

    void onInvItemConsumed(Name item) override {
        LC_GameRoom::onInvItemConsumed(item);
        if (item == "ELECTRONIC_CASE") {
            disable("cr_case_consumer");
            play("CHAR_ADMIRAL", "action_3").locked().thenLoop("idle_4").then([this] { continueStory(); });
        }
        if (item == "BINOCULARS") {
            disable("cr_binoculars_consumer");
            play("CHAR_ADMIRAL", "action_2").thenLoop("idle_2");
            updateSceneStaticState();
            continueStory();
        }
    }

    void onIBItemAdded(Name item) override {
        LC_GameRoom::onIBItemAdded(item);
        if (item == "BINOCULARS") continueStory();
    }

    // --- The case

    static Thing box() { return cu("anim_clipper/anim_case"); }

    void updateCUCaseOpeningState() {
        updateCUCaseOpeningVisualState();
        updateCUCaseOpeningCatchers();
    }

    void updateCUCaseOpeningVisualState() {
        loop(box(), {{binocularsTaken, "idle_5"},
                     {caseOpen, "idle_4"},
                     {caseAjar, "idle_1_right"},
                     {left.removed, "idle_1_left"},
                     {right.removed, "idle_2_right"},
                     {true, "idle_1"}});
    }

    void updateCUCaseOpeningCatchers() {
        for (const Latch* latch : {&left, &right}) setSwipeable(cu(latch->catcher), !latch->removed);
        setEnabled(cu("cr_cover"), !caseAjar);
        setSwipeable(cu("cr_case"), caseAjar && !caseOpen);
        setEnabled(cu("cr_binoculars"), caseOpen && !binocularsTaken);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (!nodeOf(box())) return;
        if (catcher == left.catcher) removeLatch(left, right);
        if (catcher == right.catcher) removeLatch(right, left);
        if (catcher == "cr_cover") showIdleBBT("BB_15_32");
        if (catcher == "cr_case") openCase();
        if (catcher == "cr_binoculars") takeBinoculars();
    }

    void workOnCase(Name track, std::function<void()> sequel) {
        updateCUCaseOpeningCatchers();
        play(box(), track).locked().hudLocked().then([this] { updateCUCaseOpeningVisualState(); }).then(std::move(sequel));
    }

    void removeLatch(const Latch& latch, const Latch& other) {
        latch.removed.set();
        (other.removed ? caseAjar : latch.wasFirst).set();
        workOnCase(other.wasFirst ? latch.trackAsSecond : latch.trackAsFirst, completeLatchHints);
    }

    static void completeLatchHints() {
        for (const Latch* latch : {&left, &right})
            if (latch->removed) completeHint(hints, latch->hint);
    }

    void openCase() {
        caseOpen.set();
        workOnCase("action_3", [this] {
            updateSceneStaticState();
            continueStory();
        });
    }

    void takeBinoculars() {
        binocularsTaken.set();
        receive("BINOCULARS");
        disable("cr_cu_case_opening");
        updateSceneStaticState();
        workOnCase("action_4", [this] { closeCU(0.5f); });
    }

    // --- Dialogs

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH15_D06") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_1");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH15_D04" && mark == "ZIVUZ_STATE_CHANGE") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH15_D04" && mark == "ADMIRAL_STATE_CHANGE") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH15_D07" && mark == "TAKE") play("CHAR_ADMIRAL", "action_3").thenLoop("idle_0");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH15_D04") {
            enable("cr_case_consumer");
            play("CHAR_ADMIRAL", "action_2").locked().thenLoop("idle_3");
        }
        if (dialog == "DLG_CH15_D05") {
            openErrand("MG_ENCRYPTED_CODE", "cr_mg_encrypted_code");
            play("CHAR_ADMIRAL", "action_4").locked().thenLoop("idle_5").then([this] { continueStory(); });
        }
        if (dialog == "DLG_CH15_D06") enable("cr_binoculars_consumer");
        if (dialog == "DLG_CH15_D07") {
            setWayBackOpen(true);
            continueStory();
        }
    }
};

const SceneLogic<CH15_GameRoom> ch15GameRoom{"GAME_ROOM", {"CH15"}};
