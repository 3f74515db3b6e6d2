#include "Classes/Locations/Island/LC_AbandonedHouse.h"
#include "Classes/Rooms/CH13/SearchParty.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"

// By the lantern's light the well is opened, and Freddie is in it. The chapter ends at the door.
class CH13_AbandonedHouse : public LC_AbandonedHouse {
    static constexpr Flag hookOffered{"ELECTRIC_LANTERN_ENABLED"}, wellOffered{"WELL_ENABLED"}, partyPlaced{"CHARS_INITED"},
        stainPhotographed{"CAMERA_BLOOD_STAIN_END"}, wellTextSeen{"BB_13_38_END"};
    // A step counts from its start.
    static constexpr Flag lanternHung{"APPEAR_FINISHED"}, pipeRemoved{"PIPE_REMOVED"}, wellOpened{"WELL_COMPLETED"};
    static constexpr const char* hints = "CH13_ABANDONED_HOUSE_FIRST_ENTER";

    static SearchParty party() { return SearchParty::chosen(); }
    static bool isLit() { return after("ELECTRIC_LANTERN_COMPLETED"); }
    static std::string stainPhoto() { return party().isZods() ? "BLOOD_STAIN_ZOD_RAZORE" : "BLOOD_STAIN_KAT_DIRUZO"; }

    void onLCLogicOpened() override {
        if (isLit()) liftDarkness();
        if (after("BB_13_06@START")) offerHook();
        if (after("BB_13_07@START")) offerWell();
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void offerHook() {
        if (once(hookOffered)) enable("cr_cu_electric_lantern", "cr_cu_electric_lantern_consumer");
    }

    void offerWell() {
        if (once(wellOffered)) enable("cr_cu_well");
    }

    void liftDarkness() {
        for (const auto& node : getContainer()->getContainerNode()->getChildren())
            if (node->getCustomID() == "LIGHT_OFF") hide(node.get());
    }

    void updateSceneStaticState() {
        const bool isFound = party().hasStarted("CS_FREDDIE_DEAD");
        setShown("well_patch", !pipeRemoved);
        setShown("pipe", pipeRemoved);
        setShown("lantern", after("LANTERN@USED") && !isLit());
        for (const char* node : {"moved_cap", "moved_cap_shadow"}) setShown(node, isFound);
        setShown("close_cap", !isFound);
        setShown("rope_to_under", after("ROPE@USED"));
        setEnabled("cr_rope_bbt", holds("ROPE"));
    }

    void updateCharIdleStates() {
        if (!party().hasStarted("CS_FREDDIE_DEAD")) return;
        const bool hasSpoken = party().hasEnded("DLG_CH13_D08"), needsRope = party().hasEnded("DLG_CH13_D09") && !party().hasEnded("DLG_CH13_D10");
        if (!hasSpoken && once(partyPlaced)) placeHere({party().leader, party().second});
        loop("CHAR_ZOD", needsRope ? "idle_2" : "idle_1");
        loop("CHAR_RAZORE", hasSpoken ? "idle_1" : "idle_2");
        loop("CHAR_KAT", !hasSpoken || needsRope ? "idle_2" : "idle_1");
        loop("CHAR_DIRUZO", hasSpoken && !party().hasEnded("DLG_CH13_D10") ? "idle_2" : "idle_1");
    }

    void runComic(const char* id) { runCutscene(party().its(id)); }

    void updateSceneDynamicState() override {
        if (between("MG_MAZE_PUZZLE@END", "BB_13_06@END")) return showStoryBBT("BB_13_06");
        if (isLit() && before("BB_13_07@END")) return showStoryBBT("BB_13_07");
        if (!wellOpened) return;
        if (!party().hasEnded("CS_FREDDIE_DEAD")) return runComic("CS_FREDDIE_DEAD");
        if (!party().hasEnded("DLG_CH13_D08")) return runStoryDialog(party().its("DLG_CH13_D08"));
        if (!stainPhotographed) return runCameraWithTemplate(stainPhoto());
        if (!party().hasEnded("DLG_CH13_D09")) return runStoryDialog(party().its("DLG_CH13_D09"));
        setEnabled("cr_well_bbt", before("ROPE@TAKEN"));
        if (after("ROPE@TAKEN") && !party().hasEnded("DLG_CH13_D10")) return runStoryDialog(party().its("DLG_CH13_D10"));
        if (before("ROPE@USED")) return;
        if (!party().hasEnded("CS_FREDDIE_OUT")) return runComic("CS_FREDDIE_OUT");
        if (before("BB_13_08@START")) return showStoryBBT("BB_13_08");
        if (before("CAMERA@WELL_AND_PIPE@END")) return runCameraWithTemplate("WELL_AND_PIPE");
        if (before("BB_13_20@END")) return showStoryBBT("BB_13_20");
    }

    // --- Characters and items

    void moves(const char* character, Name track, Name sound = {}) {
        play(character, track).thenLoop(track == "action_1" ? "idle_2" : "idle_1");
        if (!sound.empty()) playSound(sound);
    }

    void onQVCharSATouched(Name character, Name) override {
        const bool needsRope = party().hasEnded("DLG_CH13_D09") && before("ROPE@TAKEN");
        if (!needsRope && !(party().hasEnded("DLG_CH13_D10") && before("ROPE@USED"))) return;
        chat({{character == "CHAR_RAZORE", needsRope ? "DLG_CH13_IDLE_RAZORE_08" : "DLG_CH13_IDLE_RAZORE_09"},
              {character == "CHAR_ZOD", needsRope ? "DLG_CH13_IDLE_ZOD_09" : "DLG_CH13_IDLE_ZOD_10"},
              {character == "CHAR_DIRUZO", needsRope ? "DLG_CH13_IDLE_DIRUZO_08" : "DLG_CH13_IDLE_DIRUZO_09"},
              {character == "CHAR_KAT", needsRope ? "DLG_CH13_IDLE_KAT_09" : "DLG_CH13_IDLE_KAT_10"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item == "LANTERN") openCloseupFrom("cu_electric_lantern");
        updateSceneStaticState();
        if (item == "ROPE") continueStory();
    }

    // --- Close-ups

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_well") updateCUWell();
        if (closeup == "cu_electric_lantern") updateCUElectricLantern();
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_electric_lantern" && after("LANTERN@USED") && !lanternHung) runAppearLanternTrack();
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup != "cu_electric_lantern" || item != "LANTERN") return;
        updateSceneStaticState();
        runAppearLanternTrack();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_electric_lantern" && catcher == "cr_button") runButtonActionTrack();
        if (closeup != "cu_well") return;
        if (catcher == "cr_shake") shakeCover();
        if (catcher == "cr_cap") openCover();
        if (catcher != "cr_pipe") return;
        playSound("CU_WELL_PIPE_MOVE");
        pullPipe();
    }

    void onCloseupCatcherGestureCompleted(Name closeup, Name catcher, Name) override {
        if (closeup != "cu_well") return;
        if (catcher == "cr_pipe") pullPipe();
        if (catcher != "cr_cap") return;
        wellOpened.set();
        continueStory();
    }

    void onCloseupClosed(Name closeup) override {
        LC_AbandonedHouse::onCloseupClosed(closeup);
        if (closeup != "cu_electric_lantern") return;
        stopSound("CU_ELECTRIC_LANTERN_IDLE");
        if (!isLit()) return;
        liftDarkness();
        disable("cr_cu_electric_lantern", "cr_cu_electric_lantern_consumer");
        continueStory();
    }

    // --- The lantern

    static Thing lantern() { return cu("anim_clipper/anim_lantern"); }

    void updateCUElectricLantern() {
        if (!checkCUName("cu_electric_lantern")) return;
        if (before("LANTERN@USED")) {
            loop(lantern(), "idle_1");
            return enable(cu("cr_hook"), cu("cr_hook_consumer"));
        }
        if (!lanternHung) return;
        disable(cu("cr_hook"));
        for (const char* catcher : {"cr_button", "cr_shake", "cr_bbt"}) setEnabled(cu(catcher), !isLit());
        loop(lantern(), isLit() ? "idle_3" : "idle_2");
        if (!isLit()) return playSound("CU_ELECTRIC_LANTERN_IDLE");
        lockCUTouches();
        closeCU(1);
    }

    void runAppearLanternTrack() {
        completeHint(hints, "LANTERN_CU_HOUSE");
        lanternHung.set();
        playSound("CU_ELECTRIC_LANTERN_HANG_ON_HOOK");
        play(lantern(), "action_1").locked().then([this] {
            updateCUElectricLantern();
            updateSceneStaticState();
        });
    }

    void runButtonActionTrack() {
        completeHint(hints, "LANTERN_BUTTON_HOUSE");
        report("ELECTRIC_LANTERN_COMPLETED");
        disable("cr_cu_electric_lantern");
        playSound("CU_ELECTRIC_LANTERN_TURN_ON");
        play(lantern(), "action_2").locked().then([this] { updateCUElectricLantern(); });
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node != "anim_lantern" || track != "action_2" || event != "light_on") return;
        liftDarkness();
        updateSceneStaticState();
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "anim_lantern" && track == "idle_2") replaySound("CU_ELECTRIC_LANTERN_IDLE");
    }

    // --- The well

    void updateCUWell() {
        if (!checkCUName("cu_well") || wellOpened) return;
        setEnabled(cu("cr_bbt"), !wellTextSeen);
        if (!pipeRemoved)
            for (const char* node : {"handle_3", "handle_3_s", "cover", "cover_handle_3", "cover_handle_3_s", "back_p"}) show(cu(node));
        for (const char* node : {"clipping_pipe", "clipping_shadow", "pipe_s_up_1", "pipe_s_up_2", "pipe_s_up_3", "pipe_s_up_4"}) setShown(cu(node), !pipeRemoved);
        setEnabled(cu("cr_shake"), !pipeRemoved);
        setSwipeable(cu("cr_pipe"), !pipeRemoved);
        setEnabled(cu("cr_cap"), pipeRemoved);
    }

    void shakeCover() {
        disable(cu("cr_shake"));
        playSound("CU_WELL_LID_OPEN_FAILURE");
        act(cu("cover"), "shake").then([this] {
            showIdleBBT("BB_13_18");
            setEnabled(cu("cr_shake"), !pipeRemoved);
        });
    }

    void pullPipe() {
        pipeRemoved.set();
        updateSceneStaticState();
        act(cu("clipping_pipe"), "action").locked().then([this] { updateCUWell(); });
    }

    void openCover() {
        wellOpened.set();
        playSound("CU_WELL_LID_OPEN_SUCCESS");
        act(cu("cover"), "open").locked().then([this] {
            closeCU();
            // For a close-up that was closed before its track could ask for the comic.
            if (!party().hasStarted("CS_FREDDIE_DEAD")) continueStory();
        });
    }

    void onNodeCallStrAction(Node* node, Name text) override {
        if (node->getName() == "cover" && text == "start_cs") continueStory();
    }

    // --- Dialogs, texts, comics and photos

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH13_D10_A") moves("CHAR_ZOD", "action_2");
        if (dialog == "DLG_CH13_D08_B" || dialog == "DLG_CH13_D10_B") moves("CHAR_KAT", "action_2", "KAT_LOWER_HAND");
        if (dialog == "DLG_CH13_D09_B" || dialog == "DLG_CH13_D10_B") moves("CHAR_DIRUZO", "action_2", "DIRUZO_TURN_HEAD_CAMERA");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH13_D08_A" && mark == "CHANGE_POSE") moves("CHAR_RAZORE", "action_2", "RAZORE_LOWER_HAND");
    }

    void onDialogCompleted(Name dialog) override {
        continueStory();
        if (dialog == "DLG_CH13_D09_A") moves("CHAR_ZOD", "action_1", "ZOD_UP_HAND_TO_HEAD");
        if (dialog == "DLG_CH13_D08_B") moves("CHAR_DIRUZO", "action_1", "DIRUZO_TURN_HEAD_TO_KAT");
        if (dialog == "DLG_CH13_D09_B") {
            moves("CHAR_KAT", "action_1", "KAT_UP_HAND_TO_HEAD");
            moves("CHAR_DIRUZO", "action_1", "DIRUZO_TURN_HEAD_CAMERA");
        }
        if (dialog != party().its("DLG_CH13_D10")) return;
        enable("cr_rope_consumer", "cr_rope_bbt");
        moves(party().leader, "action_3", party().isZods() ? "ZOD_POINT_WELL" : "KAT_POINT_WELL");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_13_06") offerHook();
        if (text == "BB_13_07") offerWell();
        if (text == "BB_13_08") continueStory();
        if (text != "BB_13_38") return;
        wellTextSeen.set();
        updateCUWell();
    }

    void onCSStartShowFirstPage(Name cutscene) override {
        if (cutscene == party().its("CS_FREDDIE_DEAD")) closeCU();
        if (cutscene == party().its("CS_FREDDIE_OUT")) sendAway({party().leader, party().second});
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_AbandonedHouse::onCSFinishShowLastPage(cutscene);
        if (cutscene != party().its("CS_FREDDIE_DEAD")) return;
        disable("cr_cu_well");
        updateSceneStaticState();
        updateCharIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_AbandonedHouse::onCSEnded(cutscene);
        continueStory();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == stainPhoto()) stainPhotographed.set();
        continueStory();
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene != "RUINS" || !leavesAfter("BB_13_20")) return;
        mode = "CH14";
        enterChapter("CH14");
    }
};

const SceneLogic<CH13_AbandonedHouse> ch13AbandonedHouse{"ABANDONED_HOUSE", {"CH13"}};
