#include "tools/game-server/Connection.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>

namespace gameserver {

namespace {
constexpr size_t LongestLine = 1 << 16;
}

Connection::Connection(int socket, SSL_CTX* tls) : socket_(socket) {
    if (!tls) return;
    tls_ = SSL_new(tls);
    SSL_set_fd(tls_, socket);
    if (SSL_accept(tls_) != 1) hangUp();
}

Connection::~Connection() {
    if (tls_ && !hungUp_) SSL_shutdown(tls_);
    SSL_free(tls_);
    if (!reset_) ::shutdown(socket_, SHUT_RDWR);
    ::close(socket_);
}

std::string_view Connection::firstLine() {
    while (!hungUp_ && received_.size() < LongestLine && received_.find('\n') == std::string::npos) {
        char block[4096];
        const ssize_t size = receive(block, sizeof block);
        if (size <= 0) return {};
        received_.append(block, static_cast<size_t>(size));
    }
    return std::string_view(received_).substr(0, received_.find('\n'));
}

void Connection::reset() {
    hangUp();
    reset_ = true;
    const linger atOnce{1, 0};
    ::setsockopt(socket_, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
}

bool Connection::isGoneAfter(int milliseconds) const {
    pollfd waiting{socket_, POLLRDHUP, 0};
    return ::poll(&waiting, 1, milliseconds) != 0;
}

ssize_t Connection::read(char* target, size_t size) {
    if (received_.empty()) return receive(target, size);
    size = std::min(size, received_.size());
    std::memcpy(target, received_.data(), size);
    received_.erase(0, size);
    return static_cast<ssize_t>(size);
}

ssize_t Connection::receive(char* target, size_t size) {
    if (!tls_) return ::recv(socket_, target, size, 0);
    // Waits without the lock, so that writing goes on meanwhile. Not every record brings data.
    int count = 0;
    do {
        pollfd waiting{socket_, POLLIN, 0};
        if (SSL_pending(tls_) == 0) ::poll(&waiting, 1, -1);
        std::lock_guard lock(tlsMutex_);
        count = SSL_read(tls_, target, static_cast<int>(size));
        if (count <= 0 && SSL_get_error(tls_, count) != SSL_ERROR_WANT_READ) return -1;
    } while (count <= 0);
    return count;
}

ssize_t Connection::write(const char* bytes, size_t size) {
    if (hungUp_) return -1;
    if (!tls_) return ::send(socket_, bytes, size, MSG_NOSIGNAL);
    std::lock_guard lock(tlsMutex_);
    return SSL_write(tls_, bytes, static_cast<int>(size));
}

void Connection::get_remote_ip_and_port(std::string& ip, int& port) const {
    ip = "127.0.0.1";
    port = 0;
}

void Connection::get_local_ip_and_port(std::string& ip, int& port) const {
    get_remote_ip_and_port(ip, port);
}

} // namespace gameserver
