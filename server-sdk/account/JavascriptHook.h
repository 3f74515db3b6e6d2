#pragma once

#include "server-sdk/Json.h"

#include <memory>
#include <string>

namespace VXN::Plugins::SablewrightId {

// The way back to a page that has called.
class JavascriptHookCallback {
public:
    virtual ~JavascriptHookCallback() = default;

    virtual void JavascriptReply(const std::string& callbackId, const Json& data) = 0;
    virtual void JavascriptReplyError(const std::string& callbackId, const Json& error) = 0;
    virtual void JavascriptFinish(const std::string& callbackId) = 0;
};

// One call of a page, which gets exactly one answer: the first reply, else a finish when this goes.
// A call without an id expects none.
class JavascriptHookInvocation {
public:
    JavascriptHookInvocation(std::string arguments, JavascriptHookCallback& page, std::string callbackId)
        : arguments_(std::move(arguments)), page_(page), callbackId_(std::move(callbackId)) {}
    JavascriptHookInvocation(const JavascriptHookInvocation&) = delete;
    JavascriptHookInvocation& operator=(const JavascriptHookInvocation&) = delete;
    ~JavascriptHookInvocation();

    // Null where the page sent no JSON.
    Json GetArgs() const;
    void Reply(const Json& data);
    void ReplyError(const Json& error);

private:
    std::string arguments_;
    JavascriptHookCallback& page_;
    std::string callbackId_;
};

// Something that the account's pages can ask of the game, by name. Called on the main thread.
class JavascriptHook {
public:
    virtual ~JavascriptHook() = default;

    virtual void Call(std::unique_ptr<JavascriptHookInvocation> call) = 0;
};

} // namespace VXN::Plugins::SablewrightId
