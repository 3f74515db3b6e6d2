#include "Classes/Server/VXNStorage.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Server/VXNCmdsManager.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

namespace {

constexpr const char* monitoredNames[] = {"ENERGY",      "BONUS_ENERGY", "ENERGY_SPENT", "HINTS_AMOUNT",   "SHARDS",
                                          "TIME_BOOSTER", "MEMORY_KEYS", "PROGRESS_EXP", "PROGRESS_LEVEL", "MEMORY_TICKETS"};

constexpr const char* tagNames[] = {"TELEPORTS", "MESSAGES", "HINTS",   "CHARACTERS",   "SESSION",      "PLAYER",       "LOC_INFO",
                                    "TUTORIAL",  "CHARS",    "GLOBAL",  "STR_LN",       "JOURNAL",      "BBT",          "PAYED",
                                    "PHOTOS",    "DIALOG_HISTORY", "DLC", "SPRITE",     "ANIM",         "ACHIEVEMENTS", "COLLECTIBLES",
                                    "MONITOR_DATA", "STATIC_VAR", "MEM_P", "MEM_SAVE",  "ZUQ",          "MEMORIES"};

constexpr struct {
    const char* name;
    int acts;
} memoryCharacters[] = {{"DIRUZO", 5}, {"Q", 3}, {"BIRD", 3}, {"ZOD", 3}, {"RAZORE", 3}};

constexpr const char* staticFields[] = {"STARTER_PACK_CLAIMED", "SPECIAL_OFFERS",      "ENERGY_BANK_UNLOCK",
                                        "FIRST_PLAY_TIME",      "COMPLETED_TUTORIALS", "AP_MTR_SNT"};

// No list of the game comes near; a damaged answer must not fill the memory.
constexpr int longestVector = 100000;

// The server gives lists back as maps: {"@VECTOR@": 3, "0": ..., "2": ...}.
BValue fromServer(const BValue& value) {
    const BValue& count = value.at("@VECTOR@");
    if (!count.checkType(BValue::INT) || count.getInt() < 0 || count.getInt() > longestVector) return value;
    BValue::Vector elements(static_cast<size_t>(count.getInt()));
    for (size_t i = 0; i < elements.size(); ++i) elements[i] = value.at(std::to_string(i));
    return elements;
}

// Entries of maps travel one by one, as "map.entry".
void addParameter(BValue::Map& parameters, const std::string& key, const BValue& value) {
    if (value.isStringMap())
        for (const auto& [name, entry] : value.getValueMap()) addParameter(parameters, key + '.' + name, entry);
    else if (value.isSimpleType() || value.checkType(BValue::VECTOR)) parameters[key] = value;
}

// Nothing of it would travel.
bool isEmptyMap(const BValue& value) {
    return value.isStringMap() && std::ranges::all_of(value.getValueMap(), [](const auto& entry) { return isEmptyMap(entry.second); });
}

void markChanged(VXNStorage::Variables& variables) {
    for (auto& [key, variable] : variables) variable.changed = true;
}

// Of a failed command: the server may not even have seen it.
bool neverArrived(const BValue& response) { return response.at("error").isStringMap() && !response.at("refused").getBool(); }

template <class Map> auto* entryOf(Map& map, const std::string& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

} // namespace

VXNStorage::VXNStorage() {
    for (const char* name : monitoredNames) monitoring_[name];
    for (const char* name : tagNames) tags_[name];
    for (const auto& character : memoryCharacters) {
        for (const std::string& name : getSplitedFlagsNames()) tags_[name + '_' + character.name];
        for (int act = 1; act <= character.acts; ++act) tags_[character.name + ("_ACT_" + std::to_string(act))];
    }
    initStaticFields({});
}

const std::vector<std::string>& VXNStorage::getSplitedFlagsNames() {
    static const std::vector<std::string> names = {"TP", "LOC", "CHARS", "SESSION"};
    return names;
}

void VXNStorage::initWithPlayInfo(const BValue::Map& playInfo) {
    resetFlags();
    // Whoever waited for a reset has its result now, or another player.
    pendingResets_ = 0;
    for (const auto& [name, value] : playInfo) {
        if (Variables* variables = entryOf(tags_, name); variables && value.isStringMap()) {
            for (const auto& [key, saved] : value.getValueMap()) (*variables)[key].value = fromServer(saved);
        } else if (sMonitoringFlagInfo* info = entryOf(monitoring_, name); info && value.isSimpleType()) {
            info->reset(value);
        }
    }
    loaded_ = true;
}

// --- Values

void VXNStorage::setFloat(const std::string& tag, const std::string& key, float value) {
    const BValue* stored = find(tag, key, BValue::FLOAT);
    if (stored && std::abs(stored->getFloat() - value) <= std::numeric_limits<float>::epsilon()) return;
    if (Variables* variables = getSimpleFlagVariables(tag)) (*variables)[key] = {value, true};
}

void VXNStorage::setValue(const std::string& tag, const std::string& key, const BValue& value) {
    Variables* variables = getSimpleFlagVariables(tag);
    if (!variables) return;
    sVariableInfo& variable = (*variables)[key];
    if (variable.value == value) return;
    variable = {value, true};
}

void VXNStorage::setNewDataRecordedToTag(const std::string& tag) {
    if (Variables* variables = getSimpleFlagVariables(tag)) markChanged(*variables);
}

const BValue* VXNStorage::find(const std::string& tag, const std::string& key) const {
    const Variables* variables = loaded_ ? entryOf(tags_, tag) : nullptr;
    const sVariableInfo* variable = variables ? entryOf(*variables, key) : nullptr;
    return variable ? &variable->value : nullptr;
}

const BValue* VXNStorage::find(const std::string& tag, const std::string& key, BValue::Type type) const {
    const BValue* value = find(tag, key);
    return value && value->checkType(type) ? value : nullptr;
}

int VXNStorage::getInt(const std::string& tag, const std::string& key, int otherwise) const {
    const BValue* value = find(tag, key, BValue::INT);
    return value ? value->getInt() : otherwise;
}

bool VXNStorage::getBool(const std::string& tag, const std::string& key, bool otherwise) const {
    const BValue* value = find(tag, key, BValue::BOOL);
    return value ? value->getBool() : otherwise;
}

std::string VXNStorage::getString(const std::string& tag, const std::string& key, const std::string& otherwise) const {
    const BValue* value = find(tag, key, BValue::STRING);
    return value ? value->getString() : otherwise;
}

// JSON knows no difference between 2.0 and 2: the server may give back either.
float VXNStorage::getFloat(const std::string& tag, const std::string& key, float otherwise) const {
    const BValue* value = find(tag, key);
    return value && isNumber(*value) ? value->getFloat() : otherwise;
}

BValue VXNStorage::getValue(const std::string& tag, const std::string& key, const BValue& otherwise) const {
    const BValue* value = find(tag, key);
    return value ? *value : otherwise;
}

BValue VXNStorage::getTag(const std::string& tag) const {
    const Variables* variables = loaded_ ? entryOf(tags_, tag) : nullptr;
    if (!variables) return BValue::Null;
    BValue::Map values;
    for (const auto& [key, variable] : *variables) values[key] = variable.value;
    return values;
}

void VXNStorage::clearTag(const std::string& tag) {
    if (Variables* variables = entryOf(tags_, tag)) variables->clear();
}

VXNStorage::Variables* VXNStorage::getSimpleFlagVariables(const std::string& tag) {
    return loaded_ ? entryOf(tags_, tag) : nullptr;
}

// --- Monitored resources

VXNStorage::sMonitoringFlagInfo* VXNStorage::getMonitoringFlagInfo(const std::string& name) {
    return loaded_ ? entryOf(monitoring_, name) : nullptr;
}

void VXNStorage::setOperationsMonitoringFlagVal(const std::string& name, const BValue& value, const BValue& operation) {
    sMonitoringFlagInfo* info = getMonitoringFlagInfo(name);
    if (!info) return;
    info->value = value;
    info->operations.push_back(operation);
}

BValue VXNStorage::getOpeationsMonitoringFlagVal(const std::string& name, const BValue& otherwise) const {
    const sMonitoringFlagInfo* info = loaded_ ? entryOf(monitoring_, name) : nullptr;
    return info ? info->value : otherwise;
}

// --- To the server

// What is sent counts as saved, so nothing is formed that might not leave.
void VXNStorage::sendSaveProgressCmds() {
    if (!sendEnabled_ || pendingResets_ > 0 || !cmdsManager_ || !cmdsManager_->isSendingPossible()) return;
    for (auto& [name, info] : monitoring_) sendOperations(name, info);
    for (auto& [name, variables] : tags_) sendTag(name, variables);
}

void VXNStorage::sendOperations(const std::string& name, sMonitoringFlagInfo& info) {
    if (info.operations.empty()) return;
    BValue::Map parameters = {{"@FLAG@", name}};
    int number = 0;
    for (const BValue& operation : info.operations) parameters[std::to_string(number++)] = operation;
    const int sending = ++info.sendings;
    const auto onArrived = [this, name, sending](const BValue&, const BValue&) {
        sMonitoringFlagInfo& now = monitoring_[name];
        now.arrived = std::max(now.arrived, sending);
        now.lost.clear(); // older ones would undo these
    };
    const auto onFailed = [this, name, sending, sent = std::exchange(info.operations, {})](const BValue&, const BValue& response) {
        if (neverArrived(response)) onOperationsLost(monitoring_[name], sending, sent);
    };
    sendCommand("monitoring_variable_op", parameters, onArrived, onFailed);
}

// What never arrived goes again, the oldest first and before all that was done since.
void VXNStorage::onOperationsLost(sMonitoringFlagInfo& info, int sending, const std::deque<BValue>& operations) {
    if (sending < info.arrived) return;
    info.lost[sending] = operations;
    if (sending < info.sendings) return; // the newest one's fate decides
    for (const auto& [number, lost] : std::exchange(info.lost, {}) | std::views::reverse) info.operations.insert(info.operations.begin(), lost.begin(), lost.end());
}

void VXNStorage::sendTag(const std::string& name, Variables& variables) {
    if (std::ranges::none_of(variables, [](const auto& entry) { return entry.second.changed; })) return;
    // Only a server that forgets the whole tag forgets what was in a map that is empty now.
    const bool clears = tagsToClear_.erase(name) > 0 ||
                        std::ranges::any_of(variables, [](const auto& entry) { return entry.second.changed && isEmptyMap(entry.second.value); });
    if (clears) markChanged(variables); // it has to hear the rest again

    BValue::Map parameters;
    std::vector<std::string> keys;
    for (auto& [key, variable] : variables) {
        if (!std::exchange(variable.changed, false)) continue;
        addParameter(parameters, key, variable.value);
        keys.push_back(key);
    }
    if (parameters.empty() && !clears) return;
    parameters["@FLAG@"] = name;
    if (clears) parameters["@CLEAR_FLAG@"] = true;

    // What never arrived is sent again. What the server refused isn't: it would refuse it for ever.
    sendCommand("save_flag", parameters, {}, [this, name, keys, clears](const BValue&, const BValue& response) {
        if (!neverArrived(response)) return;
        if (clears) tagsToClear_.insert(name);
        for (const std::string& key : keys)
            if (sVariableInfo* variable = entryOf(tags_[name], key)) variable->changed = true;
    });
}

void VXNStorage::markAllChanged() {
    for (auto& [name, variables] : tags_) markChanged(variables);
}

// --- Resets

void VXNStorage::resetFlags() {
    for (auto& [name, variables] : tags_)
        if (!resetLocks_.contains(name)) variables.clear();
    for (auto& [name, info] : monitoring_)
        if (!resetLocks_.contains(name)) info.reset({});
    loaded_ = false;
    resetLocks_.clear();
}

void VXNStorage::initStaticFields(const std::vector<std::string>& offers) {
    staticFields_.assign(std::begin(staticFields), std::end(staticFields));
    for (const std::string& offer : offers) staticFields_.push_back("OFFER_" + offer + "_SHOW_DATE");
}

void VXNStorage::saveStaticFields() {
    for (const std::string& name : staticFields_) {
        const BValue* value = find("PLAYER", name);
        if (!value) continue;
        const BValue::Type type = value->getType();
        if (type == BValue::INT || type == BValue::BOOL || type == BValue::STRING || type == BValue::MAP) setValue("STATIC_VAR", name, *value);
    }
}

bool VXNStorage::takePendingReset() {
    if (pendingResets_ == 0) return false;
    --pendingResets_;
    return true;
}

void VXNStorage::resetProgressForStoryJump(OnReset onReset, bool resetMonitoring) {
    sendSaveProgressCmds(); // resources outlive the jump, as the server knows them
    ++pendingResets_;
    sendSingleForcedCommand(
        "reset_for_sj", BValue::Map{{"reset_monitoring_var", resetMonitoring}},
        [this, onReset, resetMonitoring](const BValue&, const BValue& response) {
            onResetForStoryJumpCmdSuccess(onReset, resetMonitoring, response);
        },
        [this, onReset](const BValue&, const BValue& response) {
            if (!takePendingReset()) return;
            if (neverArrived(response)) markAllChanged(); // or it did, and only the answer was lost
            if (onReset) onReset(false);
        });
}

void VXNStorage::onResetForStoryJumpCmdSuccess(const OnReset& onReset, bool resetMonitoring, const BValue& response) {
    if (!takePendingReset()) return;
    const BValue& document = response.at("result_document");
    if (document.isStringMap()) {
        // What is locked here the server may have emptied all the same.
        for (const std::string& name : resetLocks_) setNewDataRecordedToTag(name);
        const int others = pendingResets_;
        const std::set<std::string> locks = resetLocks_;
        const auto resources = monitoring_;
        initWithPlayInfo(document.getValueMap());
        // Of what changed since the last sending the server has yet to hear.
        for (const auto& [name, info] : resources)
            if (!resetMonitoring && !info.operations.empty()) monitoring_[name] = info;
        // A jump asked for meanwhile still waits, and must not take what is locked either.
        pendingResets_ = others;
        if (others > 0) resetLocks_ = locks;
    } else {
        // The server has emptied itself and doesn't say what is left: it gets back what the player has here.
        engine::logError("VXNStorage::onResetForStoryJumpCmdSuccess: no \"result_document\"");
        markAllChanged();
    }
    if (onReset) onReset(document.isStringMap());
}

void VXNStorage::resetProgress(OnReset onReset) {
    ++pendingResets_;
    const auto answer = [this, onReset](bool done) {
        if (!takePendingReset()) return;
        if (done) resetFlags();
        else markAllChanged(); // perhaps the server did it, and only the answer was lost
        if (onReset) onReset(done);
    };
    sendSingleForcedCommand(
        "reset", {}, [answer](const BValue&, const BValue&) { answer(true); }, [answer](const BValue&, const BValue&) { answer(false); });
}

void VXNStorage::clearSessionVariables(const std::string& chapter) {
    if (chapter.size() < 3) return;
    const std::string number = chapter.substr(2, chapter.find('_', 2) - 2);
    if (number.find_first_not_of("0123456789") != std::string::npos) return;
    sendCommand("clear_obsolete_vars", BValue::Map{{"chapter_number", dataHelper::safeConvertStringToInt(number)}});
}
