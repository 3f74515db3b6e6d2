#pragma once

#include "server-sdk/Object.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Utils {

// Looks a host's name up on a thread of its own, and remembers the addresses for a while.
class Resolver : public Object {
public:
    Resolver(const Object* parent, std::string hostName, std::uint64_t timeToLiveSeconds);

    const std::string& GetHostName() const { return hostName_; }
    // Never waits: there are none while a look-up runs, nor when it has failed.
    const std::vector<std::string>& GetAddresses();
    bool IsBusy() const { return lookup_ != nullptr; }
    // Lets the next question try again at once.
    void Wakeup();

private:
    // Shared with the thread, which ends when it ends: a look-up can't be broken off.
    struct Lookup {
        std::vector<std::string> addresses;
        std::string error;
        std::atomic<bool> done = false;
    };

    static void Run(Lookup& lookup, const std::string& hostName);
    void Collect();

    std::string hostName_;
    std::uint64_t timeToLive_;
    std::uint64_t lastAttempt_ = 0, lastResolved_ = 0; // on the clock that nobody can set; 0 for never
    std::vector<std::string> addresses_;
    std::shared_ptr<Lookup> lookup_;
};

} // namespace VXN::Utils
