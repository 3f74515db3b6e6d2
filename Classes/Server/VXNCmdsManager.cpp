#include "Classes/Server/VXNCmdsManager.h"

#include "Classes/Server/ResetProgressCmd.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"
#include "server-sdk/Manager.h"
#include "server-sdk/requests/RequestBuilder.h"
#include "server-sdk/requests/RequestSender.h"

#include <algorithm>

namespace {

constexpr float refreshPeriod = 45;
constexpr const char* refreshTick = "CUSTROM_REFRESH_TICK";
constexpr const char* refreshCommand = "custom_refresh";

constexpr const char* commandNames[] = {
    "save_flag", "monitoring_variable_op", "request_player_settings", "firebase-remote-config", "update_monitoring_vars", "save_device_id",
    refreshCommand, "update_points", "rm_older_point", "reset_for_sj", "clear_obsolete_vars",
};

} // namespace

VXNCmdsManager::VXNCmdsManager() {
    engine::Stage::get().scheduler().schedule(
        this, refreshTick, [this](float seconds) { updateCustomRefreshTimer(seconds); }, {.interval = 0.1});
}

VXNCmdsManager::~VXNCmdsManager() {
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unschedule(this, refreshTick);
}

void VXNCmdsManager::init(VXN::Object* sdk) {
    sdk_ = sdk;
    for (const char* name : commandNames) commands_[name] = VXNCmd::create(sdk, name, this);
    commands_["reset"] = ResetProgressCmd::create(sdk, "reset", this);
}

VXNCmd* VXNCmdsManager::getCommand(const std::string& name) const {
    const auto found = commands_.find(name);
    return found == commands_.end() ? nullptr : found->second.get();
}

bool VXNCmdsManager::isSessionOpen() const {
    const VXN::Context::Session* session = sdk_ ? sdk_->GetSession() : nullptr;
    return session && session->GetState() == VXN::Context::Session::State::Connected && !session->IsSuspended() && !session->IsReopenPending();
}

void VXNCmdsManager::sendCommand(const std::string& name, const BValue& parameters, Answer onSuccess, Answer onFail) {
    sCachedCommand command = {name, parameters, std::move(onSuccess), std::move(onFail)};
    if (isSendingPossible()) return send(command, false);
    // One refresh takes everything along. Many would fill the batch, and the progress would travel in two, of which one can be lost.
    const bool adds = name != refreshCommand || command.onSuccess || command.onFail;
    if (adds || std::ranges::none_of(held_, [](const sCachedCommand& other) { return other.name == refreshCommand; })) held_.push_back(std::move(command));
}

void VXNCmdsManager::sendForcedCommand(const std::string& name, const BValue& parameters, Answer onSuccess, Answer onFail) {
    sendCommand(name, parameters, std::move(onSuccess), std::move(onFail));
    if (isSendingPossible()) sendRefresh();
}

void VXNCmdsManager::sendSingleForcedCommand(const std::string& name, const BValue& parameters, Answer onSuccess, Answer onFail) {
    sCachedCommand command = {name, parameters, std::move(onSuccess), std::move(onFail)};
    if (isSessionOpen()) return send(command, true);
    heldForced_.push_back(std::move(command));
}

void VXNCmdsManager::keepOnDevice(const std::function<void()>& sendAll) {
    VXN::Manager& manager = *sdk_->GetManager();
    VXN::Utils::RequestSender* sender = manager.GetSession()->GetRequestSender();
    if (!sender) return;
    auto batch = std::make_unique<VXN::Utils::RequestBuilder>(&manager, 0.f);
    keeping_ = true;
    manager.PrepareBatch(batch.get(), sendAll);
    keeping_ = false;
    if (batch->GetCommandsCount()) sender->Keep(std::move(batch));
}

void VXNCmdsManager::setupEnableSendCommnads(bool enabled) {
    if (sendEnabled_ == enabled) return;
    sendEnabled_ = enabled;
    refreshCountdown_ = 0;
    if (enabled) updateCustomRefreshTimer(0);
}

void VXNCmdsManager::updateCustomRefreshTimer(float seconds) {
    refreshCountdown_ -= seconds;
    if (!isSessionOpen()) return;
    sendHeld(heldForced_, true);
    if (!sendEnabled_ || (held_.empty() && refreshCountdown_ > 0)) return;
    sendHeld(held_, false);
    sendRefresh();
    refreshCountdown_ = refreshPeriod;
}

void VXNCmdsManager::sendHeld(Held& held, bool forced) {
    for (const sCachedCommand& command : std::exchange(held, {})) send(command, forced);
}

// A forced command takes everything along that has been sent unforced.
void VXNCmdsManager::sendRefresh() {
    if (listener_) listener_->onBeforeSendCommandToServer();
    send({refreshCommand, {}, {}, {}}, true);
}

void VXNCmdsManager::send(const sCachedCommand& command, bool forced) {
    if (VXNCmd* known = getCommand(command.name)) known->sendCommand(command.parameters, forced, command.onSuccess, command.onFail);
}

void VXNCmdsManager::deactivateActiveCommands() {
    for (const auto& [name, command] : commands_) command->deactivateActivePrototypes();
    held_.clear();
    heldForced_.clear();
}

void VXNCmdsManager::removeCmds() {
    commands_.clear();
}

void VXNCmdsManager::onCmdPrototypeLogicFail(VXNCmd& command, int id) {
    if (listener_) listener_->onCmdFail(command.getName(), command.getRequestData(id), command.getResponceData(id));
}

void VXNCmdsManager::onCommandExecuteFail(VXNCmd& command, const BValue& response, const VXN::Context::Error& error) {
    command.runOnMainThread([this, name = command.getName(), response] {
        if (listener_) listener_->onCmdFail(name, BValue::Null, response);
    });
}
