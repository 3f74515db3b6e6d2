// The energy's tuning, from the game's file and from the server.
#include "Classes/Inventory/InventorySystem.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Data/ValueFields.h"
#include "corvel/value/BJsonHelper.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <optional>

namespace {

// Fills the energy settings from two sources, the game's JSON file and JSON sent by the server.
// Both write into energySystemInfo_ and replace a number only where they bring a usable one, so
// the order in which they arrive decides which value holds. The file may be read on another
// thread, but its values are applied on the main one. Prices from the server are matched by key to
// an operation in a fixed table, which also decides what goes into the sorted price list.
struct EnergyCostKey {
    std::string_view key;
    eEnergyOperationType operation;
    bool listed; // in the window that explains the energy
};

// The order of the rows matters: listed operations of equal cost keep it in
// energyConsumptionList_, because the sort there is stable.
constexpr EnergyCostKey energyCostKeys[] = {
    {"view_comics", eEnergyOperationType::PAY_FOR_CUTSCENE, true},
    {"start_mini_game", eEnergyOperationType::PAY_FOR_MINIGAME, true},
    {"skip_mini_game", eEnergyOperationType::PAY_FOR_MINIGAME_SKIP, true},
    {"pick_up_ho_item", eEnergyOperationType::PAY_FOR_HIDEN_OBJ_TAKEN, true},
    {"use_hint", eEnergyOperationType::PAY_FOR_HINT, false},
    {"make_dialogue_choice", eEnergyOperationType::PAY_FOR_DIALOG_CHOICE, true},
    {"ho_freeze", eEnergyOperationType::PAY_FOR_FREEZ_IN_HO, true},
    {"take_photo", eEnergyOperationType::PAY_FOR_PHOTO, true},
    {"use_item", eEnergyOperationType::PAY_FOR_USE_ITEM, true},
    {"take_item", eEnergyOperationType::PAY_FOR_TAKE_ITEM, true},
    {"location_interaction", eEnergyOperationType::PAY_FOR_LOCATION_INTERACTION, true},
    {"cu_last_action", eEnergyOperationType::PAY_FOR_CU_LAST_ACTION, false},
    {"ho_scene_interaction", eEnergyOperationType::PAY_FOR_HO_SCENE_INTERACTION, false},
    {"ho_scene_combination", eEnergyOperationType::PAY_FOR_HO_SCENE_COMBINATION, false},
    {"ho_scene_multiple", eEnergyOperationType::PAY_FOR_HO_SCENE_MULTIPLE, false},
    {"message", eEnergyOperationType::PAY_FOR_MESSAGE, false},
    {"first_cu_enter", eEnergyOperationType::PAY_FOR_FIRST_CU_ENTER, true},
    {"mem_slot_machine_reroll", eEnergyOperationType::PAY_FOR_SLOT_MACHINE_REROLL, false},
    {"enter_ho", eEnergyOperationType::PAY_FOR_ENTER_HO, false},
};

// Nothing for what is no number, is negative, or so large that sums of its kind could overflow.
std::optional<int> serverAmount(const nlohmann::json& object, std::string_view key) {
    // A 32-bit int holds about 214 amounts of this size before a sum overflows.
    constexpr double largest = 10'000'000;
    const auto member = object.find(key);
    if (member == object.end() || !member->is_number()) return {};
    const auto number = member->get<double>();
    // Checked before the cast, since converting a double that does not fit an int is undefined.
    // The negated form turns down a NaN too. A fraction is cut off, so 2.9 becomes 2.
    if (!(number >= 0 && number <= largest)) return {};
    return static_cast<int>(number);
}

// Stricter than serverAmount(): 5 gives 5, but 5.0 is stored as a floating-point number and gives
// 0, as do a missing key and a negative number.
int serverWholeAmount(const nlohmann::json& object, std::string_view key) {
    return object.contains(key) && object.at(key).is_number_integer() ? serverAmount(object, key).value_or(0) : 0;
}

} // namespace

void InventorySystem::parseEnergyConfig(const std::string& path) {
    BValue config;
    BJsonHelper::parseBValueFromJsonValue(readJsonFile(path), config);
    if (std::this_thread::get_id() == mainThread_) return applyEnergyConfig(config);
    // The task holds its own copy of config, because the local one ends with this call. Until the
    // postbox runs the task, the old settings stay in force.
    postbox_.post([this, config] { applyEnergyConfig(config); });
}

void InventorySystem::applyEnergyConfig(const BValue& config) {
    sEnergySystemInfo& info = energySystemInfo_;
    // Each row holds a reference to the setting itself, so the loop writes straight into the
    // members. For the two rewards, operator[] first makes an entry of 0 if there is none.
    const struct {
        const char *section, *key;
        int& setting;
    } numbers[] = {
        {"eb", "max_energy_bank_amount", info.ebMaxEnergy},
        {"hints", "starting_hints_amount", startingHintsAmount_},
        {"energy_amount", "update_compensation_amount", info.updateCompensationAmount},
        {"energy_amount", "collectible_reward", info.energyConsumption[eEnergyOperationType::COLLECTIBLE_REWARD]},
        {"energy_amount", "energy_bank_reward", info.energyConsumption[eEnergyOperationType::ENERGY_BANK_REWARD]},
        {"energy_restore", "amount", info.restoreAmount},
        {"energy_period", "first_bonus", info.firstBonusPeriod},
        {"energy_period", "second_bonus", info.secondBonusPeriod},
        {"energy_period", "third_bonus", info.thirdBonusPeriod},
        {"energy_percent", "first_bonus", info.firstBonusPercent},
        {"energy_percent", "second_bonus", info.secondBonusPercent},
        {"energy_percent", "third_bonus", info.thirdBonusPercent},
    };
    // A value that is no number leaves the setting as it was.
    for (const auto& [section, key, setting] : numbers)
        if (const BValue& value = config.at(section).at(key); isNumber(value)) setting = value.getInt();

    const BValue& bank = config.at("eb");
    // Only a real boolean counts; a number such as 1 does not switch the bank on.
    if (const BValue& enabled = bank.at("eb_enable"); enabled.checkType(BValue::BOOL)) info.ebEnable = enabled.getBool();
    info.ebConversionRatio = numberOf(bank.at("energy_bank_conversion_ratio"), info.ebConversionRatio);
}

void InventorySystem::parseTempoParams(const BValue::Map& params) {
    // This is the same member that "hints" in the energy config sets, so the later of the two
    // calls wins.
    if (const BValue* hints = valueOf(params, "starting_hints_amount", BValue::INT)) startingHintsAmount_ = hints->getInt();
}

void InventorySystem::updateEnergyInfo(const nlohmann::json& info) {
    const std::pair<std::string_view, int&> numbers[] = {
        {"ad_reward", energySystemInfo_.adReward},
        {"max_energy_amount", energySystemInfo_.maxEnergyAmount},
        {"energy_restore_time", energySystemInfo_.restoreTime},
        {"starting_energy_amount", energySystemInfo_.startingEnergyAmount},
        {"free_offer_energy_amount", energySystemInfo_.freeOfferEnergyAmount},
    };
    // The setting is its own fallback: a key that is missing, negative or too large leaves the old
    // number standing.
    for (const auto& [key, setting] : numbers) setting = serverAmount(info, key).value_or(setting);
    if (const auto costs = info.find("energy_consumption"); costs != info.end()) parseEnergyConsumptionInfo(*costs);
}

void InventorySystem::parseEnergyConsumptionInfo(const nlohmann::json& costs) {
    if (!costs.is_object()) return;
    auto& known = energySystemInfo_.energyConsumption;
    // The list is built anew from the table, while the prices in known are only overwritten one by
    // one.
    energyConsumptionList_.clear();
    for (const auto& [key, operation, listed] : energyCostKeys) {
        if (const auto cost = serverAmount(costs, key)) known[operation] = *cost;
        // A listed operation whose cost did not come this time still appears, with the price known
        // before. The contains() test keeps operator[] from adding a price of 0 for one that never
        // had any.
        if (listed && known.contains(operation)) energyConsumptionList_.emplace_back(key, known[operation]);
    }
    // Dearest first.
    std::ranges::stable_sort(energyConsumptionList_, std::greater(), &EnergyCosts::value_type::second);
}

void InventorySystem::parseEnergyAbsenceReward(const nlohmann::json& rewards) {
    // Arrays and objects both pass, and of an object the values are visited. Anything else keeps
    // the old rewards, while an empty array clears them.
    if (!rewards.is_structured()) return;
    energyAbsenceRewards_.clear();
    for (const nlohmann::json& reward : rewards) {
        if (!reward.is_object()) continue;
        const auto id = reward.find("id"), enable = reward.find("enable");
        // A reward counts as enabled unless the server says false outright; a missing or
        // non-boolean "enable" means true.
        energyAbsenceRewards_.push_back({.id = id != reward.end() && id->is_string() ? id->get<std::string>() : "",
                                         .amountEnergy = serverWholeAmount(reward, "amount_energy"),
                                         .energyPeriod = serverWholeAmount(reward, "energy_period"),
                                         .enable = enable == reward.end() || !enable->is_boolean() || enable->get<bool>()});
    }
}

// An operation without a price costs 0, and asking for it adds no entry to the map.
int InventorySystem::getEnergyConsumptionByType(eEnergyOperationType operation) const {
    const auto found = energySystemInfo_.energyConsumption.find(operation);
    return found == energySystemInfo_.energyConsumption.end() ? 0 : found->second;
}
