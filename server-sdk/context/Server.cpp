#include "server-sdk/context/Server.h"

namespace VXN::Context {

Server::Server(std::string address) : address_(std::move(address)) {}
Server::Server(std::string address, std::uint32_t port, Type type)
    : address_(std::move(address)), port_(port), type_(type) {}

std::string Server::GetFullAddress() const {
    std::string address = secure_ ? "https://" : "http://";
    address += address_;
    if (port_) address += ':' + std::to_string(port_);
    if (!path_.empty()) address += '/' + path_;
    return address;
}

const char* NameOf(Server::Type type) {
    switch (type) {
    case Server::Type::Development: return "development";
    case Server::Type::Staging: return "staging";
    case Server::Type::Production: return "production";
    case Server::Type::Localhost: return "localhost";
    case Server::Type::Unspecified: break;
    }
    return "";
}

} // namespace VXN::Context
