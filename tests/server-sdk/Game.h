#pragma once

#include "server-sdk/Manager.h"
#include "server-sdk/ManagerListener.h"
#include "server-sdk/commands/BaseCommand.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/context/SessionConnection.h"
#include "server-sdk/context/SessionData.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/BaseConsole.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/requests/RequestSender.h"
#include "server-sdk/requests/ResponseData.h"
#include "tests/server-sdk/TestDevice.h"
#include "tools/game-server/GameServer.h"

#include <memory>
#include <string>
#include <vector>

// The game as the SDK sees it: one manager on a phone, and frames that follow each other.
class Game : public VXN::ManagerListener {
public:
    using State = VXN::Context::Session::State;
    using Code = VXN::Context::Error::Code;

    // Without a port there is no server.
    explicit Game(Phone& phone, int port = 0);
    // On the device that Java knows.
    explicit Game(int port);

    bool Start();
    void Frame(float seconds = 0.01f);
    // Frames until it is so; false when it takes too long.
    // Unless a length is given, they are long, except while a request is on its way.
    bool Until(const std::function<bool()>& condition, float frame = 0);
    bool UntilConnected() {
        return Until([this] { return Session().GetState() == State::Connected; });
    }
    bool UntilQuiet() {
        return Until([this] { return Sender().GetState() == VXN::Utils::RequestSender::State::Idle; });
    }
    // Time passes without anything to wait for.
    void Pass(float seconds, float frame = 0.1f);

    // Writes the number under "GLOBAL" / "n"; it also tells the command from others.
    void Save(int number, bool force = true);

    VXN::Context::Session& Session() { return *manager->GetSession(); }
    VXN::Context::Settings& Settings() { return *manager->GetSettings(); }
    VXN::Utils::RequestSender& Sender() { return *Session().GetRequestSender(); }

    void OnDataUpdate(VXN::Commands::BaseCommand*, const VXN::Json&, bool) override {}
    void OnActiveAnotherPlayer() override { ++otherPlayers; }
    void OnStart(VXN::Utils::RequestSender* sender) override;
    void OnDLCUpdate(VXN::Context::DLC*, bool) override {}

    std::vector<std::string> log;
    std::vector<Code> failures; // final ones
    int successes = 0;
    int otherPlayers = 0;
    std::unique_ptr<VXN::Manager> manager;
    std::unique_ptr<VXN::Commands::BaseCommand> save;

private:
    Game(Phone* phone, int port);

    Phone* phone_;
    std::mutex logging_;
};

struct ServerDisk {
    Phone disk;
};

// The local game server with an empty folder for its players.
struct Server : ServerDisk, gameserver::GameServer {
    using Exchange = gameserver::GameServer::Exchange;
    using Fault = gameserver::Fault;

    explicit Server(Options options = {});
    // What it was asked with this command, in order.
    std::vector<Exchange> Asked(const std::string& command) const;
    // The number that the phone's player has there.
    int Saved() const;
};
