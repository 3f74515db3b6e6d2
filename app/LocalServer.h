#pragma once

#include <sys/types.h>

#include <string>

// The game's server as a process of its own, on a free port of this machine. It ends with this object, or with this process.
class LocalServer {
public:
    // Keeps its players, and its log, in that folder. The packs it offers lie beside the game's data: DATA-packs.
    explicit LocalServer(const std::string& folder);
    ~LocalServer();
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    // 0 where it hasn't come up, and a line has said why.
    int port() const { return port_; }

private:
    pid_t process_ = -1;
    int port_ = 0;
};
