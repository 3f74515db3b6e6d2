#pragma once

#include "adsystem/JavaValues.h"

namespace adsystem {

// The ad and offer SDK as a whole: who plays, and which version this is.
class AdSystem {
public:
    // Finds the SDK's Java side. Nothing in this folder works before; false, with a log line, where there is none.
    static bool SetUp();

    static void SetPlayerId(std::string_view playerId);
    static void SetPlayerIdForProvider(std::string_view playerId, EProviders provider);
    static void SetRemotePushNotificationsToken(std::string_view token);
    static std::string GetVersion();
    // Runs what the SDK has queued for the calling thread.
    static int ExecuteCallbacks();

    static const java::Object& instance();
};

} // namespace adsystem
