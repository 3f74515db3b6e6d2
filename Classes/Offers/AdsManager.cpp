#include "Classes/Offers/AdsManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"
#include "Classes/Offers/Advertisment.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Server/Point.h"

#include <nlohmann/json.hpp>

using namespace offerServices;

AdsManager::AdsManager() {
    Advertisment::getInstance().addAdvertismentListener(this);
    inventory().addInventorySystemListener(this);
    BFacebook::getInstance().addListener(this);
}

AdsManager& AdsManager::getInstance() {
    static AdsManager& manager = *new AdsManager;
    return manager;
}

// --- Configuration

void AdsManager::loadAdsConfig(const std::string& path) {
    const rapidjson::Document config = readJsonFile(path);
    std::map<std::string, std::string> unitsByAd;
    if (const rapidjson::Value* ads = memberOf(config, "ads"); ads && ads->IsObject()) {
        for (const auto& ad : ads->GetObject()) {
            const char* unit = textOf(ad.value, "unit_name_android");
            if (ad.value.IsObject()) unitsByAd[nameOf(ad)] = unit ? unit : "";
        }
    }
    postbox_.post([this, unitsByAd] { applyAdsConfig(unitsByAd); });
}

void AdsManager::applyAdsConfig(const std::map<std::string, std::string>& unitsByAd) {
    for (const auto& [adID, unit] : unitsByAd) {
        ads_[adID].adId = adID;
        ads_[adID].unitName = unit;
    }
    loadVideoForAllAds();
    if (playerFlag("NEED_PROCESS_INIT_POINT")) {
        validateAd(true);
        setPlayerFlag("NEED_PROCESS_INIT_POINT", false);
    }
    const auto wrap = [](const char* key, int full) {
        if (const int watched = playerNumber(key); full > 0 && watched >= full) setPlayerNumber(key, watched % full);
    };
    wrap("WATCHED_HINT_ADS", DataManager::getInstance().getGameMainInfo().adsAmountToReceiveHint);
    wrap("WATCHED_BOOST_ADS", adsForTimeBooster);
}

void AdsManager::initAdsSettings(const nlohmann::json& settings) {
    const auto read = [&](const char* key, int& setting) {
        const auto found = settings.find(key);
        if (found != settings.end() && found->is_number_integer() && std::abs(found->get<double>()) <= largestReward) setting = found->get<int>();
    };
    read("ad_non_pay_days", settings_.adNonPayDays);
    read("ad_offers_day_skip", settings_.adOffersDaySkip);
}

// --- Progress

void AdsManager::loadProgress() {
    energyAdAvailable_ = isEnergyAdWanted() && areAllAdsReady();
    tell(&AdsManagerListener::onAdMngReset);
    for (const auto& [id, offer] : serverOffers_) setServerOfferEnabled(offer, false);
    handleDeeplink(GameDirector::getInstance().getCurrentDeeplink());
    handleStoredDeeplinks();
    progressLoaded_ = true;
    checkNotReceivedServerOffers();
    BFacebook::getInstance().facebookInit(facebookMode);
    if (videoProviderReady_) Advertisment::getInstance().setPlayerID(server().getPlayerID()); // it may be another player's progress
}

void AdsManager::resetProgress(bool newData) {
    if (newData) {
        currentAdID_.clear();
        validatedReward_.reset();
        rewards_.clear(); // the server brings back a point that waits
        hintAdsComplete_ = timeBoosterAdsComplete_ = pushRewardAvailable_ = false;
    }
    progressLoaded_ = false;
    // What waits may be another player's; the saved states bring back what is this one's.
    std::erase_if(rewards_, [](eServerOfferId offer) { return offer != SOI_INTERSTITIAL; });
    linkRewards_.clear();
    tell(&AdsManagerListener::onAdMngReset);
}

void AdsManager::onAfterGainFocus() {
    if (std::exchange(interstitialActionPending_, false)) server().forceSendRequest({}, {});
    if (progressLoaded_) handleDeeplink(GameDirector::getInstance().getCurrentDeeplink());
}

// --- Points

void AdsManager::processInitPoint(const sPoint&) { setPlayerFlag("NEED_PROCESS_INIT_POINT", true); }

void AdsManager::processPoint(const sPoint& point) {
    if (point.type == "120") return processInterstitialPoint(point);
    if (point.type == "zuq_crp_r1_taken") onSiblingRewardTaken();
    else if (point.type == "spent_energy_set") setSpentEnergy(point.value.getInt());
    else validateAd(point.cameWithStart);
    server().removePoint(point.id);
}
