#include "Classes/Achievements/ListedAchievement.h"

void ListedAchievement::flushProgress() {}
