#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Session.h"
#include "server-sdk/subscriptions/ImpersonationRequestInstance.h"
#include "server-sdk/subscriptions/ImpersonationStatusInstance.h"

#include <future>
#include <list>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Utils {

class ResponseData;

// Acting as a player on another device. One side watches status changes and asks; the player's own device
// watches requests, and allows them or not. Both sides need the websocket.
class WebLogin : public Object {
public:
    using Request = Subscriptions::ImpersonationRequestInstance::Data;
    using Status = Subscriptions::ImpersonationStatusInstance::BaseEvent;

    explicit WebLogin(Object* parent);
    ~WebLogin() override;

    void WatchStatusChanges();
    void UnwatchStatusChanges();
    // Gives the request's id, or an empty text if it failed.
    std::future<std::string> RequestImpersonation(const std::string& player);

    void WatchRequests();
    void UnwatchRequests();
    void ImpersonationResponse(const std::string& requestId, const std::string& code, bool allowed);

    Dispatcher<const Request&>& GetImpersonationRequestDispatcher() { return onRequest_; }
    Dispatcher<const Status&>& GetImpersonationStatusDispatcher() { return onStatus_; }
    // Whether requests reach this device at the moment.
    Dispatcher<bool>& GetImpersonationRequestListenerStatusDispatcher() { return onListening_; }

private:
    struct Question {
        std::string player;
        std::promise<std::string> requestId;
    };

    void Update();
    void SetListening(bool listening);
    void ImpersonationStatusEvent(const Status& status);
    void SendQuestion(Question& question);
    void Answer(void* question, const std::string& requestId);
    void OnPlayerIdentifierStateChange(Context::Session::PlayerIdentifierState state);

    Dispatcher<const Request&> onRequest_;
    Dispatcher<const Status&> onStatus_;
    Dispatcher<bool> onListening_;
    std::shared_ptr<Subscriptions::ImpersonationRequestInstance> requestWatch_;
    std::shared_ptr<Subscriptions::ImpersonationStatusInstance> statusWatch_;
    std::string responseChannel_; // empty until the server has named it
    std::list<Question> queued_;  // until then
    std::list<Question> asked_;
    std::future<bool> subscribing_; // the request watch's
    bool listening_ = false;
    bool statusSubscribed_ = false;
    std::vector<std::shared_ptr<void>> registrations_;
};

} // namespace VXN::Utils
