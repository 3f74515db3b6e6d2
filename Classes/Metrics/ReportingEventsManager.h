#pragma once

#include "Classes/Metrics/ExternalProvidersReportingController.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Reports a few milestones to the attribution service and the analytics service, each by the name it has there.
class ReportingEventsManager {
public:
    static ReportingEventsManager& getInstance();

    // Nothing is sent before.
    void init();
    void sendExternalProvidersEvent(eExternalProviderEventType event, const std::string& value = {},
                                    const std::vector<eExternalProviderType>& providers = {EPT_ADJUST, EPT_FIREBASE});

    static eExternalProviderEventType getExternalProviderEventTypeById(std::string_view id);
    static std::string getStringIdByExternalProviderEventType(eExternalProviderEventType event);

private:
    using Names = std::map<eExternalProviderEventType, std::string>;

    void parseExternalProvidersEventSettings();
    void sendEventToAdjust(eExternalProviderEventType event, const std::string& value);
    void sendEventToFireBase(eExternalProviderEventType event, const std::string& value);

    std::unique_ptr<ExternalProvidersReportingController> controller_;
    Names adjustTokens_, firebaseNames_;
};
