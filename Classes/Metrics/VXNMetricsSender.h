#pragma once

#include "corvel/value/BValue.h"

#include <map>
#include <string>
#include <vector>

namespace VXN {
class Object;
}

// Keeps metric events until a batch is about to leave for the server.
class VXNMetricsSender {
public:
    virtual ~VXNMetricsSender() = default;

    void init(VXN::Object* sdk) { sdk_ = sdk; }
    // Until then events are dropped.
    void setEnableReceiveMetrics(bool enabled) { receiving_ = enabled; }

    void addMetric(const std::string& type, const std::string& className, const std::string& object, const std::string& modifier,
                   const std::string& action, int value);
    // Only texts and whole numbers reach the server.
    void addMetricV2(const std::map<std::string, BValue>& values);
    void sendCachedMetrics();
    void clearCachedMEtrics();

private:
    struct sCachedMetric {
        std::string type, className, object, modifier, action;
        int value = 0;
    };

    std::vector<sCachedMetric> metrics_;
    std::vector<std::map<std::string, BValue>> metricsV2_;
    bool receiving_ = false;
    VXN::Object* sdk_ = nullptr;
};
