#include "Classes/Director/GameDirector.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/HelperUtils.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/Advertisment.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Settings/PushNotificationsManager.h"
#include "Classes/Settings/SettingsWindow.h"
#include "adsystem/Communicator.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"

#include <algorithm>
#include <cmath>

namespace {

// By eZUQState.
constexpr std::string_view siblingStates[] = {
    "",
    "NOT_INSTALLED_AND_NOT_PLAYED", "NOT_INSTALLED_AND_PLAYED_RECENTLY", "NOT_INSTALLED_AND_PLAYED_LONG_AGO",
    "INSTALLED_OUTDATED_VERSION_AND_NOT_PLAYED", "INSTALLED_OUTDATED_VERSION_AND_PLAYED_RECENTLY", "INSTALLED_OUTDATED_VERSION_AND_PLAYED_LONG_AGO",
    "INSTALLED_LATEST_VERSION_AND_NOT_PLAYED", "INSTALLED_LATEST_VERSION_AND_PLAYED_RECENTLY", "INSTALLED_LATEST_VERSION_AND_PLAYED_LONG_AGO",
};

constexpr struct HOModeNames {
    eHOMode mode;
    std::string_view name, inMetrics;
} hoModes[] = {{HOM_WORDS, "WORDS", "WORDS"},
               {HOM_MEM_WORDS, "MEM_WORDS", "WORDS"},
               {HOM_MEM_SILHOUETTES, "MEM_SILHOUETTES", "SILHOUETTES"},
               {HOM_MEM_PAIRS, "MEM_PAIRS", "PAIRS"}};

// A scheme, "://" and something behind it, of a sane length and without control characters.
bool isLink(std::string_view text) {
    constexpr size_t longest = 4096;
    const size_t scheme = text.find("://");
    if (scheme == 0 || scheme == std::string_view::npos || scheme + 3 == text.size() || text.size() > longest) return false;
    return std::ranges::none_of(text, [](unsigned char letter) { return letter < ' ' || letter == 127; });
}

} // namespace

// --- The language

void GameDirector::saveGameLanguage() {
    if (!communicator_) return;
    const std::string code = BGameManager::getInstance()->getProfileManager()->getString("CURRENT_LANGUAGE", "en");
    communicator_->setGameLanguage(code == "kr" ? "ko" : code);
}

void GameDirector::onGameLanguageChanged(const std::string& languageName) {
    if (communicator_) communicator_->forceSendRequest({}, {});
    if (languageName.empty()) return;
    const std::string name = languageName; // the caller's goes with its window
    const LanguageType language = BStringManager::getLanguageTypeFromString(name);

    // First of all: a running dialog holds records that go with the old language.
    closeSession();
    GuiManager::getInstance().cleanupManager();

    BProfileManager& store = *BGameManager::getInstance()->getProfileManager();
    store.setString("CURRENT_LANGUAGE", BStringManager::getLanguageCodeFromLanguageType(language));
    store.flushData();
    saveGameLanguage();
    BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    if (!strings.getSupportedLanguages().contains(language)) strings.addSupportedLanguage(language, "", "", "");
    strings.setupLanguage(language, false);
    DlcGroupsManager::getInstance().reloadDLCDataForLanguageFiles();
    PlayerProfile::getInstance().saveCurrentLanguage(name);
    Advertisment::getInstance().SetLanguage(dataHelper::getVXNLanguageCodeFromLanguageType(strings.getLanguageType()));

    languageChanged_ = true;
    runLoadingLogic();
}

// --- What the platform hands in

void GameDirector::setNotificationsToken(const std::string& token) {
    notificationsToken_ = token;
    if (communicator_) communicator_->setNotificationsToken(token);
}

void GameDirector::pushDeeplinkForHandle(const std::string& link) {
    if (isLink(link)) deeplink_ = link;
}

// --- The sibling game

bool GameDirector::isZUQInstalled() const { return HelperUtils::isApplicationInstalledOnDevice("fennbrook"); }

bool GameDirector::isZUQEverStarted() const {
    const adsystem::Communicator* ads = Advertisment::getInstance().getCommunicator();
    return ads && ads->WasSablewrightGameTriedOnDevice("ZUQAndroid");
}

eZUQState GameDirector::getZUQState() const {
    const std::string installed = isZUQInstalled() ? "INSTALLED_LATEST_VERSION_" : "NOT_INSTALLED_";
    if (!isZUQEverStarted()) return getZUQStateEnumFromString(installed + "AND_NOT_PLAYED");
    const auto lastPlayed = static_cast<int64_t>(PlayerProfile::getInstance().getZUQLastPlayedTs());
    const double daysSince = static_cast<double>(getCurrentTime() - lastPlayed) / 86400;
    const bool recently = lastPlayed == 0 || daysSince <= DataManager::getInstance().getGameMainInfo().zuqLastPlayedDayInterval;
    return getZUQStateEnumFromString(installed + (recently ? "AND_PLAYED_RECENTLY" : "AND_PLAYED_LONG_AGO"));
}

eZUQState GameDirector::getZUQStateEnumFromString(const std::string& name) {
    const auto* found = std::ranges::find(siblingStates, name);
    return found == std::end(siblingStates) ? ZS_UNKNOWN : static_cast<eZUQState>(found - siblingStates);
}

// --- Hidden objects and memories

eHOMode GameDirector::getHOModeFromString(const std::string& name) {
    const auto* found = std::ranges::find(hoModes, name, &HOModeNames::name);
    return found == std::end(hoModes) ? HOM_WORDS : found->mode;
}

std::string GameDirector::getStringFromHOMode(eHOMode mode) {
    const auto* found = std::ranges::find(hoModes, mode, &HOModeNames::mode);
    return std::string(found == std::end(hoModes) ? "WORDS" : found->name);
}

std::string GameDirector::getModeForMetric(eHOMode mode) {
    const auto* found = std::ranges::find(hoModes, mode, &HOModeNames::mode);
    return std::string(found == std::end(hoModes) ? "" : found->inMetrics);
}

std::string GameDirector::getMemoriesModeId() const {
    if (PlayerProfile::getInstance().getCurrentGamePart() != "MEMORIES") return {};
    return MemoriesManager::getInstance().getCurrentMemorieActInfo().startSceneMode;
}

// --- The player

void GameDirector::onSWIDViewStateSwitched(bool opened) {
    if (opened) return;
    GuiManager& gui = GuiManager::getInstance();
    if (gui.getSWIDState() != SWIDS_FAQ) {
        for (const char* window : {"WND_SABLEWRIGHT_ID_WELCOME", "WND_NO_ENERGY"})
            if (gui.isWindowOpen(window)) gui.addCloseWndAction(window);
    }
    if (gui.isWindowOpen("WND_SETTINGS")) {
        if (auto* settings = gui.getWindowAs<SettingsWindow>("WND_SETTINGS")) settings->onSWIDViewStateSwitched(false);
    }
    if (communicator_ && communicator_->isWaitingToReload()) communicator_->reloadPlayer();
    else listeners_.each([](GameDirectorListener& listener) { listener.onSablewrightIDLoggedWithoutReload(); });
    gui.setSWIDState(SWIDS_NONE);
}

void GameDirector::updateDaysInRowAchievement() {
    if (!progressInUse_) return; // the first scene that opens asks again
    const std::string id = "ACH_DAYS_ROW";
    AchievementsManager& achievements = AchievementsManager::getInstance();
    if (!achievements.getAchievementObject(id)) return;
    PlayerProfile& profile = PlayerProfile::getInstance();
    // By the calendar: whoever comes a little earlier than the day before comes the next day all the same.
    const int64_t now = getCurrentTime(), first = profile.getFirstPlayedTime();
    const auto sinceFirst = static_cast<double>(PushNotificationsManager::calculateMidnightTime(now) - PushNotificationsManager::calculateMidnightTime(first ? first : now));
    const int day = static_cast<int>(std::lround(sinceFirst / (24 * 60 * 60))) + 1;
    const int last = profile.getIntFromTag("ACHIEVEMENTS", "LAST_DAY", 0);
    int daysSince = day - (last ? last : profile.getIntFromTag("ACHIEVEMENTS", "LAST_SAVED_DAY", 0));
    if (!last && daysSince == 2) daysSince = 1; // earlier versions may have counted one day less
    if (daysSince == 0 && last) return;
    if (daysSince > 1) achievements.reset(id);
    if (daysSince > 0) achievements.achieve(id); // else the clock was ahead
    profile.setIntToTag("ACHIEVEMENTS", "LAST_DAY", day);
}
