#pragma once

#include <string>
#include <string_view>
#include <vector>

using CURL = void;
using CURLM = void;
struct curl_slist;

namespace VXN::Utils {

// A stream of bytes to a web server, encrypted where its address says so. Nothing in it waits:
// things happen in Update.
class RawHttpConnection {
public:
    struct Target {
        std::string address;
        std::vector<std::string> hostAddresses;   // what the host's name stands for
        std::string authorities;                  // certificates to trust instead of the system's
    };

    explicit RawHttpConnection(const Target& target);
    ~RawHttpConnection();
    RawHttpConnection(const RawHttpConnection&) = delete;
    RawHttpConnection& operator=(const RawHttpConnection&) = delete;

    // The host's name in an address; empty if there is none.
    static std::string HostOf(const std::string& address);

    // Gives what has arrived.
    std::string Update();
    void Write(std::string_view bytes) { unsent_ += bytes; }
    // Never to come back: it couldn't be made, or was closed.
    bool HasEnded() const { return state_ == State::Ended; }

private:
    enum class State { Connecting, Connected, Ended };

    void Connect();
    void Send();
    std::string Receive();

    State state_ = State::Connecting;
    std::string unsent_;
    CURLM* transfers_;
    CURL* connection_;
    curl_slist* resolved_ = nullptr;
};

} // namespace VXN::Utils
