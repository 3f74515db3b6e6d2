#include "Classes/Director/FirebaseConfigHelper.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Server/ServerCommunicator.h"
#include "engine/host/RemoteConfig.h"

FirebaseConfigHelper& FirebaseConfigHelper::getInstance() {
    static FirebaseConfigHelper instance;
    return instance;
}

void FirebaseConfigHelper::init() {
    constexpr double cacheSeconds = 86400;
    ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator();
    if (!server) return;
    const std::string lastPlayerID = std::exchange(playerID_, server->getPlayerID());
    // After a failed fetch the older values are sent.
    engine::RemoteConfig::get().fetch(playerID_ == lastPlayerID ? cacheSeconds : 0, [this](bool) { sendTags(); });
}

void FirebaseConfigHelper::sendTags() const {
    ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator();
    if (!server || server->getPlayerID() != playerID_) return;
    engine::RemoteConfig& config = engine::RemoteConfig::get();
    config.activate();
    BValue::Map tags;
    for (const std::string& key : config.getKeysByPrefix("vxn_tag_")) tags[key] = config.getString(key);
    server->updateFirebaseRemoteConfigTags(BValue::Map{{"tags", std::move(tags)}});
}
