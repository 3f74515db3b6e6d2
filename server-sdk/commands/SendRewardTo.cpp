#include "server-sdk/commands/SendRewardTo.h"

namespace VXN::Commands {

namespace {

// The server knows players by these identifiers only.
const char* KeyOf(SendRewardTo::Identifier kind) {
    using Kind = SendRewardTo::Identifier;
    switch (kind) {
    case Kind::PID: return "pid";
    case Kind::FBID: return "fbid";
    case Kind::AID: return "aid";
    case Kind::APID: return "apid";
    case Kind::GID: return "gid";
    case Kind::CID: return "cid";
    default: return nullptr;
    }
}

} // namespace

bool SendRewardTo::SendWith(Identifier kind, const std::string& identifier, const Json& reward, bool force) {
    Json parameters = {{"reward", reward}};
    if (const char* key = KeyOf(kind)) parameters[key] = identifier;
    return SendParameters(std::move(parameters), nullptr, force);
}

} // namespace VXN::Commands
