#include "Classes/Profile/PlayerProfile.h"

#include "Classes/Data/DataManager.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"

namespace {

// Null before the game has made it.
BProfileManager* device() { return BGameManager::getInstance()->getProfileManager(); }

} // namespace

bool PlayerProfile::deviceSwitch(const std::string& key, bool otherwise) const { return device() ? device()->getBool(key, otherwise) : otherwise; }

void PlayerProfile::saveDeviceSwitch(const std::string& key, bool enabled) {
    if (!device()) return;
    device()->setBool(key, enabled);
    device()->flushData();
}

int PlayerProfile::deviceNumber(const std::string& key, int otherwise) const { return device() ? device()->getInt(key, otherwise) : otherwise; }

void PlayerProfile::saveDeviceNumber(const std::string& key, int number) {
    if (device()) device()->setInt(key, number);
}

bool PlayerProfile::loadAutoPlayDialogEnable() const { return deviceSwitch("AP_D_ON", data_.getGameMainInfo().autoPlayDialoguesDefault); }

void PlayerProfile::saveAutoPlayDialogEnable(bool enabled) {
    data_.setDialogAutoPlayEnable(enabled);
    saveDeviceSwitch("AP_D_ON", enabled);
}

bool PlayerProfile::loadAutoPlayComicsEnable() const { return deviceSwitch("AP_C_ON", data_.getGameMainInfo().autoPlayComicsDefault); }

void PlayerProfile::saveAutoPlayComicsEnable(bool enabled) {
    data_.setComicsAutoPlayEnable(enabled);
    saveDeviceSwitch("AP_C_ON", enabled);
}

void PlayerProfile::saveAutoPlayEnable(bool comics, bool dialogs) {
    saveAutoPlayComicsEnable(comics);
    saveAutoPlayDialogEnable(dialogs);
}

bool PlayerProfile::isCurrentLanguageKorean() const {
    return device() && device()->getString("CURRENT_LANGUAGE", "") == BStringManager::getLanguageCodeFromLanguageType(LanguageType::KOREAN);
}

void PlayerProfile::setCurrentLoadingScreenType(int type) {
    saveDeviceNumber("LOADING_SCREEN_TYPE", type);
    setIntToTag("PLAYER", "LOADING_SCREEN_TYPE", type);
    if (device()) device()->flushData();
}

void PlayerProfile::determineCurrentLoadingScreenType() {
    setCurrentLoadingScreenType(getCurrentGamePart().find("EXPLORATION") != std::string::npos ? LST_EXPLORATION : LST_STORY);
}
