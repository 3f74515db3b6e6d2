#include "Classes/Memories/MemoriesMusicTriggersManager.h"

#include "Classes/Data/JsonFields.h"

MemoriesMusicTriggersManager& MemoriesMusicTriggersManager::getInstance() {
    static auto* const instance = new MemoriesMusicTriggersManager; // outlives the audio and the story line
    return *instance;
}

void MemoriesMusicTriggersManager::loadMusicTriggersConfig(const std::string& path) {
    using Info = sMemMusicTriggerInfo;
    using Text = std::string Info::*;
    static const JsonFields<Info> fields{{"music_collage_id", Text(&Info::musicCollageId)},
                                         {"start_goal", Text(&Info::startGoal)},
                                         {"finish_goal", Text(&Info::finishGoal)},
                                         {"location_only", &Info::locationOnly}};
    const rapidjson::Document config = readJsonFile(path);
    if (const rapidjson::Value* triggers = memberOf(config, "triggers")) readJson(*triggers, memTriggerInfos_, fields);
}

// Outside the memories it leaves the music to the story's triggers, which are loaded by now.
void MemoriesMusicTriggersManager::loadProgress() {
    for (const sMemMusicTriggerInfo& info : memTriggerInfos_) addTrigger(std::make_unique<MemoriesMusicTrigger>(info));
}
