#pragma once

#include "Classes/Metrics/ExternalProviderTypes.h"

#include <string>

// Hands a milestone to the analytics service, which lives in Java.
class ExternalProvidersReportingController {
public:
    virtual ~ExternalProvidersReportingController() = default;

    void sendEvent(eExternalProviderType provider, const std::string& id, const std::string& name, const std::string& value);
};
