#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz wants to see the Admiral's gun. Honest, she shows him the cartridge and then looks; else she gets him out of the room first.
// The chapter ends as she leaves.
class CH20_CastleSuite : public LC_CastleSuite {
    static constexpr Flag admiralPlaced{"SCENE_LOGIC_INITED"}, gunExamined{"CH20_CSTL_CS_ENDED"};
    static constexpr const char* curtain = "AFTER_DLG_CH20_15";

    static bool wantsCartridge() { return after("DLG_CH20_13@END") || after("DLG_CH20_17@END"); }
    static bool isAllSaid() { return after("DLG_CH20_16@END") || after("DLG_CH20_18@END"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH20_12@END") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        if (between("DLG_CH20_15@END", "CS_MISS_BULL_B_SHOT@END") && before("CS_MISS_BULL_B_NOT_SHOT@END")) removeCharFromCurrentScene("CHAR_ADMIRAL");
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() { loop("CHAR_ADMIRAL", wantsCartridge() && before("CARTRIDGE@USED") ? "idle_2" : "idle_1"); }

    void updateSceneDynamicState() override {
        if (between("HONEST@CHOICE", "DLG_CH20_16@END")) return goOnHonestly();
        if (between("TRICK@CHOICE", "DLG_CH20_18@END")) return goOnByTrick();
        if (isAllSaid() && before("BB_20_26@END")) return announceMessage("BB_20_26");
        if (between("BB_20_26@END", "ZIVUZ@BLOCK_ID7@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID7");
        if (between("ZIVUZ@BLOCK_ID7@END", "DLG_CH20_D19@END")) return runStoryDialog("DLG_CH20_D19");
    }

    void goOnHonestly() {
        if (between("DLG_CH20_12@END", "DLG_CH20_13@END")) return runStoryDialog("DLG_CH20_13");
        if (between("CARTRIDGE@USED", "DLG_CH20_14@END")) return runStoryDialog("DLG_CH20_14");
        if (after("HANDGUN_NEW@TAKEN") && !gunExamined) return examineGun("CS_MISS_BULL_A_SHOT", "CS_MISS_BULL_A_NOT_SHOT");
        if (gunExamined) return runStoryDialog("DLG_CH20_16");
    }

    void goOnByTrick() {
        if (between("DLG_CH20_12@END", "DLG_CH20_15@END")) return runStoryDialog("DLG_CH20_15");
        if (between("DLG_CH20_15@END", "BB_20_13@END")) return showStoryBBT("BB_20_13");
        if (after("HANDGUN_NEW@TAKEN") && !gunExamined) return examineGun("CS_MISS_BULL_B_SHOT", "CS_MISS_BULL_B_NOT_SHOT");
        if (gunExamined && before("DLG_CH20_17@END")) return runStoryDialog("DLG_CH20_17");
        if (after("CARTRIDGE@USED")) return runStoryDialog("DLG_CH20_18");
    }

    // Radoz has fired it herself if she kept it.
    void examineGun(const char* shot, const char* notShot) {
        const std::string comic = firstOf({{after("SECOND_KEEP_GUN@CHOICE"), shot}, {after("GIVE_GUN@CHOICE") || after("SECOND_GIVE_GUN@CHOICE"), notShot}});
        if (!comic.empty()) runCutscene(comic);
    }

    // --- The Admiral and the items

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ADMIRAL")
            chat({{isAllSaid(), "DLG_CH20_IDLE_ADMIRAL_03"}, {after("DLG_CH20_14@END"), "DLG_CH20_IDLE_ADMIRAL_02"}, {wantsCartridge(), "DLG_CH20_IDLE_ADMIRAL_01"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "CARTRIDGE") return;
        disable("cr_admiral_cartridge");
        play("CHAR_ADMIRAL", "action_2").thenLoop("idle_1");
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_CastleSuite::onIBItemAdded(item);
        if (item != "HANDGUN_NEW") return;
        disable("cr_castle_suite_ho");
        continueStory();
    }

    // --- Dialogs, texts and comics

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH20_13" && mark == "CHANGE_POSE_2") play("CHAR_ADMIRAL", "action_4").thenLoop("idle_1");
        if (mark != "CHANGE_POSE") return;
        if (isOneOf(dialog, {"DLG_CH20_13", "DLG_CH20_15"})) play("CHAR_ADMIRAL", "action_3").thenLoop("idle_3");
        if (isOneOf(dialog, {"DLG_CH20_14", "DLG_CH20_18"})) setCharState("CHAR_ADMIRAL", "State1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH20_13" || dialog == "DLG_CH20_17") {
            enable("cr_admiral_cartridge");
            play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        }
        if (dialog == "DLG_CH20_14") openErrand("HO_CASTLE_SUITE", "cr_castle_suite_ho");
        if (dialog == "DLG_CH20_15") runCurtain(curtain, 0.25f, 0.25f, 0.25f);
        if (dialog == "DLG_CH20_16" || dialog == "DLG_CH20_18") continueStory();
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == curtain) sendAway("CHAR_ADMIRAL");
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_20_13") openErrand("HO_CASTLE_SUITE", "cr_castle_suite_ho");
        if (text != "BB_20_26") return;
        unlockMainGui();
        continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_CastleSuite::onCSFinishShowLastPage(cutscene);
        if (isOneOf(cutscene, {"CS_MISS_BULL_B_SHOT", "CS_MISS_BULL_B_NOT_SHOT"})) placeHere("CHAR_ADMIRAL");
    }

    void onCSEnded(Name cutscene) override {
        LC_CastleSuite::onCSEnded(cutscene);
        gunExamined.set();
        updateCharIdleStates();
        continueStory();
    }

    // --- The phone and leaving

    void onPhoneFinishClose() override {
        LC_CastleSuite::onPhoneFinishClose();
        continueStory();
    }

    void onBeforeTeleportToScene(std::string&, std::string&) override {
        if (after("DLG_CH20_D19@END")) enterChapter("CH21");
    }
};

const SceneLogic<CH20_CastleSuite> ch20CastleSuite{"CASTLE_SUITE", {"CH20"}};
