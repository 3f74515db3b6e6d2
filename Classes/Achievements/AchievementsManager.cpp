#include "Classes/Achievements/AchievementsManager.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Story/StoryLine.h"

#include <algorithm>

namespace {

// The keys of both kinds, and of a stage.
struct Entry {
    std::string id, type, condition, revealCondition, header, description, icon;
    eHiddenAchievementSubtype subtype = HAS_LOCATION;
    int reward = 0, steps = 0, maxSteps = 0;

    sAchievementUIInfo getUIInfo() const { return {header, description, icon}; }
};

const JsonFields<Entry> entryFields = {
    {"id", &Entry::id}, {"type", &Entry::type}, {"condition", &Entry::condition}, {"reveal_condition", &Entry::revealCondition},
    {"header_str", &Entry::header}, {"desc_str", &Entry::description}, {"icon", &Entry::icon},
    {"energy_reward", &Entry::reward}, {"steps", &Entry::steps}, {"max_steps", &Entry::maxSteps},
    {"hidden_type", jsonEnum(&Entry::subtype, {{"mg", HAS_MINIGAME}, {"choice", HAS_CHOICE}, {"mem_story_complete", HAS_MEMORY}})},
};

HiddenAchievement parseHiddenAchievement(const Entry& entry) {
    HiddenAchievement achievement(entry.id, entry.subtype, entry.reward, entry.maxSteps);
    achievement.setUIInfo(entry.getUIInfo());
    achievement.setStoryLineCondition(entry.condition);
    achievement.setRevealCondition(entry.revealCondition);
    return achievement;
}

// A stage that names no steps or no reward has those of the one before it.
ListedAchievement parseListedAchievement(const std::string& id, const rapidjson::Value* stages) {
    ListedAchievement achievement(id);
    if (!stages || !stages->IsArray()) return achievement;
    sStageInfo stage;
    for (const rapidjson::Value& json : stages->GetArray()) {
        Entry entry;
        entry.reward = stage.energyReward;
        entry.steps = stage.steps;
        readJson(json, entry, entryFields);
        stage.energyReward = entry.reward;
        stage.steps = entry.steps;
        stage.ui = entry.getUIInfo();
        achievement.addStage(stage);
    }
    return achievement;
}

} // namespace

AchievementsManager& AchievementsManager::getInstance() {
    static auto* const instance = new AchievementsManager; // outlives all who listen to it
    return *instance;
}

void AchievementsManager::initWithAchievementsConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const rapidjson::Value* entries = memberOf(file, "achievements");
    if (!entries || !entries->IsArray()) return;
    for (const rapidjson::Value& json : entries->GetArray()) {
        Entry entry;
        readJson(json, entry, entryFields);
        AchievementObject* achievement = nullptr;
        if (entry.type == "hidden") achievement = &(hidden_[entry.id] = parseHiddenAchievement(entry));
        if (entry.type == "listed") achievement = &(listed_[entry.id] = parseListedAchievement(entry.id, memberOf(json, "stages")));
        if (achievement && std::ranges::count(all_, achievement) == 0) all_.push_back(achievement);
    }
}

AchievementObject* AchievementsManager::getAchievementObject(const std::string& id) {
    if (HiddenAchievement* hidden = findById(hidden_, id)) return hidden;
    return findById(listed_, id);
}

// --- Progress

void AchievementsManager::loadProgress() {
    StoryLine::getInstance().addStoryLineListener(this); // no sooner: the manager is made on the loading thread
    for (AchievementObject* achievement : all_) {
        achievement->loadState();
        addToDirtyListIfNeeded(achievement);
    }
    for (auto& [id, achievement] : hidden_) achievement.checkRevealCondition();
    accureClaimedRewards();
    loaded_ = true;
}

void AchievementsManager::resetProgress(bool newData) {
    for (AchievementObject* achievement : all_) achievement->resetState();
    if (newData)
        for (auto& [id, achievement] : hidden_) achievement.hideAgain();
    completedDirtyList_.clear();
    loaded_ = false;
}

void AchievementsManager::achieve(const std::string& id, int steps) {
    AchievementObject* achievement = getAchievementObject(id);
    if (!achievement) return;
    if (achievement->achieve(steps)) {
        addToDirtyListIfNeeded(achievement);
        achievement->formCompleteMetric();
    } else {
        achievement->flushProgress();
    }
    notifyStateChanged(achievement);
}

void AchievementsManager::reset(const std::string& id) {
    if (AchievementObject* achievement = getAchievementObject(id)) achievement->reset();
}

void AchievementsManager::onStoryPointReached(const std::string& point) {
    if (!loaded_) return;
    for (auto& [id, achievement] : hidden_) {
        const bool concerned = achievement.getActualState() == ACH_IN_PROGRESS && achievement.isStoryLineDependent() && achievement.isStoryLineDependentOf(point);
        if (concerned && achievement.isConditionFulfilled()) achieve(id);
        if (achievement.checkRevealCondition(point)) notifyStateChanged(&achievement);
    }
}

void AchievementsManager::setRevelationLocked(const std::string& id, bool locked) {
    HiddenAchievement* achievement = findById(hidden_, id);
    if (!achievement) return;
    achievement->setRevelationLocked(locked);
    notifyStateChanged(achievement);
}

void AchievementsManager::notifyStateChanged(const AchievementObject* achievement) {
    listeners_.each([&](AchievementsManagerListener& listener) { listener.onAchievementStateChanged(achievement); });
}

// --- Announcing

void AchievementsManager::addToDirtyListIfNeeded(AchievementObject* achievement) {
    if (achievement->awaitsAnnouncement() && std::ranges::count(completedDirtyList_, achievement) == 0) completedDirtyList_.push_back(achievement);
}

void AchievementsManager::updateDirtyList() {
    std::list<AchievementObject*> announced = completedDirtyList_;
    announced.remove_if([](const AchievementObject* achievement) { return achievement->isDirty(); });
    for (AchievementObject* achievement : announced)
        listeners_.each([&](AchievementsManagerListener& listener) { listener.onAchievementDirtyStateCleaned(achievement); });
    for (AchievementObject* achievement : announced) completedDirtyList_.remove(achievement);
}

// --- Rewards

bool AchievementsManager::areThereFulfilledAchievements() const { return std::ranges::any_of(all_, &AchievementObject::awaitsClaim); }

void AchievementsManager::complete(const std::string& id) {
    AchievementObject* achievement = getAchievementObject(id);
    if (!achievement) return;
    achievement->complete();
    achievement->claimReward();
    notifyStateChanged(achievement);
}

void AchievementsManager::accureReward(const std::string& id) {
    if (AchievementObject* achievement = getAchievementObject(id)) achievement->accureReward();
}

void AchievementsManager::accureClaimedRewards() {
    for (AchievementObject* achievement : all_)
        while (achievement->isRewardClaimedButNotAccured()) achievement->accureReward();
}
