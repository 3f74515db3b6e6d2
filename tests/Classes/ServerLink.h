#pragma once

#include "tests/server-sdk/Game.h"
#include "tools/progress-client/ProgressLink.h"

// The game as far as its progress goes, on a phone that outlives it.
class ServerLink : public Game {
public:
    ServerLink(Phone& phone, int port) : Game(phone, port), progress(*manager) {}

    bool open() {
        return Start() && Until([this] { return storage.isProgressLoaded(); }) && UntilConnected() && UntilQuiet();
    }

    ProgressLink progress;
    VXNStorage& storage = progress.storage;
    VXNCmdsManager& commands = progress.commands;
};
