#pragma once

#include "Classes/Offers/ServerOfferTypes.h"

#include <string>

class AdsManagerListener {
public:
    virtual ~AdsManagerListener() = default;

    virtual void onAdStartShow(const std::string& adID) {}
    // Asked for while none has been loaded.
    virtual void onAdMissing(const std::string& adID) {}
    virtual void onAdVideoOpened(const std::string& adID) {}
    virtual void onStartWaitValidationAnswer(const std::string& adID) {}
    virtual void onValidateDidntReceive(const std::string& adID) {}
    virtual void onAdReadyForReceived(const std::string& adID) {}
    virtual void onAdReceived(const std::string& adID) {}
    // After its reward, or without one.
    virtual void onAdClosed(const std::string& adID) {}
    virtual void onAdCanceled(const std::string& adID) {}
    virtual void onServerOfferReadyForReceived(float delay) {}
    virtual void onAdMngReset() {}
    virtual void onEnergyAdAvailabilityStateChanged(bool available) {}
    virtual void onHintsAdAvailabilityStateChanged(bool available) {}
    virtual void onTimeBoosterAdAvailabilityStateChanged(bool available) {}
    virtual void onServerOfferStateChanged(eServerOfferId offer, eServerOfferState state) {}
};
