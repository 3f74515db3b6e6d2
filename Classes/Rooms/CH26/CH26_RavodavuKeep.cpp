#include "Classes/Rooms/CH26/CH26_RavodavuKeep.h"

#include "Classes/Rooms/CH26/HavenParty.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH26_RavodavuKeep::onLCLogicOpened() {
    setCUStateFunc("cu_genie_in_bush", [this] { updateCUGenieInBush(); });
    sideScenesDependencies();
    for (const Branch& branch : branches) repair(branch.pulling);
    updateCharIdleStates();
    updateSceneStaticState();
    continueStory();
}

void CH26_RavodavuKeep::sideScenesDependencies() {
    if (after("CS_ITS_CHIMPANZEE@END") && once(partyPlaced)) {
        placeHere("CHAR_ZIVUZ");
        for (const char* guest : havenParty) placeHere(guest);
    } else if (after("DLG_CH26_D13@END") && once(zivuzBack)) {
        placeHere("CHAR_ZIVUZ");
        openErrand("HO_RAVODAVU_KEEP", "cr_ho_ravodavu");
    }
}

void CH26_RavodavuKeep::updateCharIdleStates() {
    if (partyPlaced && before("DLG_CH26_D12@END")) {
        if (before("DLG_CH26_D08@END"))
            for (const char* guest : havenParty) {
                setCharState(guest, "State1");
                loop(guest, "idle_1");
            }
        setCharState("CHAR_ZIVUZ", "State1");
        loop("CHAR_ZIVUZ", {{before("DLG_CH26_D07@END"), "idle_1"},
                            {before("HANDHELD_CONSOLE@USED"), "idle_4"},
                            {before("DLG_CH26_D08_1@END"), "idle_5"},
                            {before("DLG_CH26_D09@END"), "idle_6"},
                            {after("SMALL_TREAT@USED"), "idle_3"},
                            {after("ZIVUZ_FEED@CHOICE"), "idle_7"},
                            {after("RADOZ_FEED@CHOICE"), "idle_6"}});
    } else if (zivuzBack && before("DLG_CH26_D14@END")) {
        setCharState("CHAR_ZIVUZ", "State1");
        loop("CHAR_ZIVUZ", {{before("RUBENS_PHONE@TAKEN"), "idle_6"}, {before("RUBENS_PHONE@USED"), "idle_7"}, {true, "idle_8t"}});
    }
}

void CH26_RavodavuKeep::updateSceneStaticState() {
    setShown("screen_test", partyPlaced && before("MG_MEMORY@END"));
    updateGenieInBushOnScene();
}

void CH26_RavodavuKeep::updateGenieInBushOnScene() { setShown("genie_hide", between("MG_MEMORY@END", "SMALL_TREAT@USED")); }

void CH26_RavodavuKeep::updateSceneDynamicState() {
    const bool isGenieFed = after("DLG_CH26_D10@END") || after("DLG_CH26_D11@END");
    if (partyPlaced && before("DLG_CH26_D07@END")) return runStoryDialog("DLG_CH26_D07");
    if (between("HANDHELD_CONSOLE@USED", "DLG_CH26_D08@END")) return runStoryDialog("DLG_CH26_D08");
    if (after("DLG_CH26_D08@END") && !partyGone) return runCurtain("CHARS_TO_VOID");
    if (partyGone && before("DLG_CH26_D08_1@END")) return runStoryDialog("DLG_CH26_D08_1");
    if (between("DLG_CH26_D08_1@END", "DLG_CH26_D08_2@END")) return runStoryDialog("DLG_CH26_D08_2");
    if (between("SMALL_TREAT@TAKEN", "DLG_CH26_D09@END")) return runStoryDialog("DLG_CH26_D09");
    if (after("SMALL_TREAT@USED") && !isGenieFed) return runStoryDialog(after("ZIVUZ_FEED@CHOICE") ? "DLG_CH26_D10" : "DLG_CH26_D11");
    if (isGenieFed && before("CAMERA@ZIVUZ_N_GENIE@END")) return runCameraWithTemplate("ZIVUZ_N_GENIE");
    if (between("CAMERA@ZIVUZ_N_GENIE@END", "DLG_CH26_D12@END")) return runStoryDialog("DLG_CH26_D12");
    if (between("RUBENS_PHONE@USED", "DLG_CH26_D14@END")) return runStoryDialog("DLG_CH26_D14");
}

// --- Characters and items

void CH26_RavodavuKeep::lockInteractions() {
    lockMainGui();
    lockTouches();
}

void CH26_RavodavuKeep::unlockInteractions() {
    unlockMainGui();
    unlockTouches();
}

void CH26_RavodavuKeep::zivuzMoves(Name action, Name idle) { play("CHAR_ZIVUZ", action).thenLoop(idle); }

// The last move of something that the player has had to watch.
void CH26_RavodavuKeep::zivuzFinishes(Name action, Name idle) {
    play("CHAR_ZIVUZ", action).thenLoop(idle).then([this] {
        unlockInteractions();
        continueStory();
    });
}

void CH26_RavodavuKeep::onQVCharSATouched(Name character, Name) {
    if (between("DLG_CH26_D07@END", "DLG_CH26_D08_2@END"))
        return chat({{character == "CHAR_Q", "DLG_CH26_IDLE_Q_04"},
                     {character == "CHAR_KAT", "DLG_CH26_IDLE_KAT_04"},
                     {character == "CHAR_ZOD", "DLG_CH26_IDLE_ZOD_04"},
                     {character == "CHAR_BIRD", "DLG_CH26_IDLE_BIRD_06"},
                     {character == "CHAR_ZIVUZ", "DLG_CH26_IDLE_ZIVUZ_10"},
                     {character == "CHAR_DIRUZO", "DLG_CH26_IDLE_DIRUZO_04"},
                     {character == "CHAR_ADMIRAL", "DLG_CH26_IDLE_ADMIRAL_04"}});
    if (character != "CHAR_ZIVUZ") return;
    chat({{between("DLG_CH26_D08_2@END", "MG_MEMORY@END"), "DLG_CH26_IDLE_ZIVUZ_05"},
          {between("ZIVUZ_FEED@CHOICE", "SMALL_TREAT@USED"), "DLG_CH26_IDLE_ZIVUZ_11"},
          {between("RADOZ_FEED@CHOICE", "SMALL_TREAT@USED"), "DLG_CH26_IDLE_ZIVUZ_12"},
          {after("DLG_CH26_D12@END") && !zivuzGone, "DLG_CH26_IDLE_ZIVUZ_06"},
          {zivuzBack && before("RUBENS_PHONE@TAKEN"), "DLG_CH26_IDLE_ZIVUZ_09"},
          {holds("RUBENS_PHONE"), "DLG_CH26_IDLE_ZIVUZ_13"},
          {after("DLG_CH26_D14@END") && !zivuzGoneAgain, "DLG_CH26_IDLE_ZIVUZ_08"}});
}

void CH26_RavodavuKeep::onIBItemAdded(Name item) {
    LC_RavodavuKeep::onIBItemAdded(item);
    if (item == "RUBENS_PHONE") {
        disable("cr_ho_ravodavu_end");
        enable("cr_phone_consumer");
        zivuzMoves("action_6", "idle_7");
    } else if (item == "SMALL_TREAT") {
        disable("cr_memory_mg");
        continueStory();
    }
}

void CH26_RavodavuKeep::onInvItemConsumed(Name item) {
    if (item == "HANDHELD_CONSOLE") {
        disable("cr_console_consumer");
        lockInteractions();
        play("CHAR_ZIVUZ", "action_3").then([this] { zivuzFinishes("action_4", "idle_5"); });
    } else if (item == "RUBENS_PHONE") {
        disable("cr_phone_consumer");
        zivuzMoves("action_7t", "idle_8t");
        continueStory();
    } else if (item == "SMALL_TREAT" && after("ZIVUZ_FEED@CHOICE")) {
        disable("cr_treat_consumer");
        lockInteractions();
        play("CHAR_ZIVUZ", "action_7").then([this] { zivuzOffersTreat(); });
    } else if (item == "SMALL_TREAT") {
        giveTreat();
        openCloseupFrom("cu_genie_in_bush");
    }
}

void CH26_RavodavuKeep::zivuzOffersTreat() {
    play("CHAR_ZIVUZ", "action_8").thenLoop("idle_9").then([this] {
        runAfter(getSessionParam("delay_before_small_treat_curtain").getFloat(), [] { runCurtain("SMALL_TREAT"); });
    });
}

// --- Dialogs, curtains, the photo and leaving

void CH26_RavodavuKeep::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (dialog == "DLG_CH26_D07" && mark == "ZIVUZ_TURN") play("CHAR_ZIVUZ", "action_1").then([this] { zivuzMoves("action_2", "idle_3"); });
    if (dialog == "DLG_CH26_D08" && mark == "GENIE_GAME") updateCharIdleStates();
    if (dialog == "DLG_CH26_D14" && mark == "FOUND_PHONE") zivuzMoves("action_8t", "idle_6");
}

void CH26_RavodavuKeep::onDialogCompleted(Name dialog) {
    LC_RavodavuKeep::onDialogCompleted(dialog);
    if (isOneOf(dialog, {"DLG_CH26_D08", "DLG_CH26_D10", "DLG_CH26_D11"})) {
        continueStory();
    } else if (dialog == "DLG_CH26_D07") {
        enable("cr_console_consumer");
    } else if (dialog == "DLG_CH26_D08_1") {
        zivuzMoves("action_5", "idle_6");
        lockInteractions();
        runAfter(getSessionParam("delay_before_genie_hidden_curtain").getFloat(), [this] {
            unlockInteractions();
            runCurtain("GENIE_HIDDEN");
        });
    } else if (dialog == "DLG_CH26_D08_2") {
        openErrand("MG_MEMORY", "cr_memory_mg");
    } else if (dialog == "DLG_CH26_D09" && after("ZIVUZ_FEED@CHOICE")) {
        zivuzMoves("action_6", "idle_7");
        enable("cr_treat_consumer");
    } else if (dialog == "DLG_CH26_D09" && after("RADOZ_FEED@CHOICE")) {
        enable("cr_cu_genie_in_bush");
    }
}

void CH26_RavodavuKeep::onSceneCurtainFadeInFinish(Name curtain) {
    if (curtain == "CHARS_TO_VOID") {
        partyGone.set();
        for (const char* guest : havenParty) removeCharFromCurrentScene(guest);
        if (SessionParallaxerNode* parallaxer = getSession()->getSessionParallaxer()) parallaxer->alignSession(-0.05f);
    } else if (isOneOf(curtain, {"SMALL_TREAT", "GENIE_SHOW"})) {
        zivuzFinishes(curtain == "SMALL_TREAT" ? "action_9" : "action_9_nc", "idle_10");
        updateGenieInBushOnScene();
    } else {
        LC_RavodavuKeep::onSceneCurtainFadeInFinish(curtain);
    }
}

void CH26_RavodavuKeep::onSceneCurtainFadeOutFinish(Name curtain) {
    LC_RavodavuKeep::onSceneCurtainFadeOutFinish(curtain);
    if (isOneOf(curtain, {"GENIE_HIDDEN", "CHARS_TO_VOID"})) continueStory();
}

void CH26_RavodavuKeep::onCameraTemplateFinish(Name) {
    zivuzMoves("action_10", "idle_3");
    continueStory();
}

void CH26_RavodavuKeep::onLeaveCurrentScene(Name) {
    if ((after("DLG_CH26_D12@END") && once(zivuzGone)) || (after("DLG_CH26_D14@END") && once(zivuzGoneAgain))) removeCharFromCurrentScene("CHAR_ZIVUZ");
}

const SceneLogic<CH26_RavodavuKeep> ch26RavodavuKeep{"RAVODAVU_KEEP", {"CH26"}};
