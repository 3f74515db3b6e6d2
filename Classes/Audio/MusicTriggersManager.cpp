/*
 * Decides which trigger has the music and starts its collage. The config fills triggerInfos_,
 * loadProgress builds the triggers from it, and each story point then runs updateTriggers, which
 * keeps, replaces or ends the active one. activeTrigger_ merely points into triggers_, so it has
 * to be cleared before its trigger is erased.
 */
#include "Classes/Audio/MusicTriggersManager.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/JsonFields.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Story/StoryLine.h"
#include "engine/scene/Stage.h"

MusicTriggersManager& MusicTriggersManager::getInstance() {
    static MusicTriggersManager instance;
    return instance;
}

MusicTriggersManager::MusicTriggersManager() : AudioProvider(AudioManager::getInstance()) { StoryLine::getInstance().addStoryLineListener(this); }

MusicTriggersManager::~MusicTriggersManager() {
    // The HUD goes with the stage.
    if (IMainSessionGui* hud = engine::Stage::exists() ? GuiManager::getInstance().getMainGui() : nullptr) hud->delMainGuiListener(this);
}

void MusicTriggersManager::loadMusicTriggersConfig(const std::string& path) {
    static const JsonFields<sMusicTriggerInfo> fields{{"music_collage_id", &sMusicTriggerInfo::musicCollageId},
                                                      {"start_goal", &sMusicTriggerInfo::startGoal},
                                                      {"finish_goal", &sMusicTriggerInfo::finishGoal}};
    const rapidjson::Document config = readJsonFile(path);
    if (const rapidjson::Value* triggers = memberOf(config, "triggers")) readJson(*triggers, triggerInfos_, fields);
}

void MusicTriggersManager::resetProgress() {
    activeTrigger_ = nullptr;
    triggers_.clear();
}

// Adds to triggers_ without emptying it, so after an earlier load resetProgress has to come first,
// or the unfinished triggers would be there twice.
void MusicTriggersManager::loadProgress() {
    if (!GameDirector::getInstance().isLoadingSceneOpened()) stopCurrentlyPlayingMusicCollage();
    for (const sMusicTriggerInfo& info : triggerInfos_) addTrigger(std::make_unique<MusicTrigger>(info));
}

void MusicTriggersManager::addTrigger(std::unique_ptr<MusicTrigger> trigger) {
    trigger->calculateState();
    if (trigger->isFinish()) return;
    // The vector may move its pointers as it grows, but the trigger itself stays where it is, so
    // activeTrigger_ remains valid. The first one in progress wins; later ones just wait in the
    // list.
    MusicTrigger& added = *triggers_.emplace_back(std::move(trigger));
    if (activeTrigger_ || !added.isInProgress()) return;
    activeTrigger_ = &added;
    runWithTransitionCheck();
}

void MusicTriggersManager::updateTriggers() {
    // As long as the active trigger is in progress, the others aren't told of the story point.
    // They catch up in the loop below.
    if (activeTrigger_) activeTrigger_->notifyStoryPointReached();
    if (activeTrigger_ && activeTrigger_->isInProgress()) return;
    // One that only waits for its place again plays on until another begins.
    const bool isOver = activeTrigger_ && activeTrigger_->isFinish();
    if (isOver) {
        activeTrigger_ = nullptr;
        std::erase_if(triggers_, [](const auto& trigger) { return trigger->isFinish(); });
    }
    for (const auto& trigger : triggers_) {
        trigger->notifyStoryPointReached();
        if (!trigger->isInProgress()) continue;
        activeTrigger_ = trigger.get();
        return runWithTransitionCheck();
    }
    // Reached when no trigger took over. Silence follows only if the active one finished, not if
    // it fell back to unstarted.
    if (isOver) stopCurrentlyPlayingMusicCollage();
}

void MusicTriggersManager::runWithTransitionCheck() {
    // activeTrigger_ stays set, so a later runActiveTrigger still finds it.
    if (GameDirector::getInstance().isLoadingSceneOpened()) return;
    if (!MemoriesManager::getInstance().isMemTransitionRunning()) return runActiveTrigger();
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->addMainGuiListener(this);
}

void MusicTriggersManager::runActiveTrigger() {
    // Read when the title card goes, not when the wait began: a trigger that ended meanwhile isn't
    // played.
    if (activeTrigger_) runMusicCollage(activeTrigger_->getMusicCollageID());
}

void MusicTriggersManager::onTransitionEffectHideBegin(const std::string& transitionID) {
    if (transitionID == "TT_MEM_START" || transitionID == "TT_MEM_END") runActiveTrigger();
}
