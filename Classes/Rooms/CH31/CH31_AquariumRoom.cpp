#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// A message calls Radoz to the library. Later she looks in her suitcase for her own picture of her mother.
class CH31_AquariumRoom : public LC_AquariumRoom {
    // The way that asked about her mother first, and the one that began with the ring.
    static bool logicBStartCondition() { return after("DLG_CH31_D10@END") && after("KNEW_MY_MOM@CHOICE"); }
    static bool logicCStartCondition() { return after("DLG_CH31_D13@END") && after("OH_THE_RING@CHOICE"); }
    static bool isSuitcaseSearched() { return after("RADOZ_BAGGAGE_HO@TPL_5@COMPLETE") || after("RADOZ_BAGGAGE_HO@TPL_6@COMPLETE"); }

    // Empty unless the suitcase's part of the story is under way.
    static std::string dialogAfterSuitcase() {
        return firstOf({{logicBStartCondition() && before("DLG_CH31_D11@END"), "DLG_CH31_D11"},
                        {logicCStartCondition() && before("DLG_CH31_D12@END"), "DLG_CH31_D12"}});
    }

    void onLCLogicOpened() override {
        noteSummons();
        if (isSuitcaseSearched()) disable("cr_ho_suitcase");
        updateCharsIdleStates();
        continueStory();
    }

    static void noteSummons() {
        if (after("ZIVUZ@BLOCK_ID14@END")) reportOnce("CH31_NEED_TO_LIBRARY");
    }

    void updateCharsIdleStates() {
        if (!dialogAfterSuitcase().empty() && after("CS_FAMILY_MEMORIES@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH30_D17@END", "CH31_NEED_TO_LIBRARY")) return wakeUp();
        const std::string dialog = dialogAfterSuitcase();
        if (dialog.empty()) return;
        if (before("BB_31_17@END")) return showIdleBBT("BB_31_15");
        if (after("CS_FAMILY_MEMORIES@END")) return runStoryDialog(dialog);
        if (isSuitcaseSearched()) return runCutsceneOnArrival("CS_FAMILY_MEMORIES");
    }

    void wakeUp() {
        if (before("TT_CH31_01@END")) return showTitleCard("TT_CH31_01");
        if (before("BB_31_01@END")) return showIdleBBT("BB_31_35");
        if (before("ZIVUZ@BLOCK_ID14@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID14");
    }

    void initRadozBaggageHOScene() {
        if (after("WATER@CHOICE")) profile().setSceneMode("RADOZ_BAGGAGE_HO", "TPL_5");
        else if (after("GUM@CHOICE")) profile().setSceneMode("RADOZ_BAGGAGE_HO", "TPL_6");
        openErrand("RADOZ_BAGGAGE_HO", "cr_ho_suitcase");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{after("DLG_CH31_D11@END"), "DLG_CH31_IDLE_ZIVUZ_03_3"}, {after("DLG_CH31_D12@END"), "DLG_CH31_IDLE_ZIVUZ_07_3"}});
    }

    void onPhoneFinishClose() override {
        LC_AquariumRoom::onPhoneFinishClose();
        noteSummons();
        if (after("ZIVUZ@BLOCK_ID14@END")) continueStory();
    }

    void onTransitionEffectFinish(Name) override { continueStory(); }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_31_35") announceMessage("BB_31_01");
        if (text == "BB_31_01") {
            unlockMainGui();
            continueStory();
        }
        if (text == "BB_31_15") showIdleBBT("BB_31_16");
        if (text == "BB_31_16") showStoryBBT("BB_31_17");
        if (text == "BB_31_17") initRadozBaggageHOScene();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_AquariumRoom::onCSFinishShowLastPage(cutscene);
        updateCharsIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_AquariumRoom::onCSEnded(cutscene);
        continueStory();
    }

    // --- Leaving

    static bool endsChapter() { return before("DLG_CH31_D11@END") && after("DLG_CH31_D12@END"); }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_AquariumRoom::onBeforeTeleportToScene(scene, mode);
        if (endsChapter()) leaveForChapter("CH32", scene, mode);
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH31_D11@END") || after("DLG_CH31_D12@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH31_AquariumRoom> ch31AquariumRoom{"AQUA_ROOM", {"CH31"}};
