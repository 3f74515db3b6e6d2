#include "Classes/Profile/PlayerProfile.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Server/ServerCommunicator.h"

namespace {

ProfileSurroundings noSurroundings;

} // namespace

PlayerProfile::PlayerProfile() : PlayerProfile(DataManager::getInstance()) {}

PlayerProfile::PlayerProfile(DataManager& data) : data_(data), surroundings_(&noSurroundings) {}

PlayerProfile& PlayerProfile::getInstance() {
    static PlayerProfile profile;
    return profile;
}

void PlayerProfile::setSurroundings(ProfileSurroundings* surroundings) { surroundings_ = surroundings ? surroundings : &noSurroundings; }

ServerCommunicator& PlayerProfile::communicator() const {
    static ServerCommunicator nobody;
    ServerCommunicator* communicator = surroundings_->getServerCommunicator();
    return communicator ? *communicator : nobody;
}

// --- Values by tag and key

bool PlayerProfile::isProgressLoaded() const { return communicator().isProgressLoaded(); }

void PlayerProfile::setFloatToTag(const std::string& tag, const std::string& key, float value) { communicator().setFloat(tag, key, value); }

void PlayerProfile::setIntToTag(const std::string& tag, const std::string& key, int value) { communicator().setInt(tag, key, value); }

void PlayerProfile::setStringToTag(const std::string& tag, const std::string& key, const std::string& value) {
    communicator().setString(tag, key, value);
}

void PlayerProfile::setBoolToTag(const std::string& tag, const std::string& key, bool value) { communicator().setBool(tag, key, value); }

void PlayerProfile::setValueToTag(const std::string& tag, const std::string& key, const BValue& value) { communicator().setValue(tag, key, value); }

float PlayerProfile::getFloatFromTag(const std::string& tag, const std::string& key, float otherwise) const {
    return communicator().getFloat(tag, key, otherwise);
}

int PlayerProfile::getIntFromTag(const std::string& tag, const std::string& key, int otherwise) const {
    return communicator().getInt(tag, key, otherwise);
}

std::string PlayerProfile::getStringFromTag(const std::string& tag, const std::string& key, const std::string& otherwise) const {
    return communicator().getString(tag, key, otherwise);
}

bool PlayerProfile::getBoolFromTag(const std::string& tag, const std::string& key, bool otherwise) const {
    return communicator().getBool(tag, key, otherwise);
}

BValue PlayerProfile::getValueFromTag(const std::string& tag, const std::string& key, const BValue& otherwise) const {
    return communicator().getValue(tag, key, otherwise);
}

BValue PlayerProfile::getValueTag(const std::string& tag) const { return communicator().getTag(tag); }

void PlayerProfile::clearTag(const std::string& tag) { communicator().clearTag(tag); }

void PlayerProfile::replaceTagOnServer(const std::string& tag) {
    communicator().setNewDataRecordedToTag(tag);
    communicator().addSaveFlagToClearOnServer(tag);
}

void PlayerProfile::setMonitoringVariable(const std::string& name, const BValue& value, const BValue& operation) {
    communicator().setMonitoringVariable(name, value, operation);
}

BValue PlayerProfile::getMonitoringVariable(const std::string& name, const BValue& otherwise) const {
    return communicator().getMonitoringVariable(name, otherwise);
}

// --- Values that each act of a memory has for itself

BValue PlayerProfile::playerOrActValue(const std::string& key) const {
    return isCurrentlyInMemories() ? surroundings_->getMemSaveBValue(key, BValue::Null) : getValueFromTag("PLAYER", key, BValue::Null);
}

std::string PlayerProfile::playerOrActText(const std::string& key) const {
    return isCurrentlyInMemories() ? surroundings_->getMemSaveString(key, "") : playerText(key);
}

void PlayerProfile::setPlayerOrActValue(const std::string& key, const BValue& value) {
    if (isCurrentlyInMemories()) surroundings_->setMemSaveValue(key, value);
    else setValueToTag("PLAYER", key, value);
}
