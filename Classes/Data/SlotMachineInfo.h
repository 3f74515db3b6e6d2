/*
 * Plain records for a slot machine, which owns its bars by value, and for weighted elements.
 * Times, speeds and distances start at zero, so a bar moves only by what is filled in; a weight
 * starts at 1.
 */
#pragma once

#include <string>
#include <vector>

// What makes a hidden-object game of the memories harder.
enum eHOGameplayModifier { HOGM_NONE, HOGM_DOUBLE_TIME, HOGM_MIRROR, HOGM_SEQUENCE, HOGM_BLITZ };

enum eSlotBarId { SBI_NONE, SBI_ZONE, SBI_MODE, SBI_MODIFIER, SBI_REROLL };

struct sSlotBarParams {
    eSlotBarId barID = SBI_NONE;
    float actionDuration = 0, moveSpeedFast = 0, slowDuration = 0, distanceBetweenPics = 0, moveSmoothing = 0;
    float bounceStartDuration = 0, bounceDelayDuration = 0, bounceEndDuration = 0, bounceDistance = 0, easeRate = 0;
};

struct sSlotMachineParams {
    float delayBeforeStart = 0;
    std::vector<sSlotBarParams> bars;
};

struct sSlotWeight {
    std::string elementID;
    int weight = 1;
};
