/*
 * Decides when the store's interstitial may be offered and handles its showing, closing and
 * reward. The server gives a cycle length, and time is divided into periods of that length in
 * which the ad is by turns allowed and not allowed. A timer re-evaluates the offer at the end of
 * each period, and the start of the cycle is saved with the player's profile. A reward arrives
 * later as a point from the server and joins the common reward queue.
 */
#include "Classes/Offers/AdsManager.h"

#include "Classes/Offers/Advertisment.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Server/Point.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

using namespace offerServices;

namespace {

constexpr int always = -1;
constexpr int installButton = 0;
constexpr const char* cycleTimer = "resolveIntersitialTimeCycle";

} // namespace

bool AdsManager::showInterstitialAds() { return Advertisment::getInstance().ShowNewSablewrightInterstitial(); }

// --- The cycle

int AdsManager::getInterstitialCycle() const {
    // The text "always" and any negative number both give -1: a cycle_time of -5 is raised to -1
    // by the max below.
    if (getServerOfferParam(SOI_INTERSTITIAL, "cycle_time", BValue::STRING) == BValue("always")) return always;
    return std::max(always, getServerOfferParam(SOI_INTERSTITIAL, "cycle_time", BValue::INT).getInt());
}

void AdsManager::resolveIntersitialTimeCycle(int cycle) {
    // The old timer goes first, so a changed cycle or a cycle of 0 leaves none running with the
    // former length.
    engine::Stage::get().scheduler().unschedule(this, cycleTimer);
    const bool allowed = cycle != 0 && runInterstitialCycle(cycle);
    setServerOfferState(SOI_INTERSTITIAL, allowed ? SOS_NOT_STARTED : SOS_NOT_AVAILABLE);
}

bool AdsManager::runInterstitialCycle(int cycle) {
    const BValue saved = profile().getValueFromTag("PLAYER", "INTERSTITIAL_TIME_INFO", {});
    // A saved value that is neither a map nor absent is left untouched, and the ad is not allowed.
    if (!saved.isStringMap() && !saved.checkType(BValue::NONE)) return false;
    const int64_t now = serverTime();
    // A cycle of another length starts afresh from now. The same length goes on from its saved
    // start, also after a restart.
    const int64_t start = saved.at("intersitial_time_cycle") == BValue(cycle) ? std::atoll(saved.at("intersitial_time").getString().c_str()) : now;

    bool allowed = true;
    if (cycle != always) {
        const int64_t passed = (now - start) / cycle;
        // With start 1000, cycle 600 and now 1700, one period has passed, so the ad is not
        // allowed, and the timer fires in 500, at 2200. The test for less than 1 also allows it
        // when the clock stands before the start, where passed may be negative and odd.
        allowed = passed < 1 || passed % 2 == 0;
        engine::Stage::get().scheduler().schedule(this, cycleTimer, [this, cycle](float) { resolveIntersitialTimeCycle(cycle); },
                                                  {.interval = static_cast<double>(start + (passed + 1) * cycle - now)});
    }
    profile().setValueToTag("PLAYER", "INTERSTITIAL_TIME_INFO",
                            BValue::Map{{"intersitial_time", std::to_string(start)}, {"intersitial_time_enable", allowed}, {"intersitial_time_cycle", cycle}});
    return allowed;
}

// --- The ad itself

void AdsManager::onAdsSablewrightInterstitialShow() {
    if (hud()) hud()->createShadowUnderlay();
}

void AdsManager::onAdsSablewrightInterstitialClose(Button button) {
    // The install button asks the server for news at once instead of waiting for the next regular
    // request.
    if (button == installButton) {
        interstitialActionPending_ = true;
        server().forceSendRequest({}, {});
    }
    if (hud()) hud()->delShadowUnderlay();
    announceState(SOI_INTERSTITIAL);
}

void AdsManager::setCustomInterstitialLoaded(bool loaded) {
    customInterstitialLoaded_ = loaded;
    announceState(SOI_INTERSTITIAL);
}

// The inventory removes the point when it adds the energy. One that will pay nothing would keep all later ones waiting.
void AdsManager::processInterstitialPoint(const sPoint& point) {
    const sServerOfferInfo* offer = getServerOfferInfo(SOI_INTERSTITIAL);
    const int amount = point.value.getInt();
    if (!offer || offer->rewardType != SORT_ENERGY || amount < 1 || amount > largestReward) return server().removePoint(point.id);
    // Must be set before the reward is announced, since getServerOfferRewardAmount returns this
    // amount for the interstitial.
    interstitialReward_ = amount;
    queueReward(SOI_INTERSTITIAL);
    announceReward();
}
