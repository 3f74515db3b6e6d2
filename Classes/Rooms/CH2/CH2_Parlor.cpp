// Zivuz at the piano wants the pin, a photo, and help with a tune. Then Razore comes for him.

#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Settings/RateUsManager.h"

class CH2_Parlor : public LC_Parlor {
    static constexpr Flag firstVisit{"CH2_PRL_FIRST", true}, pianoOffered{"PIANO_MG_CATCHER_INITED"}, shelfOffered{"PARLOR_HO_CATCHER_INITED"},
        comicTried{"TRIED_TO_OPEN_CS"}, notesGiven{"PIANO_NOTES_TAKEN"};

    static bool isRazoreComic(Name cutscene) { return cutscene == "CS_RAZORE_ANGRY" || cutscene == "CS_RAZORE_NEUTRAL"; }
    static bool razoreCame() { return after("CS_RAZORE_ANGRY@START") || after("CS_RAZORE_NEUTRAL@START"); }
    static bool razoreLeft() { return after("CS_RAZORE_ANGRY@END") || after("CS_RAZORE_NEUTRAL@END"); }

    void onLCLogicOpened() override {
        if (before("DLG_CH2_D1@END")) return;
        sideScenesDependences();
        if (firstVisit) {
            firstVisit.set(false);
            placeHere("CHAR_ZIVUZ");
        }
        updateCharIdleStates();
        setShown("chair", !isHere("CHAR_ZIVUZ"));
        continueStory();
    }

    void sideScenesDependences() {
        reportOnce("PARLOR_FIRST_ENTER");
        if (after("PIANO_PUZZLE_MG_ENABLE") && !pianoOffered) offerPiano();
        if (after("MG_PIANO_PUZZLE@END")) disable("cr_piano_mg");
        const bool qHasAsked = after("DLG_CH2_D2_00@END") || after("DLG_CH2_D2_01@END");
        if (qHasAsked && razoreLeft() && before("PARLOR_HO@TPL_1@COMPLETE") && !shelfOffered) offerShelf();
    }

    void offerPiano() {
        pianoOffered.set();
        profile().setSceneMode("MG_PIANO_PUZZLE", "DEFAULT");
        openErrand("MG_PIANO_PUZZLE", "cr_piano_mg");
    }

    void offerShelf() {
        shelfOffered.set();
        openErrand("PARLOR_HO", "cr_vinyl_shelf_ho");
    }

    void updateCharIdleStates() {
        if (razoreCame() || razoreLeft()) return;
        if (after("GIVE_PIN@CHOICE") && between("DLG_CH2_D4_01@END", "GLOSSY_PIN@USED")) return loop("CHAR_ZIVUZ", "idle_3");
        if (after("DLG_CH2_D4_01@START")) return loop("CHAR_ZIVUZ", "idle_2");
        playSound("ZIVUZ_PLAYS_PIANO");
        loop("CHAR_ZIVUZ", "idle_1");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Parlor::onAnimateSceneAppearanceEnded();
        if (after("MG_PIANO_PUZZLE@END") && !razoreCame()) continueStory();
    }

    void updateSceneDynamicState() override {
        const bool pinSettled = (after("DLG_CH2_D4_01@END") && after("LEAVE_PIN@CHOICE")) || after("DLG_CH2_D4_02@END");
        if (pinSettled && before("CH2_PARLOR_PHOTO_FINISHED")) return runCameraWithTemplate("CH2_PARLOR");
        if (before("DLG_CH2_D1@END")) return;
        if (between("DLG_CH2_D4_01@START", "DLG_CH2_D4_01@END")) return runStoryDialog("DLG_CH2_D4_01");
        if (after("GIVE_PIN@CHOICE") && between("GLOSSY_PIN@USED", "DLG_CH2_D4_02@END")) return runStoryDialog("DLG_CH2_D4_02");
        if (between("CH2_PARLOR_PHOTO_FINISHED", "DLG_CH2_D4_03@START")) return runStoryDialog("DLG_CH2_D4_03");
        if (after("MG_PIANO_PUZZLE@END") && !razoreLeft()) return razoreComes();
        if (between("PIANO_NOTES@TAKEN", "BB_2_18_1@END") && before("BB_2_18_2@END")) return showIdleBBT("BB_2_17");
    }

    // A player who can't pay for it isn't told so before the room has appeared.
    void razoreComes() {
        const std::string cutscene = after("DLG_CH2_D2_01@END") ? "CS_RAZORE_ANGRY" : "CS_RAZORE_NEUTRAL";
        if (inventory().isEnoughEnergyForCutscene() || isAnimatedSceneAppearanceEnded() || razoreCame())
            runCSPlayer(cutscene, comicTried && before(cutscene + "@START"));
        comicTried.set();
    }

    void onStoryPointReached(Name point) override {
        LC_Parlor::onStoryPointReached(point);
        if (isOneOf(point, {"GLOSSY_PIN@END", "CH2_PARLOR_PHOTO_FINISHED", "DLG_CH2_IDLE_ZIVUZ_03@END", "DLG_CH2_D4_01@END", "DLG_CH2_D4_02@END",
                            "DLG_CH2_D4_03@END"}))
            continueStory();
    }

    // --- Zivuz, taps and items

    void zivuzPlays(Name track) {
        play("CHAR_ZIVUZ", track).then([this] { updateCharIdleStates(); });
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        if (after("GIVE_PIN@CHOICE") || after("LEAVE_PIN@CHOICE"))
            return chat({{between("GIVE_PIN@CHOICE", "DLG_CH2_D4_02@START"), "DLG_CH2_IDLE_ZIVUZ_03"}});
        playSound("ZIVUZ_TURNS_ON_CHAIR");
        zivuzPlays("action_1");
        lockScene("FOYER");
        runStoryDialog("DLG_CH2_D4_01");
        stopSound("ZIVUZ_PLAYS_PIANO");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        LC_Parlor::onSceneTeleportDisabledClick(teleport);
        if (teleport->checkTeleportSceneID("FOYER")) showIdleBBT("BB_2_53");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "GLOSSY_PIN") return;
        disable("cr_give_pin");
        zivuzPlays("action_3");
        continueStory();
        playSound("ZIVUZ_TAKES_PIN");
    }

    void onIBItemAdded(Name item) override {
        LC_Parlor::onIBItemAdded(item);
        if (item != "PIANO_NOTES") return;
        RateUsManager::getInstance().openRateUs();
        continueStory();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo != "CH2_PARLOR") return;
        report("CH2_PARLOR_PHOTO_FINISHED");
        continueStory();
    }

    // --- Dialogs, texts and comics

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH2_D4_01" && after("GIVE_PIN@CHOICE")) {
            report("PARLOR_GIVE_PIN");
            enable("cr_give_pin");
            playSound("ZIVUZ_HAND_OUT");
            zivuzPlays("action_2");
        }
        if (dialog == "DLG_CH2_D4_03") {
            offerPiano();
            report("PIANO_PUZZLE_MG_ENABLE");
        }
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_2_17") showStoryBBT(after("DLG_CH2_D2_01@END") ? "BB_2_18_1" : "BB_2_18_2");
    }

    void onCSStartShowFirstPage(Name cutscene) override {
        if (!isRazoreComic(cutscene)) return;
        dismiss("CHAR_ZIVUZ", "State1");
        show("chair");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Parlor::onCSFinishShowLastPage(cutscene);
        if (!isRazoreComic(cutscene)) return;
        unlockScene("FOYER");
        if (once(notesGiven)) receive("PIANO_NOTES");
        if (cutscene == "CS_RAZORE_ANGRY") offerShelf();
    }

    void onCSEnded(Name cutscene) override {
        LC_Parlor::onCSEnded(cutscene);
        if (isRazoreComic(cutscene)) checkReceivedItems();
    }
};

const SceneLogic<CH2_Parlor> ch2Parlor{"PARLOR", {"CH2"}};
