#include "server-sdk/context/Event.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/HandleEvent.h"

#include <utility>

namespace VXN::Context {

Event* Event::Combine(const Event* other) {
    combined_.push_back(other->GetIdentifier());
    return this;
}

void Event::Handle(bool force) {
    std::vector<std::string> events = std::exchange(combined_, {});
    events.push_back(GetIdentifier());
    GetManager()->FindCommand<Commands::HandleEvent>()->SendWith(events, force);
}

} // namespace VXN::Context
