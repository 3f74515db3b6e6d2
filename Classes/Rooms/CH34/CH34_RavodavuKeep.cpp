#include "Classes/Locations/House/LC_RavodavuKeep.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/game/BConfiguration.h"

// Genie isn't in her keep. When she has been blown back there, the book must be snatched while her hand is down.
class CH34_RavodavuKeep : public LC_RavodavuKeep {
    enum class eCUGenieGraspState { HandUp, Lowering, HandDown, Raising, Angry, Snatching, Snatched };
    using Grasp = eCUGenieGraspState;

    static constexpr Saved<Grasp> savedGrasp{"CU_STATE"};
    static constexpr Flag zivuzPlaced{"LOGIC_A_INITED"}, zivuzLeft{"LOGIC_A_ENDED"}, bothPlaced{"LOGIC_B_INITED"}, zivuzGone{"LOGIC_B_ENDED"};
    static constexpr const char *curtain = "REMOVE_GENIE", *closeupName = "cu_genie_grasp";

    Grasp graspState_{};
    bool bookTappedEarly_ = false, grabWindowOpen_ = false;

    void onLCLogicOpened() override {
        graspState_ = savedGrasp;
        sideScenesDependencies();
        updateCharIdleStates();
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("CS_SNEAKY_GENIE@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (after("HO_RAVODAVU_KEEP@TPL_3@COMPLETE")) disable("cr_ho_genetika");
        if (after("DLG_CH34_D07@END") && once(bothPlaced)) {
            placeHere("CHAR_ZIVUZ", "State2");
            placeHere("CHAR_GENIE");
        }
    }

    void updateCharIdleStates() {
        if (between("CS_SNEAKY_GENIE@END", "DLG_CH34_D04@END")) {
            setCharState("CHAR_ZIVUZ", "State1");
            loop("CHAR_ZIVUZ", between("DLG_CH34_D03@END", "HO_RAVODAVU_KEEP@TPL_3@COMPLETE") ? "idle_1" : "idle_2");
        } else if (between("DLG_CH34_D07@END", "OLD_BOOK_NEW@TAKEN")) {
            const bool hasBook = graspState_ != Grasp::Snatched;
            setCharState("CHAR_ZIVUZ", "State2");
            setCharState("CHAR_GENIE", hasBook ? "State1" : "State2");
            loop("CHAR_ZIVUZ", "idle_1");
            loop("CHAR_GENIE", {{before("DLG_CH34_D08@END"), "idle_1"}, {hasBook, "idle_2"}, {true, "idle_3"}});
        } else if (between("OLD_BOOK_NEW@TAKEN", "DLG_CH34_D09@END")) {
            removeCharFromCurrentScene("CHAR_GENIE");
            setCharState("CHAR_ZIVUZ", "State2");
            loop("CHAR_ZIVUZ", "idle_2");
        } else if (after("DLG_CH34_D09@END")) {
            removeCharFromCurrentScene("CHAR_ZIVUZ");
        }
    }

    void updateSceneDynamicState() override {
        if (zivuzPlaced && before("DLG_CH34_D03@END")) return runStoryDialog("DLG_CH34_D03");
        if (between("HO_RAVODAVU_KEEP@TPL_3@COMPLETE", "DLG_CH34_D04@END")) return runStoryDialog("DLG_CH34_D04");
        if (bothPlaced && before("DLG_CH34_D08@END")) return runStoryDialog("DLG_CH34_D08");
        if (between("OLD_BOOK_NEW@TAKEN", "DLG_CH34_D09@END")) return runStoryDialog("DLG_CH34_D09");
    }

    // Zivuz answers for Genie too.
    void onQVCharSATouched(Name, Name) override {
        chat({{between("DLG_CH34_D03@END", "HO_RAVODAVU_KEEP@TPL_3@COMPLETE"), "DLG_CH34_IDLE_ZIVUZ_02"},
              {after("DLG_CH34_D04@END") && !zivuzLeft, "DLG_CH34_IDLE_ZIVUZ_03"},
              {after("DLG_CH34_D08@END") && graspState_ != Grasp::Snatched, "DLG_CH34_IDLE_ZIVUZ_07"},
              {after("DLG_CH34_D09@END") && !zivuzGone, "DLG_CH34_IDLE_ZIVUZ_08"}});
    }

    void onIBItemAdded(Name item) override {
        LC_RavodavuKeep::onIBItemAdded(item);
        if (item != "OLD_BOOK_NEW") return;
        play("CHAR_GENIE", "action");
        runAfter(getSessionParam("delay_before_genie_hidden_curtain").getFloat(), [] { runCurtain(curtain, 0, 0.375f, 0.375f); });
    }

    // --- Genie's hand

    static Thing genie() { return cu("anim_clipper/anim_genie"); }

    void updateCUGenieGraspState(Grasp state) {
        static constexpr const char* tracks[]{"idle_1", "action_h_down", "idle_2", "action_h_up", "action_angry_1", "action_2"};
        graspState_ = state;
        setEnabled(cu("cr_book"), state < Grasp::Angry);
        if (!nodeOf(genie())) return;
        if (state < Grasp::HandUp || state >= Grasp::Snatched) return closeCU();
        play(genie(), tracks[static_cast<int>(state)], 0);
        if (state == Grasp::Raising) setHintLocked(true);
        if (state == Grasp::Angry) showIdleBBT("BB_34_04");
        if (state != Grasp::Snatching) return;
        savedGrasp.set(Grasp::Snatched);
        disable("cr_cu_genie_grasp");
        receive("OLD_BOOK_NEW");
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node != "anim_genie" || track != "action_h_down" || event != "take") return;
        grabWindowOpen_ = true;
        setHintLocked(false);
    }

    // The hand keeps moving: the end of each track begins the next.
    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_RavodavuKeep::onSpineAnimTrackComplete(node, track);
        if (node != "anim_genie") return;
        const auto hasEnded = [&](Grasp state, const char* itsTrack) { return graspState_ == state && track == itsTrack; };
        if (hasEnded(Grasp::HandUp, "idle_1")) return updateCUGenieGraspState(Grasp::Lowering);
        if (hasEnded(Grasp::Lowering, "action_h_down")) {
            grabWindowOpen_ = false;
            return updateCUGenieGraspState(Grasp::HandDown);
        }
        if (hasEnded(Grasp::HandDown, "idle_2")) return updateCUGenieGraspState(Grasp::Raising);
        if (hasEnded(Grasp::Raising, "action_h_up")) return updateCUGenieGraspState(bookTappedEarly_ ? Grasp::Angry : Grasp::HandUp);
        if (hasEnded(Grasp::Angry, "action_angry_1")) {
            bookTappedEarly_ = false;
            return updateCUGenieGraspState(Grasp::HandUp);
        }
        if (hasEnded(Grasp::Snatching, "action_2")) return updateCUGenieGraspState(Grasp::Snatched);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher != "cr_book" || bookTappedEarly_ || graspState_ >= Grasp::Angry) return;
        const bool isLowering = graspState_ == Grasp::Lowering;
        if (graspState_ == Grasp::HandDown || (isLowering && grabWindowOpen_)) return updateCUGenieGraspState(Grasp::Snatching);
        bookTappedEarly_ = isLowering;
        updateCUGenieGraspState(isLowering ? Grasp::Raising : Grasp::Angry);
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != closeupName) return;
        updateCUGenieGraspState(graspState_);
        setHintLocked(true);
    }

    void onCloseupBeforeClosed(Name closeup) override {
        if (closeup != closeupName) return;
        setHintLocked(false);
        if (graspState_ < Grasp::Snatching) return;
        graspState_ = Grasp::Snatched;
        const Vec2 place = getNodePos("c_genie_s1");
        setCharState("CHAR_GENIE", "State2");
        loop("CHAR_GENIE", "idle_3");
        if (Node* emptyHanded = nodeOf("c_genie_s2")) emptyHanded->setPosition(place);
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != closeupName) return;
        bookTappedEarly_ = grabWindowOpen_ = false;
        if (graspState_ == Grasp::Snatched) checkReceivedItems();
        else graspState_ = Grasp::HandUp;
    }

    // Automatic tests tap what the hints show, so they get one only while a tap would win.
    static void setHintLocked(bool locked) {
        if (!hud() || !sessions::configuration().getDebugValue("SHOW_QAA_CHESS_BOARDS", BValue::Null).getBool()) return;
        if (locked) hud()->addGuiElementUniqueLock(MGE_BTN_HINT, "CU_GENIE_GRASP");
        else hud()->delGuiElementUniqueLock(MGE_BTN_HINT, "CU_GENIE_GRASP");
    }

    // --- Dialogs, the curtain and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH34_D09") return;
        if (mark == "ON_PHONE") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_2");
        if (mark == "POSE_1") play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
    }

    void onDialogCompleted(Name dialog) override {
        LC_RavodavuKeep::onDialogCompleted(dialog);
        if (dialog == "DLG_CH34_D03") {
            play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
            openErrand("HO_RAVODAVU_KEEP", "cr_ho_genetika");
        }
        if (dialog == "DLG_CH34_D08") {
            play("CHAR_GENIE", "action_1").thenLoop("idle_2");
            enable("cr_cu_genie_grasp");
        }
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id != curtain) return;
        removeCharFromCurrentScene("CHAR_GENIE");
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if ((after("DLG_CH34_D04@END") && once(zivuzLeft)) || (after("DLG_CH34_D09@END") && once(zivuzGone))) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH34_RavodavuKeep> ch34RavodavuKeep{"RAVODAVU_KEEP", {"CH34"}};
