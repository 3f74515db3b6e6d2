#include "Classes/Locations/House/LC_EntranceHall.h"
#include "Classes/Rooms/CH26/HavenParty.h"
#include "Classes/Sessions/Scripts/Room.h"

// The guests enter the Haven. On their way out, one of them is searched.
class CH26_EntranceHall : public LC_EntranceHall {
    static constexpr Flag arrived{"CHARS_INITED_A"}, wentIn{"CHARS_TO_VOID_A"}, returned{"CHARS_INITED_B"}, wentUp{"CHARS_TO_VOID_B"};

    static bool isSearchOver() { return after("CS_SEARCHING_DIRUZO@END") || after("CS_SEARCHING_KAT@END"); }
    static bool isSearch(Name cutscene) { return isOneOf(cutscene, {"CS_SEARCHING_DIRUZO", "CS_SEARCHING_KAT"}); }

    void onLCLogicOpened() override {
        sideSceneDependencies();
        updateCharIdleStates();
        continueStory();
    }

    void sideSceneDependencies() {
        if (profile().getCurrentChapterID() == "CH26" && once(arrived)) {
            placeHere("CHAR_ZIVUZ");
            for (const char* guest : havenParty) placeHere(guest);
        } else if (after("DLG_CH26_D14@END") && once(returned)) {
            placeHere({"CHAR_ZIVUZ", "CHAR_KAT", "CHAR_ADMIRAL", "CHAR_BIRD", "CHAR_DIRUZO", "CHAR_Q"}, "State2");
        }
        // The game may have been closed before the curtain fell.
        if (after("DLG_CH26_D16@END") && once(wentUp)) clearHall();
    }

    void updateCharIdleStates() {
        const bool isAfterSearch = isSearchOver() && before("DLG_CH26_D16@END");
        const bool isBeforeSearch = !isAfterSearch && after("DLG_CH26_D14@END") && isHere("CHAR_BIRD");
        for (const std::string character : {"CHAR_ZIVUZ", "CHAR_KAT", "CHAR_ADMIRAL", "CHAR_BIRD", "CHAR_DIRUZO", "CHAR_Q"}) {
            setCharState(character, isAfterSearch ? "State3" : isBeforeSearch ? "State2" : "State1");
            const bool hasOwnPose = character == (isAfterSearch ? "CHAR_ZIVUZ" : isBeforeSearch ? "CHAR_ADMIRAL" : "CHAR_Q");
            loop(character, hasOwnPose ? "idle_1" : "idle");
        }
        if (isBeforeSearch) return;
        setCharState("CHAR_ZOD", isAfterSearch ? "State2" : "State1");
        loop("CHAR_ZOD", isAfterSearch ? "idle" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (between("CS_HAVEN_DOOR@END", "DLG_CH26_D01@END")) return runStoryDialog("DLG_CH26_D01");
        if (between("DLG_CH26_D14@END", "DLG_CH26_D15@END")) return runStoryDialog("DLG_CH26_D15");
        if (after("DLG_CH26_D15@END") && !isSearchOver()) {
            if (after("CHECK_DIRUZO@CHOICE")) runCutscene("CS_SEARCHING_DIRUZO");
            else if (after("CHECK_KAT@CHOICE")) runCSPlayer("CS_SEARCHING_KAT");
            return;
        }
        if (isSearchOver() && before("DLG_CH26_D16@END")) return runStoryDialog("DLG_CH26_D16");
        if (between("DLG_CH26_D16@END", "BB_26_36@END")) return showStoryBBT("BB_26_36");
    }

    // --- The guests

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH26_D01@END") || wentIn) return;
        chat({{character == "CHAR_Q", "DLG_CH26_IDLE_Q_01"},
              {character == "CHAR_ZOD", "DLG_CH26_IDLE_ZOD_01"},
              {character == "CHAR_KAT", "DLG_CH26_IDLE_KAT_01"},
              {character == "CHAR_BIRD", "DLG_CH26_IDLE_BIRD_01"},
              {character == "CHAR_ZIVUZ", "DLG_CH26_IDLE_ZIVUZ_01"},
              {character == "CHAR_DIRUZO", "DLG_CH26_IDLE_DIRUZO_01"},
              {character == "CHAR_ADMIRAL", "DLG_CH26_IDLE_ADMIRAL_01"}});
    }

    void clearHall() {
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        for (const char* guest : havenParty) removeCharFromCurrentScene(guest);
    }

    // --- Dialogs, texts, comics and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH26_D15" && mark == "CHANGE") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH26_D16" && mark == "ZIVUZ_TURN") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH26_D15") continueStory();
        if (dialog == "DLG_CH26_D16") runCurtain("CHARS_TO_VOID");
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        if (curtain != "CHARS_TO_VOID") return LC_EntranceHall::onSceneCurtainFadeInFinish(curtain);
        wentUp.set();
        clearHall();
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        if (curtain != "CHARS_TO_VOID") return LC_EntranceHall::onSceneCurtainFadeOutFinish(curtain);
        showIdleBBT("BB_26_01");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_26_01") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_EntranceHall::onCSFinishShowLastPage(cutscene);
        if (!isSearch(cutscene)) return;
        placeHere("CHAR_ZOD", "State2");
        updateCharIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_EntranceHall::onCSEnded(cutscene);
        if (isSearch(cutscene)) continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH26_D01@END") && once(wentIn)) clearHall();
    }
};

const SceneLogic<CH26_EntranceHall> ch26EntranceHall{"ENTRANCE_HALL", {"CH26"}};
