#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Locations/House/LC_GothicRoom.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz goes through Diruzo's make-up box, and finds the polish that is on the false nail.
class CH27_GothicRoom : public LC_GothicRoom, private GuiManagerListener {
public:
    CH27_GothicRoom() { GuiManager::getInstance().addGuiManagerListener(this); }

private:
    // A step is saved as done when it starts.
    enum class eMakeUpBoxState { Absent, Shut = 2, Open };
    enum class Side { Folded, Unfolded };
    using enum eMakeUpBoxState;
    using enum Side;
    static constexpr Saved<eMakeUpBoxState> box{"MAKEUP_BOX_STATE"};
    static constexpr Saved<Side> leftSide{"LEFT_SIDE_STATE"}, rightSide{"RIGHT_SIDE_STATE"};
    static constexpr Flag searchDue{"SCENE_LOGIC_INITED"};
    static constexpr Deed placing{"ACTION_1_STARTED", "ACTION_1_FINISHED", "CH27_IN_GOTHIC_CU", {"27_GOTHIC_CU_OPEN"}},
        unlatching{"ACTION_2_STARTED", "ACTION_2_FINISHED", "CH27_IN_GOTHIC_CU", {"27_GOTHIC_CU_OPEN_BOX"}},
        unfolding{"ACTION_R_STARTED", "ACTION_R_FINISHED", "CH27_IN_GOTHIC_CU", {"27_GOTHIC_CU_OPEN_RIGHT"}},
        grabbing{"BRUSH_MOVE_STARTED", "BRUSH_MOVE_FINISHED", "CH27_IN_GOTHIC_CU", {"27_GOTHIC_CU_GRAB"}};
    // Of the box's skeleton.
    enum Layer { Body, LeftMoving, RightMoving, LeftAtRest, RightAtRest, BrushMoving, BrushAtRest };

    bool isBeingPlaced_ = false;

    static Thing skeleton() { return cu("anim_clipper/back/anim_box"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH27_D08@END") || after("BB_27_07@END")) searchDue.set();
        if (between("BB_27_08@END", "MAKEUP_BOX@USED")) offerTable();
        updateSceneStaticState();
        repair(placing, unlatching, unfolding, grabbing);
        continueStory();
    }

    void offerTable() { enable("cr_cu_make_up_box", "cr_makeup_box_consumer"); }

    void updateSceneStaticState() {
        if (isBeingPlaced_) return;
        setShown("makeup_box", box == Shut);
        setShown("makeup_op", box == Open);
        hide("makeup_left", "makeup_right");
        setShown("makeup_left_op", leftSide == Unfolded);
        setShown("makeup_right_op", rightSide == Unfolded);
    }

    void updateSceneDynamicState() override {
        if (searchDue && before("BB_27_20@END")) return showIdleBBT("BB_27_19");
        if (between("BB_27_34@END", "CAMERA@NAIL_POLISH@END")) return runCameraWithTemplate("NAIL_POLISH");
        if (between("CAMERA@NAIL_POLISH@END", "BB_27_11@END")) return showStoryBBT("BB_27_11");
    }

    // --- Putting the box down

    void onIBItemAdded(Name item) override {
        LC_GothicRoom::onIBItemAdded(item);
        if (item == "MAKEUP_BOX") disable("cr_ho_gothic_suite");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "MAKEUP_BOX") return;
        placeBox();
        openCloseupFrom("cu_make_up_box");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item != "MAKEUP_BOX") return;
        placeBox();
        updateCUMakeUpBox();
    }

    void placeBox() {
        disable("cr_makeup_box_consumer");
        box.set(Shut);
        isBeingPlaced_ = true;
        begin(placing);
        report("CH27_BOX_SET");
    }

    void finishPlacing() {
        isBeingPlaced_ = false;
        finish(placing);
        updateSceneStaticState();
    }

    // Either of these means that the close-up couldn't be paid for.
    void onWindowOpened(Name window) override {
        if (isBeingPlaced_ && isOneOf(window, {"WND_NO_ENERGY", "WND_SPECIAL_OFFER"})) finishPlacing();
    }

    // --- The close-up

    void onCloseupBeforeOpened(Name) override { updateCUMakeUpBox(); }

    void updateCUMakeUpBox() {
        if (!nodeOf(skeleton())) return;
        for (const char* catcher : {"cr_place_box_bbt", "cr_makeup_box_consumer"}) setEnabled(cu(catcher), box == Absent);
        if (isBeingPlaced_) {
            play(skeleton(), "action_1").then([this] {
                finishPlacing();
                updateCUMakeUpBox();
            });
        } else if (box == Shut) {
            setSwipeable(cu("cr_locker"), true);
            loop(skeleton(), "idle_2");
        } else if (box == Open) {
            showOpenBox();
        }
    }

    void showOpenBox() {
        nodeOf(skeleton())->stopAllActions(); // its view may have moved it until now
        loop(skeleton(), "idle_3", Body);
        setSwipeable(cu("cr_left_side"), leftSide == Folded);
        setSwipeable(cu("cr_right_side"), rightSide == Folded);
        for (const char* catcher : {"cr_nail_polish", "cr_paint_brush"}) setEnabled(cu(catcher), rightSide == Unfolded && !grabbing.started);
        if (leftSide == Unfolded) loop(skeleton(), "idle_l_open", LeftAtRest);
        if (rightSide == Unfolded) loop(skeleton(), "idle_r_open", RightAtRest);
        if (!grabbing.started) return;
        loop(skeleton(), "idle_4", BrushAtRest);
        if (before("BB_27_34@END")) return zoom("zoom_in", "BB_27_09");
        leftSide == Unfolded ? continueStory() : unfoldLeftSide();
    }

    void zoom(Name track, const char* text) {
        act(cu("anim_clipper/back"), track).then([this, text] {
            if (nodeOf(skeleton())) showStoryBBT(text);
        });
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (!nodeOf(skeleton())) return;
        if (catcher == "cr_locker") {
            box.set(Open);
            disable(cu(catcher));
            runStep(unlatching, "action_2", Body);
        } else if (catcher == "cr_left_side") {
            unfoldLeftSide();
        } else if (catcher == "cr_right_side") {
            rightSide.set(Unfolded);
            disable(cu(catcher));
            runStep(unfolding, "action_r", RightMoving);
        } else if (isOneOf(catcher, {"cr_paint_brush", "cr_nail_polish"})) {
            disable(cu("cr_paint_brush"), cu("cr_nail_polish"));
            runStep(grabbing, "action_3", BrushMoving);
        }
    }

    void runStep(const Deed& step, Name track, Layer layer) {
        begin(step);
        play(skeleton(), track, layer).then([this, &step] {
            finish(step);
            updateCUMakeUpBox();
            updateSceneStaticState();
        });
    }

    void unfoldLeftSide() {
        leftSide.set(Unfolded);
        disable(cu("cr_left_side"));
        play(skeleton(), "action_l", LeftMoving).then([this] {
            loop(skeleton(), "idle_l_open", LeftAtRest);
            if (rightSide == Folded) showIdleBBT("BB_27_29");
            updateSceneStaticState();
            continueStory();
        });
    }

    // --- Texts and the photo

    void onBlackBarFinish(Name text) override {
        if (text == "BB_27_19") showStoryBBT("BB_27_20");
        if (text == "BB_27_20") openErrand("HO_GOTHIC_SUITE", "cr_ho_gothic_suite");
        if (text == "BB_27_08") offerTable();
        if (text == "BB_27_09") zoom("zoom_out", "BB_27_34");
        if (text == "BB_27_34") getCU() ? updateCUMakeUpBox() : continueStory();
        if (text == "BB_27_10") continueStory();
    }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen != PGST_CAMERA) return;
        updateSceneStaticState();
        closeCU();
        disable("cr_cu_make_up_box");
    }

    void onCameraTemplateFinish(Name) override { showIdleBBT("BB_27_10"); }
};

const SceneLogic<CH27_GothicRoom> ch27GothicRoom{"GOTHIC_ROOM", {"CH27"}};
