#include "Classes/Achievements/HiddenAchievement.h"

void HiddenAchievement::flushProgress() {}
