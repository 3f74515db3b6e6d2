#pragma once

#include "Classes/Audio/MusicTrigger.h"

struct sMemMusicTriggerInfo : sMusicTriggerInfo {
    std::string locationOnly; // empty: anywhere
};

// A stretch of a memory that has music of its own. Outside the memories it is over.
class MemoriesMusicTrigger : public MusicTrigger {
public:
    explicit MemoriesMusicTrigger(const sMemMusicTriggerInfo& info) : MusicTrigger(info), location_(info.locationOnly) {}

    const std::string& getLocation() const { return location_; }
    bool isInCorrectLocation() const;

    void calculateState() override;
    void notifyStoryPointReached() override;

private:
    std::string location_;
};
