// Three paddles: one on the boat, one behind a box, and one somewhere in the clutter.

#include "Classes/Locations/Island/LC_Boathouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH40_Boathouse : public LC_Boathouse {
    static constexpr Flag paddlesOffered{"BOATHOUSE_INIT_A"}, shelfPaddleTaken{"CU_PADDLES_ACTION_END"};
    static constexpr Deed pushingBox{"CU_BOX_ACTION_START", "CU_BOX_ACTION_END", "CH40_BOATHOUSE_PADDLES2", {"40_BOATHOUSE_IN_CU_BOX"}},
        takingBoatPaddle{"PADDLES_BOAT_ACTION_START", "PADDLES_BOAT_ACTION_END"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_box", [this] { updateCUStates(); });
        if (after("DLG_CH40_D09@END") && once(paddlesOffered)) enable("cr_paddles_boat", "cr_cu_box");
        if (after("HO_BOATHOUSE@TPL_4@COMPLETE") && isEnabled("cr_ho_boathouse")) closeErrand("HO_BOATHOUSE", "cr_ho_boathouse");
        repair(pushingBox);
        if (isUnfinished(takingBoatPaddle)) endTakeBoatPaddles();
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("box", !pushingBox.finished);
        setShown("box_move", pushingBox.finished);
        setShown("paddle_on_shelf", !shelfPaddleTaken);
        setShown("paddles_boat", !takingBoatPaddle.finished);
    }

    void updateSceneDynamicState() override {
        if (after("PADDLES1@TAKEN") && between("PADDLES2@TAKEN", "BB_40_04@END")) return showStoryBBT("BB_40_04");
        if (between("PADDLES3@TAKEN", "BB_40_05@END")) return showStoryBBT("BB_40_05");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_paddles_boat" || takingBoatPaddle.started) return;
        begin(takingBoatPaddle);
        act("paddles_boat", "action").locked().hudLocked().then([this] {
            endTakeBoatPaddles();
            continueStory();
        });
    }

    void endTakeBoatPaddles() {
        finish(takingBoatPaddle);
        receive("PADDLES1");
        checkReceivedItems();
        hide("paddles_boat");
    }

    void onIBItemAdded(Name item) override {
        LC_Boathouse::onIBItemAdded(item);
        if (item == "PADDLES1") disable("cr_paddles_boat");
        if (item == "PADDLES2") disable("cr_cu_box");
        continueStory();
    }

    // --- The box

    static Thing box() { return cu("clip_anim/anim_paddles"); }

    void updateCUStates() {
        loop(box(), pushingBox.finished ? "idle_2" : "idle_1");
        setEnabled(cu("cr_box_cu"), !pushingBox.started);
        setEnabled(cu("cr_paddle_bbt"), !pushingBox.finished);
        setEnabled(cu("cr_paddles_cu"), pushingBox.finished && !shelfPaddleTaken);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_box_cu") moveCUBox();
        if (catcher == "cr_paddles_cu") takeCUPaddles();
    }

    void moveCUBox() {
        begin(pushingBox);
        disable(cu("cr_box_cu"));
        play(box(), "action_1").locked().then([this] {
            finish(pushingBox);
            updateCUStates();
            updateSceneStaticState();
        });
    }

    void takeCUPaddles() {
        receive("PADDLES2");
        shelfPaddleTaken.set();
        disable(cu("cr_paddles_cu"));
        updateSceneStaticState();
        act(cu("paddles_cu"), "action").locked().then([this] { closeCU(); });
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_40_04") openErrand("HO_BOATHOUSE", "cr_ho_boathouse");
    }
};

const SceneLogic<CH40_Boathouse> ch40Boathouse{"BOATHOUSE", {"CH40"}};
