/*
 * Guards both ways of starting the link with one flag, set after the virtual hook returns, and
 * passes on word of loaded player data.
 */
#include "Classes/Server/ServerCommunicator.h"

void ServerCommunicator::startCommunicate() {
    if (started_) return;
    startCommunicateOnce();
    started_ = true;
}

void ServerCommunicator::startCommunicateWithGCInfo(const std::string& playerId, const std::string& playerName) {
    if (started_) return;
    startCommunicateWithGCInfoOnce(playerId, playerName);
    started_ = true;
}

void ServerCommunicator::notifyPlayerDataLoaded() {
    if (listener_) listener_->onPlayerDataLoaded();
}
