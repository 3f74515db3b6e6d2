#include "Classes/Offers/SOffersManager.h"

SOffersManager& SOffersManager::getInstance() {
    static SOffersManager manager;
    return manager;
}

void SOffersManager::parseOffersInfo(const BValue&) {}
std::vector<std::string> SOffersManager::getOffersId() const { return {}; }
std::string SOffersManager::getStarterPackOfferID() const { return {}; }

void SOffersManager::restoreOffersState() {}
void SOffersManager::restoreOffersStateFromCmd(const BValue::Map&) {}
void SOffersManager::preloadCurrentOfferRes() {}
void SOffersManager::update(float) {}
void SOffersManager::synchronizeServerTime() {}
void SOffersManager::notifyFocusGained() {}

bool SOffersManager::checkManagerStage(eSOffersManagerStage stage) const { return stage == SOMS_FREE; }
bool SOffersManager::runOfferManually(const std::string&) { return false; }
SOfferObject* SOffersManager::getUpdatableOffer() const { return nullptr; }
bool SOffersManager::isNeedToShowOffer() const { return false; }
void SOffersManager::notifyOfferShown() {}
