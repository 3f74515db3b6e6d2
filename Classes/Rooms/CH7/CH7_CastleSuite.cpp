// The Admiral has been struck down. Kat tends him, Radoz photographs the room and its window, and an earring turns up.

#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_CastleSuite : public LC_CastleSuite {
    enum class eWindowState { Closed, Opening, Open };

    static constexpr Flag admiralPlaced{"ADMIRAL_INITED"}, katPlaced{"CHARS_INITED_A2"}, nightPlaced{"CHARS_NIGHT_INITED"}, helperPlaced{"CHARS_INITED_C1"},
        admiralInBed{"CHARS_INITED_AFTER_CS"}, remarksOver{"CR_BBT_OFF"}, katAskedForIce{"DLG2_CHANGE_POSE"}, katShowedEarring{"DLG7_CHANGE_POSE"};
    static constexpr Flag windowOffered{"CU_ENABLED"}, windowOpened{"WINDOW_OPENED"}, clothSeen{"CAMERA_ENABLED"};

    static bool choseZod() { return after("CHOSE_ZOD@CHOICE"); }
    static bool isAdmiralLifted() { return after("CS_COMIC_A_ZOD@END") || after("CS_COMIC_B_FREDDIE@END"); }
    static bool isLiftingComic(Name cutscene) { return isOneOf(cutscene, {"CS_COMIC_A_ZOD", "CS_COMIC_B_FREDDIE"}); }

    void onLCLogicOpened() override {
        sideScenesDependencies();
        updateCharsIdleStates();
        if (windowOpened) loop("anim_window_1", "idle_2");
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("CASTLE_SUITE_DOOR_OPENED") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        if (after("CLOSEUP_ICE_OPEN") && once(katPlaced)) {
            if (before("ICE_BAG_WITH_ICE@TAKEN")) placeHere("CHAR_ADMIRAL", "State2");
            placeHere("CHAR_KAT");
        }
        if (after("ICE_BAG_WITH_ICE@TAKEN") && once(nightPlaced)) {
            sendAway("CHAR_ADMIRAL");
            placeHere("CHAR_KAT");
        }
        if (after("DLG_CH7_D04@END") && once(helperPlaced)) placeHere(choseZod() ? "CHAR_ZOD" : "CHAR_FREDDIE");
        if (after("CAMERA@CASTLE_ADMIRALS_ROOM@END") && once(windowOffered)) enable("cr_cu_castle_window");
        if (after("DLG_CH7_D01@END") && once(remarksOver)) disable("cr_bb_7_24", "cr_admiral_bbt");
    }

    void updateCharsIdleStates() {
        if (between("CLOSEUP_ICE_OPEN", "ICE_BAG_WITH_ICE@TAKEN")) {
            setSlotShown("CHAR_KAT", "ar215", false);
            return loop("CHAR_KAT", "idle");
        }
        if (between("ICE_BAG_WITH_ICE@TAKEN", "ICE_BAG_WITH_ICE@USED")) return loop("CHAR_KAT", after("DLG_CH7_D02@END") ? "idle_3" : "idle_0");
        if (after("ICE_BAG_WITH_ICE@USED") && !isAdmiralLifted()) {
            loop("CHAR_KAT", "idle_4");
            return choseZod() ? loop("CHAR_ZOD", "idle_2") : loop("CHAR_FREDDIE", "idle_1");
        }
        if (!isAdmiralLifted()) return;
        if (once(admiralInBed)) {
            placeHere("CHAR_ADMIRAL");
            placeHere("CHAR_KAT", "State2");
        }
        if (before("DLG_CH7_D07@END")) sendAway(after("CS_COMIC_B_FREDDIE@END") ? "CHAR_FREDDIE" : "CHAR_ZOD");
        loop("CHAR_KAT", between("DLG_CH7_D07@END", "EARRING@TAKEN") ? "idle_claim" : "idle");
    }

    void updateSceneDynamicState() override {
        // These two hold nothing up.
        if (between("CS_ADMIRAL_DOWN@END", "BB_7_08@END")) showStoryBBT("BB_7_08");
        else if (between("ICE_BAG_WITH_ICE@TAKEN", "DLG_CH7_D02@START")) runStoryDialog("DLG_CH7_D02");

        if (between("ICE_BAG_WITH_ICE@USED", "DLG_CH7_D03@START")) return runStoryDialog("DLG_CH7_D03");
        if (after("DLG_CH7_D04@END") && !isAdmiralLifted()) {
            if (after("DLG_CH7_D05_J@END")) return runCutscene("CS_COMIC_A_ZOD");
            if (after("DLG_CH7_D05_F@END")) return runCutscene("CS_COMIC_B_FREDDIE");
            return runStoryDialog(choseZod() ? "DLG_CH7_D05_J" : "DLG_CH7_D05_F");
        }
        if (isAdmiralLifted() && before("DLG_CH7_D06@END")) return runStoryDialog("DLG_CH7_D06");
        if (between("DLG_CH7_D06@END", "CAMERA@CASTLE_ADMIRALS_ROOM@END")) return runCameraWithTemplate("CASTLE_ADMIRALS_ROOM");
        if (clothSeen && before("CAMERA@CASTLE_WINDOW_CLOTH@END")) return runCameraWithTemplate("CASTLE_WINDOW_CLOTH");
        if (between("CAMERA@CASTLE_WINDOW_CLOTH@END", "DLG_CH7_D07@END")) return runStoryDialog("DLG_CH7_D07");
        if (between("EARRING@TAKEN", "CS_RADOZ_INVEST@END")) return runCutscene("CS_RADOZ_INVEST");
    }

    // --- Kat

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_KAT") return;
        if (between("DLG_CH7_D07@END", "EARRING@TAKEN")) return takeEarring();
        chat({{between("CLOSEUP_ICE_OPEN", "ICE_BAG_WITH_ICE@TAKEN"), "DLG_CH7_IDLE_KAT_04"},
              {between("DLG_CH7_D02@END", "ICE_BAG_WITH_ICE@USED"), "DLG_CH7_IDLE_KAT_03"},
              {between("DLG_CH7_D03@END", "DLG_CH7_D04@END"), "DLG_CH7_IDLE_KAT_02"},
              {between("DLG_CH7_D06@END", "CAMERA@CASTLE_WINDOW_CLOTH@END"), "DLG_CH7_IDLE_KAT_05"},
              {between("CS_RADOZ_INVEST@END", "DLG_CH7_D13@END"), "DLG_CH7_IDLE_KAT_06"}});
    }

    void katMoves(Name track, Name idle, Name sound) {
        play("CHAR_KAT", track).thenLoop(idle);
        playSound(sound);
    }

    void takeEarring() {
        if (isLastReceived("EARRING")) return;
        katMoves("take", "idle", "KAT_HAND_DOWN");
        for (const char* slot : {"Resault", "shadow_analysis", "Food_container", "shadow_samples"}) setSlotShown("CHAR_KAT", slot, false);
        receive("EARRING");
        checkReceivedItems();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "ICE_BAG_WITH_ICE") return;
        disable("cr_consumer_ice_bag");
        katMoves("action_2", "idle_4", "KAT_TAKES_ICEBAG");
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_CastleSuite::onIBItemAdded(item);
        if (item == "EARRING") continueStory();
    }

    // --- The window

    void switchCUWindowState(eWindowState state) {
        windowOpened.set(state != eWindowState::Closed);
        setEnabled(cu("cr_window"), state == eWindowState::Closed);
        setEnabled(cu("cr_piece_of_cloth"), state == eWindowState::Open);
        if (state == eWindowState::Closed) {
            for (const char* part : {"anim_clipper/anim_window", "anim_clipper/anim_cloth", "anim_clipper/anim_leaves"}) loop(cu(part), "idle_1");
            return;
        }
        stopSound("CU_CASTLE_WINDOW_SQUEAK");
        if (state == eWindowState::Open) return loop(cu("anim_clipper/anim_window"), "idle_2");
        playSound("CU_CASTLE_WINDOW_OPEN");
        play(cu("anim_clipper/anim_window"), "action_1").then([this] { switchCUWindowState(eWindowState::Open); });
        play("anim_window_1", "action_1").thenLoop("idle_2");
    }

    void onCloseupBeforeOpened(Name) override { switchCUWindowState(windowOpened ? eWindowState::Open : eWindowState::Closed); }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_castle_window") return;
        playSound("CU_CASTLE_CLOTH_MOVE");
        if (!windowOpened) playSound("CU_CASTLE_WINDOW_SQUEAK");
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_window") switchCUWindowState(eWindowState::Opening);
        if (catcher == "cr_piece_of_cloth") showIdleBBT("BB_7_13");
    }

    void onCloseupClosed(Name) override {
        stopSound("CU_CASTLE_CLOTH_MOVE");
        stopSound("CU_CASTLE_WINDOW_SQUEAK");
    }

    // --- The photos

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen != PGST_CAMERA || !getCU()) return;
        disable("cr_cu_castle_window");
        closeCU();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "CASTLE_ADMIRALS_ROOM") lockTouches(); // until the view has turned to the window, and BB_7_07 is read
        if (photo == "CASTLE_WINDOW_CLOTH") continueStory();
    }

    // --- Dialogs, texts and comics

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (mark != "CHANGE_POSE") return;
        if (dialog == "DLG_CH7_D02") {
            katAskedForIce.set();
            katMoves("action_1", "idle_3", "KAT_HAND_OUT");
        }
        if (dialog == "DLG_CH7_D07") {
            katShowedEarring.set();
            katMoves("claim", "idle_claim", "KAT_SHOWS_EARRING");
        }
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH7_D02") enable("cr_consumer_ice_bag");
        if (isOneOf(dialog, {"DLG_CH7_D05_J", "DLG_CH7_D05_F", "DLG_CH7_D06"})) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_7_08") {
            if (!remarksOver) enable("cr_bb_7_24", "cr_admiral_bbt");
            if (after("ICE_BAG_WITH_ICE@TAKEN")) continueStory(); // it was left unread until now, and Kat is waiting
        }
        if (text == "BB_7_13") {
            clothSeen.set();
            continueStory();
        }
        if (text != "BB_7_07") return;
        unlockTouches();
        windowOffered.set();
        enable("cr_cu_castle_window");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_CastleSuite::onCSFinishShowLastPage(cutscene);
        if (isLiftingComic(cutscene)) updateCharsIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_CastleSuite::onCSEnded(cutscene);
        if (isLiftingComic(cutscene)) continueStory();
    }
};

const SceneLogic<CH7_CastleSuite> ch7CastleSuite{"CASTLE_SUITE", {"CH7_DAY", "CH7_NIGHT"}};
