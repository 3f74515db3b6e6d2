#include "Classes/Locations/House/LC_Safari.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zod is asked about the video, by Radoz alone or with Zivuz. When he has stormed out, she searches his suite.
class CH27_Safari : public LC_Safari {
    static constexpr Flag alone{"LOGIC_A"}, withZivuz{"LOGIC_B"}, quarrelPlanned{"GARDEN_TRANSITION_INIT"};

    void onLCLogicOpened() override {
        if (before("TELL_ZOD@CHOICE")) {
            if (after("DLG_CH27_D03@END") && once(withZivuz)) placeHere({"CHAR_ZOD", "CHAR_ZIVUZ"});
        } else if (once(alone)) {
            placeHere("CHAR_ZOD");
        } else if (after("CS_SPEAKING_OUT_LOUD_B@END")) {
            removeCharFromCurrentScene("CHAR_ZOD");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (alone) {
            if (once(quarrelPlanned)) addTransitionCS("GARDEN", "CH27", "CS_SPEAKING_OUT_LOUD_B", OnTheWay::Mandatory);
            if (before("DLG_CH27_D05@END")) return runStoryDialog("DLG_CH27_D05");
            if (before("CS_SPEAKING_OUT_LOUD_B@END")) return teleportToScene("GARDEN", "CH27");
            if (between("CH27_SAFARI_CLOSED", "BB_27_04@END")) return showStoryBBT("BB_27_04");
            if (between("FAKE_NAIL@TAKEN", "BB_27_06@END")) return showStoryBBT("BB_27_06");
        } else if (withZivuz) {
            if (before("DLG_CH27_D04@END")) return runStoryDialog("DLG_CH27_D04");
            if (before("CS_SPEAKING_OUT_LOUD_A@END")) return runCutscene("CS_SPEAKING_OUT_LOUD_A");
            if (before("BB_27_17@END")) return showStoryBBT("BB_27_17");
            if (between("FAKE_NAIL@TAKEN", "BB_27_18@END")) return showStoryBBT("BB_27_18");
        }
    }

    void onIBItemAdded(Name item) override {
        LC_Safari::onIBItemAdded(item);
        if (item != "FAKE_NAIL") return;
        disable("cr_garden_locked");
        alone ? showIdleBBT("BB_27_05") : continueStory();
    }

    // --- Dialogs, texts and comics

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH27_D04", "DLG_CH27_D05"})) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (isOneOf(text, {"BB_27_17", "BB_27_04"})) openErrand("HO_SAFARI", "cr_ho_safari");
        if (text == "BB_27_05") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Safari::onCSFinishShowLastPage(cutscene);
        if (isOneOf(cutscene, {"CS_SPEAKING_OUT_LOUD_A", "CS_SPEAKING_OUT_LOUD_B"})) removeCharFromCurrentScene("CHAR_ZOD");
        if (cutscene != "CS_SPEAKING_OUT_LOUD_A") return;
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        enable("cr_garden_locked");
    }

    void onCSEnded(Name cutscene) override {
        LC_Safari::onCSEnded(cutscene);
        if (cutscene == "CS_SPEAKING_OUT_LOUD_A") continueStory();
    }
};

const SceneLogic<CH27_Safari> ch27Safari{"SAFARI", {"CH27"}};
