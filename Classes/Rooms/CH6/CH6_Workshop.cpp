// Kat and Radoz test Zivuz's dinner for poison.

#include "Classes/Locations/House/LC_Workshop.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_Workshop : public LC_Workshop {
    static constexpr Flag katPlaced{"CHAR_KAT_INITED"}, searchClosed{"CR_HO_WORKSHOP_DISABLED"}, tableOffered{"CR_TABLE_ENABLED"},
        analyserClosed{"FOOD_SAMPLES_MG_DISABLED"}, katGone{"WORKSHOP_EXIT_AFTER_LOGIC"};

    void onLCLogicOpened() override {
        updateWantedItem();
        if (after("HO_WORKSHOP@TPL_1@COMPLETE") && once(searchClosed)) disable("cr_ho_workshop");
        if (after("HO_WORKSHOP@TPL_1@COMPLETE") && once(tableOffered)) enable("cr_table");
        if (after("MG_FOOD_SAMPLES@END") && once(analyserClosed)) disable("cr_mg_food_samples");
        updateCharsIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void updateCharsIdleStates() {
        if (once(katPlaced)) placeHere("CHAR_KAT", "State2");
        if (between("DLG_CH6_D08@END", "DLG_CH6_D12@END")) {
            placeHere("CHAR_KAT", "State4");
            for (const char* slot : {"Resault", "shadow_analysis", "earring"}) setSlotShown("CHAR_KAT", slot, false);
        }
        if (before("ANALYSIS_RESULT@TAKEN")) return;
        setSlotShown("CHAR_KAT", "Resault", true);
        for (const char* slot : {"Food_container", "shadow_samples", "earring"}) setSlotShown("CHAR_KAT", slot, false);
    }

    void updateSceneStaticState() {
        if (after("HO_WORKSHOP@TPL_1@COMPLETE")) show("food_container");
        if (after("MG_FOOD_SAMPLES@END")) hide("unitest_device");
        else if (after("UNITEST_DEVICE@USED")) show("unitest_device");
        if (after("MG_FOODSAMPLES_OPENDED")) show("unitest_monitor");
    }

    void updateSceneDynamicState() override {
        if (before("DLG_CH6_D08@END")) return runStoryDialog("DLG_CH6_D08");
        if (before("FOOD_SAMPLES@USED")) return katWaits();
        if (before("DLG_CH6_D09@END")) return runStoryDialog("DLG_CH6_D09");
        if (between("UNITEST_DEVICE@TAKEN", "DLG_CH6_D20@END")) return runStoryDialog("DLG_CH6_D20");
        if (between("UNITEST_DEVICE@USED", "DLG_CH6_D10@END")) return runStoryDialog("DLG_CH6_D10");
        if (between("ANALYSIS_RESULT@TAKEN", "DLG_CH6_D11@END")) return runStoryDialog("DLG_CH6_D11");
        if (between("DLG_CH6_D11@END", "ANALYSIS_RESULT@USED")) return katWaits();
        if (between("ANALYSIS_RESULT@USED", "DLG_CH6_D12@END")) return runStoryDialog("DLG_CH6_D12");
    }

    // --- Kat, and what she is given

    void katWaits() { play("CHAR_KAT", "idle_claim"); }

    void katMoves(Name track, Name sound) {
        playSound(sound);
        act("CHAR_KAT", track);
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_KAT") return;
        chat({{before("FOOD_SAMPLES@USED"), "DLG_CH6_IDLE_KAT_05"},
              {before("UNITEST_DEVICE@TAKEN"), "DLG_CH6_IDLE_KAT_06"},
              {before("UNITEST_DEVICE@USED"), "DLG_CH6_IDLE_KAT_06_01"},
              {before("ANALYSIS_RESULT@TAKEN"), "DLG_CH6_IDLE_KAT_06_02"},
              {before("ANALYSIS_RESULT@USED"), "DLG_CH6_IDLE_KAT_07"},
              {after("DLG_CH6_D12@END"), "DLG_CH6_IDLE_KAT_07_01"}});
    }

    void updateWantedItem() {
        if (Node* consumer = nodeOf("cr_kat_consumer")) consumer->setCustomID(before("FOOD_SAMPLES@USED") ? "FOOD_SAMPLES" : "ANALYSIS_RESULT");
    }

    void onInvItemConsumed(Name item) override {
        updateCharsIdleStates();
        if (item == "UNITEST_DEVICE") {
            disable("cr_table");
            updateSceneStaticState();
            act("unitest_device", "action").hudLocked().then([this] { continueStory(); });
        }
        if (!isOneOf(item, {"FOOD_SAMPLES", "ANALYSIS_RESULT"})) return;
        disable("cr_kat_consumer");
        katMoves("take", item == "FOOD_SAMPLES" ? "KAT_TAKES_FOOD_SAMPLES" : "KAT_TAKES_RESULTS");
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_Workshop::onIBItemAdded(item);
        if (isOneOf(item, {"UNITEST_DEVICE", "ANALYSIS_RESULT"})) continueStory();
    }

    // --- Dialogs and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH6_D11") katMoves("claim", "KAT_HAND_OUT");
        if (dialog == "DLG_CH6_D20") katMoves("point_on_table", "KAT_SHOWS_TO_ANALISER");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH6_D08") {
            placeHere("CHAR_KAT", "State4");
            setSlotShown("CHAR_KAT", "earring", false);
            katMoves("claim", "KAT_HAND_OUT");
        }
        if (dialog == "DLG_CH6_D08" || dialog == "DLG_CH6_D11") {
            updateWantedItem();
            enable("cr_kat_consumer");
        }
        if (dialog == "DLG_CH6_D09") openErrand("HO_WORKSHOP", "cr_ho_workshop");
        if (dialog != "DLG_CH6_D10") return;
        openErrand("MG_FOOD_SAMPLES", "cr_mg_food_samples");
        updateSceneStaticState();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH6_D12@END") && once(katGone)) dismiss("CHAR_KAT", "State4");
    }
};

const SceneLogic<CH6_Workshop> ch6Workshop{"WORKSHOP", {"CH6"}};
