#include "server-sdk/account/JavascriptHook.h"

#include <utility>

namespace VXN::Plugins::SablewrightId {

JavascriptHookInvocation::~JavascriptHookInvocation() {
    if (!callbackId_.empty()) page_.JavascriptFinish(callbackId_);
}

Json JavascriptHookInvocation::GetArgs() const {
    Json arguments = FromText(arguments_);
    return arguments.is_discarded() ? Json() : arguments;
}

void JavascriptHookInvocation::Reply(const Json& data) {
    if (!callbackId_.empty()) page_.JavascriptReply(std::exchange(callbackId_, {}), data);
}

void JavascriptHookInvocation::ReplyError(const Json& error) {
    if (!callbackId_.empty()) page_.JavascriptReplyError(std::exchange(callbackId_, {}), error);
}

} // namespace VXN::Plugins::SablewrightId
