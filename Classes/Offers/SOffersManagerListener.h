#pragma once

class SOfferObject;
enum eSOfferState : int;

// No offer has started, one has, or the next one waits for its time. Saved as these numbers.
enum eSOffersManagerStage : int { SOMS_FREE, SOMS_RUNNING, SOMS_WAITING };

// Leaves the manager when it is destroyed.
class SOffersManagerListener {
public:
    virtual ~SOffersManagerListener();
    // With the current offer, which may be null.
    virtual void onSOffersManagerStageChanged(eSOffersManagerStage stage, SOfferObject* offer) {}
    virtual void onSOffersManagerObjectCalcTimeChanged(SOfferObject* offer, double elapsed, double left) {}
    virtual void onSOffersManagerObjectStateChanged(SOfferObject* offer, eSOfferState state) {}
    virtual void onSOffersManagerObjectExpired(SOfferObject* offer) {}
    virtual void onSOffersManagerObjectCompleted(SOfferObject* offer) {}
    virtual void onSOffersManagerLoaded() {}
};
