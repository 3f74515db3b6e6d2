#include "server-sdk/Catalogue.h"

#include "server-sdk/commands/CloseSession.h"
#include "server-sdk/commands/HandleMessage.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/commands/Refresh.h"

namespace VXN {

std::vector<std::unique_ptr<Commands::BaseCommand>> CreateCommands() {
    std::vector<std::unique_ptr<Commands::BaseCommand>> commands;
    commands.push_back(std::make_unique<Commands::OpenSession>());
    commands.push_back(std::make_unique<Commands::CloseSession>());
    commands.push_back(std::make_unique<Commands::Refresh>());
    commands.push_back(std::make_unique<Commands::HandleMessage>());

    // Requests of the ad SDK, relayed by Manager::Adsystem.
    for (const char* name : {"ads-ss", "ads-fp", "ads-pl", "ads-invite", "ads-appsWall", "ads-err", "ads-DLC"})
        commands.push_back(std::make_unique<Commands::BaseCommand>(nullptr, name, false));
    return commands;
}

std::vector<std::unique_ptr<Modules::BaseModule>> CreateModules() {
    return {};
}

std::vector<std::unique_ptr<Subscriptions::BaseSubscription>> CreateSubscriptions(const Object*) {
    return {};
}

} // namespace VXN
