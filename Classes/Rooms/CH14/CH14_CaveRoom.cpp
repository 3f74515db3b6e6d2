#include "Classes/Locations/House/LC_CaveRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Something was burnt in Freddie's fireplace. Its scraps are swept into the ash tray, put together and photographed.
class CH14_CaveRoom : public LC_CaveRoom {
    static constexpr Flag fireplaceOffered{"CU_FIREPLACE_INIT"}, puzzleClosed{"MG_CATCHER_DISABLED"};
    // A step counts from its start.
    static constexpr Flag trayOpened{"BOX_OPENED"}, swept{"BRUSH_MOVED"}, brushHidden{"BRUSH_HIDDEN"}, piecesTaken{"CU_FIREPLACE_COMPLETED"};
    static constexpr const char *hints = "CH14_CAVE_FIREPLACE", *scroll = "CH14_CAVE_ROOM";

    void onLCLogicOpened() override {
        if (after("BB_14_58@END") && once(fireplaceOffered)) enable("cr_cu_fireplace");
        if (after("MG_BURNT_PICTURE@END") && once(puzzleClosed)) disable("cr_mg_burnt_picture");
        updateSceneStaticState();
        if (after("BB_14_05@END")) reportOnce("SCENE_SCROLL_FINISHED");
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("ash_tray_opened", trayOpened);
        setShown("note_pieces", between("BURNT_NOTE_PIECES@USED", "MG_BURNT_PICTURE@END"));
        setShown("note", after("MG_BURNT_PICTURE@END"));
        setShown("stand_brush", !swept);
    }

    void updateSceneDynamicState() override {
        if (swept && before("BB_14_27@END")) return showStoryBBT("BB_14_27");
        if (between("BURNT_NOTE_PIECES@TAKEN", "BB_14_05@END")) return showStoryBBT("BB_14_05");
        if (between("MG_BURNT_PICTURE@END", "BB_14_55@END")) return showStoryBBT("BB_14_55");
        if (between("BB_14_55@END", "CAMERA@LIGHTHOUSE_SKETCH@END")) return runCameraWithTemplate("LIGHTHOUSE_SKETCH");
        if (between("CAMERA@LIGHTHOUSE_SKETCH@END", "BB_14_06@END")) return showStoryBBT("BB_14_06");
        if (trayOpened && before("BB_14_60@END")) return showStoryBBT("BB_14_60");
    }

    // --- The scraps

    void onIBItemAdded(Name item) override {
        LC_CaveRoom::onIBItemAdded(item);
        if (item != "BURNT_NOTE_PIECES") return;
        enable("cr_note_pieces_consumer", "cr_note_pieces_bbt");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BURNT_NOTE_PIECES") return;
        disable("cr_note_pieces_consumer", "cr_note_pieces_bbt");
        openErrand("MG_BURNT_PICTURE", "cr_mg_burnt_picture");
        act("note_pieces", "action");
    }

    // --- The fireplace

    static Thing tray() { return cu("anim_clipper/anim_brush"); }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_fireplace") return;
        updateCUFireplace();
        loop(cu("anim_clipper/anim_fireplace"), "idle");
        playSound("CU_FIRE_AMB_COALS");
    }

    void onCloseupBeforeClosed(Name closeup) override {
        if (closeup == "cu_fireplace") stopSound("CU_FIRE_AMB_COALS");
    }

    void updateCUFireplace() {
        enable(cu("cr_wood_bbt"));
        setEnabled(cu("cr_brush_bbt"), !trayOpened);
        setSwipeable(cu("cr_box"), !trayOpened);
        for (const char* catcher : {"cr_inbox_bbt", "cr_brush"}) setEnabled(cu(catcher), trayOpened && !swept);
        setEnabled(cu("cr_inbox"), swept && !piecesTaken);
        if (swept) hideBrush();
        loop(tray(), {{!trayOpened, "idle_1"}, {!swept, "idle_2"}, {!piecesTaken, "idle_3"}});
    }

    void hideBrush() {
        brushHidden.set();
        hide(cu("anim_clipper/brush"));
    }

    void runStep(const Flag& done, Name hint, Name sound, Name track) {
        done.set();
        completeHint(hints, hint);
        playSound(sound);
        Playing step = play(tray(), track);
        if (piecesTaken) step.hudLocked();
        step.locked().then([this] {
            updateCUFireplace();
            updateSceneStaticState();
            piecesTaken ? closeCU() : continueStory();
        });
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_fireplace") return;
        if (catcher == "cr_box") {
            disable(cu(catcher));
            runStep(trayOpened, "OPEN_DUSTSLOT_CU", "CU_FIRE_DRAWER_OPEN", "action_1");
        }
        if (catcher == "cr_inbox") {
            disable("cr_cu_fireplace", cu(catcher));
            receive("BURNT_NOTE_PIECES");
            runStep(piecesTaken, "TAKE_PIECES_CU", "CU_FIRE_MAP_TAKE", "action_3");
        }
    }

    void onCloseupCatcherClickDown(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override {
        Node* brush = nodeOf(cu("anim_clipper/brush"));
        if (!brush || !catcher->checkCatcherName("cr_brush") || !isDraggerEmpty()) return;
        startDragNodeByDragger(touch->location, brush, catcher, "DEST", eDragTrackingType::NODE_ANCHOR_OR_TOUCH);
        playSound("CU_FIRE_BRUSH_UP");
    }

    void onDraggerSuccessDragNodeToDest(Node*) override {
        hideBrush();
        disable(cu("cr_inbox_bbt"), cu("cr_brush"));
        runStep(swept, "USE_BRUSH_CU", "CU_FIRE_BRUSH_USE", "action_2");
    }

    void onDraggerReturnDragNodeToOrigin(Node*) override { playSound("CU_FIRE_BRUSH_BACK"); }

    // A view may do the steps with tracks of its own.
    void onNodeActionTrackCompleted(Node*, Name track) override {
        if (!isOneOf(track, {"open", "clean", "take"})) return;
        unlockCUTouches();
        if (track == "take") return closeCU();
        updateCUFireplace();
        updateSceneStaticState();
        if (track == "clean") continueStory();
    }

    // --- Texts and the photo

    void onBlackBarFinish(Name text) override {
        if (text == "BB_14_05") runSceneCustomScroll(1, scroll);
        // The scraps may have landed while the text about them was still to be read.
        if (text == "BB_14_55" || text == "BB_14_06" || (text == "BB_14_27" && after("BURNT_NOTE_PIECES@TAKEN"))) continueStory();
    }

    void onSceneCustomScrollFinished(Name finished) override {
        if (finished == scroll) report("SCENE_SCROLL_FINISHED");
    }

    void onCameraTemplateFinish(Name) override { continueStory(); }
};

const SceneLogic<CH14_CaveRoom> ch14CaveRoom{"CAVE_ROOM", {"CH14"}};
