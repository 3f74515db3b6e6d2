#include "Classes/Metrics/ExternalProvidersReportingController.h"

#include "engine/host/JavaMachine.h"

void ExternalProvidersReportingController::sendEvent(eExternalProviderType, const std::string& id, const std::string& name, const std::string& value) {
    engine::java::call("com/vuzovederorered/FirebaseController", "sendEvent", "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;)V", id, name, value);
}
