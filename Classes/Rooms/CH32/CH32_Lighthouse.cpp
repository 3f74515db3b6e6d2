#include "Classes/Locations/Island/LC_Lighthouse.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

// A live wire bars the way to the broken window. It wasn't the lightning that cut it.
class CH32_Lighthouse : public LC_Lighthouse {
    static constexpr Flag zivuzPlaced{"CHAR_INIT"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_broken_window", [this] { updateCUBrokenWindow(); });
        sideScenesDependencies();
        updateCharsIdleStates();
        if (before("DLG_CH32_D10@END")) act(shown("mechanism/wire"), "on");
        else hide("mechanism/wire");
        if (after("CAMERA@LIGHTHOUSE_WINDOW@START")) hide("sparks", "cabel");
        continueStory();
    }

    void sideScenesDependencies() {
        if (after("DLG_CH32_D07@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (before("HO_LIGHTHOUSE@TPL_3@COMPLETE") || !isEnabled("cr_ho_lighthouse")) return;
        disable("cr_ho_lighthouse");
        placeHere("CHAR_ZIVUZ", "State2");
    }

    void pose(Name state, Name idle) {
        setCharState("CHAR_ZIVUZ", state);
        loop("CHAR_ZIVUZ", idle);
    }

    void updateCharsIdleStates() {
        if (between("DLG_CH32_D07@END", "HO_LIGHTHOUSE@TPL_3@COMPLETE")) return pose("State1", "idle_1");
        if (between("CAMERA@LIGHTHOUSE_WINDOW@START", "DLG_CH32_D11@END")) return pose("State3", "idle_0");
        if (!between("HO_LIGHTHOUSE@TPL_3@COMPLETE", "CAMERA@LIGHTHOUSE_WINDOW@START")) return;
        pose("State2", firstOf({{before("DLG_CH32_D09@END"), "idle_1"},
                                {before("RUBBER_GLOVES@USED"), "idle_2"},
                                {before("DLG_CH32_D10@END"), "idle_3"},
                                {true, "idle_4"}}));
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH32_D07@END", "DLG_CH32_D08@END")) return runStoryDialog("DLG_CH32_D08");
        if (between("RUBBER_GLOVES@TAKEN", "DLG_CH32_D09@END")) return runStoryDialog("DLG_CH32_D09");
        if (between("RUBBER_GLOVES@USED", "DLG_CH32_D10@END")) return runStoryDialog("DLG_CH32_D10");
        if (after("BB_32_07@END") && between("BB_32_08@END", "BB_32_04@END")) return showStoryBBT("BB_32_04");
        if (between("BB_32_04@END", "CAMERA@LIGHTHOUSE_WINDOW@END")) return runCameraWithTemplate("LIGHTHOUSE_WINDOW");
        if (between("CAMERA@LIGHTHOUSE_WINDOW@END", "DLG_CH32_D11@END")) return runStoryDialog("DLG_CH32_D11");
    }

    void onAttentionPointerEnded() override {
        LC_Lighthouse::onAttentionPointerEnded();
        continueStory();
    }

    void onSceneCustomScrollFinished(Name) override { continueStory(); }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{after("DLG_CH32_D11@END"), "DLG_CH32_IDLE_ZIVUZ_06"},
              {after("DLG_CH32_D10@END"), "DLG_CH32_IDLE_ZIVUZ_07"},
              {after("DLG_CH32_D09@END"), "DLG_CH32_IDLE_ZIVUZ_12"},
              {after("DLG_CH32_D08@END"), "DLG_CH32_IDLE_ZIVUZ_05"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Lighthouse::onIBItemAdded(item);
        if (item == "RUBBER_GLOVES") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "RUBBER_GLOVES") return;
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        disable("cr_gloves_consumer");
        continueStory();
    }

    // --- The window

    void updateCUBrokenWindow() {
        const bool isSeen = after("BB_32_20@END");
        setEnabled(cu("cr_bbt_all"), !isSeen);
        setEnabled(cu("cr_brick_and_splinters"), isSeen);
        setEnabled(cu("cr_cable_and_wire_cutters"), isSeen);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_bbt_all") showStoryBBT("BB_32_20");
        if (catcher == "cr_brick_and_splinters") examine("BB_32_07");
        if (catcher == "cr_cable_and_wire_cutters") examine("BB_32_08");
    }

    void examine(Name text) { after(text + "@END") ? showIdleBBT("BB_32_12") : showStoryBBT(text); }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen != PGST_CAMERA) return;
        pose("State3", "idle_0");
        hide("sparks", "cabel");
        stop("sparks", "show");
        closeCU();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "LIGHTHOUSE_WINDOW") continueStory();
    }

    // --- Dialogs, texts and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH32_D10" && mark == "CH32_GLOVES") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4").then([this] { switchWireOff(); });
        if (dialog == "DLG_CH32_D11" && mark == "MESSAGE") play("CHAR_ZIVUZ", "action_0").thenLoop("idle_1");
        if (dialog == "DLG_CH32_D11" && mark == "MESSAGE_2") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void switchWireOff() {
        stop("mechanism/wire", "on");
        act("mechanism/wire", "off").then([this] { hide("mechanism/wire"); });
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH32_D08") openErrand("HO_LIGHTHOUSE", "cr_ho_lighthouse");
        if (dialog == "DLG_CH32_D09") {
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
            enable("cr_gloves_consumer");
        }
        if (dialog == "DLG_CH32_D10") enable("cr_cu_broken_window");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_32_20") updateCUBrokenWindow();
        if (text == "BB_32_04") disable("cr_cu_broken_window");
        if (isOneOf(text, {"BB_32_07", "BB_32_08", "BB_32_04"})) continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH32_D11@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH32_Lighthouse> ch32Lighthouse{"LIGHTHOUSE", {"CH32"}};
