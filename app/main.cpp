/*
 * Turns the command line into start settings and hands the launcher a function that builds the
 * game. That function checks the assets and the address, starts a local server if none was named,
 * and returns null where the game can't start. The settings and the server live in main, so the
 * lambdas may hold them by reference while launch runs.
 */
#include "Classes/Director/GameApplication.h"
#include "app/AlertLook.h"
#include "app/LocalServer.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/host/Alerts.h"
#include "engine/host/JavaObject.h"
#include "engine/host/Launcher.h"

int main(int argc, char** argv) {
    StartSettings start;
    // 7@ABA becomes CH7@ABA; text without a leading number is kept as it is.
    const auto beginAt = [&](const std::string& chapter) { start.storyJump = engine::leadingNumber(chapter) ? "CH" + chapter : chapter; };
    const auto playOn = [&](std::string address) {
        if (address.starts_with("http://")) address.erase(0, 7); // as the server prints it
        const size_t colon = address.rfind(':');
        start.server = {.host = address.substr(0, colon)};
        if (colon != std::string::npos) start.server->port = engine::toInt(address.substr(colon + 1));
    };

    std::optional<LocalServer> localServer; // outlasts the game, whose last progress it takes
    const auto createGame = [&]() -> std::unique_ptr<engine::Application> {
        if (!engine::Files::get().exists("assets/settings.json")) {
            engine::logError("[launch] \"%s\" holds no game: it has no settings.json", engine::Files::get().packageFolder().c_str());
            return nullptr;
        }
        // Has to come before the local server is started, whose port of 0 means a failure already
        // reported.
        if (start.server && start.server->port <= 0) {
            engine::logError("[launch] --server takes HOST:PORT");
            return nullptr;
        }
        // From here on start.server is set, which the lines below rely on.
        if (!start.server) start.server = {.port = localServer.emplace(engine::Files::get().writableFolder() + "server").port()};
        if (!start.server->port) return nullptr; // it has said why
        // The stand-in for the ad network tells that server of rewards.
        engine::java::call<std::string>("java/lang/System", "setProperty", "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;", "ads.reward.server",
                                        start.server->host + ":" + std::to_string(start.server->port));
        engine::Alerts::get().setLook(alertLook);
        return std::make_unique<GameApplication>(start);
    };
    return engine::launch(argc, argv, createGame,
                          {{"--chapter", "N", "begin at this chapter, which replaces the saved game; 7@ABA also names the choices made before it", beginAt},
                           {"--server", "HOST:PORT", "play on this server instead of starting one", playOn}});
}
