// Bird reads the recipe and sends Radoz for charcoal and a mortar. If the charcoal comes first, they mix it here.
// The chapter ends with a last word from her.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Rooms/CH5/CH5_Routes.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH5_Kitchen : public LC_Kitchen {
    static constexpr Flag searchOffered{"HO_INITED"}, searchClosed{"HO_DEINIT"}, outsideOpened{"BACKYARD_OPND"}, tableOffered{"MULTICONSUMER_ON"},
        mixingClosed{"MG_CLOSED"};
    static constexpr Saved<int> thingsOnTable{"NUM_ITEMS"};

    static bool choseCharcoal() { return after("ACTIVATED_CHARCOAL@CHOICE"); }
    static bool choseMortar() { return after("MORTAR_AND_PESTLE@CHOICE"); }

    void onLCLogicOpened() override {
        if (after("HO_KITCHEN@TPL_2@COMPLETE") && once(searchClosed)) closeErrand("HO_KITCHEN", "cr_island_ho");
        restoreNoneFinishedStates();
        updateCharIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void restoreNoneFinishedStates() {
        if (after("DETOX_RECIPE@TAKEN") && ch5::isOnCharcoalRoute() && !profile().isSceneUnlock("BACKYARD") && !outsideOpened) openOutside();
        const bool needsMortar = (choseMortar() && before("HO_KITCHEN@TPL_2@COMPLETE")) ||
                                 (choseCharcoal() && after("ACTIVATED_CHARCOAL@TAKEN") && after("DLG_CH5_D15@END"));
        if (after("DLG_CH5_D3@END") && needsMortar) offerSearch();
        if (after("CHARCOAL@TAKEN") && after("MORTAR_AND_PESTLE@TAKEN") && once(tableOffered)) enable("cr_charcoal", "cr_mortar");
        if (after("MG_CHARCOAL_MIXTURE@END") && once(mixingClosed)) closeErrand("MG_CHARCOAL_MIXTURE", "cr_mixture_mg");
    }

    void updateSceneStaticState() {
        for (const char* placeholder : {"placeholder1", "placeholder2"}) setShown(placeholder, before("DLG_CH5_D16@END"));
        if (after("MORTAR_AND_PESTLE@USED")) show("mortar_and_pestle");
        if (after("MG_CHARCOAL_MIXTURE@END")) hide("charcoal");
        else if (after("ACTIVATED_CHARCOAL@USED")) show("charcoal");
        if (after("ACTIVATED_CHARCOAL@TAKEN")) show("scale", "detox_recipe");
    }

    void updateSceneDynamicState() override {
        if (after("DLG_CH5_D2@END") && between("DETOX_RECIPE@USED", "DLG_CH5_D3@START")) return runStoryDialog("DLG_CH5_D3");
        if (choseMortar() && between("MORTAR_AND_PESTLE@TAKEN", "DLG_CH5_D6@START")) return runStoryDialog("DLG_CH5_D6");
        if (!choseCharcoal() || !between("ACTIVATED_CHARCOAL@TAKEN", "DLG_CH5_D5@END")) return;
        if (before("DLG_CH5_D15@END")) return runStoryDialog("DLG_CH5_D15");
        if (between("MORTAR_AND_PESTLE@TAKEN", "DLG_CH5_D4@START")) return runStoryDialog("DLG_CH5_D4");
        if (between("CHARCOAL_MIXTURE@TAKEN", "DLG_CH5_D5@START")) return runStoryDialog("DLG_CH5_D5");
    }

    void offerSearch() {
        if (once(searchOffered)) openErrand("HO_KITCHEN", "cr_island_ho");
    }

    static void openOutside() {
        for (const char* scene : {"BACKYARD", "GREENHOUSE", "GARDEN"}) unlockScene(scene);
        outsideOpened.set();
    }

    // --- Bird. She cooks, listens, or holds her hand out.

    void updateCharIdleStates() {
        const bool isMixed = after("MG_CHARCOAL_MIXTURE@END");
        if (between("DETOX_RECIPE@TAKEN", "DLG_CH5_D2@END")) return placeBird("idle_1");
        if (between("DLG_CH5_D2@END", "DETOX_RECIPE@USED")) return placeBird("idle_3");
        if (between("DETOX_RECIPE@USED", "DLG_CH5_D3@END")) return placeBird("idle_2");
        if (choseCharcoal() && before("ACTIVATED_CHARCOAL@TAKEN")) return placeBird("idle_2");
        if (choseCharcoal() && before("DLG_CH5_D15@END")) return placeBird("idle_1");
        // On this route she may be in the greenhouse.
        if (choseMortar() && !isMixed) return loop("CHAR_BIRD", "idle_2");
        if (after("DLG_CH5_D15@END") && !isMixed) return placeBird("idle_2");
        if ((choseCharcoal() && isMixed) || after("DLG_CH5_D16@END")) return placeBird("idle_1");
    }

    void placeBird(Name pose) {
        placeHere("CHAR_BIRD");
        if (pose == "idle_1") playSound("BIRD_PREPARING_FOOD");
        loop("CHAR_BIRD", pose);
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "c_bird" && track == "idle_1") playSound("BIRD_PREPARING_FOOD");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_BIRD") return;
        if (between("DETOX_RECIPE@TAKEN", "DLG_CH5_D2@END")) return runStoryDialog("DLG_CH5_D2");
        chat({{between("MORTAR_AND_PESTLE@CHOICE", "HO_KITCHEN@TPL_2@COMPLETE"), "DLG_CH5_IDLE_BIRD_02"},
              {between("ACTIVATED_CHARCOAL@CHOICE", "ACTIVATED_CHARCOAL@TAKEN"), "DLG_CH5_IDLE_BIRD_03"},
              {between("ACTIVATED_CHARCOAL@TAKEN", "HO_KITCHEN@TPL_2@COMPLETE"), "DLG_CH5_IDLE_BIRD_02"},
              {between("MORTAR_AND_PESTLE@TAKEN", "ACTIVATED_CHARCOAL@TAKEN"), "DLG_CH5_IDLE_BIRD_03"},
              {between("DLG_CH5_D5@END", "CHARCOAL_MIXTURE@USED"), "DLG_CH5_IDLE_BIRD_05"},
              {between("CHARCOAL_MIXTURE@USED", "DLG_CH5_D16@END"), "DLG_CH5_IDLE_BIRD_10"},
              {between("DLG_CH5_D4@END", "MG_CHARCOAL_MIXTURE@END"), "DLG_CH5_IDLE_BIRD_04"},
              {between("DLG_CH5_D16@END", "DLG_CH5_D14@END"), "DLG_CH5_D14"},
              {after("DLG_CH5_D14@END"), "DLG_CH5_IDLE_BIRD_07"},
              {between("DLG_CH5_D2@END", "DETOX_RECIPE@USED"), "DLG_CH5_IDLE_BIRD_01"}});
    }

    // --- Items

    void onIBItemAdded(Name item) override {
        LC_Kitchen::onIBItemAdded(item);
        if (!isOneOf(item, {"MORTAR_AND_PESTLE", "CHARCOAL_MIXTURE"})) return;
        updateCharIdleStates();
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "MORTAR_AND_PESTLE") putOnTable("mortar_and_pestle");
        if (item == "ACTIVATED_CHARCOAL") putOnTable("charcoal");
        if (item != "DETOX_RECIPE") return;
        disable("cr_recipe");
        playSound("BIRD_TAKES_RECIPE");
        play("CHAR_BIRD", "action_3").thenLoop("idle_2");
        continueStory();
    }

    void putOnTable(Name thing) {
        thingsOnTable.set(thingsOnTable + 1);
        if (thingsOnTable == 2) {
            disable("cr_charcoal", "cr_mortar", "cr_mg_bbt");
            openErrand("MG_CHARCOAL_MIXTURE", "cr_mixture_mg");
        }
        act(thing, "action");
    }

    // --- Dialogs. The last is run as an idle one, and so doesn't report its own points.

    void onDialogStarts(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH5_D2", "DLG_CH5_D15"})) {
            stopSound("BIRD_PREPARING_FOOD");
            play("CHAR_BIRD", "action_1").thenLoop("idle_2");
        }
        if (dialog == "DLG_CH5_D4") {
            playSound("BIRD_POINTS_TO_TABLE");
            play("CHAR_BIRD", "action_4").thenLoop("idle_2");
        }
        if (dialog == "DLG_CH5_D14") report("DLG_CH5_D14@START");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH5_D2") {
            playSound("BIRD_STOPS_HAND_OUT");
            play("CHAR_BIRD", "action_2").thenLoop("idle_3");
            enable("cr_recipe");
        }
        if (dialog == "DLG_CH5_D15" || (dialog == "DLG_CH5_D3" && choseMortar())) offerSearch();
        if (dialog == "DLG_CH5_D6" || (dialog == "DLG_CH5_D3" && choseCharcoal())) openOutside();
        if (dialog == "DLG_CH5_D4") {
            tableOffered.set();
            enable("cr_charcoal", "cr_mortar", "cr_mg_bbt");
        }
        if (dialog == "DLG_CH5_D14") report("DLG_CH5_D14@END");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene != "BASEMENT_HALL" || before("DLG_CH5_D14@END")) return;
        mode = "CH6";
        enterChapter("CH6");
    }
};

const SceneLogic<CH5_Kitchen> ch5Kitchen{"KITCHEN", {"CH5"}};
