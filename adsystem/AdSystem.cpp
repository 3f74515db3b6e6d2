/*
 * Passes calls about the SDK as a whole on to one Java singleton. SetUp fetches it and keeps it in
 * sdk, which the other methods share, so SetUp has to come first.
 */
#include "adsystem/AdSystem.h"

namespace adsystem {

static java::Object sdk;

bool AdSystem::SetUp() {
    constexpr const char* path = "com/sablewright/adsystem/AdSystem";
    // The cast leaves sdk empty if Java answers null or an object of another class, and SetUp then
    // answers false.
    sdk = java::call<java::Object>(path, "GetInstance", "()Lcom/sablewright/adsystem/AdSystem;").as(path);
    return static_cast<bool>(sdk);
}

const java::Object& AdSystem::instance() { return sdk; }

void AdSystem::SetPlayerId(std::string_view playerId) { sdk.call("SetPlayerId", "(Ljava/lang/String;)V", playerId); }

void AdSystem::SetPlayerIdForProvider(std::string_view playerId, EProviders provider) {
    sdk.call("SetPlayerIdForProvider", "(Ljava/lang/String;I)V", playerId, provider);
}

void AdSystem::SetRemotePushNotificationsToken(std::string_view token) {
    sdk.call("SetRemotePushNotificationsToken", "(Ljava/lang/String;)V", token);
}

std::string AdSystem::GetVersion() { return sdk.call<std::string>("GetVersion", "()Ljava/lang/String;"); }
int AdSystem::ExecuteCallbacks() { return sdk.call<int>("ExecuteCallbacks", "()I"); }

} // namespace adsystem
