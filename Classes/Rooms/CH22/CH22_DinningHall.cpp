// One dose, and two who need it: Radoz chooses between Zod and Diruzo.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_DinningHall : public LC_DinningHall {
    // The end is only read: progress may bring it along.
    static constexpr Flag gathered{"LOGIC_START"}, over{"LOGIC_END"};
    static constexpr const char* company[]{"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_DIRUZO"};

    static bool isCureGiven() { return after("CS_ZOD_GETS_CURE@END") || after("CS_DIRUZO_GETS_CURE@END"); }
    static bool isAllSaid() { return after("DLG_CH22_12@END") || after("DLG_CH22_13@END"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH22_10@END") && once(gathered))
            for (const char* character : company) placeHere(character);
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() {
        if (!gathered || (isCureGiven() && over)) return;
        for (const char* character : company) {
            // Whoever has left is not to be changed in another room.
            if (isCureGiven() && isHere(character)) setCharState(character, "State2");
            loop(character, after("DLG_CH22_11@END") && !isCureGiven() ? "idle_2" : "idle_1");
        }
    }

    void updateSceneDynamicState() override {
        if (gathered && before("DLG_CH22_11@END")) return runStoryDialog("DLG_CH22_11");
        if (after("DLG_CH22_11@END") && !isCureGiven()) return giveCure();
        if (between("CS_ZOD_GETS_CURE@END", "DLG_CH22_12@END")) return runStoryDialog("DLG_CH22_12");
        if (between("CS_DIRUZO_GETS_CURE@END", "DLG_CH22_13@END")) return runStoryDialog("DLG_CH22_13");
    }

    void giveCure() {
        if (after("CHOICE_ZOD@CHOICE")) return runCutscene("CS_ZOD_GETS_CURE");
        if (after("CHOICE_DIRUZO@CHOICE")) return runCSPlayer("CS_DIRUZO_GETS_CURE");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (!isAllSaid()) return;
        chat({{character == "CHAR_ZOD", "DLG_CH22_IDLE_ZOD_01"},
              {character == "CHAR_DIRUZO", "DLG_CH22_IDLE_DIRUZO_01"},
              {character == "CHAR_ZIVUZ", "DLG_CH22_IDLE_ZIVUZ_06"},
              {character == "CHAR_ADMIRAL", "DLG_CH22_IDLE_ADMIRAL_01"}});
    }

    // --- Dialogs, comics and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH22_11") return;
        if (mark == "ZOD_1" || mark == "CH22_ALL_TURN") turn({"CHAR_ZOD"});
        if (mark == "ZIVUZ_1") turn({"CHAR_ZIVUZ"});
        if (mark == "RADOZ_1") turn({"CHAR_ADMIRAL", "CHAR_DIRUZO"});
        if (mark == "CH22_RA_TURN") turnBack({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
        if (mark == "CH22_J_TURN2") turnBack({"CHAR_ZOD"});
        if (mark == "CH22_RA_TURN2") turn({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
    }

    void turn(Names characters) {
        for (const char* character : characters) play(character, "action_1").thenLoop("idle_2");
    }

    void turnBack(Names characters) {
        for (const char* character : characters) play(character, "action_2").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH22_11") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_DinningHall::onCSFinishShowLastPage(cutscene);
        if (!isOneOf(cutscene, {"CS_ZOD_GETS_CURE", "CS_DIRUZO_GETS_CURE"})) return;
        inventory().removeItem("ANTIDOTE_MIXTURE_NEW");
        updateCharIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_DinningHall::onCSEnded(cutscene);
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (isAllSaid() && reportOnce("CH22_DINING_LEAVE"))
            for (const char* character : company) removeCharFromCurrentScene(character);
    }
};

const SceneLogic<CH22_DinningHall> ch22DinningHall{"DINNING_HALL", {"CH22"}};
