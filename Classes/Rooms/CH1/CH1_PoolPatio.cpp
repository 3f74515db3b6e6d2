#include "Classes/Rooms/CH1/CH1_PoolPatio.h"

#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/input/Events.h"

CH1_PoolPatio::CH1_PoolPatio() { TutorialsSystem::getInstance().addTutorialSystemListener(this); }

CH1_PoolPatio::~CH1_PoolPatio() = default;

void CH1_PoolPatio::onLCLogicOpened() {
    if (before("AQUARIUM_KEY@TAKEN")) return;
    if (before("GLOSSY_PIN@TAKEN")) setCUStateFunc("cu_pool_grate", [this] { updateCUGrateState(); });
    if (before("AQUARIUM_KEY@USED")) setCUStateFunc("cu_aquarium_door", [this] { updateCUDoorState(); });
    if (after("BB_1_12@END") && !unscrewing.started) playGlintAnim("anim_grate_glint");
    sideScenesDependences();
    updateSceneStaticState();
    updateCharIdleStates();
    restoreUnfinishedStates();
    if (before("BLANKET@TAKEN")) runTutorial("SCENE_HINT_PRIMARY");
    continueStory();
}

void CH1_PoolPatio::sideScenesDependences() {
    const Names guests{"CHAR_ZIVUZ", "CHAR_KAT", "CHAR_LUCAS", "CHAR_BIRD", "CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_DIRUZO"};
    if (once(guestsPlaced)) {
        placeHere(guests);
        enable("cr_phone_consumer", "cr_corpse");
    }
    if (holds("SATELLITE_PHONE")) {
        guestsMoved.set();
        placeHere(guests, "State2");
    }
    if (holds("BLANKET") && reportOnce("ENTERED_P_PATIO_WITH_BLANKET")) {
        placeHere("CHAR_ADMIRAL", "State3");
        placeHere("CHAR_BIRD", "State4");
        dismiss("CHAR_DIRUZO", "State3");
        enable("cr_taplock");
    }
    if (after("SCREWDRIVER@TAKEN") && reportOnce("ENTERED_PP_WITH_SCREWDRIVER")) {
        dismiss("CHAR_BIRD", "State4");
        dismiss("CHAR_ADMIRAL", "State3");
    }
}

void CH1_PoolPatio::updateSceneStaticState() {
    const bool isGrateOff = between("SCREWDRIVER@USED", "CS_ZIVUZ_RETURN@START");
    setShown("grid", !isGrateOff);
    if (!isGrateOff) hide("open_cage", "lattice");
    if (before("AQUARIUM_KEY@USED")) show("right_door_1", "right_door_2");
    if (after("GLOSSY_PIN@TAKEN")) hide("badge");
    else if (after("SCREWDRIVER@USED")) show("lattice", "open_cage", "badge");
    if (after("CS_LUKAS_MURDER@END")) show("blood_floor", "blood_corner");
}

void CH1_PoolPatio::restoreUnfinishedStates() {
    if (before("CS_LUKAS_DEAD@END")) return;
    if (once(guestsGone)) removeGeneralCharacters();
    if (before("DLG_CH1_D7@END") && once(birdSeated)) seatBird();
    // An item may be gone before its animation has begun.
    if (after("SCREWDRIVER@USED")) begin(unscrewing);
    if (after("AQUARIUM_KEY@USED")) begin(unlocking);
    repair(unlocking, unscrewing, takingPin);
    if (after("AQUARIUM_KEY@USED") && !suiteOpen) openSuite();
}

void CH1_PoolPatio::onAnimateSceneAppearanceEnded() {
    LC_PoolPatio::onAnimateSceneAppearanceEnded();
    if (after("CS_LUKAS_MURDER@END")) reportOnce("CS_LUKAS_MURDER_END");
}

void CH1_PoolPatio::updateSceneDynamicState() {
    gatherEvidence();
    if (between("SATELLITE_PHONE@USED", "CS_LUKAS_DEAD@END")) return runCSPlayer("CS_LUKAS_DEAD", isAnimatedSceneAppearanceEnded());
    if (between("BLANKET@USED", "DLG_CH1_D8@END")) return runStoryDialog("DLG_CH1_D8");
    if (between("DLG_CH1_D8@END", "DLG_CH1_D9@END")) return runStoryDialog("DLG_CH1_D9");
    if (between("GLOSSY_PIN@TAKEN", "CS_ZIVUZ_RETURN@END")) return runCutscene("CS_ZIVUZ_RETURN");
    if (!between("DLG_CH1_D9@END", "GLOSSY_PIN@TAKEN")) return;
    if (before("BB_1_11@END")) return showStoryBBT("BB_1_11");
    if (before("BB_1_12@END")) return showStoryBBT("BB_1_12");
}

// A thread of its own, which first teaches the way back.
void CH1_PoolPatio::gatherEvidence() {
    if (after("CS_LUKAS_MURDER@END") && isTutorialDue("BACK_TRANSITION")) {
        enable("cr_tutorial_tapdrop");
        return runTutorial("BACK_TRANSITION");
    }
    if (between("CS_LUKAS_DEAD@END", "PP_EVIDENCES_SENT_JOURNAL"))
        return after("BB_1_09@END") ? runCameraWithTemplate("POOL_PATIO_EVIDENCES") : showStoryBBT("BB_1_09");
    if (between("PP_EVIDENCES_SENT_JOURNAL", "BB_1_10@END")) return showStoryBBT("BB_1_10");
}

// --- Characters

void CH1_PoolPatio::updateCharIdleStates() {
    const bool helpIsAwaited = holds("SATELLITE_PHONE"), isDead = after("CS_LUKAS_DEAD@START");
    loop("CHAR_BIRD", {{after("DLG_CH1_D8@END"), "idle_5"}, {after("BLANKET@USED"), "idle_4"}, {after("DLG_CH1_D6@END"), "idle_3"},
                       {isDead, "idle_1"}, {helpIsAwaited, "idle"}});
    loop("CHAR_ADMIRAL", {{after("DLG_CH1_D9@END"), "idle_1"}, {after("BLANKET@USED"), "idle_2"}, {after("DLG_CH1_D7@END"), "idle_1"}});
    loop(isDead ? "CHAR_DIRUZO" : "CHAR_KAT", "idle");
    loop("CHAR_ZIVUZ", "idle");
    if (isHere("CHAR_BIRD") && helpIsAwaited && !isDead) playSound("BIRD_CRY");
    if (isHere("CHAR_KAT", "State1") && !isDead) playSound("KAT_CHECKS_LUKAS");
    if (isHere("CHAR_ZIVUZ") && helpIsAwaited) playSound("ZIVUZ_CHECKS_LUKAS");
    if (isHere("CHAR_ADMIRAL") && after("DLG_CH1_D9@END")) playSound("ADMIRAL_HAND_ON_BIRD");
}

void CH1_PoolPatio::removeGeneralCharacters() {
    if (dismiss("CHAR_ZIVUZ", "State2")) disable("cr_corpse");
    for (const char* guest : {"CHAR_KAT", "CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_LUCAS"}) dismiss(guest, "State2");
}

void CH1_PoolPatio::seatBird() {
    placeHere("CHAR_BIRD", "State4");
    placeHere("CHAR_DIRUZO", "State3");
}

void CH1_PoolPatio::onSpineAnimTrackComplete(Name node, Name track) {
    LC_PoolPatio::onSpineAnimTrackComplete(node, track);
    if (node == "c_admiral_s3" && track == "idle_1" && after("DLG_CH1_D9@END")) playSound("ADMIRAL_HAND_ON_BIRD");
    if (track != "idle") return;
    if (node == "c_kat_s1") playSound("KAT_CHECKS_LUKAS");
    if (node == "c_bird_s2" && holds("SATELLITE_PHONE")) playSound("BIRD_CRY");
    if (node == "c_zivuz_s2" && holds("SATELLITE_PHONE")) playSound("ZIVUZ_CHECKS_LUKAS");
}

void CH1_PoolPatio::onQVCharSATouched(Name character, Name state) {
    if (character == "CHAR_ADMIRAL" && state == "State3" && after("DLG_CH1_D7@END"))
        chat({{after("DLG_CH1_D9@END"), "DLG_CH1_IDLE_ADMIRAL_04"}, {before("DLG_CH1_D8@START"), "DLG_CH1_IDLE_ADMIRAL_03"}});
    if (character == "CHAR_BIRD" && state == "State4")
        chat({{between("DLG_CH1_D6@END", "DLG_CH1_D7@END"), "DLG_CH1_IDLE_BIRD_02"},
              {between("DLG_CH1_D7@END", "DLG_CH1_D8@END"), "DLG_CH1_IDLE_BIRD_05"},
              {after("PP_GRATE_CLOSEUP_GRATE_TAPPED"), "DLG_CH1_D11"},
              {after("DLG_CH1_D9@END"), "DLG_CH1_IDLE_BIRD_03"}});
}

// --- Taps and items

void CH1_PoolPatio::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_corpse") showIdleBBT("BB_1_08");
    if (catcher != "cr_bird_pose3" || after("DLG_CH1_D6@END")) return;
    disable(catcher);
    runStoryDialog("DLG_CH1_D6");
}

void CH1_PoolPatio::onInvItemConsumed(Name item) {
    if (item == "SATELLITE_PHONE") {
        disable("cr_phone_consumer");
        continueStory();
        stopSound("BIRD_CRY");
        stopSound("ZIVUZ_CHECKS_LUKAS");
    } else if (item == "BLANKET") {
        disable("cr_blanket_consumer", "cr_taplock");
        act("CHAR_ADMIRAL", "action_1");
        act("CHAR_BIRD", "action_3");
        playSound("ADMIRAL_HAND_DOWN");
        playSound("BIRD_BLANKET_ON");
        continueStory();
    } else if (item == "SCREWDRIVER") {
        openCloseupFrom("cu_pool_grate");
        disable("cr_screwdriver_consumer");
    }
}

void CH1_PoolPatio::onIBItemAdded(Name item) {
    LC_PoolPatio::onIBItemAdded(item);
    if (item == "GLOSSY_PIN") continueStory();
}

// --- Dialogs, texts, the photo and comics

void CH1_PoolPatio::onDialogStarts(Name dialog) {
    if (dialog == "DLG_CH1_D6") act("CHAR_BIRD", "action_1");
}

void CH1_PoolPatio::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH1_D6") act("CHAR_BIRD", "action_2");
    if (dialog == "DLG_CH1_D8") act("CHAR_BIRD", "action_4");
    if (dialog == "DLG_CH1_D9") {
        enable("cr_cu_pool_grate", "cr_screwdriver_consumer");
        act("CHAR_ADMIRAL", "action_2").thenLoop("idle_1").then([this] { playSound("ADMIRAL_HAND_ON_BIRD"); });
    }
    continueStory();
}

void CH1_PoolPatio::onBlackBarFinish(Name text) {
    if (text == "BB_1_12") playGlintAnim("anim_grate_glint");
    if (text == "BB_1_11" || text == "BB_1_12") continueStory();
}

void CH1_PoolPatio::onStoryPointReached(Name point) {
    if (point == "BLANKET@USED") updateSceneStaticState();
    if (point == "BLANKET@USED" || point == "BB_1_09@END") continueStory();
}

void CH1_PoolPatio::onCameraTemplateFinish(Name photo) {
    if (photo != "POOL_PATIO_EVIDENCES") return;
    report("PP_EVIDENCES_SENT_JOURNAL");
    enable("cr_blanket_consumer", "cr_bird_pose3");
    continueStory();
}

void CH1_PoolPatio::onTutorialComplete(Name tutorial) {
    if (tutorial == "BACK_TRANSITION") continueStory();
}

void CH1_PoolPatio::onCSStartShowFirstPage(Name cutscene) {
    if (cutscene == "CS_LUKAS_DEAD") {
        removeItemFromInventory("SATELLITE_PHONE");
        seatBird();
        removeGeneralCharacters();
    }
    if (cutscene == "CS_ZIVUZ_RETURN") enable("cr_cu_aquarium_door");
    updateCharIdleStates();
    updateSceneStaticState();
}

void CH1_PoolPatio::onCSEnded(Name cutscene) {
    LC_PoolPatio::onCSEnded(cutscene);
    continueStory();
}

// --- Leaving

void CH1_PoolPatio::onBeforeTeleportToScene(std::string& scene, std::string& mode) {
    if (scene != "AQUA_ROOM" || before("AQUARIUM_KEY@USED")) return;
    mode = "CH2_DAY";
    enterChapter("CH2");
}

void CH1_PoolPatio::onLeaveCurrentScene(Name) {
    if (after("AQUARIUM_KEY@USED")) reportOnce("CH1_AR_DOOR_OPEN");
}

const SceneLogic<CH1_PoolPatio> ch1PoolPatio{"POOL_PATIO", {"CH1"}};
