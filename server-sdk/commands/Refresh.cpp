#include "server-sdk/commands/Refresh.h"

#include "server-sdk/context/Session.h"

namespace VXN::Commands {

bool Refresh::SendAfter(unsigned long delayMs) {
    const bool sent = Send(false);
    return GetSession()->Send(delayMs) || sent;
}

} // namespace VXN::Commands
