#include "Classes/Server/VXNCmdSender.h"

#include "Classes/Server/VXNCmdsManager.h"

void VXNCmdSender::sendCommand(const std::string& name, const BValue& parameters, Answer onSuccess, Answer onFail) {
    if (cmdsManager_) cmdsManager_->sendCommand(name, parameters, std::move(onSuccess), std::move(onFail));
}

void VXNCmdSender::sendForcedCommand(const std::string& name, const BValue& parameters, Answer onSuccess, Answer onFail) {
    if (cmdsManager_) cmdsManager_->sendForcedCommand(name, parameters, std::move(onSuccess), std::move(onFail));
}

void VXNCmdSender::sendSingleForcedCommand(const std::string& name, const BValue& parameters, Answer onSuccess, Answer onFail) {
    if (cmdsManager_) cmdsManager_->sendSingleForcedCommand(name, parameters, std::move(onSuccess), std::move(onFail));
}
