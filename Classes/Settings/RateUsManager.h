#pragma once

// Asks the player to rate the game, until the player has agreed once.
class RateUsManager {
public:
    static RateUsManager& getInstance();

    void openRateUs();
    bool isRateUsShowed() const;
    // The question was asked and never answered.
    bool needToShowRateUsAgain() const;
};
