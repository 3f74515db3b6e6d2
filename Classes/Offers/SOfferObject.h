#pragma once

#include "Classes/Offers/SOfferInfo.h"
#include "engine/core/RefCounted.h"

class SOfferObject;

class SOfferObjectListener {
public:
    virtual ~SOfferObjectListener() = default;
    virtual void onSOfferObjectCalcTimeChanged(SOfferObject* offer, double elapsed, double left) = 0;
    virtual void onSOfferObjectStateChanged(SOfferObject* offer, eSOfferState state) = 0;
    virtual void onSOfferObjectExpired(SOfferObject* offer) = 0;
    virtual void onSOfferObjectNeedToSave(SOfferObject* offer) = 0;
};

// A special offer while it runs: it counts the frames' time, and is set right by the server's clock.
class SOfferObject : public engine::RefCounted {
public:
    SOfferObject(sSOfferInfo info, SOfferObjectListener& listener) : info_(std::move(info)), listener_(listener) {}

    const sSOfferInfo& getInfo() const { return info_; }
    const std::string& getOfferID() const { return info_.offerID; }
    // The starter pack's, where it names none.
    std::string getViewID() const { return info_.viewID.empty() ? "SOF_STARTER_PACK" : info_.viewID; }

    eSOfferState getState() const { return state_; }
    bool isRunning() const { return state_ == SOFS_RUNNING; }
    void switchState(eSOfferState state);
    // Nobody hears of the state.
    void loadState(eSOfferState state, int64_t startStamp);

    int64_t getActiveStartTS() const { return startStamp_; }
    double getCalcTime() const { return elapsed_; }
    double getTimeLeft() const { return std::max(0.0, info_.offerTime - elapsed_); }
    void update(double seconds);
    void synchronizeServerTime();

    bool isNeedToBeShown() const { return needToBeShown_; }
    void notifyOfferShown();
    // Its next run reports its first showing again.
    void resetStartMetrics();

private:
    void setCalcTime(double seconds);
    std::string startMetricKey() const { return "SOFFER_" + info_.offerID + "_START_METRIC"; }

    const sSOfferInfo info_;
    SOfferObjectListener& listener_;
    eSOfferState state_ = SOFS_NOT_RUNNING;
    double elapsed_ = 0;
    int64_t startStamp_ = 0;
    bool needToBeShown_ = false;
};
