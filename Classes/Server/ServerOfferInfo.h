#pragma once

#include "corvel/value/BValue.h"

#include <string>

enum eServerOfferRewardType { SORT_NONE, SORT_ENERGY };

struct sServerOfferInfo {
    int id = 0;
    bool enabled = false;           // the server has made it, not removed it
    int startTime = 0, endTime = 0; // in seconds
    std::string identifier;
    eServerOfferRewardType rewardType = SORT_NONE;
    int rewardAmount = 0;
    BValue::Map params;
};
