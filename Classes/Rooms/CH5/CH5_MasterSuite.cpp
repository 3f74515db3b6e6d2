#include "Classes/Rooms/CH5/CH5_MasterSuite.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH5_MasterSuite::onLCLogicOpened() {
    holdUp({"hand_with_recipe", "cr_mortar", "cr_charcoal", "cr_down_side"}, 0.7f);
    setCUStateFunc("cu_parrot_cage", [this] { updateCageCUState(); });
    if (before("FOLDER@TAKEN")) disable("cr_cu_master_suite_parrot");
    disableHandWithRecipeCatchers();
    sideScenesDependencies();
    updateCharsIdleStates();
    repair(leftKnot.undoing, rightKnot.undoing);
    updateSceneStaticState();
    continueStory();
    loop("anim_parrot", "idle");
    playSound("PARROT_ACTION_SCENE");
}

void CH5_MasterSuite::sideScenesDependencies() {
    if (once(charactersPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_KAT"});
    if (after("FOLDER@TAKEN") && once(folderAsked)) enable("cr_folder", "cr_cu_master_suite_parrot");
    if (after("KAT_WENT_TO_CH5_MASTER") && once(katReturned)) placeHere("CHAR_KAT");
}

// The latest stage of the story comes first.
void CH5_MasterSuite::updateCharsIdleStates() {
    loop("CHAR_ZIVUZ", {{after("KAT_WENT_TO_CH5_MASTER"), "idle_4"},
                        {after("CS_ZIVUZ_SECRET@START"), "idle_5"},
                        {after("BB_5_07@END"), "idle_2"},
                        {cageCovered, "idle_1"},
                        {after("CS_ZIVUZ_DETOX@END"), "idle_4"},
                        {after("DLG_CH5_D1@END"), "idle_3"},
                        {true, "idle_1"}});
    loop("CHAR_KAT", {{after("KAT_WENT_TO_CH5_MASTER"), "idle_1"},
                      {after("CHARCOAL_MIXTURE@USED"), "idle_4"},
                      {after("DLG_CH5_D10@END"), "idle_3"},
                      {after("CHARCOAL_MIXTURE@TAKEN"), "idle_2"},
                      {true, "idle_1"}});
}

void CH5_MasterSuite::updateSceneDynamicState() {
    if (before("DLG_CH5_D1@END")) return runStoryDialog("DLG_CH5_D1");
    if (between("CAMERA@MASTER_SUITE_FILE_LOGO@END", "BB_5_11@END")) return showStoryBBT("BB_5_11");
    if (between("BB_5_27@END", "CAMERA@MASTER_SUITE_FILE_LOGO@END")) return runCameraWithTemplate("MASTER_SUITE_FILE_LOGO");
    if (between("CS_ZIVUZ_SECRET@END", "BB_5_27@END")) return showStoryBBT("BB_5_27");
    if (between("FOLDER@USED", "CS_ZIVUZ_SECRET@END")) return runCutscene("CS_ZIVUZ_SECRET");
    if (cageCovered && before("BB_5_07@END")) return showStoryBBT("BB_5_07");
    if (between("BB_5_07@END", "DLG_CH5_D11@END")) return runStoryDialog("DLG_CH5_D11");
    if (between("CS_ZIVUZ_DETOX@END", "BB_5_08@END")) return showStoryBBT("BB_5_08");
    if (between("CHARCOAL_MIXTURE@USED", "CS_ZIVUZ_DETOX@END")) return runCutscene("CS_ZIVUZ_DETOX");
    if (between("CHARCOAL_MIXTURE@TAKEN", "DLG_CH5_D10@END")) return runStoryDialog("DLG_CH5_D10");
    if (after("DETOX_RECIPE@TAKEN") && !isRecipeRead()) return runHandWithRecipeAnim();
    if (isRecipeRead() && before("BB_5_10@END")) return showStoryBBT("BB_5_10");
    if (before("CS_ZIVUZ_SEIZURE@END")) return runCutscene("CS_ZIVUZ_SEIZURE");
}

// --- Characters

void CH5_MasterSuite::sitZivuzUp() {
    playSound("RUBBEN_SITS_IN_BED");
    play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
}

void CH5_MasterSuite::onQVCharSATouched(Name character, Name) {
    if (character == "CHAR_KAT")
        chat({{after("KAT_WENT_TO_CH5_MASTER"), "DLG_CH5_IDLE_KAT_06"},
              {after("DLG_CH5_D10@END"), "DLG_CH5_IDLE_KAT_03"},
              {after("CS_ZIVUZ_SEIZURE@END"), "DLG_CH5_IDLE_KAT_01"},
              {before("CS_ZIVUZ_SEIZURE@START"), "DLG_CH5_IDLE_KAT_04"}});
    if (character != "CHAR_ZIVUZ") return;
    if (after("CS_ZIVUZ_SECRET@END")) {
        if (once(sleeperSeen)) showIdleBBT("BB_5_13");
    } else if (after("DLG_CH5_D11@END")) {
        runIdleDialog("DLG_CH5_IDLE_ZIVUZ_01");
    } else if (after("DETOX_RECIPE@TAKEN")) {
        showIdleBBT("BB_5_05");
    }
}

// --- Items

void CH5_MasterSuite::onIBItemAdded(Name item) {
    LC_MasterSuite::onIBItemAdded(item);
    if (item != "DETOX_RECIPE") return;
    loop("CHAR_KAT", "idle_1");
    runHandWithRecipeAnim();
}

void CH5_MasterSuite::onStoryPointReached(Name point) {
    if (point == "CHARCOAL_MIXTURE@USED") {
        disable("cr_mixture");
        play("CHAR_KAT", "action_3").thenLoop("idle_4").then([this] { continueStory(); });
    }
    if (point == "FOLDER@USED") {
        disable("cr_folder");
        updateSceneStaticState();
        continueStory();
    }
}

// --- Dialogs, texts and the photo

void CH5_MasterSuite::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (dialog != "DLG_CH5_D1") return;
    if (mark == "CHANGE_STATE_ZIVUZ") sitZivuzUp();
    if (mark == "CHANGE_STATE_KAT") play("CHAR_KAT", "action_1").thenLoop("idle_2");
}

void CH5_MasterSuite::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH5_D1") continueStory();
    if (dialog != "DLG_CH5_D10") return;
    enable("cr_mixture");
    play("CHAR_KAT", "action_2").thenLoop("idle_3");
}

void CH5_MasterSuite::onBlackBarFinish(Name text) {
    if (text == "BB_5_07") {
        sitZivuzUp();
        updateSceneStaticState();
    }
    if (isOneOf(text, {"BB_5_07", "BB_5_27"})) continueStory();
    onRecipeTextFinish(text);
}

void CH5_MasterSuite::onCameraTemplateFinish(Name photo) {
    if (photo != "MASTER_SUITE_FILE_LOGO") return;
    unlockScene("STARSHIP");
    continueStory();
}

// --- Comics

void CH5_MasterSuite::onCSStarted(Name cutscene) {
    LC_MasterSuite::onCSStarted(cutscene);
    if (cutscene != "CS_ZIVUZ_DETOX") return;
    lockScene("STARSHIP");
    updateSceneStaticState();
}

void CH5_MasterSuite::onCSStartShowFirstPage(Name cutscene) {
    if (cutscene == "CS_ZIVUZ_DETOX") dismiss("CHAR_KAT", "State1");
    if (isOneOf(cutscene, {"CS_ZIVUZ_DETOX", "CS_ZIVUZ_SEIZURE"})) stopSound("PARROT_ACTION_SCENE");
    if (cutscene == "CS_ZIVUZ_SECRET") updateCharsIdleStates();
}

void CH5_MasterSuite::onCSFinishShowLastPage(Name cutscene) {
    LC_MasterSuite::onCSFinishShowLastPage(cutscene);
    if (!isOneOf(cutscene, {"CS_ZIVUZ_DETOX", "CS_ZIVUZ_SEIZURE"})) return;
    updateCharsIdleStates();
    cutscene == "CS_ZIVUZ_DETOX" ? enable("cr_cu_parrot_cage") : receive("DETOX_RECIPE");
    playSound("PARROT_ACTION_SCENE");
}

void CH5_MasterSuite::onCSEnded(Name cutscene) {
    LC_MasterSuite::onCSEnded(cutscene);
    if (isOneOf(cutscene, {"CS_ZIVUZ_DETOX", "CS_ZIVUZ_SECRET"})) continueStory();
    if (cutscene != "CS_ZIVUZ_SEIZURE") return;
    // Until the hand with the recipe is up.
    lockTouches();
    checkReceivedItems();
}

const SceneLogic<CH5_MasterSuite> ch5MasterSuite{"MASTER_SUITE", {"CH5"}};
