#pragma once

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

struct sSeasonOfferInfo {
    std::string id, popupViewID;
    std::vector<std::pair<uint64_t, uint64_t>> timings; // start, end; in the server's seconds
};

// Holidays, on which the store's packs hold more.
class SeasonOffersManager {
public:
    static SeasonOffersManager& getInstance();

    // The server's "ssm".
    void parseSeasonEnergyModifiers(const nlohmann::json& modifiers);
    void checkSeasonOfferSystemEnabled();

    // Null outside a season.
    const sSeasonOfferInfo* getActiveSeasonOffer() const;
    bool checkIfSeasonWindow(const std::string& windowID) const;
    bool isNeedToShowOfferPopup() const;
    void setPopupButtonPressed(bool pressed) { popupButtonPressed_ = pressed; }
    bool wasPopupButtonPressed() const { return popupButtonPressed_; }

private:
    bool popupButtonPressed_ = false;
};
