#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <string>
#include <thread>

// Gives one prepared answer to the next request on the loopback, and hangs up.
class WebServer {
public:
    explicit WebServer(std::string answer) : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(socket_, reinterpret_cast<sockaddr*>(&address), size);
        listen(socket_, 1);
        getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/file";
        thread_ = std::thread([this, answer = std::move(answer)] {
            const int client = accept(socket_, nullptr, nullptr);
            char block[4096];
            while (request_.find("\r\n\r\n") == std::string::npos) {
                const ssize_t length = recv(client, block, sizeof block, 0);
                if (length <= 0) break;
                request_.append(block, static_cast<size_t>(length));
            }
            // Whoever has gone meanwhile misses it.
            [[maybe_unused]] const auto sent = send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
            close(client);
        });
    }
    ~WebServer() {
        finish();
        close(socket_);
    }

    // Nobody else is answered after this.
    const std::string& request() {
        finish();
        return request_;
    }

    std::string url;

private:
    void finish() {
        shutdown(socket_, SHUT_RDWR); // in case nobody has come
        if (thread_.joinable()) thread_.join();
    }

    int socket_;
    std::string request_;
    std::thread thread_;
};
