#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace gameserver {

// The server's end of one websocket connection. Somebody else carries the bytes; this turns them into messages.
class WebSocketPeer {
public:
    using Write = std::function<bool(std::string_view bytes)>;
    using Receive = std::function<void(const std::string& message)>;

    WebSocketPeer(Write write, Receive receive);
    ~WebSocketPeer();

    // Takes what arrived, from the client's request for the channel on. False once the connection is over.
    bool read(std::string_view bytes);
    // Callable from any thread, as closing is.
    void send(const std::string& message);
    void close(int code);

private:
    struct Protocol;
    std::unique_ptr<Protocol> protocol_;
};

} // namespace gameserver
