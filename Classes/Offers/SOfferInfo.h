#pragma once

#include <string>

enum eSOfferDiscountType { SODT_NONE, SODT_ENERGY_BONUS, SODT_SAVE_PERCENT, SODT_VALUE_MULTIPLIER, SODT_ENERGY_HINT_BONUS };
// Saved as these numbers.
enum eSOfferState : int { SOFS_NOT_RUNNING, SOFS_RUNNING };

// What an offer's badge boasts of.
struct sSOfferDiscountInfo {
    eSOfferDiscountType type = SODT_NONE;
    std::string energyDiscountStr, hintsDiscountStr;
    int value = 0, hintAmount = 0;
};

// A special offer as the server describes it. Times are seconds.
struct sSOfferInfo {
    std::string offerID, viewID;
    bool enabled = true;
    int energyAmount = 0, hintsAmount = 0;
    bool skipIncrement = false; // letting it run out counts as a skip
    sSOfferDiscountInfo discount;
    float offerTime = 0, nextOfferTimeDelay = 0;
    bool timerActive = true;
    std::string okOfferID, denyOfferID; // what follows when it is taken, and when it runs out
    int day = 0;
};
