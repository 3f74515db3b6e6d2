#include "server-sdk/requests/Request.h"

#include "server-sdk/context/Server.h"
#include "server-sdk/device/Utils.h"

namespace VXN::Utils {

Request::Request(const Object* parent, const Context::Server* server)
    : Object(parent), url_(server->GetFullAddress()) {}

std::string Request::GetHash() const {
    return GetUtils()->GetHashWithSecret(body_);
}

bool Request::Cancel() {
    return transferring_ && !received_ && !cancelled_.exchange(true);
}

void Request::BeginTransfer() {
    cancelled_ = false;
    received_ = 0;
    transferring_ = true;
}

bool Request::MayContinue(std::uint64_t received) {
    received_ = received;
    return received || !cancelled_;
}

} // namespace VXN::Utils
