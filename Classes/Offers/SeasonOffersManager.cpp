#include "Classes/Offers/SeasonOffersManager.h"

SeasonOffersManager& SeasonOffersManager::getInstance() {
    static SeasonOffersManager manager;
    return manager;
}

void SeasonOffersManager::parseSeasonEnergyModifiers(const nlohmann::json&) {}
void SeasonOffersManager::checkSeasonOfferSystemEnabled() {}
const sSeasonOfferInfo* SeasonOffersManager::getActiveSeasonOffer() const { return nullptr; }
bool SeasonOffersManager::checkIfSeasonWindow(const std::string&) const { return false; }
bool SeasonOffersManager::isNeedToShowOfferPopup() const { return false; }
