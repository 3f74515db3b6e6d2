#pragma once

#include "tools/game-server/Connection.h"

#include <functional>
#include <set>
#include <thread>

namespace gameserver {

// The server's port on the loopback address. Serves HTTP through the handlers of its base, and hands connections
// that ask for the websocket channel to somebody else.
class Listener : public httplib::Server {
public:
    using Channel = std::function<void(Connection&)>;

    Listener(SSL_CTX* tls, Channel channel);
    ~Listener() override { close(); }

    // Port 0 takes a free one. Gives the port, or 0 when it is taken.
    int bind(int port);
    void listen();
    // Ends all connections and takes no new ones. A handler may ask for it; its own answer still leaves.
    void refuse();
    // The same, and waits until everything has ended.
    void close();

    // The connection on which the calling handler answers.
    static Connection& current();

private:
    bool process_and_close_socket(socket_t socket) override;
    void serve(Connection& connection);

    SSL_CTX* const tls_;
    const Channel channel_;
    std::thread thread_;
    std::mutex mutex_;
    std::set<int> sockets_;
    std::atomic<bool> closing_ = false;
};

} // namespace gameserver
