#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Audio/MusicTrigger.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Story/StoryLineListener.h"

#include <memory>
#include <vector>

// Lets the music follow the story: of the triggers that are in progress, the first in the file plays.
class MusicTriggersManager : public AudioProvider, public StoryLineListener, public MainSessionGuiListener {
public:
    // To be made on the main thread.
    static MusicTriggersManager& getInstance();
    MusicTriggersManager();
    ~MusicTriggersManager() override;

    void loadMusicTriggersConfig(const std::string& path);
    void resetProgress();
    void loadProgress();

    void updateTriggers();
    // Not under the loading screen, which has music of its own; and under the title card of a memory only when that goes.
    void runWithTransitionCheck();
    void runActiveTrigger();
    bool isActiveTriggerExist() const { return activeTrigger_; }

    void onStoryPointReached(const std::string&) override { updateTriggers(); }
    void onTransitionEffectHideBegin(const std::string& transitionID) override;

protected:
    // For managers with triggers of another kind.
    void addTrigger(std::unique_ptr<MusicTrigger> trigger);

private:
    std::vector<sMusicTriggerInfo> triggerInfos_;
    std::vector<std::unique_ptr<MusicTrigger>> triggers_;
    MusicTrigger* activeTrigger_ = nullptr;
};
