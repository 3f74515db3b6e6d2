#pragma once

#include "Classes/Metrics/MetricType.h"
#include "corvel/value/BValue.h"
#include "engine/scene/Postbox.h"

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Tells the server what the player does. The game only names an event and its parameters; what the server gets
// of them is up to the rules of the configuration, and an event without a rule is dropped.
class MetricEventsManager {
public:
    // Facts about the game that a rule can take without being told.
    enum eShareParam { SP_NONE, PLATFORM, ENERGY_COUNT, EPISODE_ID, LOCATION_ID, SESSION_NUM, GAME_PART };

    struct sArgFormRuleFromMetricParam {
        std::string metricParam, filterName;
    };
    struct sShareParamFormRule {
        std::string filterName;
    };
    // By the name of the field; a classic event has "type", "class", "object", "modifier", "action" and "value".
    // A parameter that was reported goes over a share parameter, and that over a constant.
    struct sEventFormRule {
        BValue::Map constants;
        std::map<std::string, sArgFormRuleFromMetricParam> fromParams;
        std::map<std::string, eShareParam> fromShareParams;
    };
    using sEventFormRuleNew = sEventFormRule;

    // The game's one; tests make their own.
    static MetricEventsManager& getInstance();
    virtual ~MetricEventsManager() = default;

    // Adds to what was loaded before.
    void loadConfig(const std::string& path);

    // From any thread. What is reported before the first session starts waits for it.
    void reportEvent(eMetricType type, const BValue::Map& params = {});
    // A text or a whole number; the text itself where the filter has nothing to say.
    BValue applyFilter(const std::string& value, const std::string& filterName) const;

    void formStartSessionMetrics();
    void formEndSessionMetrics();
    void releaseFirstSessionMetrics();

    // The parameters of SETTINGS_CHANGE for "Auto-Play-Comics" or "Auto-Play-Dialogues".
    static void formAutoPlayMetrics(BValue::Map& params, const std::string& setting, bool enabled);
    static eMetricType getMetricTypeFromString(std::string_view name);
    static eShareParam getShareParamFromString(std::string_view name);

protected:
    virtual BValue getShareParamRawValue(eShareParam param) const;
    virtual void sendMetricEvent(const std::string& type, const std::string& className, const std::string& object,
                                 const std::string& modifier, const std::string& action, int value);
    virtual void sendMetricEventNew(const BValue::Map& values);

private:
    using Filters = std::map<std::string, BValue::Map>;

    void formEvent(const sEventFormRule& rule, const BValue::Map& params);
    void formEventNewStyle(const sEventFormRuleNew& rule, const BValue::Map& params);
    void fillFields(BValue::Map& fields, const sEventFormRule& rule, const BValue::Map& params) const;
    BValue getShareParamValue(eShareParam param) const;
    BValue filtered(const BValue& value, const std::string& filterName) const;
    void reportSessionEdge(eMetricType sessionEvent, eMetricType energyEvent);

    std::map<eShareParam, sShareParamFormRule> shareParamRules_;
    std::map<eMetricType, sEventFormRule> rules_;
    std::map<eMetricType, sEventFormRuleNew> rulesV2_;
    Filters transformFilters_, replaceFilters_;
    std::vector<std::pair<eMetricType, BValue::Map>> pending_;
    bool ready_ = false;
    engine::Postbox postbox_;
};

namespace metrics {
inline void report(eMetricType event, const BValue::Map& params = {}) { MetricEventsManager::getInstance().reportEvent(event, params); }
}
