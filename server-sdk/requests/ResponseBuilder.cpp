#include "server-sdk/requests/ResponseBuilder.h"

#include "server-sdk/Manager.h"
#include "server-sdk/ManagerListener.h"
#include "server-sdk/commands/BaseCommand.h"
#include "server-sdk/context/Blob.h"
#include "server-sdk/context/SessionConnection.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/modules/BaseModule.h"
#include "server-sdk/requests/RequestData.h"
#include "server-sdk/requests/RequestSender.h"
#include "server-sdk/requests/ResponseData.h"

#include <algorithm>

namespace VXN::Utils {

namespace {

// The server counts its kinds in another order.
Context::Server::Type ServerTypeOf(std::uint64_t kind) {
    using Type = Context::Server::Type;
    constexpr Type types[] = {Type::Localhost, Type::Development, Type::Staging, Type::Production};
    return types[std::min<std::uint64_t>(kind, 3)];
}

} // namespace

ResponseBuilder::ResponseBuilder(RequestSender* sender) : Object(sender), sender_(sender) {}
ResponseBuilder::~ResponseBuilder() = default;

ResponseBuilder* ResponseBuilder::Build(RequestData& request, const Json& answer) {
    response_ = std::make_unique<ResponseData>(this, TextOf(answer, "status") == "ok", MemberOf(answer, "data"), request);
    blobs_ = request.GetBlobs();
    return this;
}

ResponseBuilder* ResponseBuilder::Build(RequestData& request, Context::Error::Code code, const std::string& message) {
    Json error = {{"code", static_cast<int>(code)}, {"domain", RequestSender::Domains::Internal}};
    if (!message.empty()) error["msg"] = message;
    return Build(request, {{"status", "fail"}, {"data", {{"error", std::move(error)}}}});
}

void ResponseBuilder::Execute() {
    const Json& data = response_->GetData();
    LogInfo("ResponseBuilder::Execute('%s')", ToLogText(data).c_str());
    if (active_) ParseRoot(data);
    ParseUpdatedBlobs(MemberOf(data, "ub"));
    ParseCCRData(data);
    if (!active_ || !response_->IsSuccess()) return;
    for (const auto& module : GetManager()->GetModules()) module->OnResponse(response_.get());
}

void ResponseBuilder::ParseRoot(const Json& data) {
    UtilsHelper& helper = *GetUtils()->GetHelper();
    Context::SessionConnection& connection = *GetSession()->GetSessionConnection();
    const auto number = [&](const char* key) { return NumberOf<std::uint64_t>(data, key); };
    const auto has = [&](const char* key) { return MemberOf(data, key).is_number(); };

    if (number("stamp")) {
        // The answer may have waited here: the server's time has gone on since the request was sent.
        const std::uint64_t now = helper.GetCurrentTimeStampInMillis(false);
        const std::uint64_t sent = std::min(response_->GetRequestTime(), now);
        helper.UpdateServerTime(number("stamp") + (now - sent));
    }
    if (has("ustamp")) helper.UpdateLastServerUpdateTime(number("ustamp"));
    if (has("refresh")) connection.SetRefreshPeriod(number("refresh"));
    if (has("delay")) connection.SetDelay(number("delay"));

    static std::string lastLogRequest;
    if (const std::string request = TextOf(data, "rl"); !request.empty() && request != lastLogRequest) {
        lastLogRequest = request;
        RunOnMainThread([](Object* manager) { manager->GetManagerListener()->OnLogsRequest(); });
    }

    if (has("server"))
        GetSession()->SetServerType(ServerTypeOf(number("server")));
    else if (response_->IsSuccess())
        GetSession()->SetServerType(Context::Server::Type::Production);
}

void ResponseBuilder::ParseUpdatedBlobs(const Json& names) {
    for (Context::Blob* blob : std::exchange(blobs_, {})) {
        const bool accepted = names.is_array() && std::find(names.begin(), names.end(), blob->GetName()) != names.end();
        auto& listeners = accepted ? blob->GetOnSuccessDispatcher() : blob->GetOnFailDispatcher();
        listeners.Invoke(blob, false);
    }
}

std::unique_ptr<Context::Error> ResponseBuilder::FindError(const Json& data) {
    if (const Json& error = MemberOf(data, "error"); !error.is_null())
        return std::make_unique<Context::Error>(this, error);
    for (size_t i = 0; i < response_->GetCommands().size(); ++i) {
        response_->SetCCRDataIndex(static_cast<std::uint32_t>(i));
        if (const Json& error = MemberOf(response_->GetCCRData(), "error"); !error.is_null())
            return std::make_unique<Context::Error>(this, error);
    }
    return nullptr;
}

// One failed command fails the whole batch.
void ResponseBuilder::ParseCCRData(const Json& data) {
    const std::unique_ptr<Context::Error> error = FindError(data);
    if (error && GetManager()->IsPaused() && error->CanBeIgnoredInBackground()) {
        error->SetIgnorableInBackground(true);
        LogInfo("ResponseBuilder::ParseCCRData error '%s' is marked ignorable in background", error->GetMsg().c_str());
    }

    const auto tell = [&](ResponseListener& listener) {
        if (error)
            listener.GetOnFailDispatcher().Invoke(response_.get(), error.get());
        else
            listener.GetOnSuccessDispatcher().Invoke(response_.get());
    };
    tell(*sender_);
    if (error) sender_->GetOnErrorDispatcher(error->GetCode(), error->GetDomain()).Invoke(response_.get(), error.get());
    response_->HandleUserData(!error, *GetManager());

    const std::vector<Commands::BaseCommand*> commands = response_->GetCommands();
    for (size_t i = 0; i < commands.size(); ++i) {
        response_->SetCCRDataIndex(static_cast<std::uint32_t>(i));
        tell(*commands[i]);
    }
    if (error)
        LogError("ResponseBuilder::ParseCCRData('%s', '%d')", error->GetMsg().c_str(),
                 static_cast<int>(error->GetCode()));
}

} // namespace VXN::Utils
