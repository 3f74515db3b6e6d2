// The charcoal is on the potting bench. If Radoz has the mortar already, Bird comes along and they mix it here.

#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Rooms/CH5/CH5_Routes.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH5_Greenhouse : public LC_Greenhouse {
    static constexpr Flag searchOffered{"START_STATE_INITED"}, searchClosed{"HO_GREENHOUSE_COMPLETE"}, mixingClosed{"CHARCOAL_MIXTURE_COMPLETE"},
        birdGone{"BIRD_CAME_OUT"};
    static constexpr Saved<int> thingsOnTable{"NUM_ITEMS"};

    void onLCLogicOpened() override {
        if (ch5::isSentOutside()) sideScenesDependencies();
        loop("CHAR_BIRD", "idle1_my");
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        if (once(searchOffered)) {
            if (ch5::isOnMortarRoute()) placeHere("CHAR_BIRD");
            openErrand("HO_GREENHOUSE", "cr_greenhouse_ho");
        }
        if (after("HO_GREENHOUSE@TPL_1@COMPLETE") && once(searchClosed)) disable("cr_greenhouse_ho");
        if (ch5::isOnMortarRoute() && after("MG_CHARCOAL_MIXTURE@END") && once(mixingClosed)) disable("cr_mixture_mg");
    }

    void updateSceneStaticState() {
        for (const char* tool : {"scale", "detox_recipe"}) setShown(tool, ch5::isOnMortarRoute());
        setShown("charcoal", between("ACTIVATED_CHARCOAL@USED", "MG_CHARCOAL_MIXTURE@END"));
        setShown("mortar_and_pestle", after("MORTAR_AND_PESTLE@USED"));
    }

    void updateSceneDynamicState() override {
        if (ch5::isOnMortarRoute() && between("CHARCOAL_MIXTURE@TAKEN", "DLG_CH5_D8@END")) return runStoryDialog("DLG_CH5_D8");
        if (!searchOffered || before("ACTIVATED_CHARCOAL@TAKEN")) return;
        if (between("ACTIVATED_CHARCOAL@CHOICE", "BB_5_06@END")) return showStoryBBT("BB_5_06");
        if (between("MORTAR_AND_PESTLE@CHOICE", "DLG_CH5_D7@END")) return runStoryDialog("DLG_CH5_D7");
    }

    // --- Bird

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_BIRD") return;
        chat({{after("DLG_CH5_D8@END"), "DLG_CH5_IDLE_BIRD_09"}, {after("DLG_CH5_D7@END"), "DLG_CH5_IDLE_BIRD_08"}, {true, "DLG_CH5_IDLE_BIRD_06"}});
    }

    void pointToTable() {
        const auto* bird = nodeOf<BSpineAnimation>("CHAR_BIRD");
        if (!bird || bird->getCurTrackName() == "action1_my") return;
        play("CHAR_BIRD", "action1_my").thenLoop("idle1_my");
        playSound("BIRD_POINTS_TO_TABLE");
    }

    // --- Items

    void onIBItemAdded(Name item) override {
        LC_Greenhouse::onIBItemAdded(item);
        if (isOneOf(item, {"ACTIVATED_CHARCOAL", "CHARCOAL_MIXTURE"})) continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (!isOneOf(item, {"MORTAR_AND_PESTLE", "ACTIVATED_CHARCOAL"})) return;
        thingsOnTable.set(thingsOnTable + 1);
        if (thingsOnTable == 2) {
            disable("cr_charcoal", "cr_mortar", "cr_bbt");
            openErrand("MG_CHARCOAL_MIXTURE", "cr_mixture_mg");
        }
        act(item == "MORTAR_AND_PESTLE" ? "mortar_and_pestle" : "charcoal", "action");
        updateSceneStaticState();
    }

    // --- Dialogs, and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH5_IDLE_BIRD_08") pointToTable();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH5_D7") return;
        pointToTable();
        enable("cr_charcoal", "cr_mortar", "cr_bbt");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene == "MG_CHARCOAL_MIXTURE") mode = "BACK_2";
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH5_D8@END") && once(birdGone)) sendAway("CHAR_BIRD");
    }
};

const SceneLogic<CH5_Greenhouse> ch5Greenhouse{"GREENHOUSE", {"CH5"}};
