#include "Classes/Metrics/MetricEventsManager.h"

#include "Classes/Data/JsonFields.h"

#include <rapidjson/document.h>

namespace {

using ConfigJson = rapidjson::Value;

constexpr std::pair<std::string_view, eMetricType> metricTypeNames[] = {
#define METRIC_TYPE(number, name) {#name, eMetricType::name},
#include "Classes/Metrics/MetricTypes.inl"
#undef METRIC_TYPE
};

constexpr std::pair<std::string_view, MetricEventsManager::eShareParam> shareParamNames[] = {
    {"PLATFORM", MetricEventsManager::PLATFORM},       {"ENERGY_COUNT", MetricEventsManager::ENERGY_COUNT},
    {"EPISODE_ID", MetricEventsManager::EPISODE_ID},   {"LOCATION_ID", MetricEventsManager::LOCATION_ID},
    {"SESSION_NUM", MetricEventsManager::SESSION_NUM}, {"GAME_PART", MetricEventsManager::GAME_PART},
};

const JsonFields<MetricEventsManager::sArgFormRuleFromMetricParam> paramSourceFields = {
    {"metric_param", &MetricEventsManager::sArgFormRuleFromMetricParam::metricParam},
    {"filter_name", &MetricEventsManager::sArgFormRuleFromMetricParam::filterName},
};

void readFormRule(const ConfigJson& element, bool classic, MetricEventsManager::sEventFormRule& rule) {
    const ConfigJson* fields = memberOf(element, "form_args_rules");
    if (!fields || !fields->IsObject()) return;
    for (const auto& field : fields->GetObject()) {
        const std::string name = nameOf(field);
        if (field.value.IsString()) {
            rule.constants[name] = BJsonHelper::getText(field.value);
        } else if (field.value.IsNumber()) {
            int number = 0;
            readWholeNumber(field.value, number);
            rule.constants[name] = classic ? BValue(std::to_string(number)) : BValue(number);
        } else if (const char* share = textOf(field.value, "share_param")) {
            rule.fromShareParams[name] = MetricEventsManager::getShareParamFromString(share);
        } else if (field.value.IsObject() && !field.value.ObjectEmpty()) {
            readJson(field.value, rule.fromParams[name], paramSourceFields);
        }
    }
}

void readFilters(const ConfigJson& list, std::map<std::string, BValue::Map>& filters) {
    for (const ConfigJson& element : list.GetArray()) {
        const char* name = textOf(element, "name");
        if (!name) continue;
        BValue::Map& filter = filters[name];
        const ConfigJson* entries = memberOf(element, "transforms");
        if (!entries || !entries->IsObject()) continue;
        for (const auto& entry : entries->GetObject()) {
            if (entry.value.IsString()) filter[nameOf(entry)] = BJsonHelper::getText(entry.value);
            else if (entry.value.IsInt()) filter[nameOf(entry)] = entry.value.GetInt();
        }
    }
}

} // namespace

eMetricType MetricEventsManager::getMetricTypeFromString(std::string_view name) {
    for (const auto& [known, type] : metricTypeNames)
        if (known == name) return type;
    return eMetricType::NONE;
}

MetricEventsManager::eShareParam MetricEventsManager::getShareParamFromString(std::string_view name) {
    for (const auto& [known, param] : shareParamNames)
        if (known == name) return param;
    return SP_NONE;
}

void MetricEventsManager::loadConfig(const std::string& path) {
    const rapidjson::Document config = readJsonFile(path);
    if (!config.IsObject()) return;

    const auto readShareParams = [this](const ConfigJson& shares) {
        for (const auto& share : shares.GetObject()) {
            if (!share.value.IsObject()) continue;
            sShareParamFormRule& rule = shareParamRules_[getShareParamFromString(nameOf(share))];
            if (const char* filter = textOf(share.value, "filter_name")) rule.filterName = filter;
        }
    };
    const auto readRules = [this](const ConfigJson& list) {
        for (const ConfigJson& element : list.GetArray()) {
            const char* classic = textOf(element, "metric_type");
            const char* name = classic ? classic : textOf(element, "metric_type_v2");
            const eMetricType type = name ? getMetricTypeFromString(name) : eMetricType::NONE;
            if (type != eMetricType::NONE) readFormRule(element, classic, (classic ? rules_ : rulesV2_)[type]);
        }
    };

    for (const auto& section : config.GetObject()) {
        const std::string name = nameOf(section);
        if (section.value.IsObject() && name == "share_params_form_rules") readShareParams(section.value);
        if (!section.value.IsArray()) continue;
        if (name == "event_form_rules") readRules(section.value);
        if (name == "param_value_transform_filters") readFilters(section.value, transformFilters_);
        if (name == "param_value_replace_filters") readFilters(section.value, replaceFilters_);
    }
}
