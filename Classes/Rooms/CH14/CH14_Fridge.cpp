#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Sessions/Scripts/Room.h"

// Kat and Radoz go through Freddie's pockets. They find a lighter, and a ring that the sapphire fits, in either order.
class CH14_Fridge : public LC_Fridge {
    static constexpr Flag katPlaced{"KAT_INITED"}, freddiePlaced{"FREDDIE_INITED"}, doorOpen{"FRIDGE_OPEN"}, reopening{"CU_OPENED_AUTOMATICALLY"},
        lighterFirst{"LIGHTER_FIRST"}, ringFirst{"RING_FIRST"};
    // A step counts from its start.
    static constexpr Flag leftPocketOpen{"LEFT_POCKET_OPEN"}, leftOpenedEarly{"LEFT_POCKET_OPEN_BEFORE_CHOICE"},
        leftOpenedLate{"LEFT_POCKET_OPEN_AFTER_CHOICE"}, rightPocketOpen{"RIGHT_POCKET_OPEN"}, ringOut{"RING_OUT_OF_POCKET"},
        sapphireSet{"SAPPHIRE_IN_RING"}, jacketMoved{"JACKET_MOVED"}, lighterTaken{"LIGHTER_TAKEN"};
    static constexpr const char *hints = "CH14_FRIDGE_CLUES", *clothes = "cu_pants_and_jacket";
    static constexpr Deed makingRing{"RING_TAKEN", "HINTCLUES_COMPLETED", hints, {"MAKE_SAPPHIRE_RING"}};

    static bool isKatDue() { return after("DLG_CH14_D08_2@END") || after("DLG_CH14_D09@END"); }
    static bool isFirstFindDiscussed() { return after("DLG_CH14_D13@END") || after("DLG_CH14_D11_1@END"); }
    static bool isSecondFindDiscussed() { return after("DLG_CH14_D11@END") || after("DLG_CH14_D13_1@END"); }

    void onLCLogicOpened() override {
        setCUStateFunc(clothes, [this] { updateCUPantsAndJacketState(); });
        if (isKatDue() && once(katPlaced)) placeHere("CHAR_KAT");
        freddiePlaced.set();
        updateCharIdleStates();
        updateSceneStaticState();
        restoreNonFinishStates();
        continueStory();
    }

    void updateCharIdleStates() {
        placeHere("CHAR_FREDDIE", rightPocketOpen ? "State2" : "State1");
        const bool looksAtLighter = between("BB_14_59@END", "DLG_CH14_D13@END") && before("DLG_CH14_D13_1@END");
        const bool looksAtRing = between("BB_14_20@END", "DLG_CH14_D11@END") && before("DLG_CH14_D11_1@END");
        loop("CHAR_KAT", looksAtLighter || looksAtRing ? "idle_1" : "idle_2");
    }

    void updateSceneStaticState() {
        setShown("freddie_patch", rightPocketOpen && !ringOut);
        loop("anim_door", doorOpen ? "idle_2" : "idle_1");
    }

    void restoreNonFinishStates() {
        if ((reopening && before("CH14_FRIDGE_CU_AUTO_OPENED")) || (sapphireSet && before("BB_14_20@END"))) openCloseupFrom(clothes);
        if (lighterTaken && before("BB_14_59@END")) showStoryBBT("BB_14_59");
        repair(makingRing);
    }

    void updateSceneDynamicState() override {
        if (isKatDue() && before("DLG_CH14_D10@END")) return runStoryDialog("DLG_CH14_D10");
        if (!lighterFirst && !ringFirst) return;
        if (between("LIGHTER@TAKEN", lighterFirst ? "DLG_CH14_D13@END" : "DLG_CH14_D13_1@END")) return discuss(lighterFirst ? "DLG_CH14_D13" : "DLG_CH14_D13_1");
        if (between("SAPPHIRE_RING@TAKEN", ringFirst ? "DLG_CH14_D11_1@END" : "DLG_CH14_D11@END")) return discuss(ringFirst ? "DLG_CH14_D11_1" : "DLG_CH14_D11");
        if (isFirstFindDiscussed() && !isSecondFindDiscussed()) enable("cr_cu_pants_and_jacket");
    }

    void discuss(Name dialog) {
        disable("cr_cu_pants_and_jacket");
        runStoryDialog(dialog);
    }

    // --- Kat, the door and items

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_KAT" || before("DLG_CH14_D10@END")) return;
        chat({{isSecondFindDiscussed(), "DLG_CH14_IDLE_KAT_10"}, {isFirstFindDiscussed(), "DLG_CH14_IDLE_KAT_09"}, {true, "DLG_CH14_IDLE_KAT_07"}});
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_fridge_door" || !inventory().payForLocationInteraction()) return;
        doorOpen.set();
        disable(catcher);
        enable("cr_cu_pants_and_jacket");
        playSound("FREEZER_OPEN");
        play("anim_door", "open").locked().then([this] { updateSceneStaticState(); });
    }

    void onInvItemConsumed(Name item) override {
        if (item == "LIGHTER") continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_Fridge::onIBItemAdded(item);
        if (item == "LIGHTER" || item == "SAPPHIRE_RING") continueStory();
    }

    // --- The clothes

    static Thing jacket() { return cu("anim_clipper/anim_zippo"); }

    void updateCUPantsAndJacketState() {
        updateCUCatchersState();
        loop(jacket(), {{after("LIGHTER@TAKEN"), "idle_4"}, {lighterTaken, "idle_3"}, {jacketMoved, "idle_2"}, {true, "idle_1"}});
        loop(cu("anim_pocket_1"), leftOpenedEarly || leftOpenedLate ? "idle_2" : "idle_1");
        loop(cu("anim_pocket_2"),
             {{after("SAPPHIRE_RING@TAKEN"), "idle_6"}, {sapphireSet, "idle_4"}, {ringOut, "idle_3"}, {rightPocketOpen, "idle_2"}, {true, "idle_1"}});
        setShown(cu("icon"), after("LEAVE_PIN@CHOICE"));
    }

    void updateCUCatchersState() {
        const bool ringInHand = ringOut && before("SAPPHIRE_RING@TAKEN"), busy = ringInHand || (lighterTaken && before("LIGHTER@TAKEN"));
        setEnabled(cu("cr_sapphire_consumer"), ringOut && !sapphireSet);
        setEnabled(cu("cr_ring"), after("BB_14_18@END") && !sapphireSet);
        setEnabled(cu("cr_lighter"), after("BB_14_17@START") && !lighterTaken && !ringInHand);
        setEnabled(cu("cr_background"), (lighterTaken && rightPocketOpen && !ringOut) || (makingRing.started && jacketMoved && !lighterTaken));
        setSwipeable(cu("cr_left_pocket"), !busy);
        setSwipeable(cu("cr_right_pocket"), !busy && !ringOut);
        setSwipeable(cu("cr_jacket"), !busy && !jacketMoved);
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != clothes) return;
        if (sapphireSet && before("BB_14_20@END")) return showStoryBBT("BB_14_20");
        reportOnce("CH14_FRIDGE_CU_FIRST_OPEN");
        if (!reopening) return;
        reopening.set(false);
        report("CH14_FRIDGE_CU_AUTO_OPENED");
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != clothes) return;
        if (catcher == "cr_left_pocket") openLeftPocket();
        if (catcher == "cr_right_pocket") rightPocketOpen ? getRingOutOfPocket() : openRightPocket();
        if (catcher == "cr_jacket") moveJacket();
        if (catcher == "cr_lighter") takeLighter();
        if (catcher == "cr_ring" && !sapphireSet) showIdleBBT("BB_14_19");
        if (catcher == "cr_background" && lighterFirst && !makingRing.started) showIdleBBT("BB_14_50");
        if (catcher == "cr_background" && ringFirst && !lighterTaken) showIdleBBT("BB_14_48");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "SAPPHIRE") putSapphireIntoRing();
    }

    // The whole close-up is redrawn at the end of a step, so no other may begin meanwhile.
    void runStep(const Flag& done, Name sound, const Thing& thing, Name track, std::function<void()> sequel = [] {}) {
        done.set();
        updateCUCatchersState();
        playSound(sound);
        play(thing, track).locked().then([this] { updateCUPantsAndJacketState(); }).then(std::move(sequel));
    }

    void openLeftPocket() {
        showIdleBBT("BB_14_47");
        if (leftPocketOpen) return;
        (lighterFirst || ringFirst ? leftOpenedLate : leftOpenedEarly).set();
        runStep(leftPocketOpen, "CU_FRIDGE_ZIPPER_EMPTY_OPEN", cu("anim_pocket_1"), "action_1");
    }

    void openRightPocket() {
        runStep(rightPocketOpen, "CU_FRIDGE_ZIPPER_RING_OPEN", cu("anim_pocket_2"), "action_1");
        showStoryBBT("BB_14_49");
        updateCharIdleStates();
        updateSceneStaticState();
    }

    void getRingOutOfPocket() {
        completeHint(hints, "TAKE_LOOK_JACKET");
        showStoryBBT("BB_14_18");
        runStep(ringOut, "CU_FRIDGE_RING_TAKE", cu("anim_pocket_2"), "action_2");
        updateSceneStaticState();
    }

    void putSapphireIntoRing() {
        begin(makingRing);
        runStep(sapphireSet, "CU_FRIDGE_RING_MAKE", cu("anim_pocket_2"), "action_3", [this] {
            showStoryBBT("BB_14_20");
            finish(makingRing);
        });
    }

    void moveJacket() {
        runStep(jacketMoved, "CU_FRIDGE_JACKET_MOVE", jacket(), "action_1");
        showStoryBBT("BB_14_17");
    }

    void takeLighter() {
        completeHint(hints, "TAKE_LOOK_PANTS");
        lockCUTouches(); // the text's end closes it
        runStep(lighterTaken, "CU_FRIDGE_LIGHTER_TAKE", jacket(), "action_2", [this] { showStoryBBT("BB_14_59"); });
    }

    // --- Dialogs and texts

    static bool isAboutFind(Name dialog) { return isOneOf(dialog, {"DLG_CH14_D11", "DLG_CH14_D13", "DLG_CH14_D11_1", "DLG_CH14_D13_1"}); }

    void onDialogStarts(Name dialog) override {
        if (!isAboutFind(dialog)) return;
        play("CHAR_KAT", "action_1").thenLoop("idle_2");
        playSound("KAT_TURN_HEAD");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH14_D10") enable("cr_fridge_door");
        if (dialog == "DLG_CH14_D13" || dialog == "DLG_CH14_D11_1") {
            reopening.set();
            openCloseupFrom(clothes);
        }
        if (isAboutFind(dialog)) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_14_59" && text != "BB_14_20") return updateCUCatchersState();
        const bool isLighter = text == "BB_14_59";
        receive(isLighter ? "LIGHTER" : "SAPPHIRE_RING");
        if (!lighterFirst && !ringFirst) (isLighter ? lighterFirst : ringFirst).set();
        updateCharIdleStates();
        isRoomCUOpen() ? closeCU() : checkReceivedItems();
    }
};

const SceneLogic<CH14_Fridge> ch14Fridge{"FRIDGE", {"CH14"}};
