/*
 * Keeps the server's offers, their saved states and the queue of rewards that they owe. An offer
 * arrives through setServerOfferEnabled, moves through its states as the player acts, and is due
 * at SOS_COMPLETED. checkNotReceivedServerOffers then queues it and announces the queue, and
 * receiveServerOfferReward pays the front one and marks it as received. Offers of unknown id are
 * kept apart as link offers and paid through the link path. The rest serves the energy bank, the
 * banners and the social network's sign-in.
 */
#include "Classes/Offers/AdsManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Energy/EnergyBank.h"
#include "Classes/Hud/Windows/PauseWindow.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Server/VXNCommunicator.h"
#include "Classes/Story/StoryLine.h"
#include "engine/core/Text.h"
#include "engine/host/Platform.h"
#include "server-sdk/Manager.h"
#include "server-sdk/context/Settings.h"

using namespace offerServices;

namespace {

// What differs between the kinds of offers. Without a stateKey an offer has no saved state and
// always reads as SOS_NOT_AVAILABLE, and without a bannerCounterKey its banner is never counted.
// The bank and the end game have no operation here, since their pay methods choose between two.
struct KnownOffer {
    eServerOfferId id;
    const char* stateKey = nullptr;
    eEnergyOperationType operation = eEnergyOperationType::NONE;
    const char* bannerCounterKey = nullptr;
};

// In the order in which their rewards are queued.
constexpr KnownOffer knownOffers[] = {
    {SOI_INTERSTITIAL, "INTERSTITIAL_OFFER_STATE", eEnergyOperationType::RECEIVED_FROM_POINT},
    {SOI_FACEBOOK_SIGN_IN, "FB_SIGN_IN_OFFER_STATE", eEnergyOperationType::FACEBOOK_SIGN_IN_REWARD, "FB_LOG_IN_COUNTER"},
    {SOI_FACEBOOK_LIKE_US, "FB_LIKE_US_OFFER_STATE", eEnergyOperationType::FACEBOOK_LIKE_US_REWARD, "FB_LIKE_US_COUNTER"},
    {SOI_ENERGY_BANK, "ENERGY_BANK_OFFER_STATE"},
    {SOI_END_GAME, "END_GAME_OFFER_STATE"},
    {SOI_SEASON},
    {SOI_INSTAGRAM_FOLLOW, "INST_FOLLOW_OFFER_STATE", eEnergyOperationType::INSTAGRAM_FOLLOW_REWARD, "INST_FOLLOW_COUNTER"},
};

// An unknown id yields a record with SOI_NONE and null keys, so callers test the key instead of
// the id.
KnownOffer known(int id) {
    const auto* found = std::ranges::find(knownOffers, id, &KnownOffer::id);
    return found == std::end(knownOffers) ? KnownOffer{SOI_NONE} : *found;
}

bool isOnline() { return server().isServerCommunicatorConnectedToInternet(); }
const sCrossPromoMericsCampId& campaigns() { return DataManager::getInstance().getGameMainInfo().crossPromoCampIds; }

void reportCrossPromoReward(int amount, const std::string& campaign) {
    report(eMetricType::CROSSPROMO_DEEPLINK_REWARD, {{"resource_id", "ENERGY"}, {"amount", amount}, {"campaign_id", campaign}});
}

void closeNoEnergyWindow() {
    if (windows().isWindowOpen("WND_NO_ENERGY")) windows().addCloseWndAction("WND_NO_ENERGY");
}

// Whoever takes the starter pack in its own window never sees its banner.
bool isStarterPackPast() { return playerFlag("STARTER_PACK_SHOWN") || staticFlag("STARTER_PACK_CLAIMED"); }

// A disabled season passes on only the flag, and its parameters and times are not read.
void applySeason(const sServerOfferInfo& offer) {
    SeasonOffersManager& seasons = SeasonOffersManager::getInstance();
    seasons.setServerOfferEnabled(offer.enabled);
    if (!offer.enabled) return;
    seasons.parseSeasonOffers(offer.params, offer.startTime, offer.endTime);
    seasons.setOfferEndTime(offer.endTime);
    seasons.checkSeasonOfferSystemEnabled();
    seasons.preloadSeasonWindow();
}

} // namespace

// --- Records and states

eServerOfferId AdsManager::getServerOfferId(int id) { return known(id).id; }

// Takes over an offer as the server gives it. With store false the given record only selects the
// offer, and the one already kept is applied again.
void AdsManager::setServerOfferEnabled(const sServerOfferInfo& given, bool store) {
    const eServerOfferId id = getServerOfferId(given.id);
    // A new offer of the kind comes before the old one goes.
    const sServerOfferInfo* kept = id == SOI_NONE ? getDeepLinkServerOfferInfo(given.id) : getServerOfferInfo(id);
    // Without this the end of the old offer, arriving after its successor, would switch the new
    // one off. An offer being disabled must carry the identifier of the kept one.
    if (!given.enabled && kept && kept->identifier != given.identifier) return;
    // Link offers are just stored. They have no saved state, timer or listeners to update here.
    if (id == SOI_NONE) {
        linkOffers_[given.id] = given;
        return;
    }
    if (store) serverOffers_[id] = given;
    if (store && !progressLoaded_) return; // loading it applies them all

    const sServerOfferInfo& offer = serverOffers_[id];
    if (id == SOI_SEASON) applySeason(offer);
    // A cycle of 0 also stops the timer of an interstitial that has been switched off.
    if (id == SOI_INTERSTITIAL) resolveIntersitialTimeCycle(offer.enabled ? getInterstitialCycle() : 0);
    if (!offer.enabled) tell(&AdsManagerListener::onServerOfferStateChanged, id, SOS_NOT_AVAILABLE);
}

const sServerOfferInfo* AdsManager::getServerOfferInfo(eServerOfferId offer) const {
    const auto found = serverOffers_.find(offer);
    return found == serverOffers_.end() ? nullptr : &found->second;
}

bool AdsManager::isServerOfferEnabled(eServerOfferId offer) const { return getServerOfferInfo(offer) && getServerOfferInfo(offer)->enabled; }

// Returns a reference to the shared Null for an unknown offer or a value that is not found, so
// callers can read on without a check. Otherwise it refers into the offer's own parameters and
// should not be kept beyond the next update of the offer.
const BValue& AdsManager::getServerOfferParam(eServerOfferId offer, std::string_view key, BValue::Type type) const {
    const sServerOfferInfo* info = getServerOfferInfo(offer);
    const BValue* value = info ? valueOf(info->params, key, type) : nullptr;
    return value ? *value : BValue::Null;
}

// Reads the saved number even if the offer is disabled, so callers that need a running offer must
// test that too.
eServerOfferState AdsManager::getServerOfferState(eServerOfferId offer) const {
    const char* key = known(offer).stateKey;
    return key ? static_cast<eServerOfferState>(playerNumber(key)) : SOS_NOT_AVAILABLE;
}

void AdsManager::setServerOfferState(eServerOfferId offer, eServerOfferState state) {
    // A disabled offer keeps its state. Listeners are not told here, so callers use announceState
    // where the change must be seen.
    if (const char* key = known(offer).stateKey; key && isServerOfferEnabled(offer)) setPlayerNumber(key, state);
}

// Tells whether the offer can still be taken up. It does not tell whether a completed one is
// waiting to be paid.
bool AdsManager::isServerOfferRewardAvailable(eServerOfferId offer) const {
    const eServerOfferState state = getServerOfferState(offer);
    const bool untouched = state == SOS_NOT_STARTED;
    if (offer == SOI_INTERSTITIAL) {
        // The custom interstitial must be loaded and the story must have reached the named point.
        // Without a required_sp the answer is false.
        const BValue& point = getServerOfferParam(offer, "required_sp", BValue::STRING);
        return untouched && customInterstitialLoaded_ && point.checkType(BValue::STRING) && StoryLine::getInstance().isPointReached(point.getString());
    }
    if (!isServerOfferEnabled(offer)) return false;
    switch (offer) {
    case SOI_FACEBOOK_SIGN_IN:
        // A login that was asked for and not finished still counts, because onFacebookLoginSuccess
        // makes this same test before it completes the offer.
        return (untouched || state == SOS_LOGIN_ASKED) && getServerOfferParam(offer, "x_type", BValue::STRING) == BValue("btn_facebook_plus_en");
    case SOI_FACEBOOK_LIKE_US: return untouched;
    // Either a link has unlocked the bank or it is full and the feature has been opened to the
    // player.
    case SOI_ENERGY_BANK: return state == SOS_UNLOCKED || (EnergyBank::isEnergyBankFilled() && staticFlag("ENERGY_BANK_UNLOCK"));
    case SOI_INSTAGRAM_FOLLOW: return untouched && !staticFlag("inst_follow_rewarded");
    default: return false;
    }
}

// The reward is queued when the player comes back.
void AdsManager::openServerOffersUrl(eServerOfferId offer) {
    // A second tap does nothing, as the first one moves an enabled offer past SOS_NOT_STARTED.
    if (!isOnline() || getServerOfferState(offer) != SOS_NOT_STARTED) return;
    setServerOfferState(offer, SOS_COMPLETED);
    if (const std::string url = getServerOfferParam(offer, "url", BValue::STRING).getString(); !url.empty()) engine::platform::openUrl(url);
}

// --- Rewards

void AdsManager::queueReward(eServerOfferId offer) {
    // An offer may be checked many times before its reward is taken, and a second entry would pay
    // it twice.
    if (std::ranges::count(rewards_, offer) == 0) rewards_.push_back(offer);
}

// Can be called at any time, since queueReward ignores what already waits. It also announces
// rewards left in the queue from before.
void AdsManager::checkNotReceivedServerOffers() {
    for (const KnownOffer& offer : knownOffers) {
        const bool completed = isServerOfferEnabled(offer.id) && getServerOfferState(offer.id) == SOS_COMPLETED;
        // A completed bank is due only while USED_ZUQ_PROMO_LINK is set. The link sets that flag
        // and the payment clears it.
        if (completed && (offer.id != SOI_ENERGY_BANK || playerFlag("USED_ZUQ_PROMO_LINK"))) queueReward(offer.id);
    }
    if (!rewards_.empty()) announceReward();
}

// The amount to pay, or 0 if there is nothing to pay. Receiving a reward must ask for it before
// paying, because paying changes the reward states read here.
int AdsManager::getServerOfferRewardAmount(eServerOfferId offer) const {
    // An amount above largestReward counts as 0 and is not cut down to the limit. Negative ones
    // become 0 as well.
    const auto believed = [](int amount) { return amount <= largestReward ? std::max(amount, 0) : 0; };
    const auto param = [&](const char* key) { return believed(getServerOfferParam(offer, key, BValue::INT).getInt()); };
    if (offer == SOI_INTERSTITIAL) return interstitialReward_;
    // An id without a server offer is looked up among the link offers, which lets
    // receiveDeeplinkReward use this method too.
    const sServerOfferInfo* info = getServerOfferInfo(offer) ? getServerOfferInfo(offer) : getDeepLinkServerOfferInfo(offer);
    // The offer's own amount must be payable even where a parameter replaces it. With a
    // rewardAmount of 0 a download_reward_amount of 20 pays nothing.
    if (!info || info->rewardType != SORT_ENERGY || believed(info->rewardAmount) == 0) return 0;

    if (offer == SOI_ENERGY_BANK && getEnergyBankRewardState() == EBRS_DOWNLOAD_PENDING) return param("download_reward_amount");
    if (offer != SOI_END_GAME) return info->rewardAmount;
    if (getEndGameRewardState() == EGRS_PLAY_PENDING) return param("play_reward_amount");
    // An end game offer with neither reward pending pays 0.
    return getEndGameRewardState() == EGRS_DOWNLOAD_PENDING ? param("download_reward_amount") : 0;
}

void AdsManager::receiveServerOfferReward(eServerOfferId offer) {
    // If the offer is not at the front, the id is tried as a link offer, and there too only the
    // front one is paid.
    if (rewards_.empty() || rewards_.front() != offer) return receiveDeeplinkReward(offer);
    rewards_.pop_front();
    const int amount = getServerOfferRewardAmount(offer);
    // Returns before the state is touched, because the interstitial's state follows its time cycle
    // and not its payment.
    if (offer == SOI_INTERSTITIAL) return inventory().addEnergy(amount, known(offer).operation);

    // Also where the server has switched the offer off meanwhile, or it pays nothing: it would else be due again and again.
    setPlayerNumber(known(offer).stateKey, SOS_REWARD_RECEIVED);
    if (offer == SOI_INSTAGRAM_FOLLOW) setStaticFlag("inst_follow_rewarded", true); // a story jump forgets the state
    if (amount == 0) engine::log("AdsManager: the offer %d names no reward that can be paid", offer);
    else if (offer == SOI_ENERGY_BANK) payEnergyBank(amount);
    else if (offer == SOI_END_GAME) payEndGame(amount);
    else inventory().addEnergy(amount, known(offer).operation);
    // Cleared after the payment, so the bank is not due again until another link sets it.
    if (offer == SOI_ENERGY_BANK) setPlayerFlag("USED_ZUQ_PROMO_LINK", false);
    announceState(offer);
}

void AdsManager::payEnergyBank(int amount) {
    // The download reward is separate from the bank's filling. Marking it as received also keeps
    // applyCrossPromoLink from granting it again.
    if (getEnergyBankRewardState() == EBRS_DOWNLOAD_PENDING) {
        inventory().addEnergy(amount, eEnergyOperationType::ENERGY_BANK_DOWNLOAD_REWARD);
        setPlayerNumber("EB_RWD_ST", EBRS_DOWNLOAD_RECEIVED);
        return reportCrossPromoReward(amount, campaigns().crsprmCampEbDownloadQmr);
    }
    // The flag chooses the metric, so it has to be read before it is cleared below.
    if (playerFlag("EB_SHOW_ENV")) report(eMetricType::ENERGY_BANK_REWARD, {{"resource_id", "ENERGY"}, {"amount", amount}, {"source", "ZUQ"}});
    else reportCrossPromoReward(amount, campaigns().crsprmCampEbDownloadZuq);
    setPlayerFlag("EB_SHOW_ENV", false);
    inventory().addEnergy(amount, eEnergyOperationType::ENERGY_BANK_REWARD);
}

void AdsManager::payEndGame(int amount) {
    // Read before the state becomes EGRS_RECEIVED, since the report at the end needs it too. If it
    // is not the play reward it is the download one, as the amount would otherwise be 0 and this
    // method would not be called.
    const bool played = getEndGameRewardState() == EGRS_PLAY_PENDING;
    inventory().addEnergy(amount, played ? eEnergyOperationType::END_GAME_PLAY_REWARD : eEnergyOperationType::END_GAME_DOWNLOAD_REWARD);
    setPlayerNumber("END_GAME_REWARD_STATE", EGRS_RECEIVED);
    reportCrossPromoReward(amount, played ? campaigns().crsprmCampEgiPlayReward : campaigns().crsprmCampEgiDownload);
}

eEndGameRewardState AdsManager::getEndGameRewardState() const { return static_cast<eEndGameRewardState>(playerNumber("END_GAME_REWARD_STATE")); }

// Like the offer's state, this one is set only while the offer is enabled. payEndGame writes the
// number directly and so does not depend on that.
void AdsManager::setEndGameRewardState(eEndGameRewardState state) {
    if (isServerOfferEnabled(SOI_END_GAME)) setPlayerNumber("END_GAME_REWARD_STATE", state);
}

void AdsManager::receivePushReward() {
    inventory().addEnergy(inventory().getPushReward(), eEnergyOperationType::RECEIVED_BONUS);
    setPushRewardState(0);
}

int AdsManager::getPushRewardState() const { return playerNumber("PUSH_REWARD_STATE"); }
void AdsManager::setPushRewardState(int state) { setPlayerNumber("PUSH_REWARD_STATE", state); }

// --- The energy bank

eEnergyBankRewardState AdsManager::getEnergyBankRewardState() const { return static_cast<eEnergyBankRewardState>(playerNumber("EB_RWD_ST")); }

void AdsManager::setEnergyBankRewardState(eEnergyBankRewardState state) {
    if (isServerOfferEnabled(SOI_ENERGY_BANK)) setPlayerNumber("EB_RWD_ST", state);
}

void AdsManager::claimEnergyBankReward() {
    // Only an unlocked bank can be claimed, so a second call finds SOS_COMPLETED and stops.
    if (getServerOfferState(SOI_ENERGY_BANK) != SOS_UNLOCKED) return;
    setServerOfferState(SOI_ENERGY_BANK, SOS_COMPLETED);
    setPlayerFlag("EB_OFFER_SHOWN", false);
    checkNotReceivedServerOffers();
}

// Marks the download reward as pending and announces without queueing it. On the way through a
// link, handleCrossPromoLink runs checkNotReceivedServerOffers afterwards, which puts the bank in
// the queue.
void AdsManager::claimEnergyBankDownloadReward() {
    if (getServerOfferState(SOI_ENERGY_BANK) != SOS_UNLOCKED) return;
    setServerOfferState(SOI_ENERGY_BANK, SOS_COMPLETED);
    setEnergyBankRewardState(EBRS_DOWNLOAD_PENDING);
    announceReward(0.4f);
}

// Unlike the claims this does not require an unlocked bank. It stops only if the reward has been
// received already.
void AdsManager::onSiblingRewardTaken() {
    closeNoEnergyWindow();
    if (getServerOfferState(SOI_ENERGY_BANK) == SOS_REWARD_RECEIVED) return;
    setServerOfferState(SOI_ENERGY_BANK, SOS_COMPLETED);
    checkNotReceivedServerOffers();
}

void AdsManager::setSpentEnergy(int units) {
    closeNoEnergyWindow();
    // Values outside the range are cut to its ends here: -3 becomes 0, and too much becomes
    // largestReward.
    const float spent = static_cast<float>(std::clamp(units, 0, largestReward));
    profile().setMonitoringVariable("ENERGY_SPENT", spent, BValue::Map{{"energy_spent_new", spent}});
    setPlayerNumber("eb_fill_mtrc_snt", 0);
    // The window is null unless it is open, and then there is nothing on screen to refresh.
    if (auto* pause = windows().getWindowAs<PauseWindow>("WND_PAUSE")) {
        pause->resetEnergyBank();
        pause->setLabelsLayerVisible(true);
    }
    // Asks for the reset window the first time only. A value of 1 or more is kept, so one that has
    // moved on is not set back.
    if (profile().getIntFromTag("STATIC_VAR", "eb_reset_shw", 0) <= 0) profile().setIntToTag("STATIC_VAR", "eb_reset_shw", 1);
}

// --- Banners

bool AdsManager::isServerOfferOOEBannerAllowed(eServerOfferId offer) const { return getServerOfferParam(offer, "no_en_window_banner", BValue::BOOL).getBool(); }

int AdsManager::getServerOfferOOEBannerShownCounter(eServerOfferId offer) const {
    const char* key = known(offer).bannerCounterKey;
    return key ? playerNumber(key) : 0;
}

void AdsManager::increaseServerOfferOOEBannerShownCounter(eServerOfferId offer) {
    if (const char* key = known(offer).bannerCounterKey) setPlayerNumber(key, playerNumber(key) + 1);
}

// The first two characters of the chapter's id are cut off and the rest is read as a number, so
// two letters followed by 12 count as 12. With a store_banner_chapter of 10 the banner is then
// allowed. Without that parameter it is not.
bool AdsManager::isOfferBannerAvailableInCurrentChapter(eServerOfferId offer) const {
    const BValue& first = getServerOfferParam(offer, "store_banner_chapter", BValue::INT);
    return first.checkType(BValue::INT) && engine::toInt(profile().getCurrentChapterID().erase(0, 2)) >= first.getInt();
}

bool AdsManager::canShowEnvelopeOOE() const { return playerFlag("EB_SHOW_ENV"); }

// For a bank that a link has unlocked, or one whose first full banner has not been shown. While
// the bank is unlocked, canShowRegularEBForOOE may be true as well.
bool AdsManager::canShowFirstEBForOOE() const {
    return isStarterPackPast() && isServerOfferRewardAvailable(SOI_ENERGY_BANK) &&
           (getServerOfferState(SOI_ENERGY_BANK) == SOS_UNLOCKED || !playerFlag("EB_FIRST_FULL_BANNER_SHOWED"));
}

// Follows the first banner and is held back while the last banner shown was that of the full bank.
bool AdsManager::canShowRegularEBForOOE() const {
    return isStarterPackPast() && isServerOfferRewardAvailable(SOI_ENERGY_BANK) && playerFlag("EB_FIRST_FULL_BANNER_SHOWED") &&
           !playerFlag("IS_FULL_ENERGY_BANK_LAST_BANNER");
}

// Needs exactly 1, the value that setSpentEnergy writes, and is over once EB_RESET_SHOWN is set.
bool AdsManager::isShowEBResetWindow() const { return !playerFlag("EB_RESET_SHOWN") && profile().getIntFromTag("STATIC_VAR", "eb_reset_shw", 0) == 1; }

// --- Signing in at the social network

void AdsManager::facebookLogin() {
    if (!isOnline()) return;
    // The request is recorded before the login starts, so that its success is recognised as asked
    // for. A state further on is left alone, so signing in again does not reopen the offer.
    if (getServerOfferState(SOI_FACEBOOK_SIGN_IN) == SOS_NOT_STARTED) setServerOfferState(SOI_FACEBOOK_SIGN_IN, SOS_LOGIN_ASKED);
    BFacebook::getInstance().facebookLogin(facebookMode);
}

void AdsManager::facebookLogout() {
    if (isOnline()) BFacebook::getInstance().facebookLogout();
}

// False without a connection, whatever the social network's own session says.
bool AdsManager::isFacebookLoggedIn() const { return isOnline() && BFacebook::getInstance().facebookIsLoggedIn(); }

void AdsManager::onFacebookLoginSuccess(const std::string& user) {
    constexpr eServerOfferId offer = SOI_FACEBOOK_SIGN_IN;
    const eServerOfferState state = getServerOfferState(offer);
    if (state == SOS_NOT_STARTED) {
        facebookLogout(); // nobody asked for it
    } else if (state == SOS_LOGIN_ASKED && isServerOfferRewardAvailable(offer)) {
        setServerOfferState(offer, SOS_COMPLETED);
        checkNotReceivedServerOffers();
    } else {
        // The offer could not be taken up any more, so it is closed without payment and will not
        // be offered at a later login.
        if (state == SOS_LOGIN_ASKED) setServerOfferState(offer, SOS_REWARD_RECEIVED);
        announceState(offer);
    }
    // The server object may be of another class or have no manager yet, and then the identifier is
    // not passed on.
    const auto* link = dynamic_cast<VXNCommunicator*>(&server());
    if (link && link->getVXNManager()) link->getVXNManager()->GetSettings()->SetFacebookIdentifier(user, true);
}

void AdsManager::onFacebookRequestError(int code, int subcode) {
    engine::log("AdsManager::onFacebookRequestError code[%d], subcode[%d]", code, subcode);
    // Both numbers must match. Other errors, also 190 with a different subcode, are only logged
    // and leave the player signed in.
    const bool sessionInvalid = code == 190 && (subcode == 460 || subcode == 458);
    if (sessionInvalid) facebookLogout();
}
