// Zivuz is awake and needs blood. Radoz fetches a syringe and gives him hers; afterwards he has two errands for her.

#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_MasterSuite : public LC_MasterSuite {
    static constexpr Flag placedAtFirst{"LOGIC_A_INITED"}, placedForSyringe{"LOGIC_B_INITED"}, hoursPassed{"TIMESKIP_ENDED"}, razoreGone{"RAZORE_WENT_AWAY"};
    static constexpr const char* curtain = "RAZORE_GONE";

    void onLCLogicOpened() override {
        sideScenesDependences();
        if (after("RAZORE_FIRST@CHOICE")) razoreLeaves(); // the game may have stopped before the curtain fell
        restoreCharacterStates();
        updateSceneStaticState();
        updateSceneDynamicState();
    }

    void sideScenesDependences() {
        if (after("ZIVUZ@BLOCK_ID3@END") && once(placedAtFirst)) placeHere({"CHAR_ZIVUZ", "CHAR_RAZORE", "CHAR_KAT"});
        if (before("SYRINGE@TAKEN") || !once(placedForSyringe)) return;
        placeHere("CHAR_ZIVUZ");
        placeHere({"CHAR_RAZORE", "CHAR_KAT"}, "State2");
    }

    void restoreCharacterStates() {
        const bool isBeforeDinner = before("CS_DINNER_PARTY_RED@END") && before("CS_DINNER_PARTY_YELLOW@END");
        const bool keepsWatch = isBeforeDinner && (razoreGone || (after("DLG_CH9_D04@END") && !isHere("CHAR_KAT", "State6")));
        const std::string pose = firstOf({{between("ZIVUZ@BLOCK_ID3@END", "SYRINGE@TAKEN") || keepsWatch, "State1"},
                                          {between("SYRINGE@TAKEN", "DLG_CH9_D02@END"), "State2"},
                                          {between("DLG_CH9_D02@END", "SYRINGE@USED"), "State3"},
                                          {between("SYRINGE@USED", "CS_BLOOD_TRANSFUSION@END"), "State4"}});
        if (!pose.empty() && !isHere("CHAR_KAT", pose)) placeHere("CHAR_KAT", pose);
        if (after("DLG_CH9_D04@END") && razoreGone) dismiss("CHAR_RAZORE", "State1");
    }

    void updateSceneStaticState() {
        if (before("ZIVUZ@BLOCK_ID3@END")) return;
        setShown("iv_blood_bag", after("CS_BLOOD_TRANSFUSION@END"));
        setShown("iv_bottle_cp", before("CS_BLOOD_TRANSFUSION@END"));
    }

    void updateSceneDynamicState() override {
        if (between("ZIVUZ@BLOCK_ID3@END", "DLG_CH9_D01@START")) return runStoryDialog("DLG_CH9_D01");
        if (between("SYRINGE@TAKEN", "DLG_CH9_D02@START")) return runStoryDialog("DLG_CH9_D02");
        if (between("SYRINGE@USED", "DLG_CH9_D03@START")) return runStoryDialog("DLG_CH9_D03");
        if (between("CH9_RUB_BED_TCHD", "CS_BLOOD_TRANSFUSION@END")) return runCutscene("CS_BLOOD_TRANSFUSION", false);
        if (after("CS_BLOOD_TRANSFUSION@END") && !hoursPassed) return showTitleCard("TT_CH9_01");
        if (hoursPassed && before("DLG_CH9_D04@START")) return runStoryDialog("DLG_CH9_D04");
    }

    // --- Characters, taps and items

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") return runIdleDialog(between("DLG_CH9_D01@END", "DLG_CH9_D04@END") ? "DLG_CH9_IDLE_ZIVUZ_01" : "DLG_CH9_IDLE_ZIVUZ_02");
        if (character != "CHAR_KAT" && character != "CHAR_RAZORE") return;
        const bool isKat = character == "CHAR_KAT";
        chat({{before("DLG_CH9_D02@END"), isKat ? "DLG_CH9_IDLE_KAT_01" : "DLG_CH9_IDLE_RAZORE_01"},
              {before("DLG_CH9_D03@END"), isKat ? "DLG_CH9_IDLE_KAT_02" : "DLG_CH9_IDLE_RAZORE_02"},
              {before("DLG_CH9_D04@END"), isKat ? "DLG_CH9_IDLE_KAT_03" : "DLG_CH9_IDLE_RAZORE_03"},
              {true, isKat ? "DLG_CH9_IDLE_KAT_04" : "DLG_CH9_IDLE_RAZORE_04"}});
    }

    void katMoves(Name state, Name track, Name sound) {
        placeHere("CHAR_KAT", state);
        act("CHAR_KAT", track);
        playSound(sound);
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_zivuz_bed") return;
        report("CH9_RUB_BED_TCHD");
        disable("cr_zivuz_bed");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "SYRINGE") return;
        disable("cr_consumer");
        katMoves("State4", "take", "KAT_TAKES_NEEDLE");
        continueStory();
    }

    // --- Dialogs, comics and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH9_D02") {
            enable("cr_consumer");
            katMoves("State3", "claim", "KAT_HAND_OUT");
        }
        if (dialog == "DLG_CH9_D03") enable("cr_zivuz_bed", "cr_bbt");
        if (dialog == "DLG_CH9_D04" && after("RAZORE_FIRST@CHOICE")) runCurtain(curtain);
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_MasterSuite::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_BLOOD_TRANSFUSION") return;
        placeHere("CHAR_ZIVUZ", "State2");
        disable("cr_bbt");
        updateSceneStaticState();
        continueStory();
    }

    void onTransitionEffectHideBegin(Name effect) override {
        LC_MasterSuite::onTransitionEffectHideBegin(effect);
        if (effect != "TT_CH9_01") return;
        placeHere("CHAR_KAT", "State6");
        placeHere("CHAR_RAZORE");
        hoursPassed.set();
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect == "TT_CH9_01") continueStory();
    }

    void razoreLeaves() {
        if (before("DLG_CH9_D04@END") || !isHere("CHAR_RAZORE", "State1") || !once(razoreGone)) return;
        sendAway("CHAR_RAZORE");
        if (after("RAZORE_FIRST@CHOICE")) report("CH9_TO_DINING_HALL");
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == curtain) razoreLeaves();
    }

    void onLeaveCurrentScene(Name) override { razoreLeaves(); }
};

const SceneLogic<CH9_MasterSuite> ch9MasterSuite{"MASTER_SUITE", {"CH9"}};
