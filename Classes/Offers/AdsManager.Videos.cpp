#include "Classes/Offers/AdsManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/Advertisment.h"
#include "Classes/Offers/OfferServices.h"
#include "adsystem/Video.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

using namespace offerServices;
using enum eGivenResourceType;

namespace {

constexpr int videoProvider = 2;
constexpr float checkInterval = 5;
constexpr int64_t longestUnhandledAd = 299; // in seconds
constexpr int lastOfSeveralAds = 3;

const sGameMainInfo& tuning() { return DataManager::getInstance().getGameMainInfo(); }
void saveWatchedAd(const std::string& adID) { profile().setStringToTag("PLAYER", "WATCHED_AD_ID", adID); }

// Answers whether that was the last one of a reward.
bool countWatchedAd(const char* key, int full) {
    const int watched = playerNumber(key) + 1;
    setPlayerNumber(key, full != 0 ? watched % full : watched);
    return watched == lastOfSeveralAds;
}

bool isRecent(const BValue& shownAd) {
    const BValue& time = shownAd.at("timestamp");
    const int64_t age = serverTime() - std::atoll(time.getString().c_str());
    return (time.checkType(BValue::INT) || time.checkType(BValue::STRING)) && age >= 0 && age <= longestUnhandledAd;
}

} // namespace

AdsManager::sAdInfo* AdsManager::getAdInfoByAdID(const std::string& adID) {
    const auto found = ads_.find(adID);
    return found == ads_.end() ? nullptr : &found->second;
}

AdsManager::sAdInfo* AdsManager::getAdInfoByUnitName(const std::string& unit) {
    const auto found = std::ranges::find(ads_, unit, [](const auto& entry) { return entry.second.unitName; });
    return found == ads_.end() ? nullptr : &found->second;
}

// --- Which are on offer

void AdsManager::permanentlyLockAdsForPlayer() { setPlayerFlag("PERMANENT_ADS_LOCK", true); }
bool AdsManager::isAdsPermanentlyLockedForPlayer() const { return playerFlag("PERMANENT_ADS_LOCK"); }

bool AdsManager::isShowEnergyAdUnlocked() const { return !isAdsPermanentlyLockedForPlayer() && profile().getCurrentPlayedDay() > settings_.adNonPayDays; }
bool AdsManager::isShowHintsAdUnlocked() const { return inventory().getHintsAmount() <= tuning().minHintsAmountToShowAd; }
bool AdsManager::isTimeBoosterAdUnlocked() const { return inventory().getTimeBoosters() == 0; }
bool AdsManager::isEnergyAdWanted() const { return isShowEnergyAdUnlocked() && inventory().getEnergy() < inventory().getMaxEnergyAmount(); }

bool AdsManager::isEnergyAdAvailable(const std::string& adID) const {
    return ads_.contains(adID) && ads_.at(adID).state == sAdInfo::Ready && isEnergyAdWanted();
}

bool AdsManager::areAllAdsReady() const {
    return !ads_.empty() && std::ranges::all_of(ads_, [](const auto& entry) { return entry.second.state == sAdInfo::Ready; });
}

void AdsManager::recheckEnergyAdAvailability() {
    const bool available = areAllAdsReady() && isEnergyAdWanted();
    if (std::exchange(energyAdAvailable_, available) != available) tell(&AdsManagerListener::onEnergyAdAvailabilityStateChanged, available);
}

void AdsManager::recheckHintsAdAvailability(bool force) {
    const bool available = areAllAdsReady() && isShowHintsAdUnlocked();
    if (std::exchange(hintAdAvailable_, available) != available || force) tell(&AdsManagerListener::onHintsAdAvailabilityStateChanged, available);
}

void AdsManager::recheckTimeBoosterAdAvailability(bool force) {
    const bool available = areAllAdsReady() && isTimeBoosterAdUnlocked();
    if (std::exchange(timeBoosterAdAvailable_, available) != available || force)
        tell(&AdsManagerListener::onTimeBoosterAdAvailabilityStateChanged, available);
}

void AdsManager::onHintsChanged() {
    recheckHintsAdAvailability(false);
    const bool few = isShowHintsAdUnlocked();
    if (few == profile().getBoolFromTag("GLOBAL", "AD_H_INIT_METRIC_SENT", false)) return;
    if (few) report(eMetricType::AD_HINT_INIT);
    profile().setBoolToTag("GLOBAL", "AD_H_INIT_METRIC_SENT", few);
}

int AdsManager::getWatchedHintAdsAmount() const { return hintAdsComplete_ ? lastOfSeveralAds : playerNumber("WATCHED_HINT_ADS"); }
int AdsManager::getWatchedTimeBoosterAdsAmount() const { return timeBoosterAdsComplete_ ? lastOfSeveralAds : playerNumber("WATCHED_BOOST_ADS"); }

// --- Loading

void AdsManager::OnVideoProviderInitialized(Provider provider) {
    if (provider != videoProvider) return;
    videoProviderReady_ = true;
    Advertisment::getInstance().setPlayerID(server().getPlayerID());
    loadVideoForAllAds();
    engine::Stage::get().scheduler().schedule(this, "ad_manager_update", [this](float) { updateValidateTimers(checkInterval); }, {.interval = checkInterval});
}

void AdsManager::loadVideoForAllAds() {
    for (const auto& [id, ad] : ads_)
        if (ad.state == sAdInfo::Idle) checkLoadVideo(ad);
}

void AdsManager::checkLoadVideo(const sAdInfo& ad) {
    adsystem::Video* video = Advertisment::getInstance().getVideo();
    if (video && videoProviderReady_ && !video->IsAvailable(ad.unitName)) video->Load(ad.unitName);
}

void AdsManager::OnVideoLoad(const std::string& unit) {
    sAdInfo* ad = getAdInfoByUnitName(unit);
    if (!ad) return engine::log("AdsManager::OnVideoLoad ERROR no Info for %s", unit.c_str());
    if (ad->state != sAdInfo::Idle) return;
    ad->state = sAdInfo::Ready;
    recheckEnergyAdAvailability();
    recheckHintsAdAvailability(false);
    recheckTimeBoosterAdAvailability(false);
}

// --- Showing

void AdsManager::showAd(const std::string& adID, eGivenResourceType reward) {
    if (!GameDirector::getInstance().checkGDPRState()) return windows().addOpenWndAction("WND_AD_CONSENT");
    sAdInfo* ad = getAdInfoByAdID(adID);
    adsystem::Video* video = Advertisment::getInstance().getVideo();
    if (!ad || ad->state == sAdInfo::Idle || !video) return tell(&AdsManagerListener::onAdMissing, adID);
    if (ad->state != sAdInfo::Ready) return;
    receiveAd(adID); // the last one's reward may still be in the air

    ad->state = sAdInfo::Showing;
    ad->validateTimer.reset();
    if (reward == ENERGY) {
        inventory().notifyAdStartShow();
        report(eMetricType::AD_START);
    }
    if (reward == TOKEN || reward == HINTS) report(eMetricType::AD_HINT_START);
    if (reward == TOKEN_BOOST || reward == BOOSTER) report(eMetricType::WATCH_AD_SHOP, {{"ad_unit", adID}});
    saveWatchedAd(currentAdID_ = adID);
    profile().saveLastViewedAdResourceType(reward);
    tell(&AdsManagerListener::onAdStartShow, adID);
    video->Show(ad->unitName);
}

void AdsManager::OnVideoOpen(const std::string& unit) {
    if (const sAdInfo* ad = getAdInfoByUnitName(unit)) tell(&AdsManagerListener::onAdVideoOpened, ad->adId);
}

void AdsManager::OnVideoReward(const std::string&, int, const std::string& unit) {
    sAdInfo* ad = getAdInfoByUnitName(unit);
    if (!ad || ad->state != sAdInfo::Showing) return;
    ad->state = sAdInfo::Rewarded;
    server().forceSendRequest({}, {});
    tell(&AdsManagerListener::onStartWaitValidationAnswer, ad->adId);
}

void AdsManager::OnVideoClose(const std::string& unit) {
    sAdInfo* ad = getAdInfoByUnitName(unit);
    if (!ad || ad->state < sAdInfo::Showing) return;
    const bool rewarded = std::exchange(ad->state, sAdInfo::Idle) == sAdInfo::Rewarded;
    const bool validated = currentAdID_.empty(); // the server was quicker than the player
    checkLoadVideo(*ad);
    if (rewarded || validated) {
        if (!validated) ad->validateTimer = retryPeriod;
        return tell(&AdsManagerListener::onAdClosed, ad->adId);
    }
    currentAdID_.clear();
    saveWatchedAd("");
    inventory().notifyAdCanceled();
    tell(&AdsManagerListener::onAdCanceled, ad->adId);
    recheckEnergyAdAvailability();
    recheckHintsAdAvailability(true);
    recheckTimeBoosterAdAvailability(true);
}

// --- The server's word

void AdsManager::updateValidateTimers(float seconds) {
    for (auto& [id, ad] : ads_) {
        if (ad.validateTimer && (*ad.validateTimer -= seconds) > 0) {
            server().forceSendRequest({}, {}); // points come with answers
        } else if (std::exchange(ad.validateTimer, std::nullopt)) {
            tell(&AdsManagerListener::onValidateDidntReceive, id);
            if (profile().getLastViewedAdResourceType() == ENERGY) inventory().notifyAdCanceled();
        }
        if (ad.state == sAdInfo::Idle && (ad.reloadTimer -= seconds) <= 0) {
            ad.reloadTimer = retryPeriod;
            checkLoadVideo(ad);
        }
    }
}

// Where the amounts came from the server with the reward in them, the video is only counted.
void AdsManager::validateAd(bool counted) {
    sAdInfo* ad = counted || currentAdID_.empty() ? findUnhandledAd() : getAdInfoByAdID(std::exchange(currentAdID_, {}));
    if (!ad) return;
    if (counted) return accrueAd(*ad, false);
    ad->validateTimer.reset();
    validatedReward_ = profile().getLastViewedAdResourceType();
    accrueAd(*ad, true);
    if (!hud()) receiveAd(ad->adId); // nobody is there to hand it over
}

// Watched before a restart, and confirmed only now.
AdsManager::sAdInfo* AdsManager::findUnhandledAd() {
    const std::string adID = profile().getStringFromTag("PLAYER", "WATCHED_AD_ID", "");
    if (adID.empty()) return nullptr;
    const BValue shown = profile().getValueFromTag("PLAYER", "AD_QUEUE", {});
    if (shown.checkType(BValue::VECTOR) && std::ranges::any_of(shown.getValueVector(), isRecent)) return getAdInfoByAdID(adID);
    saveWatchedAd("");
    return nullptr;
}

void AdsManager::accrueAd(const sAdInfo& ad, bool notify) {
    switch (const eGivenResourceType reward = profile().getLastViewedAdResourceType()) {
    case ENERGY:
        report(eMetricType::AD_VALIDATED);
        setPlayerNumber("USED_AD_OFFERS", playerNumber("USED_AD_OFFERS") + 1);
        if (profile().getIntFromTag("PLAYER", "ADS_OFFERS_TIME", -1) < 0) setPlayerNumber("ADS_OFFERS_TIME", static_cast<int>(serverTime()));
        if (inventory().getAdReward() > 0) report(eMetricType::AD_REWARD, {{"energy_count", inventory().getAdReward()}});
        break;
    case TOKEN:
    case HINTS:
        report(eMetricType::AD_HINT_VALIDATED);
        hintAdsComplete_ = countWatchedAd("WATCHED_HINT_ADS", tuning().adsAmountToReceiveHint) && notify;
        report(eMetricType::AD_HINT_REWARD, {{"hint_count", playerNumber("WATCHED_HINT_ADS")}});
        break;
    case TOKEN_BOOST:
    case BOOSTER:
        report(eMetricType::RECEIVE_AD_REWARD_SHOP, {{"resource_id", reward == BOOSTER ? "time_booster" : "token_boost"}, {"amount", 1}, {"ad_unit", ad.adId}});
        timeBoosterAdsComplete_ = countWatchedAd("WATCHED_BOOST_ADS", adsForTimeBooster) && notify;
        break;
    case SHARDS:
        if (notify) inventory().setShards(inventory().getShards() + MemoriesManager::getInstance().getShardAdCount(), eShardsOperationType::NONE, {}, {}, false);
        break;
    default: break;
    }
    saveWatchedAd("");
    profile().removeFirstFromAdQueue();
    if (notify) tell(&AdsManagerListener::onAdReadyForReceived, ad.adId);
    server().forceSendRequest({}, {}); // the count must outlast a restart, as the point's removal does
}

void AdsManager::receiveAd(const std::string& adID) {
    const auto reward = std::exchange(validatedReward_, std::nullopt);
    if (!reward) return;
    hintAdsComplete_ = timeBoosterAdsComplete_ = false;
    if (reward == BOOSTER) {
        setPlayerNumber("WATCHED_BOOST_ADS", 0);
        inventory().addTimeBooster(1, eTimeBoosterOperationType::AD_REWARD);
    } else if (reward == HINTS) {
        setPlayerNumber("WATCHED_HINT_ADS", 0);
        inventory().addHints(1, eHintsOperationType::AD_REWARD);
    } else if (reward == ENERGY) {
        inventory().addEnergy(inventory().getAdReward(), eEnergyOperationType::NONE);
        inventory().notifyAdReceived();
    }
    tell(&AdsManagerListener::onAdReceived, adID);
    profile().setStringToTag("PLAYER", "LAST_AD_TYPE", "");
}
