#pragma once

#include "Classes/Story/Goal.h"
#include "corvel/value/BValue.h"

#include <string>
#include <vector>

enum eInvItemAdditionalAction {
    IIAA_NONE, IIAA_ENERGY_FOR_CS_CHECK, IIAA_PAY_FOR_CUTSCENE, IIAA_PAY_FOR_MG, IIAA_PAY_FOR_LOCATION_INTERACTION,
};

// What else taking or using an item asks for, while its goals say so.
struct sInvItemAdditionalAction {
    eInvItemAdditionalAction type = IIAA_NONE;
    BValue::Map params;
    Goal enableGoal, disableGoal;
};

struct sInvItemInfo {
    std::string id, nameID;
    int useEnergy = -1, takeEnergy = -1;
    std::vector<sInvItemAdditionalAction> actionsBeforeUse, actionsBeforeTake;
    bool showAnimation = true;
    int maxCount = 1;
    std::string closeupID;
    BValue texInfo;
    std::string extractSound = "DEF_EXTRACT_ITEM", putSound = "DEF_PUT_ITEM";
};
