#include "Classes/Director/GameDirector.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/MusicTriggersManager.h"
#include "Classes/Data/DataManager.h"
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
#include "Classes/Offers/SOffersManager.h"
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

namespace {

constexpr const char* restoreTimer = "RESTORE_PROGRESS";

template <class Manager> Manager& the() { return Manager::getInstance(); }

// Whoever works with a copy of the player's progress, in the order of loading. Nobody is loaded who doesn't say here how he forgets.
struct ProgressHolder {
    // Newer data also takes what a reload leaves: it may be another player's.
    void (*reset)(bool newData);
    void (*load)(bool keepEnergy);
};

constexpr ProgressHolder progressHolders[] = {
    {[](bool newData) { if (newData) the<MemoriesManager>().setProgressLoaded(false); }, [](bool) { the<MemoriesManager>().loadProgress(); }},
    {[](bool) { the<StoryLine>().reset(); }, [](bool) { the<StoryLine>().loadProgress(); }},
    {[](bool) { the<InterestPointsManager>().resetProgress(); }, [](bool) { the<InterestPointsManager>().loadProgress(); }},
    {[](bool) { the<PhotoStorage>().resetProgress(); }, [](bool) { the<PhotoStorage>().loadStoredPhotos(); }},
    {[](bool) {}, [](bool) { the<CharactersManager>().initChars(); }}, // only rooms ask for them
    {[](bool) { the<QuestsManager>().reset(); }, [](bool) { the<QuestsManager>().loadProgress(); }},
    {[](bool) { the<TutorialsSystem>().resetProgress(); }, [](bool) { the<TutorialsSystem>().loadProgress(); }},
    {[](bool newData) { if (newData) the<InventorySystem>().resetInventoryData(); },
     [](bool keepEnergy) { the<InventorySystem>().loadFromProfile(false, keepEnergy); }},
    {[](bool) { the<MessagesManager>().resetProgress(); }, [](bool) { the<MessagesManager>().loadProgress(); }},
    {[](bool) { the<DialogHistory>().resetProgress(); }, [](bool) { the<DialogHistory>().loadProgress(); }},
    {[](bool) { the<GuiManager>().resetProgress(); }, [](bool) {}},
    {[](bool newData) { the<AdsManager>().resetProgress(newData); }, [](bool) { the<AdsManager>().loadProgress(); }},
    {[](bool newData) { if (newData) the<SOffersManager>().clearSOfferInfo(); }, [](bool) {}}, // the loading scene restores them
    {[](bool) { the<MusicTriggersManager>().resetProgress(); }, [](bool) { the<MusicTriggersManager>().loadProgress(); }},
    {[](bool) { the<MemoriesMusicTriggersManager>().resetProgress(); }, [](bool) { the<MemoriesMusicTriggersManager>().loadProgress(); }},
    {[](bool) { the<CollectiblesManager>().resetProgress(); }, [](bool) { the<CollectiblesManager>().loadProgress(); }},
    {[](bool newData) { the<AchievementsManager>().resetProgress(newData); }, [](bool) { the<AchievementsManager>().loadProgress(); }},
};

} // namespace

void GameDirector::resetProgress() {
    for (const ProgressHolder& holder : progressHolders) holder.reset(false);
}

void GameDirector::forgetProgress() {
    engine::Stage::get().scheduler().unschedule(this, restoreTimer);
    closeSession(); // what it did from here on would be written into the next player's progress
    GuiManager::getInstance().cleanupManager();
    progressInUse_ = false;
    if (!gameDataLoaded_) return; // the managers hold nothing yet, and are the loading thread's
    for (const ProgressHolder& holder : progressHolders) holder.reset(true);
}

void GameDirector::loadProgress(bool skipSeasonOfferCheck, bool keepEnergy) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (profile.isProgressLoaded()) {
        if (communicator_) profile.setPlayerIdForCrashlytics(communicator_->getPlayerID());
        for (const ProgressHolder& holder : progressHolders) holder.load(keepEnergy);
        progressInUse_ = true;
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
    sStoryJumpInfo jump = getStoryJumpInfoFromString(profile.getSJStringForProgressRestore(), '@', true);
    const sGamePartInfo* story = DataManager::getInstance().getGamePartInfo("STORY_1");
    if (jump.id.empty() && story) jump = getStoryJumpInfoFromString(story->startChapter + '@', '@', true); // the chapter is no more
    sendForcedRequestForProgressRestore(jump);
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
    engine::Stage::get().scheduler().schedule(this, restoreTimer, [this, jump](float) { sendForcedRequestForProgressRestore(jump); },
                                              {.times = 1, .delay = restorePause_});
}
