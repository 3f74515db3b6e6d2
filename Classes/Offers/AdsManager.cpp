#include "Classes/Offers/AdsManager.h"

AdsManager& AdsManager::getInstance() {
    static AdsManager manager;
    return manager;
}

void AdsManager::loadAdsConfig(const std::string&) {}
void AdsManager::initAdsSettings(const nlohmann::json&) {}
void AdsManager::loadProgress() {}
void AdsManager::resetProgress() {}
void AdsManager::onAfterGainFocus() {}
void AdsManager::processPoint(const sPoint&) {}
void AdsManager::processInitPoint(const sPoint&) {}

void AdsManager::showAd(const std::string&, eGivenResourceType) {}
void AdsManager::receiveAd(const std::string&) {}
void AdsManager::loadVideoForAllAds() {}
bool AdsManager::isShowEnergyAdUnlocked() const { return false; }
bool AdsManager::isEnergyAdAvailable() const { return false; }
bool AdsManager::isHintAdAvailable() const { return false; }
bool AdsManager::isTimeBoosterAdAvailable() const { return false; }
void AdsManager::recheckEnergyAdAvailability() {}
void AdsManager::recheckHintsAdAvailability(bool) {}
void AdsManager::recheckTimeBoosterAdAvailability(bool) {}
int AdsManager::getWatchedHintAdsAmount() const { return 0; }
int AdsManager::getWatchedTimeBoosterAdsAmount() const { return 0; }
void AdsManager::permanentlyLockAdsForPlayer() {}
bool AdsManager::showInterstitialAds() { return false; }

void AdsManager::setServerOfferEnabled(const sServerOfferInfo&, bool) {}
const sServerOfferInfo* AdsManager::getServerOfferInfo(eServerOfferId) const { return nullptr; }
bool AdsManager::isServerOfferEnabled(eServerOfferId) const { return false; }
eServerOfferState AdsManager::getServerOfferState(eServerOfferId) const { return SOS_NOT_AVAILABLE; }
void AdsManager::setServerOfferState(eServerOfferId, eServerOfferState) {}
bool AdsManager::isServerOfferRewardAvailable(eServerOfferId) const { return false; }
void AdsManager::checkNotReceivedServerOffers() {}
bool AdsManager::isShowEBResetWindow() const { return false; }
