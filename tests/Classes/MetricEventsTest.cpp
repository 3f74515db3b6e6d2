#include "Classes/Metrics/MetricEventsManager.h"
#include "tests/server-sdk/TestDevice.h"

#include <gmock/gmock.h>

#include <fstream>
#include <thread>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* config = R"({
    "share_params_form_rules": {"EPISODE_ID": {"filter_name": "CHAPTERS"}, "SESSION_NUM": {}},
    "event_form_rules": [
        {"metric_type": "HO_SCENE_START", "form_args_rules": {"type": "ho", "class": "none", "value": 5}},
        {"metric_type": "HO_SCENE_START", "form_args_rules": {
            "class": {"metric_param": "scene", "filter_name": "NUMBERS"}, "object": {"share_param": "EPISODE_ID"}, "value": {"metric_param": "n"}}},
        {"metric_type_v2": "HO_SCENE_START", "form_args_rules": {"never": 1}},
        {"metric_type_v2": "CS_START", "form_args_rules": {"kind": 5, "scene": {"metric_param": "scene"}, "session": {"share_param": "SESSION_NUM"}}},
        {"metric_type": "CS_END", "form_args_rules": {"object": {"share_param": "GAME_PART"}}},
        {"metric_type": "NO_SUCH_EVENT", "metric_type_v2": "CS_SKIP"},
        7
    ],
    "param_value_transform_filters": [{"name": "NUMBERS", "transforms": {"ATTIC": 3}}, {"name": "HIDDEN"}],
    "param_value_replace_filters": [
        {"name": "CHAPTERS", "transforms": {"CH": "episode_"}}, {"name": "HIDDEN", "transforms": {"a": "b"}},
        {"name": "IN_ORDER", "transforms": {"a": "b", "b": "c", "d": 4}}, {"name": "ENDLESS", "transforms": {"": "x", "a": "aa"}},
        {"name": "SHRINKING", "transforms": {"ab": "b"}}
    ]
})";

struct Metrics : MetricEventsManager {
    Metrics() {
        const Phone phone;
        std::ofstream(phone.folder + "metrics.json") << config;
        loadConfig(phone.folder + "metrics.json");
    }

    BValue getShareParamRawValue(eShareParam param) const override { return param == SESSION_NUM ? BValue(9) : BValue("CH2"); }
    void sendMetricEvent(const std::string& type, const std::string& className, const std::string& object, const std::string&, const std::string&,
                         int value) override {
        sent.push_back(type + ' ' + className + ' ' + object + ' ' + std::to_string(value));
    }
    void sendMetricEventNew(const BValue::Map& values) override {
        std::string& line = sent.emplace_back();
        for (const auto& [name, value] : values) line += name + '=' + (value.checkType(BValue::INT) ? "#" : "") + value.getString() + ';';
    }

    std::vector<std::string> sent;
};

} // namespace

TEST(MetricEvents, areFormedByTheirRules) {
    const struct {
        eMetricType type;
        BValue::Map params;
        std::vector<std::string> sent;
    } cases[] = {
        {eMetricType::HO_SCENE_START, {{"scene", "DINNING_HALL"}, {"n", "12 keys"}}, {"ho DINNING-HALL episode-2 12"}},
        {eMetricType::HO_SCENE_START, {}, {"ho none episode-2 5"}},
        {eMetricType::HO_SCENE_START, {{"scene", "ATTIC"}}, {}}, // a number in a text field
        {eMetricType::CS_START, {{"scene", "DINNING_HALL"}}, {"kind=#5;scene=DINNING_HALL;session=#9;"}},
        {eMetricType::CS_END, {}, {}}, // a share parameter that isn't listed
        {eMetricType::CS_SKIP, {}, {}},
    };
    for (const auto& c : cases) {
        Metrics metrics;
        metrics.releaseFirstSessionMetrics();
        metrics.reportEvent(c.type, c.params);
        EXPECT_EQ(metrics.sent, c.sent);
    }
}

TEST(MetricEvents, filtersEnd) {
    const struct { const char *filter, *text, *result; } cases[] = {
        {"IN_ORDER", "abd", "ccd"}, {"HIDDEN", "a", "a"}, {"ENDLESS", "aba", "aabaa"}, {"SHRINKING", "aaab", "b"}, {"UNKNOWN", "a", "a"},
    };
    const Metrics metrics;
    for (const auto& c : cases) EXPECT_EQ(metrics.applyFilter(c.text, c.filter).getString(), c.result) << c.filter;
}

TEST(MetricEvents, waitForTheFirstSessionAndForTheMainThread) {
    engine::Stage stage;
    Metrics metrics;
    metrics.reportEvent(eMetricType::HO_SCENE_START, {{"n", 1}});
    metrics.reportEvent(eMetricType::HO_SCENE_START, {{"n", 2}});
    EXPECT_THAT(metrics.sent, IsEmpty());

    metrics.releaseFirstSessionMetrics();
    std::thread([&] { metrics.reportEvent(eMetricType::HO_SCENE_START, {{"n", 3}}); }).join();
    EXPECT_THAT(metrics.sent, ElementsAre("ho none episode-2 1", "ho none episode-2 2"));
    stage.scheduler().tick(0);
    EXPECT_EQ(metrics.sent.back(), "ho none episode-2 3");
}
