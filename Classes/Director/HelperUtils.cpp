#include "Classes/Director/HelperUtils.h"

#include "engine/host/JavaMachine.h"

bool HelperUtils::isApplicationInstalledOnDevice(const std::string&) {
    return engine::java::call<bool>(activityClass, "checkIfZUQAppInstalled", "()Z");
}
