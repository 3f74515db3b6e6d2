#include "Classes/Locations/House/LC_StarshipSuite.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Story/StoryLine.h"

// Radoz and Kat sit up for Diruzo over a board game. Won or given up, it ends the chapter.
class CH27_StarshipSuite : public LC_StarshipSuite {
    enum class Match { Undecided, Conceded, Rematch, Won };
    using enum Match;
    static constexpr Saved<Match> match{"GAME_STATE"};

    bool isNightOver_ = false;

    static bool isSearchOver() { return after("HO_STARSHIP_SUITE@TPL_3@COMPLETE"); }

    void onLCLogicOpened() override {
        if (between("DLG_CH27_D10@END", "TT_CH27_01@END")) sideScenesDependencies();
        updateCharIdleStates();
        if (Node* game = nodeOf("game_2")) game->setOpacity(after("BOARD_GAME@USED") ? 255 : 0);
        continueStory();
    }

    void sideScenesDependencies() {
        if (!isHere("CHAR_KAT")) placeHere("CHAR_KAT");
        else if (after("DLG_CH27_D11@END") && !isSearchOver()) openErrand("HO_STARSHIP_SUITE", "cr_sliding_doors");
        else if (isSearchOver() && before("DLG_CH27_D13@START")) closeErrand("HO_STARSHIP_SUITE", "cr_sliding_doors");

        if (after("MG_FOUR_IN_A_ROW_WIN")) endMatch(Won);
        else if (after("MG_FOUR_IN_A_ROW@END") && match == Rematch) match.set(Undecided);
    }

    void updateCharIdleStates() {
        if (isSearchOver() && before("DLG_CH27_D12@END")) setCharState("CHAR_KAT", "State2");
        const bool isWaiting = (after("DLG_CH27_D11@END") && !isSearchOver()) || between("DLG_CH27_D12@END", "BOARD_GAME@USED");
        loop("CHAR_KAT", isWaiting ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (before("DLG_CH27_D10@END")) return;
        if (between("BOARD_GAME@TAKEN", "DLG_CH27_D12@END")) return runStoryDialog("DLG_CH27_D12");
        if (between("BOARD_GAME@USED", "DLG_CH27_D13@END")) return runStoryDialog("DLG_CH27_D13");
        if (after("MG_FOUR_IN_A_ROW@LEAVE_ON_FINISH") && match == Undecided) return runStoryDialog("DLG_CH27_D15");
        if (match == Won && before("DLG_CH27_D14@END")) return runStoryDialog("DLG_CH27_D14");
        if (match == Won || match == Conceded) return passNight();
    }

    void endMatch(Match result) {
        match.set(result);
        closeErrand("MG_FOUR_IN_A_ROW", "cr_mg_four_row");
    }

    // --- Kat and the game

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_KAT") return;
        if (between("DLG_CH27_D10@END", "DLG_CH27_D11@END")) return runStoryDialog("DLG_CH27_D11");
        chat({{after("DLG_CH27_D11@END") && !isSearchOver(), "DLG_CH27_IDLE_KAT_01"},
              {after("DLG_CH27_D13@END"), "DLG_CH27_IDLE_KAT_03"},
              {after("DLG_CH27_D12@END"), "DLG_CH27_IDLE_KAT_02"}});
    }

    void onIBItemAdded(Name item) override {
        LC_StarshipSuite::onIBItemAdded(item);
        if (item == "BOARD_GAME") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BOARD_GAME") return;
        disable("cr_table");
        act("game_2", "action");
        play("CHAR_KAT", "action_2").thenLoop("idle_1");
        continueStory();
    }

    // --- Dialogs

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH27_D11") play("CHAR_KAT", "action_1").thenLoop("idle_2");
    }

    void onDialogChoiceSelected(DialogNode* node, Name dialog, Name answer, Name point) override {
        LC_StarshipSuite::onDialogChoiceSelected(node, dialog, answer, point);
        if (dialog != "DLG_CH27_D15") return;
        if (answer == "U_BEAT_ME" || point == "U_BEAT_ME") return endMatch(Conceded);
        match.set(Rematch);
        StoryLine::getInstance().resetStoryPoint("MG_FOUR_IN_A_ROW@END");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH27_D11") openErrand("HO_STARSHIP_SUITE", "cr_sliding_doors");
        if (dialog == "DLG_CH27_D12") {
            play("CHAR_KAT", "action_1").thenLoop("idle_2");
            enable("cr_table");
        }
        if (dialog == "DLG_CH27_D13") openErrand("MG_FOUR_IN_A_ROW", "cr_mg_four_row");
        if (dialog == "DLG_CH27_D14") continueStory();
        if (dialog == "DLG_CH27_D15") match == Conceded ? continueStory() : inventory().resetDialogChoices(dialog);
    }

    // --- Leaving

    void passNight() {
        if (isNightOver_ || !hud() || !inventory().checkEnergy({eEnergyOperationType::PAY_FOR_CUTSCENE})) return;
        isNightOver_ = true;
        showTitleCard("TT_CH27_01");
        addTransitionCS("STARSHIP", "CH28", "CS_CAUGHT_BY_SURPRISE", OnTheWay::Mandatory);
        enterChapter("CH28");
    }

    void onTransitionEffectHideBegin(Name card) override {
        LC_StarshipSuite::onTransitionEffectHideBegin(card);
        if (card == "TT_CH27_01") teleportToScene("STARSHIP", "CH28");
    }
};

const SceneLogic<CH27_StarshipSuite> ch27StarshipSuite{"STARSHIP", {"CH27"}};
