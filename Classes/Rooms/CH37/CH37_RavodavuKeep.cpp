// The only duct that leads out begins here, behind a grille that a coin unscrews. The crawl through it ends the chapter.

#include "Classes/Locations/House/LC_RavodavuKeep.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH37_RavodavuKeep : public LC_RavodavuKeep {
    enum class eCUVentilationShaftState { Untouched = 0, Shaken = 2, Opening = 3, Opened = 4 };
    using enum eCUVentilationShaftState;

    static constexpr Saved<eCUVentilationShaftState> shaft{"CU_VENT_SHAFT_STATE"};
    static constexpr Flag zivuzPlaced{"CHARS_INIT_A"}, zivuzBack{"CHARS_INIT_B"};
    static constexpr Deed shaking{"ANIM_SHAKE_START", "ANIM_SHAKE_FINISH", "CH37_TO_RAVODAVU", {"37_CU_VENTILATION_SHAFT_TAP"}};
    static constexpr float closingDelay = 0.3f;

    void onLCLogicOpened() override {
        setCUStateFunc("cu_ventilation_shaft", [this] { updateCUShaftState(); });
        if ((after("DLG_CH37_D10@END") && once(zivuzPlaced)) || (after("HO_RAVODAVU_KEEP@TPL_4@COMPLETE") && once(zivuzBack))) placeHere("CHAR_ZIVUZ");
        if (after("MG_VENT_NAVIGATION@END")) disable("cr_mg_vent_navigation");
        else if (after("CS_INTO_THE_VENTS@END")) openErrand("MG_VENT_NAVIGATION", "cr_mg_vent_navigation");
        if (between("DLG_CH37_D12@END", "CH37_ZIVUZ_GO")) sendZivuzForTools();
        repair(shaking);
        if (between("DLG_CH37_D10@END", "CS_INTO_THE_VENTS@END")) setCharState("CHAR_ZIVUZ", "State1");
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() { setShown("ventilation_shaft", before("COIN@USED")); }

    void updateSceneDynamicState() override {
        if (between("DLG_CH37_D10@END", "DLG_CH37_D11@END")) return runStoryDialog("DLG_CH37_D11");
        if (shaft == Shaken && before("DLG_CH37_D12@END")) return runStoryDialog("DLG_CH37_D12");
        if (between("COIN@TAKEN", "BB_37_07@END")) return showStoryBBT("BB_37_07");
        if (between("BB_37_07@END", "DLG_CH37_D13@END")) return runStoryDialog("DLG_CH37_D13");
        if (shaft >= Opening && before("CS_INTO_THE_VENTS@END")) return runCutscene("CS_INTO_THE_VENTS", false);
        if (between("MG_VENT_NAVIGATION@END", "CS_FRESH_AIR@END") && payFor("CS_FRESH_AIR"))
            isAnimatedSceneAppearanceEnded() ? openNextChapter() : runCSPlayer("CS_FRESH_AIR", false, false);
    }

    static void openNextChapter() { openChapter("CH38"); }

    // --- Zivuz and items

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{after("DLG_CH37_D13@END"), "DLG_CH37_IDLE_ZIVUZ_10"}, {after("DLG_CH37_D11@END"), "DLG_CH37_IDLE_ZIVUZ_09"}});
    }

    void sendZivuzForTools() {
        report("CH37_ZIVUZ_GO");
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        enable("cr_hallway_blocker");
        openErrand("HO_RAVODAVU_KEEP", "cr_ho_ravodavu_keep");
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        if (curtain == "REMOVE_ZIVUZ") sendZivuzForTools();
    }

    void onIBItemAdded(Name item) override {
        LC_RavodavuKeep::onIBItemAdded(item);
        if (item != "COIN") return;
        closeErrand("HO_RAVODAVU_KEEP", "cr_ho_ravodavu_keep");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "COIN") return;
        acceptCoin();
        openCloseupFrom("cu_ventilation_shaft");
    }

    void acceptCoin() {
        disable("cr_coin_consumer", "cr_cu_ventilation_shaft");
        shaft.set(Opening);
    }

    // --- The grille

    static Thing grille() { return cu("anim_clipper/anim_shaft"); }

    void updateCUShaftState() {
        setEnabled(cu("cr_whole_cu"), before("COIN@USED"));
        setEnabled(cu("cr_coin_consumer"), between("DLG_CH37_D13@END", "COIN@USED"));
        if (shaft < Opening) return loop(grille(), "idle_1");
        if (shaft == Opening) {
            shaft.set(Opened);
            play(grille(), "action_1").locked().hudLocked().then([this] { updateCUShaftState(); });
            return;
        }
        loop(grille(), "idle_2");
        updateSceneStaticState();
        continueStory();
        closeCU(closingDelay);
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup != "cu_ventilation_shaft" || item != "COIN") return;
        acceptCoin();
        updateCUShaftState();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_ventilation_shaft" || catcher != "cr_whole_cu") return;
        shaft.set(Shaken);
        begin(shaking);
        play(grille(), "action_shake").locked().hudLocked().then([this] {
            showIdleBBT(after("DLG_CH37_D13@END") ? "BB_37_13" : "BB_37_06");
            repair(shaking);
            updateCUShaftState();
        });
    }

    void onCloseupClosed(Name) override {
        if (shaft == Shaken && before("DLG_CH37_D12@END")) continueStory();
    }

    // --- Dialogs, texts and comics

    void onDialogCompleted(Name dialog) override {
        LC_RavodavuKeep::onDialogCompleted(dialog);
        if (dialog == "DLG_CH37_D11") enable("cr_cu_ventilation_shaft");
        else if (dialog == "DLG_CH37_D12") runCurtain("REMOVE_ZIVUZ");
        else if (dialog == "DLG_CH37_D13") enable("cr_coin_consumer");
        else return;
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_37_07") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_RavodavuKeep::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_INTO_THE_VENTS" && inventory().isEnoughEnergyForMinigame()) runCurtain("BEFORE_MG", 0, 0.5f, 0.1f);
        if (cutscene == "CS_FRESH_AIR") openNextChapter();
    }

    void onCSEnded(Name cutscene) override {
        LC_RavodavuKeep::onCSEnded(cutscene);
        if (cutscene != "CS_INTO_THE_VENTS") return;
        openErrand("MG_VENT_NAVIGATION", "cr_mg_vent_navigation");
        if (payForPuzzle("MG_VENT_NAVIGATION")) teleportToScene("MG_VENT_NAVIGATION", "DEFAULT");
    }
};

const SceneLogic<CH37_RavodavuKeep> ch37RavodavuKeep{"RAVODAVU_KEEP", {"CH37"}};
