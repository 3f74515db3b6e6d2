// Radoz finds the food samples, and then she and Kat take a closer look at Lucas in the freezer.

#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_Fridge : public LC_Fridge {
    static constexpr Flag katPlaced{"STATE_A_INITED"}, searchDone{"HO_FRIDGE_COMPLETE"}, freezerOpened{"DOOR_FREEZER_OPENED"},
        freezerClosed{"DOOR_FREEZER_CLOSED"}, handsOffered{"CU_LUKAS_INITED"}, examined{"LUKAS_CLOTHES_FINISHED"}, katGone{"KAT_CAME_OUT"};
    static constexpr const char *hints = "CH06_FRIDGE_LUKAS", *body = "cu_lukas_clothes";
    static constexpr Deed liftingLeft{"HAND_LEFT_TAP_STARTED", "HAND_LEFT_TAPPED", hints, {"LUKAS_LEFT_HAND"}},
        openingRight{"HAND_RIGHT_TAPPED", "LUKAS_RIGHT_HAND_HINT_FINISHED", hints, {"LUKAS_RIGHT_HAND"}},
        pullingNapkin{"NAPKIN_TAPPED", "NAPKIN_FLY", hints, {"LUKAS_NAPKIN"}};

    void onLCLogicOpened() override {
        setCUStateFunc(body, [this] { updateCULukasClothes(); });
        if (after("DLG_CH6_D02@END") && once(katPlaced)) placeHere("CHAR_KAT");
        if (after("HO_FRIDGE@TPL_1@COMPLETE") && once(searchDone)) {
            placeHere("CHAR_KAT", "State3");
            disable("cr_fridge_ho");
        }
        repair(openingRight, pullingNapkin, liftingLeft);
        updateCharsIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void updateCharsIdleStates() {
        if (between("DLG_CH6_D02@END", "HO_FRIDGE@TPL_1@COMPLETE")) poseKat("State1", "idle_1");
        else if (between("HO_FRIDGE@TPL_1@COMPLETE", "DLG_CH6_D04@START")) poseKat("State3", "idle_1");
        else if (between("DLG_CH6_D04@START", "CAMERA@FRIDGE_LUKAS_BODY@START")) poseKat("State3", "idle_2");
        else if (between("CAMERA@FRIDGE_LUKAS_BODY@START", "DLG_CH6_D06@END")) poseKat("State4", "idle_2");
        placeHere("CHAR_LUCAS", openingRight.started ? "State2" : "State1");
    }

    void poseKat(Name state, Name idle) {
        setCharState("CHAR_KAT", state);
        loop("CHAR_KAT", idle);
    }

    void updateSceneStaticState() {
        setShown("right_hand", openingRight.started);
        const bool photographed = after("CAMERA@FRIDGE_LUKAS_BODY@END");
        play("anim_door", firstOf({{freezerOpened && !photographed, "idle_2"}, {freezerClosed && photographed, "idle_1"}}));
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH6_D02@END", "DLG_CH6_D03@END")) return runStoryDialog("DLG_CH6_D03");
        if (between("FOOD_SAMPLES@TAKEN", "DLG_CH6_D04@END")) return runStoryDialog("DLG_CH6_D04");
        if (examined && before("DLG_CH6_D05@END")) return runStoryDialog("DLG_CH6_D05");
        if (between("DLG_CH6_D05@END", "CAMERA@FRIDGE_LUKAS_BODY@END")) return runCameraWithTemplate("FRIDGE_LUKAS_BODY");
        if (between("CAMERA@FRIDGE_LUKAS_BODY@END", "DLG_CH6_D06@END")) return runStoryDialog("DLG_CH6_D06");
    }

    // --- Characters, taps and items

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_KAT") return;
        chat({{after("DLG_CH6_D06@END"), "DLG_CH6_IDLE_KAT_09"},
              {after("DLG_CH6_D04@END"), "DLG_CH6_IDLE_KAT_04"},
              {after("DLG_CH6_D03@END"), "DLG_CH6_IDLE_KAT_03"}});
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_door_freezer" || !inventory().payForLocationInteraction()) return;
        disable(catcher);
        freezerOpened.set();
        enable("cr_cu_lukas_clothes");
        play("anim_door", "open");
        playSound("FREEZER_OPEN");
    }

    void onIBItemAdded(Name item) override {
        LC_Fridge::onIBItemAdded(item);
        if (item != "FOOD_SAMPLES") return;
        act("CHAR_KAT", "action_2");
        playSound("KAT_TURNS");
        continueStory();
    }

    // --- The body

    static Thing leftArm() { return cu("anim_clipper/background/anim_left_arm"); }
    static Thing rightArm() { return cu("anim_clipper/background/anim_right_arm"); }

    void updateCULukasClothes() {
        loop(leftArm(), liftingLeft.finished ? "idle_2" : "idle_1");
        loop(rightArm(), {{!openingRight.started, "idle_1"}, {pullingNapkin.finished, "idle_3"}, {true, "idle_2"}});
        layOutFindings();
    }

    void layOutFindings() {
        if (after("BB_6_03@END")) {
            disable(cu("cr_napkin"), cu("cr_knuckles_down"));
            enable(cu("cr_laid_napkin"));
        }
        if (after("BB_6_04@END")) {
            disable(cu("cr_hand_left"), cu("cr_knuckles"));
            enable(cu("cr_torn_jacket"));
        }
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != body) return;
        if (before("BB_6_04@END")) enableGestures(cu("cr_hand_left"));
        if (!openingRight.started) enableGestures(cu("cr_hand_right"));
        else if (before("BB_6_03@END")) enableGestures(cu("cr_napkin"));
        if (after("BB_6_27@END")) return offerHands();
        act(cu("clipper_actions_node"), "zoom_in").locked().then([this] { showStoryBBT("BB_6_27"); });
    }

    void offerHands() {
        if (!once(handsOffered)) return;
        setSwipeable(cu("cr_hand_left"), true);
        setSwipeable(cu("cr_hand_right"), true);
        enable(cu("cr_knuckles"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != body) return;
        if (catcher == "cr_hand_left") {
            setEnabled(cu("cr_knuckles_down"), !pullingNapkin.finished);
            examine(liftingLeft, leftArm(), "action_1", "CU_LUKAS_LEFT_HAND", "BB_6_04");
        }
        if (catcher == "cr_hand_right") {
            examine(openingRight, rightArm(), "action_1", "CU_LUKAS_RIGHT_HAND");
            updateSceneStaticState();
            updateCharsIdleStates();
            disable(cu("cr_hand_right"), cu("cr_knuckles"));
            setSwipeable(cu("cr_napkin"), true);
            setEnabled(cu("cr_knuckles_down"), liftingLeft.finished && !pullingNapkin.finished);
        }
        if (catcher == "cr_napkin") examine(pullingNapkin, rightArm(), "action_2", "CU_LUKAS_NAPKIN_OUT", "BB_6_03");
    }

    void examine(const Deed& deed, const Thing& arm, Name track, Name sound, const char* finding = nullptr) {
        begin(deed);
        playSound(sound);
        play(arm, track).locked().then([this, &deed, finding] {
            finish(deed);
            updateCULukasClothes();
            if (finding) showStoryBBT(finding);
        });
    }

    void finishExamination() {
        examined.set();
        disable("cr_cu_lukas_clothes");
        checkCUName(body) ? closeCU() : continueStory();
    }

    void onCloseupClosed(Name) override {
        if (examined) continueStory();
    }

    // The player may have shut the close-up while reading.
    void onBlackBarFinish(Name text) override {
        if (text == "BB_6_27" && checkCUName(body)) act(cu("clipper_actions_node"), "zoom_out").locked().then([this] { showIdleBBT("BB_6_28"); });
        if (text == "BB_6_28" && checkCUName(body)) offerHands();
        if (text == "BB_6_03" || text == "BB_6_04") after("BB_6_03@END") && after("BB_6_04@END") ? finishExamination() : layOutFindings();
    }

    // --- The photo, dialogs and leaving

    void onPhoneFinishOpen(ePhoneGuiScreenType, const BValue&) override {
        if (between("CAMERA@FRIDGE_LUKAS_BODY@START", "CAMERA@FRIDGE_LUKAS_BODY@END")) updateCharsIdleStates();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo != "FRIDGE_LUKAS_BODY") return;
        play("anim_door", "close");
        freezerClosed.set();
        continueStory();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH6_D03") openErrand("HO_FRIDGE", "cr_fridge_ho");
        if (dialog == "DLG_CH6_D04") enable("cr_door_freezer");
        if (dialog == "DLG_CH6_D05") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH6_D06@END") && once(katGone)) removeCharFromCurrentScene("CHAR_KAT");
    }
};

const SceneLogic<CH6_Fridge> ch6Fridge{"FRIDGE", {"CH6"}};
