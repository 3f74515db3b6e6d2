/*
 * Keeps one offer's state and its elapsed time, and passes each change on to the listener. Time
 * comes from two sources: update adds the frames' seconds, and synchronizeServerTime replaces the
 * sum with the distance from the start stamp.
 */
#include "Classes/Offers/SOfferObject.h"

#include "Classes/Offers/OfferServices.h"

using namespace offerServices;

void SOfferObject::switchState(eSOfferState state) {
    if (std::exchange(state_, state) == state) return;
    if (isRunning()) {
        needToBeShown_ = true;
        elapsed_ = 0;
        // A stamp that is already there is kept, so the server's clock goes on counting from the
        // first start.
        if (startStamp_ == 0) startStamp_ = serverTime();
    }
    listener_.onSOfferObjectStateChanged(this, state);
    listener_.onSOfferObjectNeedToSave(this);
}

void SOfferObject::loadState(eSOfferState state, int64_t startStamp) {
    state_ = state;
    startStamp_ = startStamp;
    needToBeShown_ = isRunning();
    synchronizeServerTime();
}

void SOfferObject::setCalcTime(double seconds) {
    elapsed_ = seconds;
    if (isRunning()) listener_.onSOfferObjectCalcTimeChanged(this, elapsed_, getTimeLeft());
}

void SOfferObject::update(double seconds) {
    // The listener may drop the last reference while it handles the expiry.
    const engine::RefPtr<SOfferObject> alive(this);
    setCalcTime(elapsed_ + seconds);
    if (!isRunning() || getTimeLeft() > 0) return;
    listener_.onSOfferObjectExpired(this);
    // Does nothing if the listener has already stopped the offer.
    switchState(SOFS_NOT_RUNNING);
}

void SOfferObject::synchronizeServerTime() {
    // Started at 1000 and now 1600 gives 600 elapsed seconds, whatever the frames had counted.
    if (isRunning() && serverTime() > startStamp_) setCalcTime(static_cast<double>(serverTime() - startStamp_));
}

void SOfferObject::notifyOfferShown() {
    needToBeShown_ = false;
    if (playerFlag(startMetricKey())) return;
    report(eMetricType::SPECIAL_OFFER_INIT, {{"offer_id", info_.offerID}});
    setPlayerFlag(startMetricKey(), true);
}

void SOfferObject::resetStartMetrics() { setPlayerFlag(startMetricKey(), false); }
