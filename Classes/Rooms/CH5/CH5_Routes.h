#pragma once

#include "Classes/Sessions/Scripts/ScriptWords.h"

// Radoz fetches the charcoal first and mixes it in the kitchen, or the mortar first and mixes it in the greenhouse.
// Each of these holds from the moment when that way leads her out of doors.
namespace ch5 {

inline bool isOnCharcoalRoute() { return ScriptWords::after("DLG_CH5_D3@END") && ScriptWords::after("ACTIVATED_CHARCOAL@CHOICE"); }
inline bool isOnMortarRoute() { return ScriptWords::after("DLG_CH5_D6@END") && ScriptWords::after("MORTAR_AND_PESTLE@CHOICE"); }
inline bool isSentOutside() { return isOnCharcoalRoute() || isOnMortarRoute(); }

} // namespace ch5
