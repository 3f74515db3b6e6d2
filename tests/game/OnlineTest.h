#pragma once

#include "Classes/Director/GameDirector.h"
#include "Classes/Server/VXNCommunicator.h"
#include "tests/game/GameTest.h"
#include "tools/game-server/GameServer.h"

#include <fstream>

// For what passes between the game and its server.
class OnlineTest : public GameTest {
protected:
    static VXNCommunicator& link() { return dynamic_cast<VXNCommunicator&>(*GameDirector::getInstance().getServerCommunicator()); }

    // All that waits, and has the answer.
    bool sends() {
        const auto answered = std::make_shared<bool>();
        link().forceSendRequest([answered](auto&, auto&) { *answered = true; }, {});
        return game().passUntil([&] { return *answered; }, 200);
    }
    // What the server has of a player.
    gameserver::Json playerFile(const std::string& id) const { return gameserver::Json::parse(std::ifstream(options.home / "players" / (id + ".json")), nullptr, false); }
};
