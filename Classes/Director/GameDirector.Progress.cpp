#include "Classes/Director/GameDirector.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/MusicTriggersManager.h"
#include "Classes/Data/StoryJumpInfo.h"
#include "Classes/Dialogs/DialogHistory.h"
#include "Classes/Director/LoadingTasks.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/MemoriesMusicTriggersManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Phone/PhotoStorage.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Settings/PushNotificationsManager.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Stage.h"

#include <algorithm>

void GameDirector::resetProgress() {
    StoryLine::getInstance().reset();
    InterestPointsManager::getInstance().resetProgress();
    PhotoStorage::getInstance().resetProgress();
    QuestsManager::getInstance().reset();
    TutorialsSystem::getInstance().resetProgress();
    MessagesManager::getInstance().resetProgress();
    DialogHistory::getInstance().resetProgress();
    GuiManager::getInstance().resetProgress();
    AdsManager::getInstance().resetProgress();
    MusicTriggersManager::getInstance().resetProgress();
    MemoriesMusicTriggersManager::getInstance().resetProgress();
    CollectiblesManager::getInstance().resetProgress();
    AchievementsManager::getInstance().resetProgress();
}

void GameDirector::loadProgress(bool skipSeasonOfferCheck, bool keepEnergy) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (profile.isProgressLoaded()) {
        if (communicator_) profile.setPlayerIdForCrashlytics(communicator_->getPlayerID());
        MemoriesManager::getInstance().loadProgress();
        StoryLine::getInstance().loadProgress();
        InterestPointsManager::getInstance().loadProgress();
        PhotoStorage::getInstance().loadStoredPhotos();
        CharactersManager::getInstance().initChars();
        QuestsManager::getInstance().loadProgress();
        TutorialsSystem::getInstance().loadProgress();
        InventorySystem::getInstance().loadFromProfile(skipSeasonOfferCheck, keepEnergy);
        MessagesManager::getInstance().loadProgress();
        DialogHistory::getInstance().loadProgress();
        AdsManager::getInstance().loadProgress();
        MusicTriggersManager::getInstance().loadProgress();
        MemoriesMusicTriggersManager::getInstance().loadProgress();
        CollectiblesManager::getInstance().loadProgress();
        AchievementsManager::getInstance().loadProgress();
    }
    if (!skipSeasonOfferCheck) SeasonOffersManager::getInstance().checkSeasonOfferSystemEnabled();
    loadLocalProgress();
}

void GameDirector::loadLocalProgress() { AudioManager::getInstance()->loadLocalProgress(); }

// --- Reloading

void GameDirector::reloadProgressAsync() {
    TasksPool::getInstance().waitFor(LoadingTasks::chapterViews); // of a reload that this one overtakes
    if (PlayerProfile::getInstance().isNeedToRestoreIncompatibleProgress()) return restoreIncompatibleProgress();
    reloadProgressInternalAsync();
}

// The progress belongs to the main thread: only the chapter's views are left to another.
void GameDirector::reloadProgressInternalAsync() {
    if (!languageChanged_) MemoriesManager::getInstance().setProgressLoaded(false);
    reloadProgress(false);
    if (!jumpToStartChapter()) onProgressReloaded();
}

void GameDirector::reloadProgress(bool keepEnergy) {
    if (!languageChanged_) reloadProgressInternal(keepEnergy);
}

void GameDirector::reloadProgressInternal(bool keepEnergy) {
    resetProgress();
    loadProgress(false, keepEnergy);
    ViewsLoader::getInstance().preloadScenesViews();
    ViewsLoader::getInstance().reloadCutscenesViews();
    PlayerProfile& profile = PlayerProfile::getInstance();
    profile.firstPlayInit();
    profile.savePreviousLocationID("");
    profile.applyMidChapterSwitchByTrigger();
}

void GameDirector::onProgressReloaded() {
    if (languagePackProcessed_.exchange(false)) {
        BStringManager& strings = *BGameManager::getInstance()->getStringManager();
        strings.setupLanguage(strings.getLanguageType(), true);
        PlayerProfile::getInstance().saveCurrentLanguage(BStringManager::getStringFromLanguageType(strings.getLanguageType()));
    }
    languageChanged_ = false;
    AudioManager::getInstance()->resetAudioManagerState();
    PushNotificationsManager::getInstance().enableNotifications(true);
    PushNotificationsManager::getInstance().clearNotificationsTimers();
    TasksPool::getInstance().runTask(LoadingTasks::chapterViews, [chapter = PlayerProfile::getInstance().getCurrentChapterID()] {
        ViewsLoader::getInstance().reloadViewsForChapter(chapter);
    });
}

bool GameDirector::checkDeviceAsyncCapability() {
    ServerCommunicator* server = getInstance().getServerCommunicator();
    const std::string version = server ? server->getOSVersion() : "";
    return !version.starts_with('5') && !version.starts_with('6');
}

// --- Jumps that take the place of a reload

std::string GameDirector::getPlayerChapterString() const {
    const PlayerProfile& profile = PlayerProfile::getInstance();
    std::string text = MemoriesManager::getInstance().isCurrentlyInMemories() ? profile.getPreviousGamePartChapterID() : profile.getCurrentChapterID();
    text += '@';
    for (const std::string& variant : profile.getSignificantForStoryChoicesVariants()) text += variant;
    return text;
}

// A save that this version can't read becomes the beginning of its chapter.
void GameDirector::restoreIncompatibleProgress() {
    if (!communicator_) return;
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (profile.isNarrativeFinish()) profile.restoreNarrativeFinishProgress();
    profile.setIsEnergyStartValueInited(true);
    profile.setIsHintsStartValueInited(true);
    StoryLine::getInstance().loadProgress();

    // Kept until the jump is done, for a restore that the end of the game cuts short.
    if (profile.getSJStringForProgressRestore().empty()) profile.setSJStringForProgressRestore(getPlayerChapterString());
    restorePause_ = 0;
    sendForcedRequestForProgressRestore(getStoryJumpInfoFromString(profile.getSJStringForProgressRestore(), '@', true));
}

bool GameDirector::jumpToStartChapter() {
    std::string text = std::exchange(settings_.storyJump, {});
    if (text.empty()) return false;
    if (text.find('@') == std::string::npos) text += '@';
    sStoryJumpInfo jump = getStoryJumpInfoFromString(text, '@', false);
    if (jump.id.empty()) {
        engine::logError("[GameDirector::jumpToStartChapter] the story has no \"%s\"", text.c_str());
        return false;
    }
    // The choices that it doesn't name are made with their first answers, and remembered like any others.
    while (!isStoryJumpStringValid(text)) text += 'A';
    sendForcedRequestForProgressRestore(getStoryJumpInfoFromString(text, '@', false));
    return true;
}

void GameDirector::sendForcedRequestForProgressRestore(const sStoryJumpInfo& jump) {
    if (!communicator_) return;
    const auto onJumped = [this, jump](bool done) {
        if (!done) return retryProgressRestore(jump);
        // Else the loading scene has begun anew, to fetch them.
        if (DlcGroupsManager::getInstance().isPlayerRequiredGroupsLoadedAndProcessed()) onProgressReloaded();
    };
    const auto onAnswered = [this, jump, onJumped](const BValue&, const BValue&) {
        for (const char* tag : {"ENERGY", "BONUS_ENERGY", "HINTS_AMOUNT", "MONITOR_DATA"}) communicator_->addLockToSaveFlagReset(tag);
        communicator_->applyStoryJump(jump, onJumped);
    };
    communicator_->forceSendRequest(onAnswered, [this, jump](const BValue&, const BValue&) { retryProgressRestore(jump); });
}

void GameDirector::retryProgressRestore(const sStoryJumpInfo& jump) {
    restorePause_ = std::clamp(restorePause_ * 2, 1.0, 30.0);
    engine::Stage::get().scheduler().schedule(this, "RESTORE_PROGRESS", [this, jump](float) { sendForcedRequestForProgressRestore(jump); },
                                              {.times = 1, .delay = restorePause_});
}
