#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace VXN::Utils {

// The client's end of the websocket protocol. Somebody else carries the bytes; this turns them into messages.
class WebSocketClient {
public:
    struct Listener {
        std::function<void(std::string_view bytes)> write;
        std::function<void()> open;
        std::function<void(const std::string& message)> receive;
    };

    // Asks for the channel at once.
    WebSocketClient(const std::string& address, Listener listener);
    ~WebSocketClient();

    void Read(std::string_view bytes);
    // Nothing more will be read.
    void End();

    bool IsOpen() const;
    bool HasEnded() const;
    // Why the server has closed the channel; 0 if it didn't say.
    int GetCloseCode() const;

    bool Send(const std::string& message);
    void Close(int code);

private:
    struct Protocol;
    std::unique_ptr<Protocol> protocol_;
};

} // namespace VXN::Utils
