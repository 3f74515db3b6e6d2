#pragma once

#include "Classes/Audio/MusicTriggersManager.h"
#include "Classes/Memories/MemoriesMusicTrigger.h"

// Lets the music follow the memory that is being played.
class MemoriesMusicTriggersManager : public MusicTriggersManager {
public:
    // To be made on the main thread.
    static MemoriesMusicTriggersManager& getInstance();

    void loadMusicTriggersConfig(const std::string& path);
    void loadProgress();

private:
    std::vector<sMemMusicTriggerInfo> memTriggerInfos_;
};
