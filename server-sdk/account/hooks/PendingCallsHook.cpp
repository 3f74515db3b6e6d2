#include "server-sdk/account/hooks/PendingCallsHook.h"

#include "server-sdk/commands/BaseCommand.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/requests/ResponseData.h"

namespace VXN::Plugins::SablewrightId {

using Utils::ResponseData;

void* PendingCallsHook::Keep(CallPtr call) {
    void* address = call.get();
    pending_[address] = std::move(call);
    return address;
}

void PendingCallsHook::Send(CallPtr call, const std::function<bool(void*)>& send) {
    void* address = Keep(std::move(call));
    if (send(address)) return;
    if (CallPtr unsent = Take(address)) Refuse(std::move(unsent), NotSent);
}

PendingCallsHook::CallPtr PendingCallsHook::Take(void* address) {
    auto found = pending_.extract(address);
    return found ? std::move(found.mapped()) : nullptr;
}

void PendingCallsHook::ReplyToAll(const Json& data) {
    for (const auto& [address, call] : std::exchange(pending_, {})) call->Reply(data);
}

void PendingCallsHook::ReplyFailure(const ResponseData* response, const Context::Error& error) {
    const CallPtr call = response ? Take(response->GetUserData()) : nullptr;
    if (!call) return;
    call->ReplyError({{"code", static_cast<std::uint32_t>(error.GetCode())}, {"domain", error.GetDomain()}, {"msg", error.GetMsg()},
                      {"stack", error.GetStack()}});
}

void PendingCallsHook::AnswerFrom(VXN::Commands::BaseCommand& command) {
    registrations_.push_back(command.GetOnSuccessDispatcher().RegisterSafe([this](ResponseData* response) {
        if (const CallPtr call = Take(response->GetUserData())) call->Reply(response->GetCCRData());
    }));
    registrations_.push_back(command.GetOnFailDispatcher().RegisterSafe([this](ResponseData* response, Context::Error* error) {
        if (!response->WillRetry()) ReplyFailure(response, *error);
    }));
}

} // namespace VXN::Plugins::SablewrightId
