// Zivuz mends the lamp's wiring with a circuit and pliers, and reads the file. Then the light is lit.

#include "Classes/Locations/Island/LC_Lighthouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_Lighthouse : public LC_Lighthouse {
    static constexpr Flag placedInDark{"INIT_ZIVUZ_S1"}, placedInLight{"INIT_ZIVUZ_S2"}, storeDone{"CR_HO_LIGHTHOUSE_DISABLED"};
    static constexpr const char *zivuz = "CHAR_ZIVUZ", *tinkering = "ZIVUZ_FIX_WIRES_IDLE";

    // What he holds out his hand for, at the end of which dialog.
    struct Wish {
        const char *dialog, *item, *catcher, *taking, *idle;
    };
    static constexpr Wish wishes[]{
        {"DLG_CH16_D05", "CIRCUIT", "cr_circuit_consumed", "action_4_circuit", "idle_2"},
        {"DLG_CH16_D07", "PLIERS_LIGHT", "cr_pliers_light_consumed", "action_4_pilers", "idle_2"},
        {"DLG_CH16_D08", "CLASSIFIED_FILE", "cr_classified_file_consum", "action_5", "idle_4"},
    };

    static bool isTinkering() { return between("DLG_CH16_D06@END", "DLG_CH16_D07@END"); }

    void onLCLogicOpened() override {
        if (after("BB_16_11@END") && once(placedInDark)) placeHere(zivuz);
        else if (after("CS_LIGHT_IT_UP@END") && once(placedInLight)) placeHere(zivuz, "State2");
        if (after("HO_LIGHTHOUSE@TPL_1@COMPLETE") && once(storeDone)) disable("cr_ho_lighthouse");
        if (after("BB_16_11@END")) setShown("background_day_state0", before("CS_LIGHT_IT_UP@END"));
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() {
        if (after("CS_LIGHT_IT_UP@END")) {
            setCharState(zivuz, "State2");
            return runLightCharAvatarAnim("idle_1");
        }
        if (isTinkering()) playSound(tinkering);
        loop(zivuz, {{before("DLG_CH16_D05@END"), "idle_1"},
                     {before("CIRCUIT@USED"), "idle_3"},
                     {before("DLG_CH16_D06@END"), "idle_2"},
                     {before("DLG_CH16_D07@END"), "idle_1"},
                     {before("PLIERS_LIGHT@USED"), "idle_3"},
                     {before("DLG_CH16_D08@END"), "idle_2"},
                     {before("CLASSIFIED_FILE@USED"), "idle_3"},
                     {true, "idle_4"}});
    }

    // His avatar has a twin, on which the lamp's light falls.
    void runLightCharAvatarAnim(Name idle) {
        Node* avatar = nodeOf(zivuz);
        if (!avatar) return;
        Node* twin = avatar->getChildByName(avatar->getName() + "_n");
        show(twin);
        loop(twin, idle);
        loop(avatar, idle);
    }

    void updateSceneDynamicState() override {
        if (between("BB_16_11@END", "DLG_CH16_D05@END")) return runStoryDialog("DLG_CH16_D05");
        if (between("CIRCUIT@USED", "DLG_CH16_D06@END")) return runStoryDialog("DLG_CH16_D06");
        if (between("PLIERS_LIGHT@TAKEN", "DLG_CH16_D07@END")) return runStoryDialog("DLG_CH16_D07");
        if (between("PLIERS_LIGHT@USED", "DLG_CH16_D08@END")) return runStoryDialog("DLG_CH16_D08");
        if (between("CLASSIFIED_FILE@USED", "DLG_CH16_D09@END")) return runStoryDialog("DLG_CH16_D09");
        if (between("CS_LIGHT_IT_UP@END", "DLG_CH16_D10@END")) return runStoryDialog("DLG_CH16_D10");
    }

    // --- Zivuz, and what he is given

    void onQVCharSATouched(Name character, Name) override {
        if (character != zivuz) return;
        if (between("PLIERS_LIGHT@TAKEN", "DLG_CH16_D07@END") && before("DLG_CH16_D08@END")) return runStoryDialog("DLG_CH16_D07");
        chat({{between("DLG_CH16_D05@END", "CIRCUIT@USED"), "DLG_CH16_IDLE_ZIVUZ_01"},
              {between("DLG_CH16_D06@END", "PLIERS_LIGHT@TAKEN"), "DLG_CH16_IDLE_ZIVUZ_02"},
              {between("DLG_CH16_D07@END", "PLIERS_LIGHT@USED"), "DLG_CH16_IDLE_ZIVUZ_03"},
              {between("DLG_CH16_D08@END", "CLASSIFIED_FILE@USED"), "DLG_CH16_IDLE_ZIVUZ_04"},
              {between("DLG_CH16_D09@END", "DLG_CH16_D10@END"), "DLG_CH16_IDLE_ZIVUZ_05"},
              {after("DLG_CH16_D10@END"), "DLG_CH16_IDLE_ZIVUZ_06"}});
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "c_zivuz_s1" && track == "idle_1" && isTinkering()) replaySound(tinkering);
    }

    void onIBItemAdded(Name item) override {
        LC_Lighthouse::onIBItemAdded(item);
        if (item == "PLIERS_LIGHT") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        for (const Wish& wish : wishes) {
            if (item != wish.item) continue;
            disable(wish.catcher);
            // Locked: a dialog begun on the way out would end on the overlook, and his next wish would never be offered.
            play(zivuz, wish.taking).locked().hudLocked().thenLoop(wish.idle).then([this] { continueStory(); });
        }
    }

    // --- Dialogs and leaving

    void onDialogStarts(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH16_D05", "DLG_CH16_D07"})) play(zivuz, "action_1").thenLoop("idle_2");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH16_D09" && mark == "ZIVUZ_LOOK_RADOZ") play(zivuz, "action_6").thenLoop("idle_5");
    }

    void onDialogCompleted(Name dialog) override {
        for (const Wish& wish : wishes) {
            if (dialog != wish.dialog) continue;
            play(zivuz, "action_3").thenLoop("idle_3");
            enable(wish.catcher);
        }
        if (dialog == "DLG_CH16_D06") {
            play(zivuz, "action_2").then([this] { updateCharIdleStates(); });
            openErrand("HO_LIGHTHOUSE", "cr_ho_lighthouse");
        }
        if (dialog == "DLG_CH16_D09") play(zivuz, "action_7").thenLoop("idle_4");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene == "OVERLOOK" && after("DLG_CH16_D10@END")) leaveForChapter("CH17", scene, mode);
    }
};

const SceneLogic<CH16_Lighthouse> ch16Lighthouse{"LIGHTHOUSE", {"CH16", "CH16_LIGHT_ON"}};
