/*
 * Reads the slot machine's settings and the weights of its elements from two JSON files and
 * answers questions about them. parseSlotMachineConfig fills slotMachine_, where the bars form one
 * flat list told apart by barID, and parseSlotMachineChancesConfig fills slotWeights_ with a list
 * for each reel name. The lookups walk these lists and give a default when nothing matches. The
 * modifier and reward names come from fixed tables and need no loaded file.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"

#include <algorithm>
#include <iterator>

namespace {

using Json = rapidjson::Value;

// Only what is written with a fraction: 1.0, not 1.
template <class Record> auto fraction(float Record::*member) {
    // IsDouble goes by how the number was parsed, so "ease_rate": 2 is passed over without a
    // message and the member keeps its value, while 2.0 is read.
    return [member](const Json& json, Record& record) { if (json.IsDouble()) readJson(json, record.*member); };
}

// Shared by the four bars. The id is not among the fields, since the key a bar stands under
// decides it.
const JsonFields<sSlotBarParams> barFields = {
    {"action_duration", fraction(&sSlotBarParams::actionDuration)},
    {"move_speed_fast", fraction(&sSlotBarParams::moveSpeedFast)},
    {"slow_duration", fraction(&sSlotBarParams::slowDuration)},
    {"distance_between_pics", fraction(&sSlotBarParams::distanceBetweenPics)},
    {"move_smoothing", fraction(&sSlotBarParams::moveSmoothing)},
    {"bounce_start_duration", fraction(&sSlotBarParams::bounceStartDuration)},
    {"bounce_delay_duration", fraction(&sSlotBarParams::bounceDelayDuration)},
    {"bounce_end_duration", fraction(&sSlotBarParams::bounceEndDuration)},
    {"bounce_distance", fraction(&sSlotBarParams::bounceDistance)},
    {"ease_rate", fraction(&sSlotBarParams::easeRate)},
};

// Makes a reader that remembers which bar it is for. It appends a new record at each call, and a
// value that isn't an object appends none.
auto bar(eSlotBarId id) {
    return [id](const Json& json, sSlotMachineParams& machine) {
        if (!json.IsObject()) return;
        sSlotBarParams& params = machine.bars.emplace_back();
        params.barID = id;
        readJson(json, params, barFields);
    };
}

// In this order in the list, too.
const JsonFields<sSlotMachineParams> machineFields = {
    {"delay_before_start", fraction(&sSlotMachineParams::delayBeforeStart)},
    {"mode_slot", bar(SBI_MODE)},
    {"modifier_slot", bar(SBI_MODIFIER)},
    {"zone_slot", bar(SBI_ZONE)},
    {"reroll_settings", bar(SBI_REROLL)},
};

const JsonFields<sSlotWeight> weightFields = {{"id", &sSlotWeight::elementID}, {"weight", &sSlotWeight::weight}};

// Indexed by the number of eHOGameplayModifier, so the order must follow that enum. The first name
// also answers for numbers out of range.
constexpr const char* modifierNames[] = {"NONE", "2TIME", "MIRROR", "SEQUENCE", "BLITZ"};

// Matched as whole strings, so the order of the parts counts: "doubler+mirror" is found,
// "mirror+doubler" is not.
constexpr std::pair<std::string_view, std::string_view> rewardNodes[] = {
    {"pairs", "pairs"},
    {"doubler", "2time"},
    {"mirror+blitz", "mirror_blitz"},
    {"doubler+blitz", "2time_blitz"},
    {"sequence+blitz", "sequence_blitz"},
    {"doubler+mirror", "2time_mirror"},
    {"mirror+sequence", "mirror_sequence"},
    {"doubler+sequence", "2time_sequence"},
    {"doubler+mirror+blitz", "2time_mirror_blitz"},
    {"mirror+sequence+blitz", "mirror_sequence_blitz"},
    {"doubler+sequence+blitz", "2time_sequence_blitz"},
    {"doubler+mirror+sequence", "2time_mirror_sequence"},
    {"doubler+mirror+blitz+sequence", "2time_mirror_blitz_sequence"},
};

} // namespace

void DataManager::parseSlotMachineConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    // Read in the order of machineFields, so the bars line up the same way however the file
    // arranges its keys.
    if (const Json* machine = memberOf(file, "slot_machine")) readJsonInOrder(*machine, slotMachine_, machineFields);
}

void DataManager::parseSlotMachineChancesConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    if (!file.IsObject()) return;
    for (const auto& reel : file.GetObject()) {
        if (!reel.value.IsArray()) continue;
        // Elements are appended to what the reel already has. A reel with an empty array still
        // gets its entry, with no weights.
        auto& weights = slotWeights_[nameOf(reel)];
        for (const Json& element : reel.value.GetArray())
            if (element.IsObject()) readJson(element, weights.emplace_back(), weightFields);
    }
}

// Gives a copy, so changing it leaves slotMachine_ alone. If no bar has the id, the result is a
// default-made record; if several have it, the first one wins.
sSlotBarParams DataManager::getSingleSlotParams(eSlotBarId id) const {
    const auto found = std::ranges::find(slotMachine_.bars, id, &sSlotBarParams::barID);
    return found == slotMachine_.bars.end() ? sSlotBarParams() : *found;
}

// An unknown reel, an unknown element and a weight of 0 all give 0, and the caller can't tell them
// apart.
int DataManager::getSlotBarElementWeight(std::string_view reel, std::string_view element) const {
    const auto* weights = findById(slotWeights_, reel);
    if (!weights) return 0;
    const auto found = std::ranges::find(*weights, element, &sSlotWeight::elementID);
    return found == weights->end() ? 0 : found->weight;
}

std::string DataManager::getModifierNameFromId(eHOGameplayModifier modifier) {
    // As an unsigned number a negative value becomes huge, so one comparison guards both ends: -1
    // and 5 both end up as "NONE".
    const auto number = static_cast<size_t>(modifier);
    return modifierNames[number < std::size(modifierNames) ? number : 0];
}

std::string DataManager::getStringFromModifiersVec(const std::vector<eHOGameplayModifier>& modifiers) {
    std::string names;
    // The underscore goes in only when a name already stands there, so modifiers numbered 1 and 4
    // give "2TIME_BLITZ" and an empty list gives an empty string.
    for (const eHOGameplayModifier modifier : modifiers) names += (names.empty() ? "" : "_") + getModifierNameFromId(modifier);
    return names;
}

// A reward without a row is its own node name: "doubler" becomes "2time", while "blitz" comes back
// unchanged.
std::string DataManager::getNodeNameFromRewardString(const std::string& reward) {
    const auto found = std::ranges::find(rewardNodes, std::string_view(reward), &std::pair<std::string_view, std::string_view>::first);
    return found == std::end(rewardNodes) ? reward : std::string(found->second);
}
