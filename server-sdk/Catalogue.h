#pragma once

#include "server-sdk/commands/BaseCommand.h"
#include "server-sdk/modules/BaseModule.h"
#include "server-sdk/subscriptions/BaseSubscription.h"

#include <memory>
#include <vector>

// Everything that the manager creates one of. A new class gets its line in Catalogue.cpp.
namespace VXN {

std::vector<std::unique_ptr<Commands::BaseCommand>> CreateCommands();
// In the order in which they take part in requests and answers.
std::vector<std::unique_ptr<Modules::BaseModule>> CreateModules();
std::vector<std::unique_ptr<Subscriptions::BaseSubscription>> CreateSubscriptions(const Object* parent);

} // namespace VXN
