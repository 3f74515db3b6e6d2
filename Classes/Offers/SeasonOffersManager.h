#pragma once

#include "Classes/Offers/SeasonOffersManagerListener.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"
#include "engine/scene/Postbox.h"

#include <nlohmann/json_fwd.hpp>

struct sSeasonOfferInfo {
    struct Timing {
        int64_t start = 0, end = 0; // in the server's seconds, neither included
    };
    std::string id, popupViewID;
    std::vector<Timing> timings;
};

// Holidays, on which the store's packs hold more. They begin to count once the story has reached a point that the server names.
class SeasonOffersManager {
public:
    static SeasonOffersManager& getInstance();
    void addListener(SeasonOffersManagerListener* listener) { listeners_.add(listener); }
    void delListener(SeasonOffersManagerListener* listener) { listeners_.remove(listener); }

    // --- From the server: its offer, and "ssm"
    void setServerOfferEnabled(bool enabled);
    void parseSeasonOffers(const BValue::Map& params, int64_t start, int64_t end);
    void setOfferEndTime(int64_t time) { endTime_ = time; }
    void parseSeasonEnergyModifiers(const nlohmann::json& modifiers);
    void checkSeasonOfferSystemEnabled();

    // Null, or 0, outside a season.
    const sSeasonOfferInfo* getActiveSeasonOffer() const;
    sSeasonOfferInfo::Timing getActiveTiming() const;
    int64_t getOfferEndTime() const;
    uint64_t getOfferLeftTime() const;
    void modifyEnergyBySeason(const std::string& packID, int& energy) const;
    // By the pack's id, in and out of season.
    const std::map<std::string, int>& getEnergyModifications() const { return energyModifications_; }

    // --- Its window, which pops up once in a run of the game
    bool checkIfSeasonWindow(const std::string& windowID) const;
    void preloadSeasonWindow() const;
    void unloadSeasonWindow() const;
    bool isNeedToShowOfferPopup() const { return !popupShown_ && getActiveSeasonOffer(); }
    void setSeasonWindowShown() { popupShown_ = true; }
    void setPopupButtonPressed(bool pressed) { popupButtonPressed_ = pressed; }
    bool wasPopupButtonPressed() const { return popupButtonPressed_; }

private:
    void updateSeasonOffertime();

    engine::ListenerList<SeasonOffersManagerListener> listeners_;
    std::vector<sSeasonOfferInfo> offers_;
    std::map<std::string, int> energyModifications_;
    int64_t endTime_ = 0;
    std::string activeHoliday_, pointToActivate_, announcedView_;
    bool systemEnabled_ = false, serverOfferEnabled_ = false, popupShown_ = false, popupButtonPressed_ = false, timeWasLeft_ = false;
    engine::Postbox postbox_;
};
