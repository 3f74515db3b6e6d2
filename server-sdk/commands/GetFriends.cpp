#include "server-sdk/commands/GetFriends.h"

namespace VXN::Commands {

namespace {

Json Friends(GetFriends::Identifier kind, const std::vector<std::string>& identifiers) {
    using Kind = GetFriends::Identifier;
    switch (kind) {
    case Kind::PID: return {{"pid", identifiers}};
    case Kind::FBID: return {{"fb", identifiers}}; // not "fbid", as elsewhere
    case Kind::AID: return {{"aid", identifiers}};
    case Kind::APID: return {{"apid", identifiers}};
    case Kind::GID: return {{"gid", identifiers}};
    case Kind::CID: return {{"cid", identifiers}};
    default: return Json::object();
    }
}

} // namespace

bool GetFriends::SendWith(Identifier kind, const std::vector<std::string>& identifiers, bool force) {
    return SendParameters(Friends(kind, identifiers), nullptr, force);
}

bool GetFriends::SendWith(Identifier kind, const std::vector<std::string>& identifiers,
                          const std::vector<std::string>& flags, bool force) {
    Json parameters = Friends(kind, identifiers);
    parameters["flags"] = flags;
    return SendParameters(std::move(parameters), nullptr, force);
}

} // namespace VXN::Commands
