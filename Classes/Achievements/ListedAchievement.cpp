#include "Classes/Achievements/ListedAchievement.h"

#include "Classes/Metrics/MetricEventsManager.h"

#include <algorithm>
#include <climits>

namespace {
constexpr std::pair<const char*, sStageProgress sStageInfo::*> savedRecords[] = {{"ACTUAL", &sStageInfo::actual}, {"VISIBLE", &sStageInfo::visible}};
constexpr std::pair<const char*, bool sStageInfo::*> savedFlags[] = {
    {"DIRTY_FLAGS", &sStageInfo::dirty}, {"CLAIMED", &sStageInfo::claimed}, {"ACCURED", &sStageInfo::accrued}};
} // namespace

sStageInfo* ListedAchievement::findFirstStageIn(eAchievementState state) {
    const auto found = std::ranges::find(stages_, state, [](const sStageInfo& stage) { return stage.actual.state; });
    return found == stages_.end() ? nullptr : &*found;
}

// --- Progress

bool ListedAchievement::achieve(int) {
    sStageInfo* stage = findFirstStageIn(ACH_IN_PROGRESS);
    if (!stage) return false;
    if (stage->actual.progress < INT_MAX) ++stage->actual.progress;
    // Steps are running totals: a stage that adds none is never fulfilled. An update may have lowered them below the count.
    const int earlier = stage == &stages_.front() ? 0 : (stage - 1)->steps;
    const bool fulfilled = stage->steps > earlier && stage->actual.progress >= stage->steps;
    stage->moveTo(fulfilled ? ACH_FULFILLED : ACH_IN_PROGRESS);
    if (fulfilled) stageIconType_ = numberOf(*stage);
    if (fulfilled && stage != &stages_.back()) (stage + 1)->actual.progress = stage->actual.progress;
    saveState();
    return fulfilled;
}

void ListedAchievement::reset() {
    sStageInfo* stage = findFirstStageIn(ACH_IN_PROGRESS);
    if (!stage) return;
    stage->actual.progress = stage->visible.progress = 0;
    stage->dirty = false;
    saveState();
}

void ListedAchievement::updateVisualProgress() {
    for (sStageInfo& stage : stages_) stage.visible = stage.actual;
}

void ListedAchievement::flushProgress() {
    for (sStageInfo& stage : stages_) stage.flush();
    saveState();
}

bool ListedAchievement::isDirty() const { return std::ranges::any_of(stages_, &sStageInfo::dirty); }

bool ListedAchievement::awaitsAnnouncement() const { return std::ranges::any_of(stages_, &sStageInfo::awaitsAnnouncement); }

bool ListedAchievement::awaitsClaim() const {
    return std::ranges::any_of(stages_, [](const sStageInfo& stage) { return stage.visible.state == ACH_FULFILLED; });
}

// --- Rewards

void ListedAchievement::complete() {
    sStageInfo* stage = findFirstStageIn(ACH_FULFILLED);
    if (!stage) return;
    stage->moveTo(ACH_COMPLETED);
    saveState();
}

void ListedAchievement::claimReward() {
    const auto stage = std::ranges::find(stages_, false, &sStageInfo::claimed);
    if (stage == stages_.end()) return;
    stage->claimed = true;
    saveState();
}

void ListedAchievement::accureReward() {
    const auto stage = std::ranges::find_if(stages_, &sStageInfo::isOwed);
    if (stage != stages_.end()) pay(*stage, getID() + "_" + std::to_string(numberOf(*stage)));
}

bool ListedAchievement::isRewardClaimedButNotAccured() const { return std::ranges::any_of(stages_, &sStageInfo::isOwed); }

BValue::Map ListedAchievement::getMetricParams(eAchievementState reached) const {
    std::string id = getID();
    if (stages_.size() > 1) {
        if (const BValue filtered = MetricEventsManager::getInstance().applyFilter(id, "ACHIEVMENT_ID_TRANSFORM"); filtered.checkType(BValue::STRING))
            id = filtered.getString();
        id += std::to_string(std::ranges::count_if(stages_, [&](const sStageInfo& stage) { return stage.actual.state >= reached; }));
    }
    return {{"achievement_id", id}, {"achievement_type", "LISTED"}};
}

// --- Saving: a list for each field, with an element for each stage

void ListedAchievement::saveState() {
    BValue::Map saved;
    const auto save = [&](const char* key, const auto& valueOf) {
        BValue::Vector list;
        for (const sStageInfo& stage : stages_) list.emplace_back(valueOf(stage));
        saved[key] = std::move(list);
    };
    for (const auto& [key, record] : savedRecords) save(key, [&](const sStageInfo& stage) { return progressToBValueMap(stage.*record, true); });
    for (const auto& [key, flag] : savedFlags) save(key, [&](const sStageInfo& stage) { return stage.*flag; });
    saveToProfile(saved);
}

void ListedAchievement::loadState() {
    const BValue saved = loadFromProfile();
    const auto load = [&](const char* key, const auto& read) {
        const BValue& list = saved.at(key);
        const size_t known = list.checkType(BValue::VECTOR) ? std::min(list.getValueVector().size(), stages_.size()) : 0;
        for (size_t i = 0; i < known; ++i) read(stages_[i], list.getValueVector()[i]);
        return known;
    };
    for (const auto& [key, record] : savedRecords) {
        const size_t known = load(key, [&](sStageInfo& stage, const BValue& value) { progressFromBValueMap(stage.*record, value); });
        // A stage that an update has added goes on from the last count.
        if (known > 0 && known < stages_.size()) (stages_[known].*record).progress = (stages_[known - 1].*record).progress;
    }
    for (const auto& [key, flag] : savedFlags) load(key, [&](sStageInfo& stage, const BValue& value) { loadFlag(stage.*flag, value); });

    for (const sStageInfo& stage : stages_)
        if (stage.dirty) stageIconType_ = numberOf(stage);
}

void ListedAchievement::resetState() {
    for (sStageInfo& stage : stages_) stage.forgetProgress();
    stageIconType_ = 0;
}
