/*
 * Handles links that open the game: those into the store, those to a single offer with a reward,
 * and those from the sibling game. handleDeeplink tries the in-game kinds first and treats the
 * rest as cross promotion. A link to an offer is saved before its reward is queued, so that it
 * survives a restart, and is forgotten when the reward is received. The offer's id is then kept as
 * paid until the server has a state for it, which stops a second payment in between.
 */
#include "Classes/Offers/AdsManager.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Offers/OfferServices.h"

#include <charconv>

using namespace offerServices;

namespace {

using Texts = std::vector<std::string>;

BValue listOf(const Texts& texts) { return BValue::Vector(texts.begin(), texts.end()); }
BValue saved(const char* key) { return profile().getValueFromTag("PLAYER", key, {}); }

// Links whose reward is still to be received: the next start handles them again.
Texts storedLinks() { return textsOf(saved("DPLNK").at("stored")); }

// Replaces the whole list, so callers read storedLinks first and pass back what is to stay.
void storeLinks(const Texts& links) {
    BValue record = saved("DPLNK");
    record.reset(BValue::MAP, false);
    record.getValueMap()["stored"] = listOf(links);
    profile().setValueToTag("PLAYER", "DPLNK", record);
}

// Ids of the offers that were paid, until the server has a state for them.
Texts offersInProgress() { return textsOf(saved("DPLNK_IN_PROC")); }
void saveOffersInProgress(const Texts& ids) { profile().setValueToTag("PLAYER", "DPLNK_IN_PROC", listOf(ids)); }

// Accepts only a link to a shop offer whose id is digits from end to end and fits an int. "12"
// gives 12, while "12a", "-5", "99999999999" and an empty text give nothing.
std::optional<int> offerIdIn(const std::string& link) {
    const BValue parts = DataManager::getInstance().parseIngameDeeplink(link);
    const std::string text = parts.at("offer_id").getString();
    int id = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
    const bool isNumber = error == std::errc() && end == text.data() + text.size() && !text.starts_with('-');
    return isNumber && parts.at("link_id") == BValue("shop_offer") ? std::optional(id) : std::nullopt;
}

} // namespace

// The link is taken by value, so it stays valid when the director releases its own. An empty link
// skips the handling but still releases the current one and tidies the paid offers.
void AdsManager::handleDeeplink(std::string link) {
    if (!link.empty() && !checkInGameDeeplinks(link)) handleCrossPromoLink(link);
    else if (!link.empty() && hud()) hud()->checkNeedToShowWindowsByInGameLink(true);
    GameDirector::getInstance().releaseCurrentDeeplink();
    clearValidatedDeeplinkOffers();
}

void AdsManager::handleStoredDeeplinks() {
    // Where the offer has ended the player has heard so, or will with the next tap on the link. It may also be yet to come.
    for (const std::string& link : storedLinks())
        if (isDeeplinkServerOfferEnabled(offerIdIn(link).value_or(-1))) handleDeeplink(link);
}

// --- Into the store

bool AdsManager::checkInGameDeeplinks(const std::string& link) {
    const std::string kind = BValue(DataManager::getInstance().parseIngameDeeplink(link)).at("link_id").getString();
    if (kind == "shop") currentInGameLink_ = IGL_SHOP;
    else if (kind == "shop_hint") currentInGameLink_ = IGL_SHOP_HINT;
    else if (kind != "shop_offer") return false;
    else if (const auto id = offerIdIn(link)) handleShopOfferLink(link, *id);
    else engine::log("AdsManager: a link to an offer names none");
    return true;
}

// Queues the reward of an offer once. An offer that was paid or is not enabled is reported as
// invalid through currentInGameLink_, unless its reward is already waiting.
void AdsManager::handleShopOfferLink(const std::string& link, int id) {
    const std::string key = std::to_string(id);
    const bool queued = std::ranges::count(linkRewards_, id) > 0;
    // Two records tell that an offer is used up: the ids paid here that the server has not
    // confirmed, and the states that came from the server.
    const bool spent = std::ranges::count(offersInProgress(), key) > 0 || saved("DPLNK_OF_ST").at(key) == BValue(int{SOS_REWARD_RECEIVED});
    if (!queued && (spent || !isDeeplinkServerOfferEnabled(id))) {
        currentInGameLink_ = IGL_INVALID_OFFER;
        return;
    }
    // Another link to a queued offer is stored as well, though no second reward is queued.
    // receiveDeeplinkReward later removes all links with that id.
    if (Texts links = storedLinks(); std::ranges::count(links, link) == 0) {
        links.push_back(link);
        storeLinks(links);
    }
    if (queued) return;
    linkRewards_.push_back(id);
    currentInGameLink_ = IGL_NONE;
    announceReward();
}

// Null if no such offer is known. The pointer leads into linkOffers_, where a newer record of the
// same id overwrites the old one.
const sServerOfferInfo* AdsManager::getDeepLinkServerOfferInfo(int id) const {
    const auto found = linkOffers_.find(id);
    return found == linkOffers_.end() ? nullptr : &found->second;
}

bool AdsManager::isDeeplinkServerOfferEnabled(int id) const { return getDeepLinkServerOfferInfo(id) && getDeepLinkServerOfferInfo(id)->enabled; }

void AdsManager::receiveDeeplinkReward(int id) {
    // Only the reward at the front can be received, so a repeated or late call for another id
    // changes nothing.
    if (linkRewards_.empty() || linkRewards_.front() != id) return;
    linkRewards_.pop_front();
    Texts links = storedLinks();
    // A stored link whose id can no longer be read counts as a match and goes too, since nothing
    // else would remove it.
    std::erase_if(links, [&](const std::string& link) { return offerIdIn(link).value_or(id) == id; });
    storeLinks(links);

    const int amount = getServerOfferRewardAmount(static_cast<eServerOfferId>(id));
    // The links are already gone here, so an offer that pays nothing is not taken up again at the
    // next start.
    if (amount == 0) return engine::log("AdsManager: the offer %d names no reward that can be paid", id);
    Texts paid = offersInProgress();
    paid.push_back(std::to_string(id));
    // The id is saved as paid before the energy is added, so that a further tap on the link finds
    // the offer spent.
    saveOffersInProgress(paid);
    inventory().addEnergy(amount, eEnergyOperationType::INGAME_DEEPLINK_REWARD, {{"rew_id", std::to_string(id)}});
    report(eMetricType::INGAME_DEEPLINK_REWARD, {{"vxn_offer_name", DataManager::getInstance().getVXNOfferName(id)}, {"amount", amount}});
}

// Drops the paid ids for which a state of whatever kind has arrived. With "7" and "9" paid and a
// state for "7", only "9" is kept. From then on the state alone decides whether offer 7 is spent.
void AdsManager::clearValidatedDeeplinkOffers() {
    const BValue states = saved("DPLNK_OF_ST");
    Texts paid = offersInProgress();
    if (std::erase_if(paid, [&](const std::string& id) { return !states.at(id).checkType(BValue::NONE); }) > 0) saveOffersInProgress(paid);
}

// --- From the sibling game

void AdsManager::handleCrossPromoLink(const std::string& link) {
    BValue::Map params = {{"path", link}};
    // The link is applied before the report because this yields the campaign. A link of unknown
    // name is still reported, without a campaign.
    if (const auto campaign = applyCrossPromoLink(dataHelper::getElementFromDeeplink(link, "name"))) params["campaign_id"] = *campaign;
    if (const std::string player = dataHelper::getElementFromDeeplink(link, "zuq_pid"); !player.empty()) profile().setStringToTag("ZUQ", "pid", player);
    report(eMetricType::CROSSPROMO_DEEPLINK_SESSION, params);
    // Comes last, since it queues the rewards of offers that the link has just completed.
    checkNotReceivedServerOffers();
}

// Changes the offers as the link's name asks and returns the campaign to report, or nothing for a
// name that matches no case.
std::optional<std::string> AdsManager::applyCrossPromoLink(const std::string& name) {
    const sCrossPromoMericsCampId& campaigns = DataManager::getInstance().getGameMainInfo().crossPromoCampIds;
    const auto unlockBank = [this] {
        setServerOfferState(SOI_ENERGY_BANK, SOS_UNLOCKED);
        setPlayerFlag("USED_ZUQ_PROMO_LINK", true);
        setPlayerFlag("ZUQ_EB_ENABLED", true);
    };
    // These names only unlock the bank. The reward waits until claimEnergyBankReward is called.
    if (name == "eb_claim" || name == "eb_claim_l" || name == "eb_claim_d") {
        unlockBank();
        setPlayerFlag("EB_SHOW_ENV", true);
        return name == "eb_claim_d" ? campaigns.crsprmCampEbClaimDownload : campaigns.crsprmCampEbClaimLaunch;
    }
    // Works once, as the reward state leaves EBRS_NONE with the claim. Unlocking has to come
    // first, because the claim requires SOS_UNLOCKED.
    if (name == "eb_download" && getEnergyBankRewardState() == EBRS_NONE) {
        unlockBank();
        claimEnergyBankDownloadReward();
        return campaigns.crsprmCampEbDownloadQmr;
    }
    if (name == "eg_download" || name == "eg_play_reward") {
        // Completing the offer makes it due, and the reward state tells which of its two amounts
        // is paid.
        setServerOfferState(SOI_END_GAME, SOS_COMPLETED);
        setEndGameRewardState(name == "eg_download" ? EGRS_DOWNLOAD_PENDING : EGRS_PLAY_PENDING);
        return name == "eg_download" ? campaigns.crsprmCampEgiDownload : campaigns.crsprmCampEgiPlayReward;
    }
    // Playing without a reward changes no offer and only names the campaign.
    return name == "eg_play" ? std::optional(campaigns.crsprmCampEgiPlay) : std::nullopt;
}
