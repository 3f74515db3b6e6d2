#include "Classes/Locations/Island/LC_Courtyard.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz's arm wants seeing to. Radoz takes him to Kat now or later, and the other way is barred until she has done the first.
class CH19_Courtyard : public LC_Courtyard {
    static constexpr Flag zivuzPlaced{"CHAR_ZIVUZ_INIT"}, admiralPlaced{"CHAR_ADMIRAL_INIT"}, castleReopened{"CASTLE_UNLOCKED"},
        cliffsReopened{"CLIFFSIDE_UNLOCKED"}, zivuzGone{"ZIVUZ_REMOVED"}, admiralGone{"ADMIRAL_REMOVED"};
    static constexpr const char* curtain = "ZIVUZ_GONE_FADE";

    static bool hasLeftCastle() { return after("BB_19_07@END") || after("BB_19_08@END") || after("BB_19_09@END"); }
    static bool isAdmiralDone() { return after("BB_19_11@END") || after("BB_19_12@END") || after("BB_19_13@END"); }

    void onLCLogicOpened() override {
        seeZivuzOff();
        // The curtain that reports it may have been cut short, before or after he left.
        if (zivuzGone && after("KAT_LATER@CHOICE")) reportOnce("CH19_ZIVUZ_GONE");
        sideScenesDependencies();
        continueStory();
    }

    static void seeZivuzOff() {
        if (after("DLG_CH19_04@END") && once(zivuzGone)) sendAway("CHAR_ZIVUZ");
    }

    void sideScenesDependencies() {
        if (after("DLG_CH19_03@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (hasLeftCastle() && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        if (after("KAT_NOW@CHOICE") && after("DLG_CH19_06@END")) castleReopened.set();
        if (after("KAT_LATER@CHOICE") && after("DLG_CH19_05@END")) cliffsReopened.set();
        updateWays();
    }

    void updateWays() {
        const bool hasChosen = after("DLG_CH19_04@END");
        setBarred("cr_castle_gr", "cr_castle_blocker", hasChosen && after("KAT_NOW@CHOICE") && !castleReopened);
        setBarred("cr_cliffside", "cr_cliffside_blocker", hasChosen && after("KAT_LATER@CHOICE") && !cliffsReopened);
    }

    void setBarred(const char* way, const char* blocker, bool barred) {
        setEnabled(way, !barred);
        setEnabled(blocker, barred);
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH19_03@END", "BB_19_01@END")) return showStoryBBT("BB_19_01");
        if (between("BB_19_01@END", "DLG_CH19_04@END")) return runStoryDialog("DLG_CH19_04");
        if (hasLeftCastle() && before("DLG_CH19_05@END")) return runStoryDialog("DLG_CH19_05");
        if (before("DLG_CH19_05@END") || isAdmiralDone()) return;
        if (after("KAT_LATER@CHOICE")) return showStoryBBT("BB_19_11");
        if (after("KAT_NOW@CHOICE")) return showStoryBBT(after("CH19_WORKSHOP_CLOSED") ? "BB_19_13" : "BB_19_12");
    }

    void onQVCharSATouched(Name character, Name) override {
        chat({{character == "CHAR_ZIVUZ" && after("KAT_NOW@CHOICE") && !zivuzGone, "DLG_CH19_IDLE_ZIVUZ_03"},
              {character == "CHAR_ADMIRAL" && isAdmiralDone(), "DLG_CH19_IDLE_ADMIRAL_03"}});
    }

    // --- Dialogs, texts and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH19_04" && after("KAT_LATER@CHOICE")) runCurtain(curtain);
        if (dialog == "DLG_CH19_05") {
            if (after("KAT_LATER@CHOICE")) cliffsReopened.set();
            showIdleBBT("BB_19_10");
        }
        updateWays();
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == curtain && once(zivuzGone)) sendAway("CHAR_ZIVUZ");
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) reportOnce("CH19_ZIVUZ_GONE");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_19_01" || text == "BB_19_10") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        seeZivuzOff();
        if (isAdmiralDone() && isHere("CHAR_ADMIRAL") && once(admiralGone)) sendAway("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH19_Courtyard> ch19Courtyard{"COURTYARD", {"CH19"}};
