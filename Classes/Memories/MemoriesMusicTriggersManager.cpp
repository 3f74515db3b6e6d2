#include "Classes/Memories/MemoriesMusicTriggersManager.h"

MemoriesMusicTriggersManager& MemoriesMusicTriggersManager::getInstance() {
    static auto* const instance = new MemoriesMusicTriggersManager; // outlives the audio and the story line
    return *instance;
}

void MemoriesMusicTriggersManager::loadMusicTriggersConfig(const std::string&) {}
void MemoriesMusicTriggersManager::loadProgress() {}
