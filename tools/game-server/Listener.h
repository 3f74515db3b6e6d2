#pragma once

#include "tools/game-server/Connection.h"

#include <functional>
#include <set>
#include <thread>

namespace gameserver {

// Holds a port of the loopback address: nobody else is given it as a free one, though nobody may be listening on it.
class KeptPort {
public:
    explicit KeptPort(int number); // 0 takes a free one
    ~KeptPort();
    int number() const { return number_; } // 0 when it is taken

private:
    const int socket_;
    int number_ = 0;
};

// Listens on the server's port. Serves HTTP through the handlers of its base, and hands connections that ask
// for the websocket channel to somebody else.
class Listener : public httplib::Server {
public:
    using Channel = std::function<void(Connection&)>;

    Listener(SSL_CTX* tls, Channel channel);
    ~Listener() override { close(); }

    bool bind(const KeptPort& port) { return port.number() && bind_to_port("127.0.0.1", port.number()); }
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
