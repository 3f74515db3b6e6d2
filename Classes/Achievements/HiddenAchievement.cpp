#include "Classes/Achievements/HiddenAchievement.h"

#include "Classes/Story/StoryLine.h"

#include <algorithm>

namespace {
bool holds(Goal goal) {
    goal.setConditionsChecker(&StoryLine::getInstance());
    return goal.isReached();
}
} // namespace

HiddenAchievement::HiddenAchievement(const std::string& id, eHiddenAchievementSubtype subtype, int energyReward, int maxSteps)
    : AchievementObject(id), subtype_(subtype) {
    stage_.energyReward = energyReward;
    stage_.steps = maxSteps;
}

bool HiddenAchievement::achieve(int steps) {
    if (getActualState() != ACH_IN_PROGRESS) return false;
    achievedSteps_ = static_cast<int>(std::min<int64_t>(getMaxSteps(), static_cast<int64_t>(achievedSteps_) + steps));
    if (getMaxSteps() != 0 && (achievedSteps_ < getMaxSteps() || achievedSteps_ <= 0)) return false;
    stage_.moveTo(ACH_FULFILLED);
    saveState();
    return true;
}

void HiddenAchievement::flushProgress() {
    stage_.flush();
    saveState();
}

void HiddenAchievement::complete() {
    stage_.moveTo(ACH_COMPLETED);
    saveState();
}

void HiddenAchievement::claimReward() {
    stage_.claimed = true;
    saveState();
}

BValue::Map HiddenAchievement::getMetricParams(eAchievementState) const {
    constexpr const char* types[] = {"", "HIDDEN-LOCATION", "HIDDEN-MG", "HIDDEN-CHOICE", "HIDDEN-MEM-STORY-COMPLETE"};
    return {{"achievement_id", getID()}, {"achievement_type", types[subtype_]}};
}

// --- Conditions

bool HiddenAchievement::isConditionFulfilled() const { return holds(condition_); }

bool HiddenAchievement::checkRevealCondition(const std::string& point) {
    const std::string& expression = revealCondition_.getGoalExpression();
    if (revealed_ || getVisibleState() != ACH_IN_PROGRESS || expression.empty() || expression.find(point) == std::string::npos) return false;
    return revealed_ = holds(revealCondition_);
}

void HiddenAchievement::setRevelationLocked(bool locked) {
    revelationLocked_ = locked;
    if (!locked) checkRevealCondition();
}

// --- Saving

void HiddenAchievement::saveState() {
    saveToProfile(BValue::Map{{"ACTUAL", progressToBValueMap(stage_.actual, false)}, {"VISIBLE", progressToBValueMap(stage_.visible, false)},
                              {"DIRTY_FLAG", stage_.dirty}, {"CLAIMED", stage_.claimed}, {"ACCURED", stage_.accrued}, {"STEPS", achievedSteps_}});
}

void HiddenAchievement::loadState() {
    const BValue saved = loadFromProfile();
    progressFromBValueMap(stage_.actual, saved.at("ACTUAL"));
    progressFromBValueMap(stage_.visible, saved.at("VISIBLE"));
    loadFlag(stage_.dirty, saved.at("DIRTY_FLAG"));
    loadFlag(stage_.claimed, saved.at("CLAIMED"));
    loadFlag(stage_.accrued, saved.at("ACCURED"));
    if (saved.at("STEPS").checkType(BValue::INT)) achievedSteps_ = saved.at("STEPS").getInt();
}

void HiddenAchievement::resetState() {
    stage_.forgetProgress();
    achievedSteps_ = 0;
}
