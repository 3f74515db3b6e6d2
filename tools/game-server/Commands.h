#pragma once

#include "tools/game-server/Player.h"
#include "tools/game-server/Subscriptions.h"

namespace gameserver {

// What a command has to work with.
struct Call {
    Player& player;
    const Json& parameters;
    Subscriptions& subscriptions;
    WebSocketPeer* peer; // the websocket connection it came over, if any
};

// Carries out a command and gives its result. One that changes nothing here has an empty one.
Json execute(const std::string& command, const Call& call);

} // namespace gameserver
