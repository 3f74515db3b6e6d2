// Q has pressed the flower that could cure Zivuz. Radoz finds his sketchbook and puts the loose pieces back on their page.

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/SceneTools/SessionElementDraggerNodeListener.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"

class CH9_Greenhouse : public LC_Greenhouse, private GuiManagerListener {
public:
    CH9_Greenhouse() { GuiManager::getInstance().addGuiManagerListener(this); }

private:
    static constexpr Flag qPlaced{"STATE_A_INITED"}, benchSearched{"CR_GREENHOUSE_HO_DISABLED"}, bookLaid{"SKETCHBOOK_PUTED"},
        bookUsedInCloseup{"SKETCHBOOK_USED"}, bookOpened{"SKETCHBOOK_OPENED"}, coverOffered{"CR_COVER_INITED"}, bookAwaited{"CR_CONSUMER_INITED"},
        bookNoLongerAwaited{"CR_CONSUMER_OFF"};
    static constexpr const char* hints = "CH09_SKETCHBOOK_CU";

    // Its flag's name is also that of its place among the other pieces' polygons.
    struct Piece {
        const char *name, *glueSlot;
        Flag glued;

        std::string catcher() const { return std::string("cri_") + name; }
        std::string carried() const { return std::string(name) + "_drag"; }
    };
    static constexpr Piece petal1{"petal_1", "glue_2", {"PETAL_1"}}, petal2{"petal_2", "glue_3", {"PETAL_2"}}, petal3{"petal_3", "glue_1", {"PETAL_3"}},
        leaf1{"leaf_1", "glue_5", {"LEAF_1"}}, leaf2{"leaf_2", "glue_4", {"LEAF_2"}};
    static constexpr Piece pieces[]{petal1, petal2, petal3, leaf1, leaf2};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_sketchbook", [this] { updateCUSketchbookState(); });
        sideScenesDependencies();
        updateCharsIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        const bool isHisTurn = (after("DLG_CH9_D04@END") && after("Q_FIRST@CHOICE")) || (after("DLG_CH9_D10@END") && after("RAZORE_FIRST@CHOICE"));
        if (isHisTurn && once(qPlaced)) placeHere("CHAR_Q");
        if (between("DLG_CH9_D05@END", "HO_GREENHOUSE@TPL_2@COMPLETE") && !profile().isSceneUnlock("HO_GREENHOUSE"))
            openErrand("HO_GREENHOUSE", "cr_greenhouse_ho");
        if (after("HO_GREENHOUSE@TPL_2@COMPLETE") && once(benchSearched)) disable("cr_greenhouse_ho");
    }

    void updateCharsIdleStates() {
        if (!isHere("CHAR_Q", "State1")) return;
        if (after("DLG_CH9_D07@END")) return qTendsPlants();
        if (after("DLG_CH9_D06@END") || after("HO_GREENHOUSE@TPL_2@COMPLETE")) return loop("CHAR_Q", "idle_2");
        after("DLG_CH9_D05@END") ? qRummages() : qTendsPlants();
    }

    void updateSceneStaticState() {
        setShown("album_open", bookOpened);
        setShown("album", !bookOpened && after("SKETCHBOOK@USED"));
    }

    void updateSceneDynamicState() override {
        if (between("SKETCHBOOK@TAKEN", "DLG_CH9_D06@END")) return runStoryDialog("DLG_CH9_D06");
        if (between("MIRACULUS_SKETCH@TAKEN", "DLG_CH9_D07@END")) return runStoryDialog("DLG_CH9_D07");
        if (between("DLG_CH9_D07@END", "BB_9_02@END")) return showStoryBBT("BB_9_02");
        if (before("BB_9_02@END")) return;
        if (between("Q_FIRST@CHOICE", "BB_9_03@END")) return leadIntoMemory("BB_9_03");
        if (between("RAZORE_FIRST@CHOICE", "BB_9_04@END")) return leadIntoMemory("BB_9_04");
    }

    // The HUD opens the memory's popup after the text. Until then nothing can be touched.
    void leadIntoMemory(Name text) {
        showStoryBBT(text);
        if (!MemoriesManager::getInstance().isMemoryStoryPopupShown("MEM_Q")) lockTouches();
    }

    void onWindowOpened(Name window) override {
        if (MemoriesManager::isMemoryStoryPopupName(window)) unlockTouches();
    }

    // --- Q

    void onQVCharSATouched(Name, Name) override {
        if (before("DLG_CH9_D05@END")) return runStoryDialog("DLG_CH9_D05");
        chat({{before("DLG_CH9_D06@END"), "DLG_CH9_IDLE_Q_01"},
              {before("SKETCHBOOK@USED"), "DLG_CH9_IDLE_Q_02"},
              {before("DLG_CH9_D07@END"), "DLG_CH9_IDLE_Q_03"},
              {true, "DLG_CH9_IDLE_Q_04"}});
    }

    void qTendsPlants() {
        loop("CHAR_Q", "idle_1");
        playSound("Q_TENDING_PLANT");
    }

    void qRummages() {
        loop("CHAR_Q", "idle_3");
        playSound("Q_LOOKING_FOR_INSTR");
    }

    Playing qMoves(Name track, Name sound) {
        playSound(sound);
        return play("CHAR_Q", track);
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "c_q_s1" && track == "idle_1") replaySound("Q_TENDING_PLANT");
        if (node == "c_q_s1" && track == "idle_3") replaySound("Q_LOOKING_FOR_INSTR");
    }

    // --- Items

    void onIBItemAdded(Name item) override {
        LC_Greenhouse::onIBItemAdded(item);
        if (item == "SKETCHBOOK" || item == "MIRACULUS_SKETCH") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (!layOnTable(item)) return;
        playSound("HERBARIUM_ON_TABLE_SCENE");
        openCloseupFrom("cu_sketchbook");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (!layOnTable(item)) return;
        bookNoLongerAwaited.set();
        bookUsedInCloseup.set();
        disable(cu("cr_consumer"), cu("cr_bbt"));
        moveBook("action_1", "HERBARIUM_ON_TABLE");
    }

    bool layOnTable(Name item) {
        if (item != "SKETCHBOOK") return false;
        completeHint(hints, "PLACE_SKETCHBOOK");
        disable("cr_consumer");
        bookLaid.set();
        updateSceneStaticState();
        return true;
    }

    // --- The sketchbook

    static Thing book() { return cu("anim_clipper/anim_sketchbook"); }
    static bool isFlowerWhole() { return std::ranges::all_of(pieces, [](const Piece& piece) { return bool(piece.glued); }); }

    void updateCUSketchbookState() {
        if (after("SKETCHBOOK@USED") || bookUsedInCloseup) {
            if (once(coverOffered)) enable(cu("cr_cover"));
            if (!bookOpened) enableGestures(cu("cr_cover"));
        }
        loop(book(), {{!bookLaid, "idle_0"}, {!bookOpened, "idle_1"}, {true, "idle_2"}});
        for (const Piece& piece : pieces) {
            hide(cu(piece.carried()));
            setSlotShown(book(), piece.name, !piece.glued);
            setSlotShown(book(), piece.glueSlot, !piece.glued);
            setSlotShown(book(), std::string(piece.name) + "_position", piece.glued);
        }
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_sketchbook") return;
        if (before("SKETCHBOOK@USED") && once(bookAwaited)) enable(cu("cr_consumer"), cu("cr_bbt"));
        if (after("SKETCHBOOK@USED") && once(bookNoLongerAwaited)) disable(cu("cr_consumer"), cu("cr_bbt"));
        // Either text may have ended while the close-up was shut.
        if (bookOpened) before("BB_9_16@END") ? showStoryBBT("BB_9_16") : offerPieces();
        if (isFlowerWhole()) before("BB_9_19@END") ? showStoryBBT("BB_9_19") : enable(cu("cr_take"));
    }

    void offerPieces() {
        for (const Piece& piece : pieces) setEnabled(cu(piece.catcher()), !piece.glued);
    }

    void moveBook(Name track, Name sound) {
        playSound(sound);
        play(book(), track).locked().then([this] { updateCUSketchbookState(); });
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_sketchbook" && catcher == "cr_cover") openSketchbook();
        if (closeup == "cu_sketchbook" && catcher == "cr_take") takePage();
    }

    void openSketchbook() {
        completeHint(hints, "OPEN_SKETCHBOOK");
        disable(cu("cr_cover"));
        bookOpened.set();
        moveBook("action_2", "CU_HERBARIUM_OPEN");
        updateSceneStaticState();
        showStoryBBT("BB_9_16");
    }

    void takePage() {
        disable(cu("cr_take"), "cr_cu_sketchbook");
        receive("MIRACULUS_SKETCH");
        playSound("CU_MIRACULUS_PAGE_RIP");
        play(book(), "action_3").locked().then([this] { closeCU(); });
    }

    // --- The loose pieces

    void onCloseupCatcherClickDown(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override {
        const auto piece = std::ranges::find(pieces, catcher->getName(), &Piece::catcher);
        if (closeup != "cu_sketchbook" || piece == std::end(pieces) || !isDraggerEmpty()) return;
        Node* carried = shown(cu(piece->carried()));
        if (!carried) return;
        std::vector<std::string> wrongPlaces;
        if (NModulePolygons* places = BGDHelper::getModulePolygons(catcher, false))
            for (const auto& [place, corners] : places->getPolyMap())
                if (place != "DEST") wrongPlaces.push_back(place);
        setSlotShown(book(), piece->name, false);
        startMultipleDestDragger(touch->location, carried, catcher, {"DEST"}, wrongPlaces, eDragTrackingType::NODE_ANCHOR_OR_TOUCH);
        playSound("CU_DRY_LEAF_UP");
    }

    void onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, Name polygon) override {
        const auto piece = std::ranges::find(pieces, node->getName(), &Piece::carried);
        if (polygon != "DEST" || piece == std::end(pieces) || !checkCUName("cu_sketchbook")) return;
        playSound("CU_DRY_LEAF_ATTACH");
        disable(cu(piece->catcher()));
        piece->glued.set();
        completeHint(hints, std::string("PUT_") + piece->glued.name);
        updateCUSketchbookState();
        if (!petal3.glued || !leaf1.glued) return;
        if (isFlowerWhole() && before("BB_9_19@END")) showStoryBBT("BB_9_19");
        if (!isFlowerWhole() && before("BB_9_18@END")) showStoryBBT("BB_9_18");
    }

    void onMultipleDraggerFakedDrag(Node*, Name polygon) override {
        if (!checkCUName("cu_sketchbook")) return;
        playSound("CU_DRY_LEAF_BACK");
        if (!Flag{polygon.c_str()}) showIdleBBT("BB_9_17");
    }

    void onDraggerReturnDragNodeToOrigin(Node*) override {
        if (checkCUName("cu_sketchbook")) updateCUSketchbookState();
    }

    // --- Dialogs and texts

    void onDialogStarts(Name dialog) override {
        if (dialog != "DLG_CH9_D05") return;
        stopSound("Q_TENDING_PLANT");
        qMoves("action_1", "Q_TURNS_TO_RADOZ").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH9_D05") {
            openErrand("HO_GREENHOUSE", "cr_greenhouse_ho");
            qMoves("action_2", "Q_TURN_TO_DRAWER").then([this] { qRummages(); });
        }
        if (dialog == "DLG_CH9_D06") {
            qMoves("action_3", "Q_SHOWS_TO_TABLE").thenLoop("idle_2");
            enable("cr_cu_sketchbook", "cr_consumer");
        }
        if (dialog == "DLG_CH9_D07") {
            addTransitionCS("BACKYARD", "CH9", "CS_JUNGLE_PASSAGE", OnTheWay::Optional);
            qMoves("action_4", "Q_TURNS_BACK_TO_TABLE").then([this] { qTendsPlants(); });
            continueStory();
        }
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_9_02") continueStory();
        if (text == "BB_9_03" || text == "BB_9_04") insistOnPopupOf("MEM_Q");
        if (text == "BB_9_16") offerPieces();
        if (text == "BB_9_19") enable(cu("cr_take"));
    }
};

const SceneLogic<CH9_Greenhouse> ch9Greenhouse{"GREENHOUSE", {"CH9"}};
