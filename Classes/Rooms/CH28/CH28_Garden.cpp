/*
 * Runs the garden's part of the chapter as a chain of story marks, where a step is due between the
 * mark that opens it and the one that closes it. On entry placeZod() derives the pose from those
 * marks, and updateSceneDynamicState() picks at most one step. Handlers for the photograph, the
 * dialogs, the text and the phone change the scene in between.
 */
#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zod stands in the rain, and is shown the photograph. On Radoz's way back, Zivuz sends for her.
class CH28_Garden : public LC_Garden {
    // The layers of Zod's skeleton.
    static constexpr int body = 0, weather = 1;

    static bool logicStartCondition() { return after("DLG_CH28_D03@END") && after("BB_28_02@END"); }
    static bool logicEndCondition() { return after("CS_CONFESSION_A@END") || after("CS_CONFESSION_B@END"); }

    void onLCLogicOpened() override {
        if (logicEndCondition()) removeCharFromCurrentScene("CHAR_ZOD");
        else if (logicStartCondition()) placeZod();
        if (after("ZIVUZ@BLOCK_ID13@END")) followSummons(); // the game may have been closed with the phone up
        continueStory();
    }

    void placeZod() {
        // Skipped when the character already stands here in State1, so a return doesn't place it
        // twice.
        if (!isHere("CHAR_ZOD", "State1")) placeHere("CHAR_ZOD");
        // Rows run in story order and the first that holds wins: with D04 ended and the photograph
        // unused, the result is idle_3. These are the poses in which zodMoves() leaves the
        // character, so a reload must find the same ones.
        const std::string idle = firstOf(
            {{before("DLG_CH28_D04@END"), "idle_1"}, {before("DIRUZO_PHOTO@USED"), "idle_3"}, {before("DLG_CH28_D05@END"), "idle_4"}, {true, "idle_2"}});
        loop("CHAR_ZOD", idle, body);
        // The rain has a layer to itself, so actions played on the body don't break it off.
        loop("CHAR_ZOD", "rain", weather);
    }

    void updateSceneDynamicState() override {
        if (logicStartCondition() && before("DLG_CH28_D04@END")) return runStoryDialog("DLG_CH28_D04");
        if (between("DIRUZO_PHOTO@USED", "DLG_CH28_D05@END")) return runStoryDialog("DLG_CH28_D05");
        if (between("DLG_CH28_D08_1@END", "BB_28_13@END")) return announceMessage("BB_28_13");
        if (between("BB_28_13@END", "ZIVUZ@BLOCK_ID13@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID13");
    }

    // --- Zod and the photograph

    void zodMoves(Name action, const char* idle) {
        // The pointer is kept until the action ends. Callers pass string literals, which live long
        // enough; a temporary string's buffer would not.
        play("CHAR_ZOD", action, body).then([this, idle] { loop("CHAR_ZOD", idle, body); });
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZOD") return;
        // After D05 there is a line on the I_DO branch alone.
        chat({{between("DLG_CH28_D04@END", "DLG_CH28_D05@END"), "DLG_CH28_IDLE_ZOD_01"}, {after("I_DO@CHOICE"), "DLG_CH28_IDLE_ZOD_03"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "DIRUZO_PHOTO") return;
        zodMoves("action_3", "idle_4");
        disable("cr_photo_consumer");
        continueStory();
    }

    // --- Dialogs, the text and the phone

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH28_D04" && mark == "ATTENTION_ZOD") zodMoves("action_1", "idle_2");
        if (dialog == "DLG_CH28_D05" && mark == "REMOVE_PHOTO") zodMoves("action_4", "idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH28_D04") {
            zodMoves("action_2", "idle_3");
            enable("cr_photo_consumer");
        }
        if (dialog != "DLG_CH28_D05") return;
        if (!profile().isSceneUnlock("FOREST")) reopenWay("FOREST");
        // I_DO hangs the comic on the way to the forest and leaves the walk to the player. YOU_DO
        // moves the player at once, so its transition has to be added before the teleport.
        if (after("I_DO@CHOICE")) {
            addTransitionCS("FOREST", "CH28", "CS_CONFESSION_A", OnTheWay::Optional);
        } else if (after("YOU_DO@CHOICE")) {
            addTransitionCS("FOREST", "CH28", "CS_CONFESSION_B", OnTheWay::Mandatory);
            teleportToScene("FOREST", "CH28");
        }
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_28_13") return;
        unlockMainGui();
        continueStory();
    }

    void onPhoneFinishClose() override {
        LC_Garden::onPhoneFinishClose();
        followSummons();
    }

    static void followSummons() {
        unlockScene("LIBRARY");
        // Reached both from the phone's closing and from entering the scene, so the report must
        // not repeat.
        if (after("ZIVUZ@BLOCK_ID13@END")) reportOnce("CH28_MESSAGES_END");
    }
};

const SceneLogic<CH28_Garden> ch28Garden{"GARDEN", {"CH28"}};
