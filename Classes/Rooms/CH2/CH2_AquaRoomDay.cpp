// Radoz settles in: the code on the mirror puts the island's map on her phone, and her file on Zivuz is somewhere in the suitcase.

#include "Classes/Data/DataManager.h"
#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Tutorials/TutorialsSystem.h"

class CH2_AquaRoomDay : public LC_AquariumRoom, private TutorialsSystemListener {
public:
    CH2_AquaRoomDay() { TutorialsSystem::getInstance().addTutorialSystemListener(this); }

private:
    static constexpr Flag visited{"FIRST_AQUARIUM_VISIT"}, mirrorSeen{"FIRST_MIRROR_CU_VISIT"}, phoneOut{"RADOZ_PHONE_FINISH"},
        codeScanned{"RADOZ_QR_FINISH"}, mapOpened{"PHONE_MAP_OPENED"}, suitcaseOpen{"SUITCASE_OPENED"}, searchOffered{"INIT_RADOZ_BAGGAGE_HO"},
        fileReviewed{"CURTAIN_AFTER_WATCH_ZIVUZ_FILE"};
    static constexpr const char* hints = "CH02_AQUA_ROOM_INTERACTIONS";
    static constexpr int mapExplainedStep = 7;

    void onLCLogicOpened() override {
        setCUStateFunc("cu_mirror_qr", [this] { updateCUMirrorQRState(); });
        sideScenesDependences();
        restoreNoneFinishStates();
        updateSceneStaticState();
        updateHOSuitcaseState();
        continueStory();
    }

    void sideScenesDependences() {
        if (once(visited)) enable("cr_cu_mirror_qr", "cr_ho_suitcase");
        if (after("RADOZ_BAGGAGE_HO@TPL_3@COMPLETE") || after("RADOZ_BAGGAGE_HO@TPL_4@COMPLETE")) disable("cr_ho_suitcase");
    }

    void restoreNoneFinishStates() {
        if (mapOpened && before("BB_2_09@END")) mapOpened.set(false);
        if (phoneOut) completeHint(hints, "TAP_ON_QR_CODE");
        if (after("MAP_SCREEN_UNLOCK")) completeScanHints();
    }

    void updateSceneStaticState() { loop("anim_radoz_baggage", suitcaseOpen ? "idle_2" : "idle_1"); }

    // What she did not give away on the plane is still in the suitcase.
    void updateHOSuitcaseState() {
        if (!suitcaseOpen || before("BB_2_11@END") || !once(searchOffered)) return;
        if (after("WATER@CHOICE")) profile().setSceneMode("RADOZ_BAGGAGE_HO", "TPL_3");
        else if (after("GUM@CHOICE")) profile().setSceneMode("RADOZ_BAGGAGE_HO", "TPL_4");
        unlockScene("RADOZ_BAGGAGE_HO");
    }

    void updateSceneDynamicState() override {
        if (before("BB_2_01@END")) showStoryBBT("BB_2_01");
        if (codeScanned && !mapOpened) return runAfter(0.1f, [this] { runPhoneMapOpenAnim(); });
        if (mapOpened && before("BB_2_09@END")) return showStoryBBT("BB_2_09");
        if (between("BB_2_09@END", "BB_2_10@END")) return showStoryBBT("BB_2_10");
        if (between("BB_2_10@END", "BB_2_11@END")) return showStoryBBT("BB_2_11");
        if (between("ZIVUZ_FILE@TAKEN", "BB_2_31@END")) return showStoryBBT("BB_2_31");
        if (between("ZIVUZ_FILE@USED", "CS_REVIEW_FILE@END")) return runCutscene("CS_REVIEW_FILE", false);
        if (after("CS_REVIEW_FILE@END") && once(fileReviewed)) return runTransitionAfterFileReview();
        if (fileReviewed && before("BB_2_12@END")) {
            playSound("DOOR_KNOCK");
            return showStoryBBT("BB_2_12");
        }
        if (between("BB_2_12@END", "BB_2_13@END")) return showStoryBBT("BB_2_13");
    }

    void runTransitionAfterFileReview() {
        showTitleCard("TT_CH2_01");
        disable("cr_bed_click", "cr_bed");
        profile().applyMidChapterSwitchByName("TO_DARK_DAY");
    }

    // --- The suitcase and the file

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (!teleport->checkCatcherName("cr_ho_suitcase")) return;
        suitcaseOpen ? showIdleBBT("BB_2_35") : runSuitcaseOpenAnim();
    }

    void runSuitcaseOpenAnim() {
        if (!inventory().payForLocationInteraction()) return;
        suitcaseOpen.set();
        playSound("LUGGAGE_OPEN");
        play("anim_radoz_baggage", "open").locked().then([this] {
            updateSceneStaticState();
            updateHOSuitcaseState();
            continueStory();
        });
    }

    void onIBItemAdded(Name item) override {
        LC_AquariumRoom::onIBItemAdded(item);
        if (item == "ZIVUZ_FILE") continueStory();
    }

    void onStoryPointReached(Name point) override {
        if (point == "ZIVUZ_FILE@USED") continueStory();
    }

    // --- The mirror

    static Thing radoz() { return cu("anim_clipper/anim_radoz"); }

    void updateCUMirrorQRState() {
        if (once(mirrorSeen)) enable(cu("cr_qr_code"), cu("cr_mirror"));
        if (phoneOut) enable(cu("cr_run_scan"));
        loop(radoz(), phoneOut ? "idle_2" : "idle_1");
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_mirror_qr") return;
        if (catcher == "cr_mirror") showIdleBBT("BB_2_07");
        if (catcher == "cr_qr_code" && nodeOf(radoz())) runPickUpPhoneAnim();
        if (catcher == "cr_run_scan" && nodeOf(radoz())) runQRCodeScanAnim();
    }

    void runPickUpPhoneAnim() {
        phoneOut.set();
        disable(cu("cr_qr_code"));
        playSound("CU_AQUA_PHONE_OUT");
        play(radoz(), "action_1").locked().then([this] {
            completeHint(hints, "TAP_ON_QR_CODE");
            updateCUMirrorQRState();
        });
    }

    void runQRCodeScanAnim() {
        codeScanned.set();
        report("MAP_SCREEN_UNLOCK");
        disable("cr_cu_mirror_qr");
        lockMainGui(); // until the map is open
        playSound("CU_AQUA_QR_SCAN");
        play(radoz(), "action_2").locked().then([this] {
            completeScanHints();
            closeCU();
        });
    }

    static void completeScanHints() {
        completeHint(hints, "SCAN_QR_CODE");
        completeHint(hints, "OPEN_MIRROR_CU");
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_mirror_qr" && codeScanned && !mapOpened) continueStory();
    }

    // --- The map

    void runPhoneMapOpenAnim() {
        if (hud() && hud()->isPhoneGuiOpened()) return; // a text that ended meanwhile has asked too
        runTutorial("MAP_EXPLANATION");
        lockTouches();
        openPhoneMap();
    }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen != PGST_MAP || mapOpened) return;
        if (!isTutorialDue("MAP_EXPLANATION")) onMapExplained();
        unlockMainGui();
        unlockTouches();
    }

    void onTutorialStepStart(Name tutorial, int step) override {
        if (tutorial == "MAP_EXPLANATION" && step == mapExplainedStep && TutorialsSystem::getInstance().isTutorialEnabled()) onMapExplained();
    }

    void onMapExplained() {
        mapOpened.set();
        continueStory();
    }

    void onPhoneFinishClose() override {
        LC_AquariumRoom::onPhoneFinishClose();
        if (mapOpened && before("BB_2_10@END")) continueStory();
    }

    // --- Texts and comics

    void onBlackBarFinish(Name text) override {
        // A quick player has put the phone away before this one ends.
        if (text == "BB_2_09" && hud() && !hud()->isPhoneGuiOpened()) continueStory();
        if (text == "BB_2_10") continueStory();
        if (text == "BB_2_11") updateHOSuitcaseState();
        if (text == "BB_2_31") enable("cr_bed_click", "cr_bed");
        if (text != "BB_2_12") return;
        if (DataManager::getInstance().getGameMainInfo().autoPlayPopupEnabled) GuiManager::getInstance().showAutoPlayWindow();
        continueStory();
    }

    void onCSEnded(Name cutscene) override {
        LC_AquariumRoom::onCSEnded(cutscene);
        if (cutscene == "CS_REVIEW_FILE") continueStory();
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect == "TT_CH2_01") continueStory();
    }
};

const SceneLogic<CH2_AquaRoomDay> ch2AquaRoomDay{"AQUA_ROOM", {"CH2_DAY"}};
