#include "tests/server-sdk/Game.h"


#include "engine/host/JavaMachine.h"
#include "tools/game-server/PlayerStore.h"

#include <chrono>
#include <thread>

using namespace nlohmann::literals;

Game::Game(Phone& phone, int port) : Game(&phone, port) {}
Game::Game(int port) : Game(nullptr, port) {}

Game::Game(Phone* phone, int port) : phone_(phone) {
    manager = std::make_unique<VXN::Manager>(this, phone ? std::make_unique<TestDevice>(*phone) : nullptr);
    manager->GetConsole()->SetLogLevel(3);
    manager->GetConsole()->SetOnLogCallback([this](auto, const std::string& line) {
        const std::lock_guard locked(logging_);
        log.push_back(line);
        return true;
    });
    Settings().SetSecretKey("localserverkey");
    Settings().SetTimeout(15000);
    Settings().AddServer(
        new VXN::Context::Server("127.0.0.1", static_cast<std::uint32_t>(port), VXN::Context::Server::Type::Localhost));
    Session().GetSessionConnection()->SetAutoConnectTime(10000);
    save = std::make_unique<VXN::Commands::BaseCommand>(manager.get(), "save_flag", false);
}

bool Game::Start() {
    return manager->Start(Settings().GetServer(VXN::Context::Server::Type::Localhost));
}

void Game::Frame(float seconds) {
    if (phone_)
        phone_->upTime += static_cast<std::uint64_t>(seconds * 1000);
    else
        engine::java::frame(seconds);
    manager->OnUpdate(seconds);
}

bool Game::Until(const std::function<bool()>& condition, float frame) {
    using Clock = std::chrono::steady_clock;
    for (const auto end = Clock::now() + std::chrono::seconds(30); Clock::now() < end;) {
        {
            const std::lock_guard driving(manager->GetDrivingLock()); // a paused game's background task may be at work
            if (condition()) return true;
            const bool waiting = Session().GetRequestSender() && Sender().IsSendingRequest();
            Frame(frame > 0 ? frame : waiting ? 0.001f : 0.05f);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}

void Game::Pass(float seconds, float frame) {
    for (float passed = 0; passed < seconds; passed += frame) Frame(frame);
}

void Game::Save(int number, bool force) {
    save->Send(VXN::Json{{"id", number}, {"data", {{"@FLAG@", "GLOBAL"}, {"n", number}}}}, force);
}

void Game::OnStart(VXN::Utils::RequestSender* sender) {
    sender->GetOnSuccessDispatcher().Register([this](VXN::Utils::ResponseData*) { ++successes; });
    sender->GetOnFailDispatcher().Register([this](VXN::Utils::ResponseData* response, VXN::Context::Error* error) {
        if (!response->WillRetry()) failures.push_back(error->GetCode());
    });
}

namespace {

gameserver::GameServer::Options Placed(gameserver::GameServer::Options options, const Phone& disk) {
    options.players = disk.folder + "players";
    return options;
}

} // namespace

Server::Server(Options options) : GameServer(Placed(std::move(options), disk)) {
    start();
}

std::vector<Server::Exchange> Server::Asked(const std::string& command) const {
    std::vector<Exchange> found;
    for (const Exchange& exchange : journal())
        if ((':' + exchange.name + ':').find(':' + command + ':') != std::string::npos) found.push_back(exchange);
    return found;
}

int Server::Saved() const {
    const gameserver::PlayerStore players(disk.folder + "players");
    return players.opening("", "device-1").tags.value("/GLOBAL/n"_json_pointer, 0);
}
