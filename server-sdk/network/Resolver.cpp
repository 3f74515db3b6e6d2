#include "server-sdk/network/Resolver.h"

#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <thread>

namespace VXN::Utils {

namespace {

constexpr std::uint64_t PauseBetweenAttempts = 5000;

} // namespace

Resolver::Resolver(const Object* parent, std::string hostName, std::uint64_t timeToLiveSeconds)
    : Object(parent), hostName_(std::move(hostName)), timeToLive_(timeToLiveSeconds * 1000) {}

void Resolver::Wakeup() {
    LogInfo("Resolver Wakeup");
    lastAttempt_ = 0;
}

const std::vector<std::string>& Resolver::GetAddresses() {
    Collect();
    const std::uint64_t now = GetUtils()->GetHelper()->GetStableDeviceTime();
    const bool fresh = lastResolved_ && now - lastResolved_ <= timeToLive_;
    const bool justTried = lastAttempt_ && now - lastAttempt_ <= PauseBetweenAttempts;
    if (lookup_ || fresh || justTried) return addresses_;

    LogInfo("Resolver resolve hostName %s. Last resolved before %d s", hostName_.c_str(),
            static_cast<int>((now - lastResolved_) / 1000));
    lastAttempt_ = now;
    addresses_.clear();
    lookup_ = std::make_shared<Lookup>();
    std::thread([lookup = lookup_, hostName = hostName_] { Run(*lookup, hostName); }).detach();
    return addresses_;
}

void Resolver::Run(Lookup& lookup, const std::string& hostName) {
    addrinfo wanted = {};
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    int error = 0;
    // First those that the network can reach. The device itself has an IPv4 address also where the network has none.
    for (const int flags : {AI_ADDRCONFIG | AI_NUMERICSERV, AI_NUMERICSERV}) {
        wanted.ai_flags = flags;
        error = getaddrinfo(hostName.c_str(), nullptr, &wanted, &found);
        if (error == 0) break;
    }
    if (error) lookup.error = gai_strerror(error);
    for (const addrinfo* one = found; one; one = one->ai_next) {
        const void* address = nullptr;
        if (one->ai_family == AF_INET) address = &reinterpret_cast<const sockaddr_in*>(one->ai_addr)->sin_addr;
        if (one->ai_family == AF_INET6) address = &reinterpret_cast<const sockaddr_in6*>(one->ai_addr)->sin6_addr;
        char text[INET6_ADDRSTRLEN];
        if (address && inet_ntop(one->ai_family, address, text, sizeof text)) lookup.addresses.emplace_back(text);
    }
    if (found) freeaddrinfo(found);
    lookup.done = true;
}

void Resolver::Collect() {
    if (!lookup_ || !lookup_->done) return;
    const std::shared_ptr<Lookup> lookup = std::exchange(lookup_, nullptr);
    if (lookup->addresses.empty())
        return LogInfo("Resolver error %s for hostname %s", lookup->error.c_str(), hostName_.c_str());
    addresses_ = lookup->addresses;
    lastResolved_ = GetUtils()->GetHelper()->GetStableDeviceTime();
    for (const std::string& address : addresses_)
        LogInfo("Resolver got new IP address %s for hostname %s", address.c_str(), hostName_.c_str());
}

} // namespace VXN::Utils
