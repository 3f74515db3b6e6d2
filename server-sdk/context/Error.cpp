#include "server-sdk/context/Error.h"

#include "server-sdk/context/Session.h"
#include "server-sdk/requests/RequestSender.h"

namespace VXN::Context {

namespace {

using Domains = Utils::RequestSender::Domains;

} // namespace

Error::Error(const Object* parent, const Json& serverError)
    : BaseData(parent, serverError), code_(static_cast<Code>(NumberOf<int>(serverError, "code"))),
      message_(TextOf(serverError, "msg")), stack_(TextOf(serverError, "stack")),
      domain_(TextOf(serverError, "domain")) {}

Error::Error(const Object* parent, std::string domain, Code code, std::string message, std::string stack)
    : BaseData(parent), code_(code), message_(std::move(message)), stack_(std::move(stack)),
      domain_(std::move(domain)) {}

Error::Error(const Error* other)
    : BaseData(other, other->GetRootData()), code_(other->code_), message_(other->message_), stack_(other->stack_),
      domain_(other->domain_), ignorableInBackground_(other->ignorableInBackground_) {}

bool Error::IsHandledInternally() const {
    const int code = static_cast<int>(code_);
    if (domain_ == Domains::Basic) {
        switch (code) {
        case 1000:
        case 1003:
        case 1012:
        case 1013:
        case 1029:
        case 1045: return true;
        default: return false;
        }
    }
    if (domain_ == Domains::Player) return code == 5006;
    if (domain_ == Domains::Internal) return false;
    return code == 0;
}

bool Error::IsRepeatable() const {
    if (!GetSession() || GetSession()->GetState() != Session::State::Connected) return false;
    switch (code_) {
    case Code::Unknown:
    case Code::Timeout:
    case Code::NoInternetConnection:
    case Code::CannotConnect:
    case Code::UnresolvedHost:
    case Code::WebSocketClosed: return true;
    default: return false;
    }
}

bool Error::CanBeIgnoredInBackground() const {
    return domain_ == Domains::Internal && code_ >= Code::Timeout && code_ <= Code::WebSocketClosed;
}

} // namespace VXN::Context
