// The guests wait at the locked house, and Kat's suitcase holds what opens it. Later the player comes back for a blanket and a screwdriver.

#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Rooms/Remarks.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Tutorials/TutorialsSystem.h"

class CH1_Terrace : public LC_Terrace {
    static constexpr Flag guestsPlaced{"IS_CHARS_INIT"}, welcomeSet{"CS_ZIVUZ_WELCOME_STUP"}, suitcaseOpen{"LOCK_MG_FINISH"}, katStands{"KAT_STANDS_UP"},
        wentInside{"EXIT_FROM_TERRACE"}, qPlaced{"SET_Q_STATE1"}, qGone{"MOVE_Q_TO_VOID"}, tableVisited{"VISITED_HO"}, tableSearched{"HO_FINISH"},
        animalSleeps{"CUTIE_SLEEP", true}, animalShooed{"MONKEY_SHOO"}, animalGone{"ANIMAL_IS_GONE"};
    static constexpr const char* hints = "CH01_TERRACE_BLANKET";
    static constexpr Deed katOpensDoor{"KAT_START_OPEN_DOOR", "KAT_FINISH_OPEN_DOOR"},
        takingBlanket{"BLANKET_TAKEN", "BLANKET_HINTS_COMPLETED", hints, {"OPEN_BLANKET_CU", "TAKE_BLANKET"}};

    static bool isSecondHintLessonDue() { return after("DLG_CH1_D6@END") && !isTutorialCompleted("SCENE_HINT_SECONDARY"); }
    static bool isSelfieUnderWay() { return between("CAMERA@TERRACE_SELFIE@START", "CAMERA@TERRACE_SELFIE@END"); }

    void onLCLogicOpened() override {
        if (before("BLANKET@TAKEN")) setCUStateFunc("cu_blanket", [this] { cuBlanketLogic(); });
        if (repair(katOpensDoor) && isHere("CHAR_KAT", "State4")) setCharState("CHAR_KAT", "State5");
        repair(takingBlanket);
        sideScenesDependences();
        updateSceneStaticState();
        updateCharsIdleStates();
        if (isSecondHintLessonDue()) {
            lockMainGui();
            lockDialogHistoryButton();
        }
        if (between("CS_LUKAS_GREETING@END", "DLG_CH1_D6@END")) runTutorial("SCENE_HINT_PRIMARY");
        // The game may have been closed before it had told what to do.
        if (between("CS_LUKAS_GREETING@END", "DLG_CH1_D4@END") && before("BB_1_03@END")) showStoryBBT("BB_1_03");
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Terrace::onAnimateSceneAppearanceEnded();
        if (!isSecondHintLessonDue()) return;
        unlockMainGui();
        unlockDialogHistoryButton();
        runTutorial("SCENE_HINT_SECONDARY");
    }

    void sideScenesDependences() {
        if (after("MG_KAT_SUITCASE@END") && once(suitcaseOpen)) disable("cr_suitcase_mg");
        if (after("CS_ZIVUZ_WELCOME@END") && once(wentInside)) dismiss("CHAR_KAT", "State5");
        if (after("TERRACE_HO@TPL_1@COMPLETE") && once(tableSearched)) closeErrand("TERRACE_HO", "cr_table_ho");
        if (after("PP_GRATE_CLOSEUP_GRATE_TAPPED") && once(qPlaced)) placeHere("CHAR_Q");
        if (after("GLOSSY_PIN@TAKEN") && once(qGone)) dismiss("CHAR_Q", "State1");
        if (once(guestsPlaced)) placeHere({"CHAR_FREDDIE", "CHAR_VOVIR", "CHAR_ZOD", "CHAR_DIRUZO", "CHAR_KAT"});
        if (once(welcomeSet)) addTransitionCS("FOYER", "CH1", "CS_ZIVUZ_WELCOME", OnTheWay::Optional);
    }

    void updateSceneStaticState() {
        for (const char* node : {"anim_little_cutie", "lemur_patch"}) setShown(node, !animalGone);
        for (const char* node : {"blanket", "blanket_patch"}) setShown(node, !animalGone || !takingBlanket.started);
        for (const char* node : {"radoz_bag", "kat_bag"}) setShown(node, !wentInside);
        setShown("closed_door", before("DLG_CH1_D5@END"));
        setShown("anim_door", wentInside);
        if (after("CS_LUKAS_GREETING@START")) hide("luggage");
        else if (after("CS_STORMHITS@START")) show("luggage");
    }

    void updateSceneDynamicState() override {
        if (!between("CS_STORMHITS@END", "SCREWDRIVER@TAKEN")) return;
        if (before("DLG_CH1_D3@END")) return runStoryDialog("DLG_CH1_D3");
        if (before("SELFIE_MADE")) return runCameraWithTemplate("TERRACE_SELFIE");
        if (after("TERRACE_SELFIE_COMPLETE") && isTutorialDue("JOURNAL_MANAGMENT")) return runTutorial("JOURNAL_MANAGMENT");
        if (before("CS_LUKAS_GREETING@END")) return runCutscene("CS_LUKAS_GREETING");
        if (between("MG_KAT_SUITCASE@END", "DLG_CH1_D5@END")) return runStoryDialog("DLG_CH1_D5");
        if (before("DLG_CH1_D5@END") || !isTutorialDue("BACK_TRANSITION")) return;
        enable("cr_tutorial_tapdrop");
        runTutorial("FORWARD_TRANSITION");
    }

    // --- Kat and Q

    void updateCharsIdleStates() {
        if (isHere("CHAR_KAT", "State1") && after("DLG_CH1_D3@END")) {
            play("CHAR_KAT", "idle");
        } else if (isHere("CHAR_KAT", "State1")) {
            playSound("DOORBELL");
            act("CHAR_KAT", "call");
        }
        if (katOpensDoor.finished && !wentInside) loop("CHAR_KAT", "idle_3");
        if (between("CS_LUKAS_GREETING@END", "DLG_CH1_D4@START")) {
            playSound("KAT_SUITCASE_LOCKED");
            loop("CHAR_KAT", "idle_1");
        }

        if (!isHere("CHAR_Q")) return;
        if (!tableVisited && after("DLG_CH1_D10@END")) return loop("CHAR_Q", "idle_2");
        loop("CHAR_Q", "idle_1");
        playSound("Q_SPRAYS");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "c_q_s1" && track == "idle_1") playSound("Q_SPRAYS");
        if (node != "c_kat_s3" || track != "idle_1" || katStands) return;
        stopSound("KAT_SUITCASE_LOCKED");
        playSound("KAT_SUITCASE_LOCKED");
    }

    void onQVCharSATouched(Name character, Name state) override {
        if (character == "CHAR_KAT") {
            if (state == "State3" && before("DLG_CH1_D4@END")) return runStoryDialog("DLG_CH1_D4");
            return runIdleDialog(after("MG_KAT_SUITCASE@END") ? "DLG_CH1_IDLE_KAT_04" : "DLG_CH1_IDLE_KAT_01");
        }
        if (character != "CHAR_Q") return;
        if (after("DLG_CH1_D10@END")) return runIdleDialog(after("SCREWDRIVER@TAKEN") ? "DLG_CH1_IDLE_Q_02" : "DLG_CH1_IDLE_Q_01");
        if (state != "State1") return;
        runStoryDialog("DLG_CH1_D10");
        placeHere("CHAR_Q", "State2");
        act("CHAR_Q", "action_1");
        stopSound("Q_SPRAYS");
        playSound("Q_STOPS_SPRAYING");
    }

    void onNodeCallStrAction(Node*, Name text) override {
        if (text != "action_2_ended") return;
        finish(katOpensDoor);
        updateSceneStaticState();
        setCharState("CHAR_KAT", "State5");
        loop("CHAR_KAT", "idle_3");
    }

    // --- The blanket, on which an animal sleeps

    bool needToPayForCloseupFirstEnter(Name closeup) override { return closeup != "cu_blanket" || after("DLG_CH1_D6@END"); }

    void cuBlanketLogic() {
        setShown(cu("anim_cutie"), animalSleeps || !animalGone);
        setEnabled(cu("cr_animal"), animalSleeps);
        setEnabled(cu("cr_before_ch1_dlg6"), before("DLG_CH1_D6@END"));
        if (after("DLG_CH1_D6@END")) enable(cu("cr_blanket"));
        show(cu("blanket"));
        if (animalSleeps) loop(cu("anim_cutie"), "idle_1");
        else if (!animalGone) shooAnimal();
    }

    void shooAnimal() {
        animalShooed.set();
        playSound("CU_BLANKET_LEMUR_RUN");
        play(cu("anim_cutie"), "wake_up").locked().then([this] {
            animalGone.set();
            completeHint(hints, "SHOO_MONKEY");
            cuBlanketLogic();
            updateSceneStaticState();
        });
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_blanket") return;
        if (catcher == "cr_before_ch1_dlg6") showIdleBBT("BB_1_29R");
        if (catcher == "cr_blanket") animalGone ? takeBlanket() : showIdleBBT("BB_1_34");
        if (catcher != "cr_animal") return;
        animalSleeps.set(false);
        cuBlanketLogic();
    }

    void takeBlanket() {
        receive("BLANKET");
        disable("cr_cu_blanket", cu("cr_blanket"));
        begin(takingBlanket);
        playSound("CU_BLANKET_TAKE");
        updateSceneStaticState();
        act(cu("blanket"), "blanket_anim").locked().then([this] {
            finish(takingBlanket);
            closeCU();
        });
    }

    // --- Dialogs

    void onDialogSpeechMarkTriggered(Name, Name mark) override {
        if (mark == "KAT_RINGED_THE_DOOR") enable("cr_telescope");
        if (mark != "CHANGE_STATE") return;
        katStands.set();
        act("CHAR_KAT", "action_1");
        stopSound("KAT_SUITCASE_LOCKED");
        playSound("KAT_STANDS_UP");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH1_D3") {
            continueStory();
        } else if (dialog == "DLG_CH1_D4") {
            setCharState("CHAR_KAT", "State4");
            openErrand("MG_KAT_SUITCASE", "cr_suitcase_mg");
        } else if (dialog == "DLG_CH1_D5") {
            act("CHAR_KAT", "action_2");
            playSound("KAT_UNLOCK_DOOR");
            begin(katOpensDoor);
            unlockScene("FOYER");
            updateSceneStaticState();
            continueStory();
        } else if (dialog == "DLG_CH1_D10") {
            placeHere("CHAR_Q", "State3");
            act("CHAR_Q", "action_2");
            playSound("Q_SHOWS_TO_HOS");
            openErrand("TERRACE_HO", "cr_table_ho");
        }
    }

    // --- The selfie

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) override {
        if (screen != PGST_CAMERA || params.at("template").getString() != "TERRACE_SELFIE") return;
        report("PHONE_BTN_UNLOCK");
        if (isSelfieUnderWay()) runTutorial("TERRACE_SELFIE");
    }

    void onAllCameraPhotosStartFly() override {
        if (isSelfieUnderWay()) lockMainGui();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo != "TERRACE_SELFIE") return;
        unlockMainGui();
        report("TERRACE_SELFIE_COMPLETE");
        report("SELFIE_MADE");
        runTutorial("JOURNAL_MANAGMENT");
        if (TutorialsSystem::getInstance().getRunningTutorialID().empty()) continueStory();
    }

    void onPhoneFinishClose() override {
        LC_Terrace::onPhoneFinishClose();
        if (isTutorialCompleted("JOURNAL_MANAGMENT") && before("CS_LUKAS_GREETING@END")) continueStory();
    }

    // --- Comics and leaving

    void onCSStartShowFirstPage(Name) override { updateSceneStaticState(); }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Terrace::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_LUKAS_GREETING") return;
        sendAway({"CHAR_FREDDIE", "CHAR_VOVIR", "CHAR_ZOD", "CHAR_DIRUZO"});
        setCharState("CHAR_KAT", "State3");
        runTutorial("SCENE_HINT_PRIMARY");
        enable("cr_cu_blanket");
        updateSceneStaticState();
        showStoryBBT("BB_1_03");
        updateCharsIdleStates();
    }

    void onCutSceneNotPaid(Name cutscene) override {
        LC_Terrace::onCutSceneNotPaid(cutscene);
        if (cutscene == "CS_STORMHITS") openScene("SEAPLANE");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (!teleport || !teleport->checkCatcherName("cr_to_foyer")) return;
        playDoorAnimation("closed_door");
        if (after("CS_LUKAS_GREETING@END") && isWritten("BB_1_DOOR")) showIdleBBT("BB_1_DOOR");
    }

    bool isTeleportToSceneAllowed(Name scene, Name) override {
        if (scene != "FOYER" || !between("DLG_CH1_D5@END", "CS_ZIVUZ_WELCOME@START")) return true;
        return inventory().payForCutSceneBeforeLeavingScene("CS_ZIVUZ_WELCOME");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (nextScene == "TERRACE_HO" && once(tableVisited)) setCharState("CHAR_Q", "State1");
        if (nextScene == "FOYER") dismiss("CHAR_KAT", "State5");
    }
};

const SceneLogic<CH1_Terrace> ch1Terrace{"TERRACE", {"CH1"}};
