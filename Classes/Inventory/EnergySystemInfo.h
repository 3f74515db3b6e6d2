#pragma once

#include "Classes/Inventory/EnergyOperationType.h"

#include <map>
#include <string>

// The energy's tuning: partly from "energy.json", partly from the server. Times are seconds; EB is the energy bank.
struct sEnergySystemInfo {
    int restoreAmount = 0, restoreTime = 420;
    bool ebEnable = false;
    float ebConversionRatio = 0;
    int ebMaxEnergy = 0;
    int freeOfferEnergyAmount = 0, maxEnergyAmount = 200, startingEnergyAmount = 650;
    int adReward = 0, updateCompensationAmount = 0, pushReward = 0;
    int firstBonusPercent = 0, secondBonusPercent = 0, thirdBonusPercent = 0;
    int firstBonusPeriod = 0, secondBonusPeriod = 0, thirdBonusPeriod = 0;
    std::map<eEnergyOperationType, int> energyConsumption; // what an operation costs, or gives
};

enum class eEnergyAbsenceBonus { FIRST_BONUS = 1, SECOND_BONUS, THIRD_BONUS, FOURTH_BONUS };

// What the player gets for coming back after some days.
struct sEnergyAbsenceInfo {
    std::string id;
    int amountEnergy = 0;
    int energyPeriod = 0; // days
    bool enable = true;
};

// Tickets come back by themselves, one in so many seconds, up to the free maximum.
struct sTicketsInfo {
    int maxFreeTickets = 0, ticketRestoreTime = 0, hoEnterPrice = 0;
};
