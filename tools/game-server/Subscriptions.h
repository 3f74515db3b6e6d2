#pragma once

#include "tools/game-server/Json.h"
#include "tools/game-server/WebSocketPeer.h"

#include <map>
#include <mutex>
#include <string>

namespace gameserver {

// Who listens to which channel over the websocket, and the exchange by which one player lets another act as them.
class Subscriptions {
public:
    void add(const std::string& id, const std::string& channel, const std::string& player, WebSocketPeer* peer);
    void remove(const std::string& id);
    void forget(const WebSocketPeer* peer);

    void push(const std::string& id, const Json& event);

    // Puts the question to the player asked and gives the request's identifier.
    std::string requestImpersonation(const std::string& asked, const std::string& responseChannel);
    // Counts only when it comes from the player who was asked and names the request's code.
    bool answerImpersonation(const std::string& player, const Json& answer);

private:
    struct Listener {
        std::string channel, player;
        WebSocketPeer* peer;
    };
    struct Request {
        std::string asked, responseChannel, code;
    };

    void pushLocked(const std::string& id, const Json& event);

    std::mutex mutex_;
    std::map<std::string, Listener> listeners_;
    std::map<std::string, Request> requests_;
};

} // namespace gameserver
