// Radoz and Zivuz search Diruzo's suite: a sample that tells who she is, and under the floor a box with what she came for.

#include "Classes/Locations/House/LC_GothicRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH39_GothicRoom : public LC_GothicRoom {
    enum class eCUFloorGapState { Covered = 0, Uncovered = 2, BoxTaken = 4 };
    using enum eCUFloorGapState;

    static constexpr Saved<eCUFloorGapState> floorGap{"CU_FLOOR_GAP_STATE"};
    static constexpr Flag zivuzPlaced{"INIT_A"};

    static bool areFilesRead() { return after("DLG_CH39_D06_A@END") || after("DLG_CH39_D06_B@END"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_floor_gap", [this] { updateCUFloorGapState(); });
        sideScenesDependencies();
        // The attention point that opens it isn't shown again after an interruption.
        if (after("DLG_CH39_D03@END") && floorGap != BoxTaken) enable("cr_cu_floor_gap");
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("DLG_CH38_D12@END") && once(zivuzPlaced)) {
            placeHere("CHAR_ZIVUZ");
            openErrand("HO_GOTHIC_SUITE", "cr_ho_gothic_suite");
        } else if (after("HO_GOTHIC_SUITE@TPL_4@COMPLETE") && isEnabled("cr_ho_gothic_suite")) {
            closeErrand("HO_GOTHIC_SUITE", "cr_ho_gothic_suite");
        } else if (after("MG_METAL_BOX_LOCK@END") && isEnabled("cr_mg_box")) {
            closeErrand("MG_METAL_BOX_LOCK", "cr_mg_box");
        }
    }

    void updateSceneStaticState() {
        setShown("plank", floorGap == Covered);
        setShown("metal_box", after("METAL_BOX@USED"));
        if (before("METAL_BOX@USED") || before("MG_METAL_BOX_LOCK@END")) return;
        hide("metal_box/metal_box_1");
        show("metal_box/metal_box_2");
    }

    void updateSceneDynamicState() override {
        if (between("DNA_SAMPLE@TAKEN", "DLG_CH39_D02@END")) return runStoryDialog("DLG_CH39_D02");
        if (between("DNA_SAMPLE@USED", "DLG_CH39_D03@END")) return runStoryDialog("DLG_CH39_D03");
        if (between("METAL_BOX@TAKEN", "DLG_CH39_D04@END")) return runStoryDialog("DLG_CH39_D04");
        if (between("RAVODAVU_FILES@TAKEN", "DLG_CH39_D05@END")) return runStoryDialog("DLG_CH39_D05");
        if (after("RAVODAVU_FILES@USED") && !areFilesRead()) return runStoryDialog(after("AGR@CHOICE") ? "DLG_CH39_D06_A" : "DLG_CH39_D06_B");
    }

    // --- Zivuz and items

    void updateCharIdleStates() {
        if (before("DLG_CH38_D12@END") || areFilesRead()) return;
        setCharState("CHAR_ZIVUZ", "State1");
        loop("CHAR_ZIVUZ", {{before("DNA_SAMPLE@TAKEN"), "idle_1"}, {before("DLG_CH39_D02@END"), "idle_2"}, {before("DNA_SAMPLE@USED"), "idle_3"},
                            {before("DLG_CH39_D03@END"), "idle_4_sample"}, {before("DLG_CH39_D05@END"), "idle_2"},
                            {before("RAVODAVU_FILES@USED"), "idle_3"}, {true, "idle_4_files"}});
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{before("DLG_CH39_D02@END"), "DLG_CH39_IDLE_ZIVUZ_01"}, {before("DLG_CH39_D03@END"), "DLG_CH39_IDLE_ZIVUZ_02"},
              {before("DLG_CH39_D04@END"), "DLG_CH39_IDLE_ZIVUZ_03"}, {before("METAL_BOX@USED"), "DLG_CH39_IDLE_ZIVUZ_04"},
              {before("DLG_CH39_D05@END"), "DLG_CH39_IDLE_ZIVUZ_05"}, {!areFilesRead(), "DLG_CH39_IDLE_ZIVUZ_06"}, {true, "DLG_CH39_IDLE_ZIVUZ_07"}});
    }

    void onIBItemAdded(Name item) override {
        LC_GothicRoom::onIBItemAdded(item);
        if (item == "DNA_SAMPLE") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (isOneOf(item, {"DNA_SAMPLE", "RAVODAVU_FILES", "METAL_BOX"})) continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "DNA_SAMPLE") handOver("cr_dna_consumer", "sample");
        if (item == "RAVODAVU_FILES") handOver("cr_files_consumer", "files");
        if (item != "METAL_BOX") return;
        disable("cr_box_consumer");
        openErrand("MG_METAL_BOX_LOCK", "cr_mg_box");
        act("metal_box", "show");
    }

    void handOver(Name consumer, Name what) {
        play("CHAR_ZIVUZ", "action_3_" + what).thenLoop("idle_4_" + what);
        disable(consumer);
        continueStory();
    }

    // --- The gap in the floor

    static Thing gap() { return cu("clipping/anim_gap"); }

    void onAttentionPointerEnded() override {
        LC_GothicRoom::onAttentionPointerEnded();
        if (floorGap != BoxTaken) enable("cr_cu_floor_gap");
    }

    void updateCUFloorGapState() {
        setEnabled(cu("cr_board"), floorGap == Covered);
        setEnabled(cu("cr_box"), floorGap == Uncovered && after("BB_39_02@END"));
        loop(gap(), {{floorGap == Covered, "idle_1"}, {floorGap == Uncovered, "idle_2"}, {true, "idle_3"}});
        if (floorGap == Uncovered && before("BB_39_02@END")) showStoryBBT("BB_39_02");
        if (floorGap == BoxTaken) closeCU();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_floor_gap" || !isOneOf(catcher, {"cr_board", "cr_box"})) return;
        const bool takesBox = catcher == "cr_box";
        floorGap.set(takesBox ? BoxTaken : Uncovered);
        disable(cu(catcher));
        if (takesBox) {
            receive("METAL_BOX");
            disable("cr_cu_floor_gap");
        }
        play(gap(), takesBox ? "action_2" : "action_1").locked().hudLocked().then([this] {
            updateCUFloorGapState();
            updateSceneStaticState();
        });
    }

    // --- Dialogs, texts and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (isOneOf(dialog, {"DLG_CH39_D06_A", "DLG_CH39_D06_B"}) && mark == "TO_RADOZ") play("CHAR_ZIVUZ", "action_4_files").thenLoop("idle_5_files");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH39_D02" || dialog == "DLG_CH39_D05") {
            play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
            enable(dialog == "DLG_CH39_D02" ? "cr_dna_consumer" : "cr_files_consumer");
        }
        if (dialog == "DLG_CH39_D04") enable("cr_box_consumer");
        if (dialog != "DLG_CH39_D03") return;
        play("CHAR_ZIVUZ", "action_4_sample").thenLoop("idle_2");
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_39_02") updateCUFloorGapState();
    }

    void onLeaveCurrentScene(Name) override {
        if (areFilesRead()) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH39_GothicRoom> ch39GothicRoom{"GOTHIC_ROOM", {"CH39"}};
