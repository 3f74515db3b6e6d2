#pragma once

#include "corvel/value/BValue.h"

#include <string>
#include <vector>

class SOfferObject;

// No offer has started, one has, or the next one waits for its time. Saved as these numbers.
enum eSOffersManagerStage { SOMS_FREE, SOMS_RUNNING, SOMS_WAITING };

// Special offers: packs that the player may take for a while, one after the other.
class SOffersManager {
public:
    static SOffersManager& getInstance();

    // The server's "soffers".
    void parseOffersInfo(const BValue& offers);
    std::vector<std::string> getOffersId() const;
    // Empty where there is none.
    std::string getStarterPackOfferID() const;

    void restoreOffersState();
    void restoreOffersStateFromCmd(const BValue::Map& state);
    void preloadCurrentOfferRes();
    void update(float seconds);
    void synchronizeServerTime();
    void notifyFocusGained();

    bool checkManagerStage(eSOffersManagerStage stage) const;
    bool runOfferManually(const std::string& offerID);
    // The one that runs, or null.
    SOfferObject* getUpdatableOffer() const;
    bool isNeedToShowOffer() const;
    void notifyOfferShown();
};
