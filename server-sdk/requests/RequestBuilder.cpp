#include "server-sdk/requests/RequestBuilder.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/BaseCommand.h"
#include "server-sdk/context/Blob.h"
#include "server-sdk/context/DLC.h"
#include "server-sdk/context/SessionData.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/modules/BaseModule.h"
#include "server-sdk/requests/RequestSender.h"

#include <algorithm>

namespace VXN::Utils {

namespace {

std::string JoinedNames(const std::vector<Commands::BaseCommand*>& commands) {
    std::string names;
    for (const auto* command : commands) names += (names.empty() ? "" : ":") + command->GetName();
    return names;
}

Json DescribeSession(Context::SessionData& session) {
    Json description = {{"sid", session.GetSessionIdentifier()}};
    if (const std::uint64_t time = session.GetPlayTime(true)) {
        description["t"] = static_cast<double>(time);
        description["p"] = session.GetPauses();
    }
    return description;
}

} // namespace

RequestBuilder::RequestBuilder(const Object* parent, float delay)
    : Object(parent), data_(std::make_unique<RequestData>(GetConsole())), delay_(delay), remainingDelay_(delay) {}

void RequestBuilder::OnUpdate(float seconds) {
    if (remainingDelay_ > 0) remainingDelay_ -= seconds;
}

void RequestBuilder::Add(Commands::BaseCommand* command, const Json* data, void* userData) {
    data_->AddCommand(command, data, userData);
}

RequestData* RequestBuilder::Build(RequestSender* sender) {
    const Context::Settings& settings = *GetSettings();
    Json data = Json::object();

    if (!blobBuffers_.empty()) {
        std::vector<Context::Blob*> blobs;
        for (const auto& [blob, buffer] : blobBuffers_) {
            data["blobs"][blob->GetName()] = buffer;
            blobs.push_back(blob);
        }
        data_->SetBlobs(std::move(blobs));
    }

    data["gv"] = settings.GetGameVersion();
    Context::SessionData* session = GetSession()->GetSessionData();
    if (session && !session->GetSessionIdentifier().empty()) data["sess"] = DescribeSession(*session);
    if (GetDLC() && !GetDLC()->GetContentIdentifier().empty()) data["cid"] = GetDLC()->GetContentIdentifier();
    if (settings.IsSandbox()) data["sandbox"] = true;
    if (!playerIdentifier_.empty()) data["pid"] = playerIdentifier_;
    if (!sender->GetExternalDisabledModules().empty()) data["dm"] = sender->GetExternalDisabledModules();

    const Json& commandData = data_->GetCCData();
    if (std::any_of(commandData.begin(), commandData.end(), [](const Json& one) { return !one.empty(); }))
        data["ccd"] = commandData;
    if (session && session->GetIndex()) data["ri"] = session->GetIndex();
    for (const auto& module : GetManager()->GetModules()) module->OnBuildRequest(data);
    if (force_) data["force"] = true;

    Json& body = data_->GetData();
    body["v"] = settings.GetServerVersion();
    body["cmd"] = JoinedNames(data_->GetCommands());
    body["data"] = std::move(data);
    return data_.get();
}

void RequestBuilder::Repeat(Context::Error::Code code) {
    willRepeat_ = true;
    lastErrorCode_ = code;
}

void RequestBuilder::AddBlobUpdate(Context::Blob* blob, StateSaver::SaveType save) {
    blobBuffers_[blob] = blob->GetBuffer().empty() ? "null" : blob->GetBuffer();
    SaveState(save, "AddBlobUpdate");
}

void RequestBuilder::RemoveBlobUpdate(Context::Blob* blob, StateSaver::SaveType save) {
    blobBuffers_.erase(blob);
    SaveState(save, "RemoveBlobUpdate");
}

void RequestBuilder::SaveState(StateSaver::SaveType save, const char* operation) {
    RequestSender* sender = GetSession()->GetRequestSender();
    if (sender && GetSession()->GetState() != Context::Session::State::Idle)
        sender->GetStateSaver()->Save(save);
    else
        LogInfo("Utils::RequestBuilder::%s('<yellow>skipped to save state</>')", operation);
}

void RequestBuilder::Clear() {
    blobBuffers_.clear();
    data_ = std::make_unique<RequestData>(GetConsole());
}

} // namespace VXN::Utils
