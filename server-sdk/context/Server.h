#pragma once

#include <cstdint>
#include <string>

namespace VXN::Context {

// One game server's address.
class Server {
public:
    enum class Type { Development = 0, Staging = 1, Production = 2, Localhost = 3, Unspecified = 4 };
    // What no server has reported yet.
    static constexpr Type NoType = static_cast<Type>(5);

    explicit Server(std::string address);
    Server(std::string address, std::uint32_t port, Type type);
    virtual ~Server() = default;

    void SetAddress(std::string address) { address_ = std::move(address); }
    void SetServerPort(std::uint32_t port) { port_ = port; }
    void SetType(Type type) { type_ = type; }
    void SetPath(std::string path) { path_ = std::move(path); }
    void SetSecure(bool secure) { secure_ = secure; }

    const std::string& GetAddress() const { return address_; }
    const std::string& GetPath() const { return path_; }
    std::uint32_t GetPort() const { return port_; }
    Type GetType() const { return type_; }
    bool IsSecure() const { return secure_; }
    std::string GetFullAddress() const;

private:
    std::string address_, path_;
    std::uint32_t port_ = 0; // 0 is the scheme's own
    bool secure_ = false;
    Type type_ = Type::Unspecified;
};

const char* NameOf(Server::Type type);

} // namespace VXN::Context
