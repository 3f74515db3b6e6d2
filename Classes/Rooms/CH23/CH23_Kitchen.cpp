// Radoz shares out the rations with Bird, and later begs one more for Zod.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH23_Kitchen : public LC_Kitchen {
    static constexpr Flag birdPlaced{"CHAR_BIRD_INIT"}, rationsPutAway{"MG_DISABLED"};

    bool isBirdTurned_ = false; // or about to be

    void onLCLogicOpened() override {
        if (after("DLG_CH23_03@END") && once(birdPlaced)) placeHere("CHAR_BIRD");
        if (after("MG_FOOD_RATION@END") && once(rationsPutAway)) closeErrand("MG_FOOD_RATION", "cr_mg_food_ration");
        loop("CHAR_BIRD", "idle_1");
        setShown("stickers_arranged", after("MG_FOOD_RATION@END"));
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Kitchen::onAnimateSceneAppearanceEnded();
        if (between("DLG_CH23_03@END", "DLG_CH23_04@START")) runStoryDialog("DLG_CH23_04");
    }

    void updateSceneDynamicState() override {
        if (between("MG_FOOD_RATION@END", "DLG_CH23_05@END")) return runStoryDialog("DLG_CH23_05");
        if ((after("DLG_CH23_06J@END") || after("DLG_CH23_06M@END")) && before("DLG_CH23_07@END")) return runStoryDialog("DLG_CH23_07");
    }

    // --- Bird looks up from her work, and goes back to it

    void birdLooksDown(float delay) {
        runAfter(delay, [this] { play("CHAR_BIRD", "action_2").thenLoop("idle_1").then([this] { isBirdTurned_ = false; }); });
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_BIRD") return;
        if (!between("DLG_CH23_04@END", "MG_FOOD_RATION@END"))
            return chat({{between("DLG_CH23_07@END", "BB_23_06@END"), "DLG_CH23_IDLE_BIRD_04"}, {after("DLG_CH23_05@END"), "DLG_CH23_IDLE_BIRD_03"}});
        runIdleDialog("DLG_CH23_IDLE_BIRD_02");
        if (!std::exchange(isBirdTurned_, true)) play("CHAR_BIRD", "action_1").thenLoop("idle_2").then([this] { birdLooksDown(1); });
    }

    void onDialogStarts(Name dialog) override {
        if (dialog != "DLG_CH23_04") return;
        isBirdTurned_ = true;
        runAfter(0.5f, [this] { play("CHAR_BIRD", "action_1").thenLoop("idle_2"); });
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH23_04") return;
        openErrand("MG_FOOD_RATION", "cr_mg_food_ration");
        birdLooksDown(1.2f);
    }
};

const SceneLogic<CH23_Kitchen> ch23Kitchen{"KITCHEN", {"CH23"}};
