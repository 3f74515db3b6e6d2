/*
 * Runs the HTTP server on a thread of its own and takes over each accepted socket, to serve
 * requests on it or hand it to the channel. The set of open sockets lets refuse wake threads that
 * wait on them, while close also waits for their end. A KeptPort holds the number throughout, so a
 * new listener can take the same one.
 */
#include "tools/game-server/Listener.h"

#include <sys/socket.h>

#include <algorithm>

namespace gameserver {

namespace {

// Every open connection holds one; clients keep a few open, and a test may leave some hanging on purpose.
constexpr size_t Threads = 24;
constexpr size_t LargestRequest = 64 << 20;

thread_local Connection* currentConnection = nullptr;

// "GET /ws HTTP/1.1" asks for it, "GET /ws?a=1 HTTP/1.1" does not.
bool asksForChannel(std::string_view firstLine) {
    return firstLine.starts_with("GET ") && firstLine.find("/ws HTTP/") != std::string_view::npos;
}

// A port in use stays with its owner; one that is kept, or just given up, can be taken at once.
void allowReuse(socket_t socket) {
    const int yes = 1;
    ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
}

} // namespace

// Binds without listening. For 0 the system chooses, and getsockname tells which port it was.
KeptPort::KeptPort(int number) : socket_(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    allowReuse(socket_);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(number)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* place = reinterpret_cast<sockaddr*>(&address);
    if (::bind(socket_, place, size) == 0 && ::getsockname(socket_, place, &size) == 0) number_ = ntohs(address.sin_port);
}

KeptPort::~KeptPort() { ::close(socket_); }

Connection& Listener::current() {
    return *currentConnection;
}

Listener::Listener(SSL_CTX* tls, Channel channel) : tls_(tls), channel_(std::move(channel)) {
    new_task_queue = [] { return new httplib::ThreadPool(Threads); };
    set_payload_max_length(LargestRequest);
    set_tcp_nodelay(true);
    set_socket_options(allowReuse);
}

void Listener::listen() {
    thread_ = std::thread([this] { listen_after_bind(); });
    while (!is_running()) std::this_thread::yield();
}

void Listener::refuse() {
    if (closing_.exchange(true)) return;
    stop();
    std::lock_guard lock(mutex_);
    // The calling handler's own connection is spared, so that its answer can leave.
    for (const int socket : sockets_)
        if (!currentConnection || currentConnection->socket() != socket) ::shutdown(socket, SHUT_RDWR);
}

// Not for handlers: the thread joined here ends only after they do.
void Listener::close() {
    if (!thread_.joinable()) return;
    refuse();
    thread_.join();
}

bool Listener::process_and_close_socket(socket_t socket) {
    {
        std::lock_guard lock(mutex_);
        // A socket accepted during refuse is either in the set when refuse walks through it, or
        // finds closing_ set here.
        if (closing_) ::shutdown(socket, SHUT_RDWR);
        sockets_.insert(socket);
    }
    {
        Connection connection(socket, tls_);
        currentConnection = &connection;
        serve(connection);
        std::lock_guard lock(mutex_);
        // Removed while the connection still exists, so refuse can't hit a reused descriptor.
        sockets_.erase(socket);
    }
    return true;
}

void Listener::serve(Connection& connection) {
    while (!closing_) {
        const std::string_view line = connection.firstLine();
        if (line.empty()) return;
        if (asksForChannel(line)) return channel_(connection);

        bool closed = false;
        if (!process_request(connection, false, closed, nullptr) || closed || connection.isHungUp()) return;
    }
}

} // namespace gameserver
