#include "Classes/Settings/RateUsManager.h"

RateUsManager& RateUsManager::getInstance() {
    static RateUsManager manager;
    return manager;
}

void RateUsManager::openRateUs() {}
bool RateUsManager::isRateUsShowed() const { return false; }
bool RateUsManager::needToShowRateUsAgain() const { return false; }
