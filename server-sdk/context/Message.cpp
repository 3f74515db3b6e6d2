#include "server-sdk/context/Message.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/HandleMessage.h"

namespace VXN::Context {

std::vector<Message::Button> Message::GetButtons() const {
    std::vector<Button> buttons;
    const Json& entries = MemberOf(GetRootData(), "buttons");
    if (!entries.is_array()) return buttons;
    for (const Json& entry : entries)
        if (MemberOf(entry, "bid").is_number())
            buttons.push_back({NumberOf<std::int32_t>(entry, "bid"), TextOf(entry, "name")});
    return buttons;
}

bool Message::Report(std::int32_t button) {
    return GetManager()->FindCommand<Commands::HandleMessage>()->HandleInAppMessage(GetIdentifier(), button);
}

} // namespace VXN::Context
