#pragma once

#include "Classes/Achievements/AchievementObject.h"

#include <string>

// An achievement in stages, all of which the player sees from the start.
class ListedAchievement : public AchievementObject {
public:
    explicit ListedAchievement(const std::string& id = {}) : AchievementObject(id) {}

    // Of the stage fulfilled last: 1 bronze, 2 silver, 3 golden, 4 platinum; 0 for none since the start.
    int getStageIconType() const { return stageIconType_; }
    void flushProgress() override;

private:
    int stageIconType_ = 0;
};
