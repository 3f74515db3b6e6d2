// Lucas lies in the freezer. Radoz comes for his key card, and later for his watch.

#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Sessions/Scripts/Room.h"

// One closeup of the body serves two errands, first the key card and then the watch. wantsCard and
// wantsWatch decide which taps count, and outside both periods the body does not react. The
// freezer door has its own flag and is shut in a different way after each errand.
class CH4_Fridge : public LC_Fridge {
    static constexpr Flag lucasPlaced{"LUKAS_SHOWED"}, birdPlaced{"MRS_BIRD_SHOWED"}, cardOffered{"CARD_CASE_UNLOCKED"}, watchOffered{"WATCHES_CASE_UNLOCKED"},
        freezerOpen{"FREEZER_OPENED"}, freezerShutsNext{"CLOSE_FREEZER_DOOR_AFTER_WATCH_TAKEN"}, collarOpen{"COLLAR_OPENED"};

    static bool wantsCard() { return between("NEED_KEY_CARD@CHOICE", "KEY_CARD@TAKEN"); }
    static bool wantsWatch() { return between("DLG_CH4_D10@END", "LUKAS_WATCH@TAKEN"); }

    void onLCLogicOpened() override {
        if (before("DLG_CH4_D5@END")) return;
        setCUStateFunc("cu_inspect_lukas", [this] { updateCUInspectLukasState(); });
        // Each errand needs its own flag, because onIBItemAdded disables the catcher again after
        // either item.
        if (wantsCard() && once(cardOffered)) enable("cr_cu_inspect_lukas");
        if (wantsWatch() && once(watchOffered)) enable("cr_cu_inspect_lukas");
        restoreUnfinishedStates();
        loop("CHAR_BIRD", "idle_1");
        loop("anim_door", freezerOpen ? "idle_2" : "idle_1");
        updateSceneDynamicState();
    }

    void restoreUnfinishedStates() {
        if (once(lucasPlaced)) placeHere("CHAR_LUCAS");
        if (wantsCard() && once(birdPlaced)) placeHere("CHAR_BIRD");
        // A taken card implies an open collar, so the flag is brought into line even if it was
        // never set.
        if (after("KEY_CARD@TAKEN")) collarOpen.set();
        // Covers a return to the room after the comic ended without its last page handler running
        // here.
        if (after("CS_FRIDGE_REVEAL@END")) dismiss("CHAR_BIRD", "State1");
    }

    void updateSceneDynamicState() override {
        // The text comes before the comic, so with the card already taken the comic still waits
        // for BB_4_16 to end.
        if (collarOpen && before("BB_4_16@END")) return showStoryBBT("BB_4_16");
        if (between("KEY_CARD@TAKEN", "CS_FRIDGE_REVEAL@END")) return runCutscene("CS_FRIDGE_REVEAL");
        if (between("LUKAS_WATCH@TAKEN", "BB_4_23@END")) return showStoryBBT("BB_4_23");
    }

    // --- The freezer

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_cu_inspect_lukas") return;
        // The first tap pays for and opens the freezer; the next one opens the closeup.
        if (freezerOpen) return void(openCloseupFrom("cu_inspect_lukas"));
        if (!inventory().payForLocationInteraction()) return;
        freezerOpen.set();
        play("anim_door", "open").then([this] { play("anim_door", "idle_2"); });
        playSound("FREEZER_OPEN");
    }

    void shutFreezer() {
        // Clearing the flag means the next tap has to open, and pay for, the door again.
        freezerOpen.set(false);
        play("anim_door", "close").then([this] { play("anim_door", "idle_1"); });
        playSound("FREEZER_CLOSE");
    }

    void onIBItemAdded(Name item) override {
        LC_Fridge::onIBItemAdded(item);
        if (!isOneOf(item, {"KEY_CARD", "LUKAS_WATCH"})) return;
        continueStory();
        disable("cr_cu_inspect_lukas");
    }

    // --- The body

    static Thing lucas() { return cu("anim_clipper/anim_lukas"); }

    void updateCUInspectLukasState() {
        enable(cu("cr_bbt"), cu("cr_bbt_hand"), cu("cr_watch"));
        setSwipeable(cu("cr_collar"), !collarOpen);
        // The card can be tapped only between opening the collar and taking the card.
        setEnabled(cu("cr_card"), collarOpen && before("KEY_CARD@TAKEN"));
        // The order matters, as the last entry is always true: collar closed gives idle_1, card
        // still there idle_2, card taken idle_3.
        loop(lucas(), {{!collarOpen, "idle_1"}, {before("KEY_CARD@TAKEN"), "idle_2"}, {true, "idle_3"}});
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_inspect_lukas") return;
        if (wantsCard()) {
            if (catcher == "cr_bbt_hand") remarkOnHand("FIRST_SHOW_BB_4_52");
            if (catcher == "cr_bbt" && !collarOpen) showIdleBBT("BB_4_14");
            if (catcher == "cr_watch" && before("BB_4_15@END")) showStoryBBT("BB_4_15");
            if (catcher == "cr_collar") runJacketOffAnim();
            if (catcher == "cr_card") take("KEY_CARD", "CU_LUKAS_BODY_CARD_OUT", "action_2");
        } else if (wantsWatch()) {
            if (catcher == "cr_bbt_hand") remarkOnHand("SECOND_SHOW_BB_4_52");
            if (catcher == "cr_bbt") showIdleBBT("BB_4_22");
            if (catcher == "cr_watch") runTakeWatchAnim();
        }
    }

    // Each errand passes its own point, so the remark can be made once per errand.
    void remarkOnHand(Name point) {
        if (reportOnce(point)) showStoryBBT("BB_4_52");
    }

    void runJacketOffAnim() {
        // Set before the animation, so leaving midway still finds the collar open. The card
        // catcher is refreshed only when the animation ends.
        collarOpen.set();
        playSound("CU_LUKAS_BODY_SUIT_OPEN");
        play(lucas(), "action_1").locked().then([this] {
            updateCUInspectLukasState();
            continueStory();
        });
    }

    void runTakeWatchAnim() {
        // The flag is cleared at once, but the door is still drawn open behind the closeup.
        // freezerShutsNext tells onCloseupClosed to play the closing.
        freezerOpen.set(false);
        freezerShutsNext.set();
        take("LUKAS_WATCH", "CU_LUKAS_WATCH", "action_3");
    }

    void take(Name item, Name sound, Name track) {
        // The item is handed over before the animation, so an interruption cannot lose it.
        receive(item);
        playSound(sound);
        play(lucas(), track).locked().then([this] { closeCU(); });
    }

    void onCloseupClosed(Name closeup) override {
        // After the card this flag is not set, so the freezer stays open until the comic ends.
        if (closeup != "cu_inspect_lukas" || !freezerShutsNext) return;
        freezerShutsNext.set(false);
        shutFreezer();
    }

    // The card may have been taken while this text still showed, and held the comic up.
    void onBlackBarFinish(Name text) override {
        if (text == "BB_4_16") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Fridge::onCSFinishShowLastPage(cutscene);
        // The door shuts only when dismiss returns true.
        if (cutscene == "CS_FRIDGE_REVEAL" && dismiss("CHAR_BIRD", "State1")) shutFreezer();
    }
};

const SceneLogic<CH4_Fridge> ch4Fridge{"FRIDGE", {"CH4"}};
