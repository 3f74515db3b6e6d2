#pragma once

#include "Classes/Achievements/AchievementObject.h"

#include <string>

enum eHiddenAchievementSubtype { HAS_LOCATION = 1, HAS_MINIGAME, HAS_CHOICE, HAS_MEMORY };

// An achievement that stays a secret until the story reveals it.
class HiddenAchievement : public AchievementObject {
public:
    explicit HiddenAchievement(const std::string& id = {}, eHiddenAchievementSubtype subtype = HAS_LOCATION) : AchievementObject(id), subtype_(subtype) {}

    eHiddenAchievementSubtype getHiddenSubtype() const { return subtype_; }
    void flushProgress() override;

private:
    eHiddenAchievementSubtype subtype_;
};
