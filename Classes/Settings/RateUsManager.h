#pragma once

#include "Classes/Gui/QuestionWindowListener.h"

// Asks the player to rate the game, until the player has agreed once.
class RateUsManager : private QuestionWindowListener {
public:
    static RateUsManager& getInstance();

    void openRateUs();
    bool isRateUsShowed() const;
    // The question was asked and never answered.
    bool needToShowRateUsAgain() const;

private:
    void onQuestionDialogButtonPressed(eButtonType button, eQuestionDialogView view, const BValue& userData) override;
};
