#include "Classes/Director/GameSurroundings.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Metrics/ReportingEventsManager.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/social/BGameService.h"

namespace {

BProfileManager& deviceStore() { return *BGameManager::getInstance()->getProfileManager(); }

class AroundData : public DataSurroundings {
    int nearestScreenRatio() override { return GameDirector::getInstance().getNearestScreenRatio(); }
    bool isScreenWide() override { return GameDirector::getInstance().getAdaptiveScreenRatio(); }
    IConditionsChecker* storyLine() override { return &StoryLine::getInstance(); }
    bool isStoryPointReached(const std::string& point) override { return StoryLine::getInstance().isPointReached(point); }
    std::string currentMemoryAct() override { return MemoriesManager::getInstance().getCurrentMemorieActInfo().id; }
    void applyTempoParams(const BValue::Map& params) override { InventorySystem::getInstance().parseTempoParams(params); }
    bool loadAutoPlayDialogEnable(bool) override { return PlayerProfile::getInstance().loadAutoPlayDialogEnable(); }
    bool loadAutoPlayComicsEnable(bool) override { return PlayerProfile::getInstance().loadAutoPlayComicsEnable(); }

    std::string withPlayerID(const std::string& deeplink) override {
        std::string link = deeplink;
        PlayerProfile::getInstance().setPlayerIDToDeeplink(link);
        return link;
    }
};

class AroundProfile : public ProfileSurroundings {
    static MemoriesManager& memories() { return MemoriesManager::getInstance(); }

    ServerCommunicator* getServerCommunicator() override { return GameDirector::getInstance().getServerCommunicator(); }
    void setMemSaveValue(const std::string& name, const BValue& value) override { memories().setMemSaveValue(name, value); }
    std::string getMemSaveString(const std::string& name, const std::string& otherwise) override { return memories().getMemSaveString(name, otherwise); }
    BValue getMemSaveBValue(const std::string& name, const BValue& otherwise) override { return memories().getMemSaveBValue(name, otherwise); }
    void setMemDialogHistory(const std::string& key, const BValue& value) override { memories().setMemDialogHistory(key, value); }
    BValue getMemDialogHistory(const std::string& key, const BValue& otherwise) override { return memories().getMemDialogHistory(key, otherwise); }
    void setActLocation(const std::string& sceneID) override { memories().setActLocation(sceneID); }
    void openGameScene(const std::string& sceneID, bool closeAnimated) override { GameDirector::getInstance().openGameScene(sceneID, "", closeAnimated); }
    void reloadViewsForChapter() override { ViewsLoader::getInstance().reloadViewsForChapter(); }
    void reportEvent(int type, const BValue::Map& parameters) override { MetricEventsManager::getInstance().reportEvent(eMetricType{type}, parameters); }
    void reportEpisodeStart(const std::string& episode) override { ReportingEventsManager::getInstance().sendExternalProvidersEvent(EPET_EPISODE_START, episode); }
    void setPlayerIdForFirebase(const std::string& playerID) override { BGameService::getInstance().setPlayerIdForFirebase(playerID); }
    bool isInventoryDataLoaded() override { return InventorySystem::getInstance().isInventoryDataLoaded(); }
};

class AroundAudio : public AudioSurroundings {
    BValue loadDeviceValue(const std::string& key, const BValue& otherwise) override { return deviceStore().getValue(key, otherwise); }
    std::string musicFadeInType() override { return DataManager::getInstance().getGameMainInfo().musicFadeInType; }
    std::string musicFadeOutType() override { return DataManager::getInstance().getGameMainInfo().musicFadeOutType; }
    bool isLoadingStopped() override { return TasksPool::isForceStop(); }
    void reportSettingsChange(const BValue::Map& parameters) override { MetricEventsManager::getInstance().reportEvent(eMetricType::SETTINGS_CHANGE, parameters); }

    void saveDeviceValue(const std::string& key, const BValue& value) override {
        deviceStore().setValue(key, value);
        if (value.checkType(BValue::BOOL)) deviceStore().flushData(); // volumes come with every move of a slider
    }
};

} // namespace

void connectSurroundings() {
    static AroundData aroundData;
    static AroundProfile aroundProfile;
    static AroundAudio aroundAudio;
    DataManager::getInstance().setSurroundings(&aroundData);
    PlayerProfile::getInstance().setSurroundings(&aroundProfile);
    AudioManager::getInstance()->setSurroundings(aroundAudio);
    AdsManager::getInstance().addAdsManagerListener(AudioManager::getInstance());
}
