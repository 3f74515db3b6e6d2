#include "server-sdk/account/WebLogin.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/ImpersonationResponse.h"
#include "server-sdk/commands/RequestImpersonation.h"
#include "server-sdk/network/WebSocket.h"
#include "server-sdk/requests/ResponseData.h"
#include "server-sdk/subscriptions/ImpersonationRequest.h"
#include "server-sdk/subscriptions/ImpersonationStatus.h"

#include <algorithm>
#include <chrono>

namespace VXN::Utils {

using Context::Session;

WebLogin::WebLogin(Object* parent) : Object(parent) {
    auto& command = *GetManager()->FindCommand<Commands::RequestImpersonation>();
    registrations_ = {
        command.GetOnSuccessDispatcher().RegisterSafe([this](ResponseData* response) {
            Answer(response->GetUserData(), TextOf(response->GetCCRData(), "requestId"));
        }),
        command.GetOnFailDispatcher().RegisterSafe([this](ResponseData* response, Context::Error*) {
            if (!response->WillRetry()) Answer(response->GetUserData(), "");
        }),
        GetSession()->GetWebSocket()->GetOnCloseDispatcher().RegisterSafe([this] {
            subscribing_ = {};
            statusSubscribed_ = false;
            SetListening(false);
        }),
        GetManager()->GetTasksDispatcher().RegisterSafe([this](Object*) { Update(); }),
        GetSession()->GetOnPlayerIdentifierStateChangeDispatcher().RegisterSafe(
            [this](Session::PlayerIdentifierState state, const std::string&) { OnPlayerIdentifierStateChange(state); }),
    };
}

WebLogin::~WebLogin() = default;

std::future<std::string> WebLogin::RequestImpersonation(const std::string& player) {
    Question question{player, {}};
    std::future<std::string> requestId = question.requestId.get_future();
    if (!statusWatch_) {
        question.requestId.set_value("");
        return requestId;
    }
    auto& waiting = responseChannel_.empty() ? queued_ : asked_;
    waiting.push_back(std::move(question));
    if (!responseChannel_.empty()) SendQuestion(waiting.back());
    return requestId;
}

void WebLogin::SendQuestion(Question& question) {
    if (!GetManager()->TakesCommands()) return Answer(&question, "");
    GetManager()->FindCommand<Commands::RequestImpersonation>()->SendWith(question.player, responseChannel_, &question,
                                                                          true);
}

void WebLogin::Answer(void* question, const std::string& requestId) {
    const auto asked =
        std::find_if(asked_.begin(), asked_.end(), [question](const Question& one) { return &one == question; });
    if (asked == asked_.end()) return;
    asked->requestId.set_value(requestId);
    asked_.erase(asked);
}

void WebLogin::ImpersonationResponse(const std::string& requestId, const std::string& code, bool allowed) {
    GetManager()->FindCommand<Commands::ImpersonationResponse>()->SendWith(requestId, code, allowed, nullptr, true);
}

void WebLogin::WatchStatusChanges() {
    if (statusWatch_) return;
    statusWatch_ = GetManager()->FindSubscription<Subscriptions::ImpersonationStatus>()->Create();
    statusWatch_->GetImpersonationStatusDispatcher().Register(
        [this](const Status& status) { ImpersonationStatusEvent(status); });
}

void WebLogin::UnwatchStatusChanges() {
    for (Question& question : queued_) question.requestId.set_value("");
    queued_.clear();
    responseChannel_.clear();
    statusSubscribed_ = false;
    statusWatch_.reset();
}

void WebLogin::ImpersonationStatusEvent(const Status& status) {
    if (status.GetType() == Status::Type::Init) {
        responseChannel_ = status.GetInitEvent().id;
        for (std::list<Question> questions = std::exchange(queued_, {}); !questions.empty();) {
            asked_.splice(asked_.end(), questions, questions.begin());
            SendQuestion(asked_.back());
        }
    }
    onStatus_.Invoke(status);
}

void WebLogin::WatchRequests() {
    if (requestWatch_) return;
    requestWatch_ = GetManager()->FindSubscription<Subscriptions::ImpersonationRequest>()->Create();
    requestWatch_->GetImpersonationRequestDispatcher().Register(
        [this](const Request& request) { onRequest_.Invoke(request); });
}

void WebLogin::UnwatchRequests() {
    subscribing_ = {};
    listening_ = false;
    requestWatch_.reset();
}

// Subscribes whenever the channel is there anew.
void WebLogin::Update() {
    // An answer that belongs to an earlier session may never come.
    if (GetSession()->GetState() != Session::State::Connected) {
        subscribing_ = {};
        statusSubscribed_ = false;
    }
    if (subscribing_.valid() && subscribing_.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        SetListening(subscribing_.get());
    if (!GetSession()->GetWebSocket()->IsReady() || GetSession()->GetState() != Session::State::Connected) return;
    if (requestWatch_ && !listening_ && !subscribing_.valid()) subscribing_ = requestWatch_->Start();
    if (statusWatch_ && !std::exchange(statusSubscribed_, true)) statusWatch_->Start();
}

void WebLogin::SetListening(bool listening) {
    if (std::exchange(listening_, listening) != listening) onListening_.Invoke(listening);
}

void WebLogin::OnPlayerIdentifierStateChange(Session::PlayerIdentifierState state) {
    if (state != Session::PlayerIdentifierState::OtherPlayer) return;
    if (requestWatch_) {
        UnwatchRequests();
        WatchRequests();
    }
    if (statusWatch_) {
        UnwatchStatusChanges();
        WatchStatusChanges();
    }
}

} // namespace VXN::Utils
