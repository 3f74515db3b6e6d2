// A black coat lies in Vovir's suite, and the tree insignia in her reading nook. Radoz believes her, or doesn't.

#include "Classes/Locations/House/LC_ForestSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH17_ForestSuite : public LC_ForestSuite {
    static constexpr Flag vovirPlaced{"LOGIC_START_A"}, nookOpened{"HO_UNLOCKED"};

    void onLCLogicOpened() override {
        if (after("CS_THE_TRENCH_COAT_FOUND@END") && once(vovirPlaced)) placeHere("CHAR_VOVIR");
        loop("CHAR_VOVIR", after("DLG_CH17_D07@END") ? "idle_2" : "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (after("BB_17_10@END") || after("BB_17_09@END") || after("BB_17_26@END")) return;
        if (vovirPlaced && before("DLG_CH17_D07@END")) return runStoryDialog("DLG_CH17_D07");
        if (between("DLG_CH17_D07@END", "BB_17_48@END")) return showStoryBBT("BB_17_48");
        if (between("BB_17_48@END", "CAMERA@BLACK_COAT@END")) return runCameraWithTemplate("BLACK_COAT");
        if (between("CAMERA@BLACK_COAT@END", "DLG_CH17_D08@END")) return runStoryDialog("DLG_CH17_D08");
        if (after("DLG_CH17_D08@END") && once(nookOpened)) return openErrand("HO_FOREST_SUITE", "cr_ho_forest_suite");
        if (between("TREE_INSIGNIA@TAKEN", "DLG_CH17_D09@END")) return runStoryDialog("DLG_CH17_D09");
        if (after("DLG_CH17_D09@END"))
            return showStoryBBT(firstOf({{before("SKULL_INSIGNIA@TAKEN"), "BB_17_10"}, {after("SKULL_INSIGNIA@USED"), "BB_17_26"}, {true, "BB_17_09"}}));
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_VOVIR") return;
        if (before("DLG_CH17_D09@END")) return chat({{after("DLG_CH17_D08@END"), "DLG_CH17_IDLE_VOVIR_04"}});
        chat({{after("BELIEVE@CHOICE"), "DLG_CH17_IDLE_VOVIR_05"}, {after("DONT_TRUST@CHOICE"), "DLG_CH17_IDLE_VOVIR_06"}});
    }

    void onIBItemAdded(Name item) override {
        LC_ForestSuite::onIBItemAdded(item);
        continueStory();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH17_D07") return continueStory();
        lockMainGui(); // until the text that follows is over
        play("CHAR_VOVIR", "action_1").thenLoop("idle_2").then([this] { continueStory(); });
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_17_48") return;
        unlockMainGui();
        continueStory();
    }

    void onCameraTemplateFinish(Name) override { continueStory(); }
};

const SceneLogic<CH17_ForestSuite> ch17ForestSuite{"FOREST", {"CH17"}};
