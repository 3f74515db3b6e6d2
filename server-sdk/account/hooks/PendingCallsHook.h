#pragma once

#include "server-sdk/account/JavascriptHook.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

namespace VXN::Commands {
class BaseCommand;
}
namespace VXN::Context {
class Error;
}
namespace VXN::Utils {
class ResponseData;
}

namespace VXN::Plugins::SablewrightId {

// A hook whose calls wait for the server. A call's address goes with its command as user data, and comes back with the answer.
class PendingCallsHook : public JavascriptHook {
protected:
    using CallPtr = std::unique_ptr<JavascriptHookInvocation>;

    static constexpr const char* NotSent = "Could not send request";
    static void Refuse(CallPtr call, const char* reason) { call->ReplyError({{"msg", reason}}); }
    static void RefuseArguments(CallPtr call) { Refuse(std::move(call), "Invalid arguments"); }

    // Tells the target from which page the player asks, where the call says so. False where it says so wrongly.
    template <class Target> static bool PassScreenInfo(const Json& arguments, Target& target) {
        if (!arguments.contains("eventData")) return true;
        const Json &id = MemberOf(arguments["eventData"], "screenId"), &type = MemberOf(arguments["eventData"], "screenType");
        if (!id.is_string() || !type.is_string()) return false;
        target.SetScreenInfo(id.get<std::string>(), type.get<std::string>());
        return true;
    }
    static bool IsCode(const Json& value) { return value.is_number_unsigned() && std::in_range<std::uint32_t>(value.get<std::uint64_t>()); }

    // Answers its address.
    void* Keep(CallPtr call);
    // Keeps the call if the sending succeeds, and else tells the page.
    void Send(CallPtr call, const std::function<bool(void* userData)>& send);
    // Null where no such call is pending.
    CallPtr Take(void* address);

    void ReplyToAll(const Json& data);
    void FinishAll() { pending_.clear(); }
    void ReplyFailure(const Utils::ResponseData* response, const Context::Error& error);
    // Hands the command's results and errors to the calls that sent it.
    void AnswerFrom(VXN::Commands::BaseCommand& command);

    std::vector<std::shared_ptr<void>> registrations_;

private:
    std::map<void*, CallPtr> pending_;
};

} // namespace VXN::Plugins::SablewrightId
