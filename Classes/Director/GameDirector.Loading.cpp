#include "Classes/Director/GameDirector.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/MusicTriggersManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/LoadingTasks.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Hints/LocationsNavigator.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Memories/MemoriesMusicTriggersManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Settings/PushNotificationsManager.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/particles/BMagicManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <chrono>
#include <thread>

namespace {

constexpr const char* resourceDatabase = "data/resdb/resources.json";

std::string resourcePath(const std::string& id) { return BGameManager::getInstance()->getResourceManager()->getResPath(id); }

} // namespace

// What the loading screen itself needs.
void GameDirector::loadGameDataBeforeUpdateBalance() {
    BGameManager& game = *BGameManager::getInstance();
    game.getResourceManager()->loadResFile(resourceDatabase);
    ViewsLoader::getInstance().parseViewsLoaderConfig(resourcePath("VIEWS_LOADER_CONFIG"));
    game.getBGDManager()->loadSingleViewInfo(ViewsLoader::getViewsPath(), "loading_screen.json", true);
    MetricEventsManager::getInstance().loadConfig(resourcePath("METRIC_EVENTS_CONFIG"));
    AudioManager::getInstance()->loadSoundsResConfigs("data/resdb/sounds/");
    AudioManager::getInstance()->initManager();
}

void GameDirector::loadGameDataAsync() {
    if (std::exchange(gameDataRequested_, true)) return;
    TasksPool::getInstance().runTask(LoadingTasks::configs, [this] { loadGameConfigs(); });
    loadParticles();
}

void GameDirector::loadParticles() {
    const std::string file = "res_anim/particles/share.ptc";
    BMagicManager* particles = BGameManager::getInstance()->getMagicManager();
    if (!particles || particles->isPtcFileLoaded(file) || !engine::Files::get().exists(file)) return;
    if (particles->loadEmittersFromFile(file)) particles->closeFiles();
}

void GameDirector::loadGameConfigs() {
    DataManager& data = DataManager::getInstance();
    const std::function<void()> steps[] = {
        [&] { BGameManager::getInstance()->getResourceManager()->loadResFile(resourceDatabase); },
        [&] { data.loadItemInfos("data/items", ""); },
        [&] { data.loadCharacters("data/chars", ""); },
        [&] { data.loadDialogs("data/dialogs"); },
        [&] { data.loadJournalNotes("data/journal_notes"); },
        [&] { data.loadWindows("data/windows"); },
        [&] { InventorySystem::getInstance().parseEnergyConfig("energy.json"); },
        [&] { data.parseGameMainConfig("data/main_config.json"); }, // and the server's tuning, which has the last word
        [&] { data.loadPhoneCameraTemplates(resourcePath("PHONE_CAMERA_TEMPLATES_CONFIG")); },
        [&] { data.loadCSDialogsIDs(resourcePath("CS_DIALOGS_CONFIG")); },
        [&] { data.loadPhoneMapConfig(resourcePath("PHONE_MAP_CONFIG")); },
        [&] { data.loadScenesConfigs("data/scenes", ""); },
        [&] { data.loadTransitionEffectConfig(resourcePath("TRANSITION_EFFECT_CONFIG")); },
        [&] { data.parseChaptersSwitchersConfig("data/chapters_switchers_config.json"); },
        [&] { setupScenesLogicFunc(); },
        [&] { loadGameLogics(); },
        [&] { QuestsManager::getInstance().loadQuestsConfig(resourcePath("QUESTS_CONFIG")); },
        [&] { MusicTriggersManager::getInstance().loadMusicTriggersConfig(resourcePath("MUSIC_TRIGGERS")); },
        [&] { InterestPointsManager::getInstance().loadPointsOfInterestsConfig(resourcePath("POINTS_OF_INTERESTS_CONFIG")); },
        [&] { MessagesManager::getInstance().loadConversations("data/conversations"); },
        [&] { TutorialsSystem::getInstance().loadTutorialsConfig(resourcePath("TUTORIAL_CONFIG")); },
        [&] { InterestPointsManager::getInstance().parseLocationsLinks(resourcePath("LOCATIONS_LINKS")); },
        [&] { PushNotificationsManager::getInstance().loadPushNotificationsConfig("data/configs/push_notifications_config.json"); },
        [&] { LocationsNavigator::getInstance().parseLocationsLinks(resourcePath("LOCATIONS_LINKS")); },
        [&] { AdsManager::getInstance().loadAdsConfig("ads_config.json"); },
        [&] {
            CollectiblesManager::getInstance().initWithCollectiblesConfig(resourcePath("COLLECTIBLES_CONFIG"));
            CollectiblesManager::getInstance().parseLocationsLinks(resourcePath("LOCATIONS_LINKS"));
        },
        [&] { AchievementsManager::getInstance().initWithAchievementsConfig(resourcePath("ACHIEVEMENTS_CONFIG")); },
        [&] {
            MemoriesManager& memories = MemoriesManager::getInstance();
            memories.parseMemoriesConfig(resourcePath("MEMORIES_CONFIG"));
            memories.parseSpawnPoolConfig(resourcePath("MEMORIES_SPAWN_POOL"));
            memories.parseMemoriesPresetsConfig(resourcePath("MEMORIES_PRESETS"));
        },
        [&] { QuestsManager::getInstance().loadQuestsConfig("data/configs/quests_memories_config.json"); },
        [&] { InterestPointsManager::getInstance().loadMemoriesPointOfInterestsConfig("data/configs/points_of_interests_memories_config.json"); },
        [&] { data.parseSlotMachineConfig("data/configs/slot_machine_config.json"); },
        [&] { data.parseSlotMachineChancesConfig("data/configs/slot_machine_chances.json"); },
        [&] { MemoriesMusicTriggersManager::getInstance().loadMusicTriggersConfig("data/configs/mem_music_triggers.json"); },
    };
    for (const auto& step : steps) {
        if (TasksPool::isForceStop()) return;
        try {
            step();
        } catch (const std::exception& error) { // the others' files are sound
            engine::logError("[GameDirector::loadGameConfigs] a step failed: %s", error.what());
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10)); // room for the loading screen, on a device with few cores
    }
}

void GameDirector::loadViews() {
    BGameManager::getInstance()->getBGDManager()->clearViewInfoMap();
    ViewsLoader::getInstance().preloadBasicViews();
}

bool GameDirector::isLoadingViews() const {
    const TasksPool& tasks = TasksPool::getInstance();
    return tasks.isTaskRunning(LoadingTasks::views) || tasks.isTaskRunning(LoadingTasks::toolset) || tasks.isTaskRunning(LoadingTasks::chapterViews);
}

void GameDirector::onTaskCompleted(const std::string& name) {
    TasksPool& tasks = TasksPool::getInstance();
    if (name == LoadingTasks::configs) {
        MemoriesManager::getInstance().getMemoriesProgress().updateCurrentLevelInfo(); // reads the progress, so not on the loading thread
        tasks.runTask(LoadingTasks::views, [this] { loadViews(); });
    } else if (name == LoadingTasks::views) {
        tasks.runTask(LoadingTasks::toolset, [&toolset = ResourcesManageToolset::getInstance()] { toolset.init(); });
    } else if (name == LoadingTasks::toolset) {
        gameDataLoaded_ = true;
        listeners_.each([](GameDirectorListener& listener) { listener.onAllGameDataLoaded(); });
    } else if (name == LoadingTasks::chapterViews) {
        listeners_.each([](GameDirectorListener& listener) { listener.onProgressReloaded(); });
    }
}

// --- Scripts

std::vector<SceneLogicRegistration>& SceneLogicRegistration::all() {
    static std::vector<SceneLogicRegistration> registrations;
    return registrations;
}

std::vector<CloseupLogicRegistration>& CloseupLogicRegistration::all() {
    static std::vector<CloseupLogicRegistration> registrations;
    return registrations;
}

void GameDirector::setupScenesLogicFunc() {
    std::set<std::pair<std::string_view, std::string_view>> taken;
    for (const auto& [sceneID, modeIDs, factory] : SceneLogicRegistration::all()) {
        for (const std::string_view modeID : modeIDs) {
            // Which of two would win is up to the linker.
            if (taken.emplace(sceneID, modeID).second) DataManager::getInstance().registerSceneLogic(sceneID, modeID, factory);
            else engine::logError("[GameDirector::setupScenesLogicFunc] two scripts for %s in %s", std::string(sceneID).c_str(), std::string(modeID).c_str());
        }
    }
}

void GameDirector::loadGameLogics() {
    for (const auto& [sceneID, closeup, saveKey, factory] : CloseupLogicRegistration::all())
        addCloseupLogicFunc(std::string(closeup), factory, std::string(saveKey), std::string(sceneID));
}

void GameDirector::addCloseupLogicFunc(const std::string& closeup, CloseupLogicFactory factory, const std::string& saveKey, const std::string& sceneID) {
    closeupLogics_.try_emplace(sceneID + "@" + closeup, CloseupEntry{factory, saveKey});
}

void GameDirector::delCloseupLogicFunc(const std::string& closeup, const std::string& sceneID) { closeupLogics_.erase(sceneID + "@" + closeup); }

CloseupLogicFactory GameDirector::getCloseupLogicFunc(const std::string& closeup, const std::string& sceneID) const {
    const auto found = closeupLogics_.find(sceneID + "@" + closeup);
    return found == closeupLogics_.end() ? nullptr : found->second.factory;
}

const std::string& GameDirector::getCUSaveKey(const std::string& closeup, const std::string& sceneID) const {
    static const std::string none;
    const auto found = closeupLogics_.find(sceneID + "@" + closeup);
    return found == closeupLogics_.end() ? none : found->second.saveKey;
}
