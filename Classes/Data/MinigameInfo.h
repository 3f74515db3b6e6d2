/*
 * Plain records for a mini-game. Finish actions are held by value, each a kind with its own
 * parameters; a fresh record has the skin "DEFAULT" and no actions.
 */
#pragma once

#include "corvel/value/BValue.h"

#include <string>
#include <vector>

enum eMinigameAdditionalAction { MAA_NONE, MAA_PAY_FOR_CUTSCENE };

struct sMinigameAdditionalAction {
    eMinigameAdditionalAction type = MAA_NONE;
    BValue::Map params;
};

struct sMinigameInfo {
    std::string rewardItemID, infoHeaderID, infoDescriptionID, infoSkin = "DEFAULT";
    std::vector<sMinigameAdditionalAction> finishActions;
    bool lockLayerWhenNotPaid = false;
    engine::Vec2 infoPosition;
    BValue config; // the game's own
};
