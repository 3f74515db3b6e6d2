/*
 * Runs at most one special offer at a time and decides which comes next. The stage says whether
 * there is none, one waits by its id, or one runs as offer_. A waiting offer starts through
 * procWaitingOffer once the idle lock and the small cycle let it; update then counts its time
 * until it is taken or runs out, and either end can put a following offer in the waiting place.
 * The whole state is saved in the profile after such changes and rebuilt from there.
 */
#include "Classes/Offers/SOffersManager.h"

#include "Classes/Director/TimeHelper.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"

using namespace offerServices;

namespace {

const std::string starterPack = "STARTER_PACK", firstDrink = "ENERGY_DRINK1", lastConversion = "SOF_LAST_CONVERSION";

// Looks for the name anywhere in the id, so "STARTER_PACK_2" counts as well. Other places compare
// with the exact id.
bool isStarterPack(const std::string& id) { return id.find(starterPack) != std::string::npos; }
std::string showDateKey(const SOfferObject& offer) { return "OFFER_" + offer.getOfferID() + "_SHOW_DATE"; }
int64_t stampIn(const BValue& text) { return std::atoll(text.getString().c_str()); }

} // namespace

SOffersManagerListener::~SOffersManagerListener() { SOffersManager::getInstance().delSOffersManagerListener(this); }

SOffersManager& SOffersManager::getInstance() {
    // Never destroyed, so that listeners can still leave it during the shutdown.
    static SOffersManager& manager = *new SOffersManager;
    return manager;
}

std::string SOffersManager::getStarterPackOfferID() const {
    const auto found = std::ranges::find_if(offers_, [](const auto& entry) { return isStarterPack(entry.first); });
    return found == offers_.end() ? std::string() : found->first;
}

bool SOffersManager::isLastConversionOfferEnabled() const { return offers_.contains(lastConversion) && offers_.at(lastConversion).enabled; }
int SOffersManager::getWaitingOfferDay() const { return offers_.contains(waitingOfferID_) ? offers_.at(waitingOfferID_).day : 0; }

void SOffersManager::setManagerStage(eSOffersManagerStage stage) {
    // Listeners hear only of a real change, and stage_ already has the new value when they do.
    if (std::exchange(stage_, stage) != stage) tell(&SOffersManagerListener::onSOffersManagerStageChanged, stage, offer_.get());
}

// --- Starting

engine::RefPtr<SOfferObject> SOffersManager::createNewOffer(const std::string& offerID) {
    const auto found = offers_.find(offerID);
    if (found == offers_.end()) {
        engine::log("SOffersManager::createNewOffer: Info for offerID: '%s' not exists.", offerID.c_str());
        return nullptr;
    }
    // A reference: the defaults filled in below stay in the list. They must be set before the
    // offer is made, because it keeps its own copy.
    sSOfferInfo& info = found->second;
    if (offerID == lastConversion) {
        // Without a timer update passes this offer by, so it doesn't run out by itself.
        info.timerActive = false;
    } else if (offerID != starterPack && offerID != firstDrink) {
        // 0 means that the server gave no time of its own. The starter pack and the first drink
        // don't get these defaults.
        if (info.offerTime == 0) info.offerTime = settings_.generalTimer;
        if (info.nextOfferTimeDelay == 0) info.nextOfferTimeDelay = settings_.nextOfferTimer;
    }
    return engine::RefPtr<SOfferObject>::adopt(new SOfferObject(info, *this));
}

// With a start of 1000 and 600 seconds the lock holds from 1001 to 1600. A start of 0 means no
// lock, and a clock that stands at or before the start doesn't lock either.
bool SOffersManager::isIdleLocked() const {
    const int64_t elapsed = serverTime() - idleLock_.start;
    return idleLock_.start != 0 && elapsed > 0 && static_cast<double>(elapsed) <= idleLock_.seconds;
}

void SOffersManager::letWait(const std::string& offerID) {
    // Set before the stage, so that listeners who hear of the waiting can already ask for the
    // offer's day.
    waitingOfferID_ = offerID;
    setManagerStage(SOMS_WAITING);
}

bool SOffersManager::runOfferManually(std::string offerID) {
    const auto offer = createNewOffer(offerID);
    if (!offer) return false;
    // Too early: the current offer is dropped and this one waits. The false result tells
    // procWaitingOffer to keep the id for another try.
    if (isIdleLocked()) {
        offer_ = nullptr;
        letWait(offerID);
        saveOffersState();
        return false;
    }
    offer->switchState(SOFS_RUNNING);
    // The lock spans the offer's time and the pause after it: 3600 and 1800 seconds keep the next
    // one away for 5400, even if this one is taken at once.
    idleLock_ = {serverTime(), std::abs(offer->getInfo().offerTime + offer->getInfo().nextOfferTimeDelay)};
    offer_ = offer;
    // Set directly, since setManagerStage would be silent when one running offer follows another.
    stage_ = SOMS_RUNNING;
    tell(&SOffersManagerListener::onSOffersManagerStageChanged, stage_, offer.get());
    setStaticFlag("SMALL_CYCLE", false);
    saveOffersState();
    return true;
}

void SOffersManager::procWaitingOffer() {
    if (stage_ != SOMS_WAITING || !offers_.contains(waitingOfferID_)) return;
    const int64_t lastPack = profile().getPlayerLastPurchaseTime();
    const double sinceLastPack = lastPack == 0 ? 0 : static_cast<double>(serverTime() - lastPack);
    // In the small cycle the longer of the two waits counts. With 3 cycle days, which are 259200
    // seconds, and a timer of 100000, the next offer comes only after 259200. Where no pack was
    // taken the time since then is 0, so the offer goes on waiting.
    if (staticFlag("SMALL_CYCLE") && sinceLastPack <= std::max(settings_.rePurchaseTimer, settings_.cycleDays * 24 * 60 * 60)) return;
    if (runOfferManually(waitingOfferID_)) waitingOfferID_.clear();
}

// --- Running

void SOffersManager::update(float seconds) {
    // The call may end the offer and clear offer_; the object holds itself until its update is
    // over.
    if (offer_ && offer_->getInfo().timerActive) offer_->update(seconds);
}

void SOffersManager::synchronizeServerTime() {
    if (offer_) offer_->synchronizeServerTime();
}

void SOffersManager::onSOfferObjectCalcTimeChanged(SOfferObject* offer, double elapsed, double left) {
    tell(&SOffersManagerListener::onSOffersManagerObjectCalcTimeChanged, offer, elapsed, left);
}

void SOffersManager::onSOfferObjectStateChanged(SOfferObject* offer, eSOfferState state) {
    tell(&SOffersManagerListener::onSOffersManagerObjectStateChanged, offer, state);
}

bool SOffersManager::isNeedToShowOffer() const {
    if (!offer_ || !offer_->isNeedToBeShown()) return false;
    // The date is looked for under STATIC_VAR first and under PLAYER only if it is empty there. An
    // offer already shown today isn't asked for again until the date changes.
    std::string shownOn = profile().getStringFromTag("STATIC_VAR", showDateKey(*offer_), "");
    if (shownOn.empty()) shownOn = profile().getStringFromTag("PLAYER", showDateKey(*offer_), "");
    return shownOn != TimeHelper::getCurrentDateStr();
}

void SOffersManager::notifyOfferShown() {
    if (!offer_) return;
    offer_->notifyOfferShown();
    saveOfferShowDate();
}

void SOffersManager::notifyFocusGained() {
    // An offer that was already shown gets today's date; one still to be shown keeps its date, so
    // its showing isn't put off.
    if (offer_ && !offer_->isNeedToBeShown()) saveOfferShowDate();
}

// Needs a current offer; both callers check for it.
void SOffersManager::saveOfferShowDate() { profile().setStringToTag("STATIC_VAR", showDateKey(*offer_), TimeHelper::getCurrentDateStr()); }

// --- Ending

void SOffersManager::onPackTaken(const std::string& packID) {
    // Comes before the check for an offer, since the pack can be taken when none is current.
    if (isStarterPack(packID)) setStaticFlag("STARTER_PACK_CLAIMED", true);
    if (!offer_) return;
    if (packID == offer_->getOfferID()) {
        // Marked before the offer is completed, so that the next one has to wait out the small
        // cycle.
        if (packID == firstDrink || packID == starterPack) setStaticFlag("SMALL_CYCLE", true);
        completeOffer();
    }
    // Any pack counts here, not only the offer's own, as long as there was a current offer.
    forgiveSkips();
    saveOffersState();
}

void SOffersManager::forgiveSkips() {
    // With a limit of 3, two skips go back to 0, while three stay.
    if (skippedOffers_ < AdsManager::getInstance().getAdsSettings().adOffersDaySkip) skippedOffers_ = 0;
}

// It stays the current one while the listeners hear of its end.
engine::RefPtr<SOfferObject> SOffersManager::stopOffer() {
    // This reference keeps the offer alive for the caller after offer_ is cleared.
    const auto offer = offer_;
    offer->resetStartMetrics();
    offer->switchState(SOFS_NOT_RUNNING);
    return offer;
}

void SOffersManager::completeOffer() {
    const auto offer = stopOffer();
    tell(&SOffersManagerListener::onSOffersManagerObjectCompleted, offer.get());
    // The next offer only waits here; procWaitingOffer starts it later.
    if (!offer->getInfo().okOfferID.empty()) letWait(offer->getInfo().okOfferID);
    offer_ = nullptr;
}

void SOffersManager::onSOfferObjectExpired(SOfferObject* offer) {
    if (offer_ == offer) expireOffer();
    else engine::log("SOffersManager::onSOfferObjectExpired someting was expired out of manager");
}

void SOffersManager::expireOffer() {
    // info below lives inside the offer, so this reference must last until the end of the method.
    const auto offer = stopOffer();
    const sSOfferInfo& info = offer->getInfo();
    if (info.skipIncrement) ++skippedOffers_;
    tell(&SOffersManagerListener::onSOffersManagerObjectExpired, offer.get());
    offer_ = nullptr;

    const bool neverTookPack = profile().getIntFromTag("PLAYER", "PLAYING_DAY_WITH_FIRST_PURCHASE", -1) == -1;
    // The last conversion goes before the usual successor, once, and only for a player who never
    // took a pack. If the idle lock still holds, it waits instead of running; the flag is set in
    // both cases.
    if (info.offerID == "FORENSICS_KIT" && neverTookPack && !staticFlag("SOF_LAST_CONV_SHOWN") && isLastConversionOfferEnabled()) {
        runOfferManually(lastConversion);
        setStaticFlag("SOF_LAST_CONV_SHOWN", true);
    } else if (offers_.contains(info.denyOfferID)) {
        letWait(info.denyOfferID);
    } else if (!info.denyOfferID.empty()) {
        // The following offer is named but isn't in the list, so nothing can wait and the stage
        // becomes free.
        setManagerStage(SOMS_FREE);
    }
    saveOffersState();
}

// --- The saved state

void SOffersManager::saveOffersState() {
    // One field serves both stages: the id of the current offer, or else of the waiting one. The
    // saved stage tells which it was.
    const std::string withoutOffer = stage_ == SOMS_WAITING ? waitingOfferID_ : "";
    profile().setValueToTag("STATIC_VAR", "SPECIAL_OFFERS", BValue::Map{
        {"stage", int{stage_}},
        {"il_ts", std::to_string(idleLock_.start)},
        {"il_time", idleLock_.seconds},
        {"skip", skippedOffers_},
        {"of_id", offer_ ? offer_->getOfferID() : withoutOffer},
        {"of_act_ts", std::to_string(offer_ ? offer_->getActiveStartTS() : 0)},
        {"of_state", int{offer_ ? offer_->getState() : SOFS_NOT_RUNNING}},
    });
}

void SOffersManager::clearSOfferInfo() {
    // Listeners are told while offer_ still holds the old offer, which is passed to them.
    setManagerStage(SOMS_FREE);
    idleLock_ = {};
    skippedOffers_ = 0;
    waitingOfferID_.clear();
    offer_ = nullptr;
}

void SOffersManager::restoreOffersState() {
    clearSOfferInfo();
    BValue state = profile().getValueFromTag("STATIC_VAR", "SPECIAL_OFFERS", {});
    // PLAYER is read only when STATIC_VAR has no such map; saving writes to STATIC_VAR alone.
    if (!state.isStringMap()) state = profile().getValueFromTag("PLAYER", "SPECIAL_OFFERS", {});
    if (!state.isStringMap()) return;

    // Assigned without telling the listeners; the callers do that once the whole state is in
    // place.
    stage_ = static_cast<eSOffersManagerStage>(state.at("stage").getInt());
    idleLock_ = {stampIn(state.at("il_ts")), state.at("il_time").getFloat()};
    skippedOffers_ = state.at("skip").getInt();
    const BValue& offerID = state.at("of_id");
    // If the starter pack was shown and the saved offer is another one, the starter pack counts as
    // claimed.
    if (!offerID.checkType(BValue::NONE) && playerFlag("STARTER_PACK_SHOWN") && !isStarterPack(offerID.getString())) setStaticFlag("STARTER_PACK_CLAIMED", true);

    if (stage_ == SOMS_WAITING) waitingOfferID_ = offerID.getString();
    if (stage_ == SOMS_RUNNING && !offerID.getString().empty()) restoreRunningOffer(state);
    // The wait may have ended while the game was closed, so the offer can start right away.
    procWaitingOffer();
    // Without the server's list an offer can't be made, and saving would lose it.
    if (!offers_.empty()) saveOffersState();
}

void SOffersManager::restoreRunningOffer(const BValue& state) {
    const std::string offerID = state.at("of_id").getString();
    // A saved last conversion that is now disabled is replaced by FAST_RECHARGE. The flag lets
    // this happen once; the shown mark is taken back, so the last conversion can still come later.
    if (offerID == lastConversion && !offers_.empty() && !isLastConversionOfferEnabled() && !staticFlag("SFC_OF_FXD")) {
        runOfferManually("FAST_RECHARGE");
        setStaticFlag("SOF_LAST_CONV_SHOWN", false);
        return setStaticFlag("SFC_OF_FXD", true);
    }
    offer_ = createNewOffer(offerID);
    if (!offer_) return;
    // Any saved number other than that of SOFS_RUNNING counts as not running. A running offer
    // takes its elapsed time from the stamp and the server's clock.
    offer_->loadState(state.at("of_state").getInt() == SOFS_RUNNING ? SOFS_RUNNING : SOFS_NOT_RUNNING, stampIn(state.at("of_act_ts")));
    update(0); // its time may have run out meanwhile
}

void SOffersManager::restoreOffersStateFromCmd(const BValue::Map& state) {
    offer_ = nullptr;
    // Written first, because the restoring reads the state back from the profile.
    profile().setValueToTag("STATIC_VAR", "SPECIAL_OFFERS", state);
    restoreOffersState();
    tell(&SOffersManagerListener::onSOffersManagerStageChanged, stage_, offer_.get());
}
