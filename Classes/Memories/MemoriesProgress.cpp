#include "Classes/Memories/MemoriesProgress.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/Spawning/MemoriesSpawner.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Server/ServerCommunicator.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"

#include <algorithm>

namespace {

using Json = rapidjson::Value;

const std::string saveTag = "MEM_P";
constexpr int roundsInQueue = 10;

constexpr eHOGameplayModifier doubler = HOGM_DOUBLE_TIME, mirror = HOGM_MIRROR, sequence = HOGM_SEQUENCE, blitz = HOGM_BLITZ;

// In the order of eMemoryReward. Reports name the modifiers in the order that they have here.
const struct {
    const char* name;
    MemoriesProgress::Modifiers modifiers = {};
} rewardKinds[] = {
    {""}, {"energy"}, {"hints"}, {"time_booster"}, {"keys"}, {"tickets"}, {"shards"},
    {"difficult_easy"}, {"difficult_medium"}, {"difficult_hard"},
    {"silhouettes"}, {"pairs"},
    {"doubler", {doubler}},
    {"mirror", {mirror}},
    {"sequence", {sequence}},
    {"blitz", {blitz}},
    {"doubler+sequence", {doubler, sequence}},
    {"mirror+sequence", {mirror, sequence}},
    {"mirror+blitz", {blitz, mirror}},
    {"sequence+blitz", {sequence, blitz}},
    {"doubler+mirror", {mirror, doubler}},
    {"doubler+blitz", {blitz, doubler}},
    {"mirror+sequence+blitz", {mirror, sequence, blitz}},
    {"doubler+sequence+blitz", {doubler, sequence, blitz}},
    {"doubler+mirror+sequence", {doubler, sequence, mirror}},
    {"doubler+mirror+blitz", {mirror, doubler, blitz}},
    {"doubler+mirror+blitz+sequence", {doubler, sequence, mirror, blitz}},
};

bool isReward(int number) { return number > MR_NONE && number <= MR_ALL_MODIFIERS; }

// A reward that leaves its name or its count out has that of the one before it.
void readRewards(const Json& json, sMemoryLevelInfo& level) {
    if (!json.IsArray()) return;
    struct Reward {
        std::string name;
        int count = 0;
    } reward;
    for (const Json& element : json.GetArray()) {
        if (!element.IsObject()) continue;
        readJson(element, reward, JsonFields<Reward>{{"reward_name", &Reward::name}, {"reward_count", &Reward::count}});
        level.levelRewards[MemoriesProgress::getMemoryRewardFromString(reward.name)] = reward.count;
    }
}

const JsonFields<sMemoryLevelInfo> levelFields = {
    {"level", &sMemoryLevelInfo::level},
    {"xp_to_next_level", &sMemoryLevelInfo::xpToNextLevel},
    {"win_xp", &sMemoryLevelInfo::winXP},
    {"lose_xp", &sMemoryLevelInfo::loseXP},
    {"win_shards", &sMemoryLevelInfo::winShards},
    {"lose_shards", &sMemoryLevelInfo::loseShards},
    {"ad_reward_win", &sMemoryLevelInfo::adRewardWin},
    {"ad_reward_lose", &sMemoryLevelInfo::adRewardLose},
    {"bonus_reward", &sMemoryLevelInfo::bonusReward},
    {"level_up_rewards", readRewards},
};

const JsonFields<MemoriesProgress::Luck> luckFields = {
    {"luck_modifier_chance", &MemoriesProgress::Luck::roundsInTen},
    {"luck_modifier_time", [](const Json& json, MemoriesProgress::Luck& luck) { if (json.IsDouble()) readJson(json, luck.bonusDuration); }},
    {"start_delay_lucky_modifier", [](const Json& json, MemoriesProgress::Luck& luck) { if (json.IsInt()) readJson(json, luck.startDelay); }},
    {"action_duration_lucky_modifier", [](const Json& json, MemoriesProgress::Luck& luck) { if (json.IsInt()) readJson(json, luck.maxSessionDelay); }},
};

PlayerProfile& profile() { return PlayerProfile::getInstance(); }
InventorySystem& inventory() { return InventorySystem::getInstance(); }
MemoriesManager& memories() { return MemoriesManager::getInstance(); }
BValue saved(const std::string& key) { return profile().getValueFromTag(saveTag, key, BValue::Null); }

void sendProgress() {
    if (ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator()) server->forceSendRequest({}, {});
}

} // namespace

// --- Loading and saving

void MemoriesProgress::parseLevelConfig(const std::string& path) {
    const rapidjson::Document config = readJsonFile(path);
    const Json* section = memberOf(config, "ho_levels");
    if (!section) return;
    currentLevel_ = nullptr;
    readJson(*section, luck_, luckFields);
    readJson(*section, *this, JsonFields<MemoriesProgress>{
        {"max_level", &MemoriesProgress::maxLevel_},
        {"repeated_items_count", [](const Json& json, MemoriesProgress& progress) { readWholeNumber(json, progress.repeatedItemsCount_); }},
    });
    if (const Json* levels = memberOf(*section, "levels_data"); levels && levels->IsArray())
        for (const Json& level : levels->GetArray())
            if (level.IsObject()) readJson(level, levels_.emplace_back(), levelFields);
}

void MemoriesProgress::loadPlayerSave() {
    luckyQueue_.clear();
    for (const BValue& lucky : elementsOf(saved("lucky_queue"))) luckyQueue_.push_back(lucky.getBool());
    unlockedRewards_.clear();
    for (const BValue& reward : elementsOf(saved("open_cont")))
        if (reward.checkType(BValue::INT) && isReward(reward.getInt())) unlockedRewards_.push_back(static_cast<eMemoryReward>(reward.getInt()));
    loadPlayedTemplates();

    // Also what a newer configuration has added to levels that were passed before.
    std::vector<eMemoryReward> content;
    for (const sMemoryLevelInfo& level : levels_)
        for (const auto& [reward, count] : level.levelRewards)
            if (level.level <= getCurrentLevel() && isContent(reward)) content.push_back(reward);
    if (!content.empty()) unlockNewRewards(content);

    currentLevel_ = nullptr;
    updateCurrentLevelInfo();
}

void MemoriesProgress::loadPlayedTemplates() {
    for (const auto& [key, counts] : {std::pair("TEMPLATE_PLAYED", &playedCounts_), std::pair("TEMPLATE_WINS", &winCounts_)}) {
        counts->clear();
        for (const auto& [number, count] : membersOf(saved(key)))
            if (const int id = engine::toInt(number)) (*counts)[id] = count.getInt();
    }
}

void MemoriesProgress::savePlayedTemplates() const {
    for (const auto& [key, counts] : {std::pair("TEMPLATE_PLAYED", &playedCounts_), std::pair("TEMPLATE_WINS", &winCounts_)}) {
        BValue::Map byNumber;
        for (const auto& [id, count] : *counts) byNumber[std::to_string(id)] = count;
        profile().setValueToTag(saveTag, key, byNumber);
    }
}

void MemoriesProgress::saveBonusQueue() const {
    BValue::Vector queue;
    for (const bool lucky : luckyQueue_) queue.emplace_back(lucky);
    profile().setValueToTag(saveTag, "lucky_queue", queue);
}

void MemoriesProgress::saveUnlockedRewards() const {
    BValue::Vector rewards;
    for (const int reward : unlockedRewards_) rewards.emplace_back(reward);
    profile().setValueToTag(saveTag, "open_cont", rewards);
}

// --- Levels

int MemoriesProgress::getCurrentLevel() const { return inventory().getProgressLevel(); }
int MemoriesProgress::getCurrentXPCount() const { return inventory().getProgressExp(); }

int MemoriesProgress::getXPLeftToNextLevel() {
    const sMemoryLevelInfo* level = getCurrentLevelInfo();
    return level ? level->xpToNextLevel - getCurrentXPCount() : 0;
}

const sMemoryLevelInfo* MemoriesProgress::getLevelInfo(int level) const {
    const auto found = std::ranges::find(levels_, level, &sMemoryLevelInfo::level);
    return found != levels_.end() ? &*found : nullptr;
}

const sMemoryLevelInfo* MemoriesProgress::getCurrentLevelInfo() {
    const int level = getCurrentLevel();
    if (currentLevel_ && currentLevel_->level == level) return currentLevel_;
    currentLevel_ = getLevelInfo(level);
    if (currentLevel_) memories().getSpawner().getPool().fillCurrentSpawnPool(level);
    return currentLevel_;
}

// All levels of one check cost what the first does.
void MemoriesProgress::checkLevelUp() {
    const sMemoryLevelInfo* level = getCurrentLevelInfo();
    if (isLevellingUp_ || !level || level->xpToNextLevel <= 0) return;
    const int price = level->xpToNextLevel, gained = std::min(getCurrentXPCount() / price, maxLevel_ - level->level);
    isLevellingUp_ = true; // the inventory asks again at each payment
    for (int i = 0; i < gained; ++i) inventory().modifyExp(-price, eProgressExperienceOperationType::SPEND_FOR_NEXT_LEVEL);
    for (int i = 0; i < gained; ++i) {
        inventory().modifyLevel(1, eProgressLevelOperationType::GAINED_FROM_EXP);
        updateCurrentLevelInfo();
        sendProgress();
    }
    isLevellingUp_ = false;
}

// --- Rewards

void MemoriesProgress::giveRewards(int level, Occasion occasion) {
    if (occasion != Occasion::Start) memories().onLevelRewardReceived(level);
    const sMemoryLevelInfo* info = getLevelInfo(level);
    if (!info) return;

    // Each resource has its own numbers for the three occasions.
    const auto as = [occasion]<class Operation>(Operation) {
        return occasion == Occasion::Start     ? Operation::MEMORIES_INITIAL_REWARD
               : occasion == Occasion::LevelUp ? Operation::MEMORIES_PROGRES_LEVEL_UP
                                               : Operation::MEMORIES_PROGRES_LEVEL_UP_CHEAT;
    };
    const BValue::Map details{{"rew_id", level}};
    std::vector<eMemoryReward> content;
    for (const auto& [reward, count] : info->levelRewards) {
        switch (reward) {
        case MR_NONE: break;
        case MR_ENERGY: inventory().addEnergy(count, as(eEnergyOperationType{}), details); break;
        case MR_HINTS: inventory().addHints(count, as(eHintsOperationType{}), details); break;
        case MR_TIME_BOOSTER: inventory().addTimeBooster(count, as(eTimeBoosterOperationType{}), details); break;
        case MR_KEYS: inventory().addMemoryKeys(count, as(eMemoryKeysOperationType{}), details); break;
        case MR_TICKETS: inventory().addMemoryTickets(count, as(eMemoryTicketOperationType{}), details); break;
        case MR_SHARDS: inventory().addShards(count, as(eShardsOperationType{}), details); break;
        default: content.push_back(reward); continue;
        }
        if (occasion == Occasion::Cheat) continue;
        BValue::Map params{{"amount", count}, {"source_1", level}};
        if (reward != MR_NONE) params["resource_id"] = reward == MR_TICKETS ? "ticket" : reward == MR_SHARDS ? "shard" : rewardKinds[reward].name;
        MetricEventsManager::getInstance().reportEvent(eMetricType::RESOURCE_PROGRESSION_REWARD, params);
    }
    if (!content.empty()) unlockNewRewards(content);
}

void MemoriesProgress::unlockNewRewards(const std::vector<eMemoryReward>& rewards) {
    for (const eMemoryReward reward : rewards) {
        if (std::ranges::count(unlockedRewards_, reward)) continue;
        unlockedRewards_.push_back(reward);
        const std::string slot = getSlotNameFromMemoryRewardType(reward);
        if (!slot.empty()) MemoriesManager::saveNewUnlockedContent(slot, getMemoryRewardStringFromType(reward));
    }
    saveUnlockedRewards();
}

std::vector<eHOMode> MemoriesProgress::getUnlockedModes() const {
    std::vector<eHOMode> modes{HOM_MEM_WORDS};
    for (const eMemoryReward reward : unlockedRewards_)
        if (reward == MR_SILHOUETTES || reward == MR_PAIRS) modes.push_back(reward == MR_PAIRS ? HOM_MEM_PAIRS : HOM_MEM_SILHOUETTES);
    return modes;
}

std::vector<MemoriesProgress::Modifiers> MemoriesProgress::getUnlockedModifiers() const {
    std::vector<Modifiers> sets;
    for (const eMemoryReward reward : unlockedRewards_)
        if (reward >= MR_DOUBLER) sets.push_back(getHOModifiersVecFromMemoryReward(reward));
    return sets;
}

std::string MemoriesProgress::getHighestUnlockedDifficultyID() const {
    for (const auto& [reward, id] : {std::pair(MR_DIFFICULT_HARD, "high"), {MR_DIFFICULT_MEDIUM, "medium"}, {MR_DIFFICULT_EASY, "easy"}})
        if (std::ranges::count(unlockedRewards_, reward)) return id;
    return "light";
}

std::string MemoriesProgress::getMemoryRewardStringFromType(eMemoryReward reward) { return isReward(reward) ? rewardKinds[reward].name : ""; }

eMemoryReward MemoriesProgress::getMemoryRewardFromString(std::string_view name) {
    for (int reward = MR_ENERGY; isReward(reward); ++reward)
        if (rewardKinds[reward].name == name) return static_cast<eMemoryReward>(reward);
    return MR_NONE;
}

std::string MemoriesProgress::getSlotNameFromMemoryRewardType(eMemoryReward reward) {
    return !isReward(reward) || reward < MR_SILHOUETTES ? "" : reward <= MR_PAIRS ? "MODE" : "MODIFIER";
}

MemoriesProgress::Modifiers MemoriesProgress::getHOModifiersVecFromMemoryReward(eMemoryReward reward) {
    return isReward(reward) ? rewardKinds[reward].modifiers : Modifiers();
}

// --- Luck

bool MemoriesProgress::rollBonusChance() {
    setLuckyItemTaken(false);
    if (luckyQueue_.empty()) {
        for (int round = 0; round < roundsInQueue; ++round) luckyQueue_.push_back(round < luck_.roundsInTen);
        std::shuffle(luckyQueue_.begin(), luckyQueue_.end(), engine::randomEngine());
        saveBonusQueue();
    }
    return luckyQueue_.front();
}

void MemoriesProgress::procLuckyQueue() {
    if (luckyQueue_.empty()) return;
    luckyQueue_.erase(luckyQueue_.begin());
    saveBonusQueue();
}

void MemoriesProgress::setLuckyItemTaken(bool taken) { profile().setBoolToTag(saveTag, "lucky_item_taken", taken); }
bool MemoriesProgress::isLuckyItemTaken() const { return profile().getBoolFromTag(saveTag, "lucky_item_taken", false); }

// --- Rounds

void MemoriesProgress::setPendingHOResult(eHOResult result) {
    profile().setIntToTag(saveTag, "pending_ho_res", result);
    if (result != HOR_NONE) profile().setBoolToTag("MEMORIES", "SM_RESET", true); // the slot machine's draw is used up
}
eHOResult MemoriesProgress::getPendingHOResult() const { return static_cast<eHOResult>(profile().getIntFromTag(saveTag, "pending_ho_res", HOR_NONE)); }

void MemoriesProgress::grantResult(bool won) {
    setPendingHOResult(HOR_NONE);
    const sMemoryLevelInfo* level = getCurrentLevelInfo();
    if (!level) return;
    const int shards = won ? level->winShards : level->loseShards, experience = won ? level->winXP : level->loseXP;

    inventory().addShards(shards, eShardsOperationType::RECEIVED_FROM_MEMORY_HO);
    if (isLuckyItemTaken()) {
        inventory().addShards(level->bonusReward, eShardsOperationType::RECEIVED_AS_BONUS_HO);
        setLuckyItemTaken(false);
    }

    BValue::Map params = memories().getDefaultMetricParams();
    for (const auto& [resource, amount] : {std::pair("XP", experience), {"Memory Shards", shards}}) {
        params["resource_id"] = resource;
        params["amount"] = amount;
        MetricEventsManager::getInstance().reportEvent(won ? eMetricType::GATHER_REWARD_AFTER_WIN : eMetricType::GATHER_REWARD_AFTER_LOSE, params);
    }
    if (experience > 0 && !isMaxLevel()) inventory().modifyExp(experience, eProgressExperienceOperationType::RECEIVE_FROM_MEMORY_HO);
    if (won) sendProgress();
}

void MemoriesProgress::onPlayTemplate(eHOTemplateID id) {
    ++playedCounts_[id];
    savePlayedTemplates();
}

void MemoriesProgress::onWinTemplate(eHOTemplateID id) {
    ++winCounts_[id];
    savePlayedTemplates();
}

int MemoriesProgress::getTemplatePlayedTimes(eHOTemplateID id) const { return id == 0 ? 1 : playedCounts_.contains(id) ? playedCounts_.at(id) : 0; }

int MemoriesProgress::getTotalHOPlayTime() const {
    int rounds = 0;
    for (const auto& [id, count] : playedCounts_) rounds += count;
    return rounds;
}
