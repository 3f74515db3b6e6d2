#include "server-sdk/context/LimitedLeaderboard.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/RegisterLeaderboard.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"

namespace VXN::Context {

bool LimitedLeaderboard::CanRegister() const {
    return !registered_ &&
           GetUtils()->GetHelper()->GetCurrentServerTimeStampInMillis() >= GetRegistrationStartTime();
}

bool LimitedLeaderboard::RegisterWith(const char* nick, bool force) {
    if (!CanRegister()) {
        LogInfo("LimitedLeaderboard::Register(<red>Player cannot register</>)");
        return false;
    }
    GetManager()->FindCommand<Commands::RegisterLeaderboard>()->SendWith(this, nick, force);
    return true;
}

} // namespace VXN::Context
