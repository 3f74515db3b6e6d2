#pragma once

#include <httplib.h>

#include <atomic>
#include <mutex>

namespace gameserver {

// One accepted connection, plain or with TLS.
class Connection : public httplib::Stream {
public:
    Connection(int socket, SSL_CTX* tls);
    ~Connection() override;

    // Waits for the next request and gives its first line; empty when the client has gone.
    std::string_view firstLine();

    // From now on nothing that is written leaves.
    void hangUp() { hungUp_ = true; }
    // The client is told that something went wrong, not just that nothing more comes.
    void reset();
    bool isHungUp() const { return hungUp_; }
    // Waits for the client to leave.
    bool isGoneAfter(int milliseconds) const;

    // Writing is possible while another thread reads.
    ssize_t read(char* target, size_t size) override;
    ssize_t write(const char* bytes, size_t size) override;
    bool is_readable() const override { return true; }
    bool is_writable() const override { return !hungUp_; }
    void get_remote_ip_and_port(std::string& ip, int& port) const override;
    void get_local_ip_and_port(std::string& ip, int& port) const override;
    socket_t socket() const override { return socket_; }

private:
    ssize_t receive(char* target, size_t size);

    const int socket_;
    SSL* tls_ = nullptr;
    std::mutex tlsMutex_;
    std::string received_; // read ahead, not yet taken
    std::atomic<bool> hungUp_ = false;
    bool reset_ = false;
};

} // namespace gameserver
