#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// The Admiral's contract turns up by his fireplace. Later he explains it, once Radoz has signed for her silence.
class CH30_CastleSuite : public LC_CastleSuite {
    static constexpr Flag firstVisit{"CHARS_INIT_A"}, secondVisit{"CHARS_INIT_B"}, searchShut{"HO_DISABLED"}, documentSigned{"DOCUMENT_SIGNED"};

    static Thing paper() { return cu("anim_clipper/anim_pen"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_non_disclosure", [this] { updateCUNonDisclosureState(); });
        sideScenesDependencies();
        updateCharsIdleStates();
        setShown("docs", after("DLG_CH30_D15@END"));
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("DLG_CH30_D08@END") && once(firstVisit)) {
            placeHere("CHAR_ZIVUZ");
        } else if (after("DLG_CH30_D15@END") && once(secondVisit)) {
            placeHere("CHAR_ZIVUZ", "State2");
            placeHere("CHAR_ADMIRAL");
        }
        if (after("HO_CASTLE_SUITE@TPL_4@COMPLETE") && once(searchShut)) disable("cr_castle_suite_ho");
    }

    void updateCharsIdleStates() {
        if (firstVisit && before("DLG_CH30_D11@END")) {
            setCharState("CHAR_ZIVUZ", "State1");
            loop("CHAR_ZIVUZ", {{before("DLG_CH30_D09@END"), "idle_1"},
                                {before("HO_CASTLE_SUITE@TPL_4@COMPLETE"), "idle_2"},
                                {before("DLG_CH30_D10@END"), "idle_3"},
                                {before("CONTRACT@USED"), "idle_4"},
                                {true, "idle_5"}});
        } else if (secondVisit && before("DLG_CH30_D17@END")) {
            setCharState("CHAR_ZIVUZ", "State2");
            setCharState("CHAR_ADMIRAL", "State1");
            loop("CHAR_ZIVUZ", "idle_1");
            loop("CHAR_ADMIRAL", after("DLG_CH30_D16@END") ? "idle_2" : "idle_1");
        }
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH30_D08@END", "DLG_CH30_D09@END")) return runStoryDialog("DLG_CH30_D09");
        if (between("CONTRACT@TAKEN", "DLG_CH30_D10@END")) return runStoryDialog("DLG_CH30_D10");
        if (between("CONTRACT@USED", "DLG_CH30_D11@END")) return runStoryDialog("DLG_CH30_D11");
        if (between("DLG_CH30_D15@END", "DLG_CH30_D16@END")) return runStoryDialog("DLG_CH30_D16");
        if (documentSigned && before("DLG_CH30_D17@END")) return runSceneCustomScroll(-0.8f, "CH30_CASTLE_SCROLL");
    }

    void onSceneCustomScrollFinished(Name scroll) override {
        if (scroll == "CH30_CASTLE_SCROLL") runStoryDialog("DLG_CH30_D17");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ADMIRAL")
            chat({{after("DLG_CH30_D17@END"), "DLG_CH30_IDLE_ADMIRAL_05"}, {after("DLG_CH30_D16@END"), "DLG_CH30_IDLE_ADMIRAL_04"}});
        if (character == "CHAR_ZIVUZ")
            chat({{between("DLG_CH30_D09@END", "DLG_CH30_D10@END"), "DLG_CH30_IDLE_ZIVUZ_09"},
                  {between("DLG_CH30_D10@END", "CONTRACT@USED"), "DLG_CH30_IDLE_ZIVUZ_10"},
                  {after("DLG_CH30_D11@END") && !secondVisit, "DLG_CH30_IDLE_ZIVUZ_11"},
                  {between("DLG_CH30_D16@END", "DLG_CH30_D17@END"), "DLG_CH30_IDLE_ZIVUZ_15"},
                  {after("DLG_CH30_D17@END"), "DLG_CH30_IDLE_ZIVUZ_16"}});
    }

    void onIBItemAdded(Name item) override {
        LC_CastleSuite::onIBItemAdded(item);
        if (item != "CONTRACT") return;
        updateCharsIdleStates();
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "CONTRACT") return;
        play("CHAR_ZIVUZ", "action_4").thenLoop("idle_5");
        disable("cr_contract_consumer");
        continueStory();
    }

    // --- The agreement

    void updateCUNonDisclosureState() {
        setEnabled(cu("cr_pen"), !documentSigned);
        setEnabled(cu("cr_sign_bbt"), !documentSigned);
        loop(paper(), documentSigned ? "idle_2" : "idle_1");
        setShown(cu("pen"), !documentSigned);
        hide(cu("pen_drag"));
    }

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        if (catcher != "cr_pen" || !nodeOf(cu("pen_drag"))) return;
        carry(cu("pen_drag"));
        playSound("CU_AGREEM_PEN_UP");
        hide(cu("pen"));
    }

    void onDraggerReturnDragNodeToOrigin(Node* node) override {
        if (node->getName() != "pen_drag") return;
        playSound("CU_AGREEM_PEN_BACK");
        hide(node);
        show(cu("pen"));
    }

    void onDraggerSuccessDragNodeToDest(Node* node) override {
        if (node->getName() != "pen_drag") return;
        hide(node);
        disable("cr_cu_non_disclosure");
        documentSigned.set();
        play(paper(), "action").locked().thenLoop("idle_2").then([this] {
            lockCUTouches();
            closeCU(0.3f);
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_non_disclosure" && documentSigned) continueStory();
    }

    // --- Dialogs and leaving

    void turnTo(Name character) { play(character, "action_1").thenLoop("idle_2"); }
    void turnBack(Name character) { play(character, "action_2").thenLoop("idle_1"); }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH30_D11" && mark == "OPEN_CONTRACT") play("CHAR_ZIVUZ", "action_5").thenLoop("idle_6");
        if (dialog == "DLG_CH30_D16" && mark == "ADM_1") turnTo("CHAR_ADMIRAL");
        if (dialog != "DLG_CH30_D17") return;
        if (isOneOf(mark, {"RUB_1", "RUB_3", "RUB_5"})) turnTo("CHAR_ZIVUZ");
        if (isOneOf(mark, {"RUB_2", "RUB_4", "ADM_4"})) turnBack("CHAR_ZIVUZ");
        if (isOneOf(mark, {"ADM_3", "ADM_5"})) turnTo("CHAR_ADMIRAL");
        if (isOneOf(mark, {"ADM_2", "ADM_4"})) turnBack("CHAR_ADMIRAL");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH30_D09") {
            openErrand("HO_CASTLE_SUITE", "cr_castle_suite_ho");
            play("CHAR_ZIVUZ", "action_2").thenLoop("idle_2");
        }
        if (dialog == "DLG_CH30_D10") {
            enable("cr_contract_consumer");
            play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
        }
        if (dialog == "DLG_CH30_D16") enable("cr_cu_non_disclosure");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH30_D11@END") && !secondVisit) return removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (before("DLG_CH30_D17@END")) return;
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        removeCharFromCurrentScene("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH30_CastleSuite> ch30CastleSuite{"CASTLE_SUITE", {"CH30"}};
