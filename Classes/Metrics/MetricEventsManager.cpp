#include "Classes/Metrics/MetricEventsManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Server/ServerCommunicator.h"

#include <algorithm>
#include <thread>

namespace {

const std::thread::id metricsThread = std::this_thread::get_id();

void replaceEach(std::string& text, const std::string& search, const std::string& replacement) {
    if (search.empty()) return;
    // What a replacement forms with its neighbours is replaced too, but only where the text shrinks: else there may be no end.
    const bool startsOver = replacement.size() < search.size();
    for (size_t at = text.find(search); at != std::string::npos; at = text.find(search, startsOver ? 0 : at + replacement.size()))
        text.replace(at, search.size(), replacement);
}

} // namespace

MetricEventsManager& MetricEventsManager::getInstance() {
    static MetricEventsManager manager;
    return manager;
}

void MetricEventsManager::reportEvent(eMetricType type, const BValue::Map& params) {
    if (std::this_thread::get_id() != metricsThread) return postbox_.post([this, type, params] { reportEvent(type, params); });

    if (!ready_) pending_.emplace_back(type, params);
    else if (const auto classic = rules_.find(type); classic != rules_.end()) formEvent(classic->second, params);
    else if (const auto free = rulesV2_.find(type); free != rulesV2_.end()) formEventNewStyle(free->second, params);
}

// --- Forming

void MetricEventsManager::fillFields(BValue::Map& fields, const sEventFormRule& rule, const BValue::Map& params) const {
    for (const auto& [name, constant] : rule.constants) fields[name] = constant;
    for (const auto& [name, share] : rule.fromShareParams) fields[name] = getShareParamValue(share);
    for (const auto& [name, source] : rule.fromParams) {
        BValue& field = fields[name];
        if (const auto given = params.find(source.metricParam); given != params.end()) field = filtered(given->second, source.filterName);
    }
}

void MetricEventsManager::formEvent(const sEventFormRule& rule, const BValue::Map& params) {
    BValue::Map fields = {{"type", ""}, {"class", ""}, {"object", ""}, {"modifier", ""}, {"action", ""}, {"value", 0}};
    fillFields(fields, rule, params);

    std::vector<std::string> texts;
    for (const char* name : {"type", "class", "object", "modifier", "action"}) {
        if (!fields[name].checkType(BValue::STRING)) return;
        std::ranges::replace(texts.emplace_back(fields[name].getString()), '_', '-');
    }
    sendMetricEvent(texts[0], texts[1], texts[2], texts[3], texts[4], fields["value"].getInt());
}

void MetricEventsManager::formEventNewStyle(const sEventFormRuleNew& rule, const BValue::Map& params) {
    BValue::Map fields;
    fillFields(fields, rule, params);
    sendMetricEventNew(fields);
}

void MetricEventsManager::sendMetricEvent(const std::string& type, const std::string& className, const std::string& object,
                                          const std::string& modifier, const std::string& action, int value) {
    if (ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator())
        server->LogEvent(type, className, object, modifier, action, value);
}

void MetricEventsManager::sendMetricEventNew(const BValue::Map& values) {
    if (ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator()) server->LogEventV2({values.begin(), values.end()});
}

BValue MetricEventsManager::getShareParamValue(eShareParam param) const {
    const auto rule = shareParamRules_.find(param);
    return rule == shareParamRules_.end() ? BValue() : filtered(getShareParamRawValue(param), rule->second.filterName);
}

BValue MetricEventsManager::getShareParamRawValue(eShareParam param) const {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator();
    switch (param) {
    case PLATFORM: return server ? server->getPlatform() : BValue();
    case ENERGY_COUNT: return InventorySystem::getInstance().getEnergy();
    case EPISODE_ID: return profile.getCurrentChapterID();
    case LOCATION_ID: return profile.getCurrentLocationID();
    case SESSION_NUM: return profile.getSessionNum();
    case GAME_PART: return profile.getCurrentGamePart();
    case SP_NONE: break;
    }
    return {};
}

BValue MetricEventsManager::filtered(const BValue& value, const std::string& filterName) const {
    return !filterName.empty() && value.checkType(BValue::STRING) ? applyFilter(value.getString(), filterName) : value;
}

BValue MetricEventsManager::applyFilter(const std::string& value, const std::string& filterName) const {
    if (const auto transform = transformFilters_.find(filterName); transform != transformFilters_.end()) {
        const auto entry = transform->second.find(value);
        return entry == transform->second.end() ? BValue(value) : entry->second;
    }
    std::string text = value;
    if (const auto replace = replaceFilters_.find(filterName); replace != replaceFilters_.end())
        for (const auto& [search, replacement] : replace->second)
            if (replacement.checkType(BValue::STRING)) replaceEach(text, search, replacement.getString());
    return text;
}

// --- Sessions of play

void MetricEventsManager::releaseFirstSessionMetrics() {
    ready_ = true;
    for (const auto& [type, params] : std::exchange(pending_, {})) reportEvent(type, params);
}

void MetricEventsManager::formStartSessionMetrics() {
    releaseFirstSessionMetrics();
    reportSessionEdge(eMetricType::SESSION_START, eMetricType::ENERGY_ON_START);

    PlayerProfile& profile = PlayerProfile::getInstance();
    if (AdsManager::getInstance().isShowEnergyAdUnlocked() && !profile.getBoolFromTag("GLOBAL", "AD_INIT_METRIC_SENT", false)) {
        reportEvent(eMetricType::AD_INIT);
        profile.setBoolToTag("GLOBAL", "AD_INIT_METRIC_SENT", true);
    }

    if (profile.getBoolFromTag("STATIC_VAR", "AP_MTR_SNT", false)) return;
    const sGameMainInfo& info = DataManager::getInstance().getGameMainInfo();
    for (const auto& [setting, enabled] : {std::pair("Auto-Play-Comics", info.autoPlayComicsDefault),
                                           std::pair("Auto-Play-Dialogues", info.autoPlayDialoguesDefault)}) {
        BValue::Map params;
        formAutoPlayMetrics(params, setting, enabled);
        reportEvent(eMetricType::SETTINGS_CHANGE, params);
    }
    profile.setBoolToTag("STATIC_VAR", "AP_MTR_SNT", true);
}

void MetricEventsManager::formEndSessionMetrics() {
    reportSessionEdge(eMetricType::SESSION_END, eMetricType::ENERGY_ON_END);
}

void MetricEventsManager::reportSessionEdge(eMetricType sessionEvent, eMetricType energyEvent) {
    BValue::Map session = {{"session_num", getShareParamRawValue(SESSION_NUM)}};
    if (const BValue platform = getShareParamRawValue(PLATFORM); !platform.checkType(BValue::NONE)) session["platform"] = platform;
    reportEvent(sessionEvent, session);
    reportEvent(energyEvent, {{"energy_count", getShareParamRawValue(ENERGY_COUNT)}});
}

void MetricEventsManager::formAutoPlayMetrics(BValue::Map& params, const std::string& setting, bool enabled) {
    params["set_auto"] = "auto";
    params["screen"] = "|";
    params["section"] = setting + (enabled ? "|enabled" : "|disabled");
}
