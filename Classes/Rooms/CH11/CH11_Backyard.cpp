// Razore shows the old path into the jungle, and Radoz cuts it free.

#include "Classes/Locations/Island/LC_Backyard.h"
#include "Classes/Sessions/Scripts/Room.h"

// Takes the player from Razore's hint to the open jungle. Talking to Razore, DLG_CH11_D06, enables
// the shears and the hedge; the shears can then be used in the scene or in the hedge's close-up,
// and both ways end in updateCUGardenHedgeState, which plays the cut. The cut sets hedgeCut, which
// leads to BB_11_14, then DLG_CH11_D07, then the unlocked jungle. The flags keep one-time steps
// from being repeated when the room is opened again.
class CH11_Backyard : public LC_Backyard {
    static constexpr Flag razorePlaced{"RAZORE_INITED"}, hedgeSeen{"CR_SHEARS_BBT_INITED"}, shearsAwaited{"CR_SHEARS_CONSUMER_INITED"},
        hedgeCut{"GARDEN_SHEARS_USED"}, jungleOpened{"JUNGLE_UNLOCKED"}, razoreGone{"BY_RAZORE_LEAVE"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_garden_hedge", [this] { updateCUGardenHedgeState(); });
        if (between("BB_11_08@END", "DLG_CH11_D07@END") && once(razorePlaced)) placeHere("CHAR_RAZORE");
        // Does what onDialogCompleted may have missed; both share jungleOpened, so the scene is
        // unlocked a single time.
        if (after("DLG_CH11_D07@END") && once(jungleOpened)) unlockScene("JUNGLE");
        loop("CHAR_RAZORE", {{between("BB_11_08@END", "DLG_CH11_D06@END"), "idle_1"}, {between("DLG_CH11_D06@END", "DLG_CH11_D07@END"), "idle_2"}});
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("pass_to_jungle", hedgeCut);
        // Until BB_11_02 has ended only the pass is set, and the other things stay as they are.
        if (before("BB_11_02@END")) return;
        setShown("thickets", !hedgeCut);
        setShown("garden_shears", before("GARDEN_SHEARS@TAKEN"));
        setShown("toolset_belt_closed", before("TOOLSET_BELT_OPEN"));
        setShown("toolset_belt_open", after("TOOLSET_BELT_OPEN"));
    }

    void updateSceneDynamicState() override {
        if (hedgeCut && before("BB_11_14@END")) return showStoryBBT("BB_11_14");
        if (between("BB_11_14@END", "DLG_CH11_D07@END")) return runStoryDialog("DLG_CH11_D07");
    }

    // --- Razore

    void onQVCharSATouched(Name, Name) override {
        // The view moves first, and onSceneCustomScrollFinished starts the dialog.
        if (between("BB_11_08@END", "DLG_CH11_D06@END")) return runSceneCustomScroll(0.4f, "BACKYARD_RAZORE");
        chat({{between("DLG_CH11_D06@END", "GARDEN_SHEARS@TAKEN"), "DLG_CH11_IDLE_RAZORE_04"},
              {between("GARDEN_SHEARS@TAKEN", "DLG_CH11_D07@END"), "DLG_CH11_IDLE_RAZORE_10"},
              {after("DLG_CH11_D07@END"), "DLG_CH11_IDLE_RAZORE_05"}});
    }

    void onSceneCustomScrollFinished(Name scroll) override {
        if (scroll == "BACKYARD_RAZORE") runStoryDialog("DLG_CH11_D06");
    }

    void razoreTurns() { play("CHAR_RAZORE", "action_1").thenLoop("idle_2"); }

    // Runs action_2, action_3 and action_1 in turn, each started by the end of the one before, and
    // comes to rest in idle_2.
    void razorePoints() {
        play("CHAR_RAZORE", "action_2").then([this] {
            playSound("RAZORE_SHOWS_TO_JUNGLE");
            play("CHAR_RAZORE", "action_3").then([this] { razoreTurns(); });
        });
    }

    // --- The shears

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_shears") return;
        lockTouches(); // until they have landed
        disable("cr_shears");
        receive("GARDEN_SHEARS");
        playSound("TAKE_SHEARS");
        act("garden_shears", "item_take").then([this] {
            checkReceivedItems();
            updateSceneStaticState();
        });
    }

    void onIBItemAdded(Name item) override {
        LC_Backyard::onIBItemAdded(item);
        if (item != "GARDEN_SHEARS") return;
        // Ends the lock begun in onCatcherClickUp; without it touches would stay locked after the
        // shears were taken.
        unlockTouches();
        updateSceneStaticState();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "GARDEN_SHEARS") return;
        disable("cr_shears_consumer");
        // The close-up's state function finds the shears used and the hedge uncut, and so begins
        // the cut.
        openCloseupFrom("cu_garden_hedge");
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup != "cu_garden_hedge" || item != "GARDEN_SHEARS") return;
        disable("cr_shears_consumer");
        updateCUGardenHedgeState();
    }

    // --- The hedge

    static Thing hedge() { return cu("anim_clipper/anim_hadge"); }

    // A cut that is due begins here: so one that was interrupted begins again.
    void updateCUGardenHedgeState() {
        // Not used gives idle_1, used and cut gives idle_2; used but not cut goes on to the lines
        // below.
        if (before("GARDEN_SHEARS@USED") || hedgeCut) return loop(hedge(), hedgeCut ? "idle_2" : "idle_1");
        disable(cu("cr_shears_bbt"), cu("cr_shears_consumer"));
        playSound("CU_SHEARS_CUT_BRANCHES");
        play(hedge(), "action_1").locked().hudLocked().thenLoop("idle_2").then([this] {
            // Set at the end of the animation, not at its start, so an interrupted cut still
            // counts as due.
            hedgeCut.set();
            updateSceneStaticState();
            continueStory();
        });
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_garden_hedge" || after("GARDEN_SHEARS@USED")) return;
        if (once(hedgeSeen)) enable(cu("cr_shears_bbt"));
        // The shears are checked before once, so that looking at the hedge without them does not
        // use up shearsAwaited.
        if (before("GARDEN_SHEARS@TAKEN") || !once(shearsAwaited)) return;
        enable(cu("cr_shears_consumer"));
        updateSceneStaticState();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_garden_hedge" && after("BB_11_14@END")) showPath();
    }

    void showPath() {
        updateSceneStaticState();
        continueStory();
    }

    // --- Dialogs, texts and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH11_D06") razoreTurns();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH11_D06" && mark == "POINT") razorePoints();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH11_D06") enable("cr_shears_consumer", "cr_cu_garden_hedge", "cr_shears");
        if (dialog == "DLG_CH11_D07" && once(jungleOpened)) unlockScene("JUNGLE");
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_11_14") return;
        disable("cr_cu_garden_hedge");
        // Closing the close-up calls showPath through onCloseupClosed; with none open it is called
        // here.
        isRoomCUOpen() ? closeCU() : showPath();
    }

    void onLeaveCurrentScene(Name) override {
        // Razore stays until the player leaves, and razoreGone makes the removal a single one.
        if (after("DLG_CH11_D07@END") && once(razoreGone)) removeCharFromCurrentScene("CHAR_RAZORE");
    }
};

const SceneLogic<CH11_Backyard> ch11Backyard{"BACKYARD", {"CH11"}};
