#include "tools/game-server/Disk.h"
#include "tools/game-server/GameServer.h"

#include <csignal>
#include <cstdio>
#include <cstring>
#include <fstream>

using gameserver::GameServer;
using gameserver::Json;

namespace {

constexpr char Usage[] = R"(The game's server on this machine.
Prints its address once it is ready, then what it is asked for, and the codes that it would mail.

  --players FOLDER   where players are kept (default: players)
  --packs FOLDER     files and folders to offer as content files
  --settings FILE    "playInfo", "serverSettings", "playerSettings" and "offers" for every player, as JSON
  --port NUMBER      default: a free one
  --keys FILE        the game's settings.json, whose "server_key" signs requests and answers
  --encoding NUMBER  in which clients write: 0 JSON text, 1 compressed, 4 MessagePack, 5 both
  --secure FILE      speaks TLS, and writes the certificate to trust into the file
  --control          takes orders at /control, such as
                     curl ADDRESS/control/inject -d '{"fault": "no-answer", "times": 2}'
                     curl ADDRESS/control/point -d '{"point": "chp:CH3@AAA"}'
                     curl ADDRESS/control/offer -d '{"code": 2080, "oid": "follow again"}'
                     Faults.h tells what can go wrong.
)";

std::string readServerKey(const char* path) {
    std::ifstream file(path);
    return gameserver::text(Json::parse(file, nullptr, false), "server_key");
}

} // namespace

int main(int count, char** arguments) {
    GameServer::Options options;
    options.players = "players";
    options.watcher = [](const GameServer::Exchange& exchange) {
        std::printf("%s%s\n", exchange.name.c_str(), exchange.repeated ? " (again)" : "");
        std::fflush(stdout);
    };
    options.settings.mail = [](const std::string& address, unsigned code) {
        std::printf("Mail to %s: your code is %u\n", address.c_str(), code);
        std::fflush(stdout);
    };
    const char* certificate = nullptr;

    for (int i = 1; i < count; ++i) {
        const std::string_view name = arguments[i];
        if (name == "--control") {
            options.control = true;
            continue;
        }
        const char* value = i + 1 < count ? arguments[++i] : nullptr;
        bool good = value != nullptr;
        if (!good) {}
        else if (name == "--players") options.players = value;
        else if (name == "--packs") options.packs = value;
        else if (name == "--settings") good = options.settings.read(value);
        else if (name == "--port") options.port = std::atoi(value);
        else if (name == "--keys") options.signingKey = readServerKey(value);
        else if (name == "--encoding") options.settings.encoding = std::atoi(value);
        else if (name == "--secure") certificate = value;
        else good = false;
        if (!good) {
            std::fputs(Usage, stderr);
            return 2;
        }
    }
    options.secure = certificate != nullptr;

    // All threads leave these to the wait below.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);

    if (const std::error_code error = gameserver::takeFolder(options.players)) {
        const bool isTaken = error == std::errc::operation_would_block;
        if (isTaken) std::fprintf(stderr, "Another server keeps the players in %s. Is the game running already?\n", options.players.c_str());
        else std::fprintf(stderr, "Can't keep players in %s: %s\n", options.players.c_str(), error.message().c_str());
        return 1;
    }
    GameServer server(options);
    if (certificate) std::ofstream(certificate) << server.certificate();
    if (!server.start()) {
        if (server.service().hasAllPlayers()) std::fprintf(stderr, "Port %d is taken\n", options.port);
        return 1;
    }
    std::printf("%s\n", server.address().c_str());
    if (std::fflush(stdout) != 0) { // nobody would ever learn it
        std::fprintf(stderr, "Can't write the server's address: %s\n", std::strerror(errno));
        return 1;
    }

    int signal = 0;
    sigwait(&signals, &signal);
    server.stop();
    return 0;
}
