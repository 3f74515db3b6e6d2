#include "Classes/Profile/PlayerProfile.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Server/ServerCommunicator.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <algorithm>

namespace {

constexpr int locationUnlocked = 98, locationLocked = 99; // metric events

std::string teleportKey(const char* kind, const std::string& sceneID, const std::string& modeID, const std::string& id) {
    return std::string(kind) + "|" + sceneID + "|" + modeID + "|" + id;
}

} // namespace

void PlayerProfile::savePreviousState() {
    const std::string location = getCurrentLocationID();
    setPreviousGamePart(getCurrentGamePart());
    setPreviousGamePartChapter(getCurrentChapterID());
    setPreviousGamePartLocation(location);
    if (isCurrentlyInMemories()) surroundings_->setActLocation(location);
}

// --- Moving on in the story

void PlayerProfile::switchChapter(const std::string& chapterID, bool closeAnimated, bool openScene, bool memoriesTransition, bool applyScenesStates) {
    const sStoryJumpInfo* jump = data_.getStoryJumpInfo(chapterID);
    if (!jump) return;
    switchChapter(*jump, closeAnimated, openScene, memoriesTransition, applyScenesStates);
    const size_t number = chapterID.find("CH");
    if (number != std::string::npos) surroundings_->reportEpisodeStart(chapterID.substr(number + 2));
}

void PlayerProfile::switchChapter(const sStoryJumpInfo& jump, bool closeAnimated, bool openScene, bool memoriesTransition, bool applyScenesStates) {
    if (getCurrentGamePart() != jump.gamePart) savePreviousState();
    setCurrentChapter(jump.id);
    setCurrentGamePart(jump.gamePart);

    const bool intoMemory = jump.gamePart == "MEMORIES";
    switchWorldState(jump.worldState, !memoriesTransition || intoMemory);
    if (memoriesTransition && !intoMemory) applyMidChapterSwitchByTrigger();

    if (applyScenesStates) {
        for (const auto& [scene, states] : jump.scenesStates) {
            const sSceneStoryJumpState* state = data_.getActualStateForScene(states);
            if (!state) continue;
            if (!state->defaultFilled) setSceneMode(scene, state->mode);
            if (isSceneUnlock(scene) != state->opened) setSceneUnlockWithoutSendingMetric(scene, state->opened);
            if (isSceneTeleportArrowVisible(scene) != state->teleportArrowVisible) setSceneTeleportArrowVisible(scene, state->teleportArrowVisible);
        }
    }
    if (!memoriesTransition && !jump.startScene.empty()) saveLastVisitScene(jump.startScene);
    communicator().clearSessionVariables();
    surroundings_->reloadViewsForChapter();
    if (!openScene) return;
    engine::Stage::get().scheduler().post([this, scene = jump.startScene, closeAnimated] {
        surroundings_->openGameScene(scene.empty() ? loadLastVisitScene() : scene, closeAnimated);
    });
}

void PlayerProfile::switchGamePart(const std::string& gamePartID, bool closeAnimated, bool openScene) {
    const sGamePartInfo* part = data_.getGamePartInfo(gamePartID);
    // Without the chapter it begins with, the player would stand nowhere.
    if (!part || !data_.getStoryJumpInfo(part->startChapter)) return;
    if (getCurrentGamePart() != gamePartID) savePreviousState();
    setCurrentGamePart(gamePartID);
    switchChapter(part->startChapter, closeAnimated, openScene, false, true);
    listeners_.each([&](PlayerProfileListener& listener) { listener.onPlayerProfileGamePartSwitched(gamePartID); });
}

void PlayerProfile::switchWorldState(const std::string& worldStateID, bool applyDefaultModes) {
    setStringToTag("PLAYER", "WORLD_STATE", worldStateID);
    if (applyDefaultModes) applyWorldStateDefaultModes(worldStateID);
}

void PlayerProfile::applyWorldStateDefaultModes(const std::string& worldStateID) {
    const sWorldState* worldState = data_.getWorldStateInfo(worldStateID);
    if (!worldState) return;
    for (const auto& [id, scene] : data_.getScenesInfoMap()) {
        const sSceneStoryJumpState* state = currentStateOf(id);
        if (!state || !state->defaultFilled) continue;
        const auto mode = std::ranges::find_if(worldState->defaultModes, [&](const std::string& name) { return scene.modes.contains(name); });
        if (mode != worldState->defaultModes.end()) setSceneMode(id, *mode);
    }
}

void PlayerProfile::applyMidChapterSwitch(const sMidChapterSwitchInfo& change) {
    switchWorldState(change.worldState, true);
    for (const auto& [scene, mode] : change.scenesModes) setSceneMode(scene, mode);
}

void PlayerProfile::applyMidChapterSwitchByTrigger() {
    const sStoryJumpInfo* chapter = data_.getStoryJumpInfo(getCurrentChapterID());
    if (!chapter) return;
    for (const auto& [name, change] : chapter->midChapterSwitches)
        if (data_.isStoryPointReached(change.trigger)) applyMidChapterSwitch(change);
}

void PlayerProfile::applyMidChapterSwitchByName(const std::string& name) {
    const sStoryJumpInfo* chapter = data_.getStoryJumpInfo(getCurrentChapterID());
    const sMidChapterSwitchInfo* change = chapter ? findById(chapter->midChapterSwitches, name) : nullptr;
    if (change) applyMidChapterSwitch(*change);
}

// --- Scenes

const sSceneStoryJumpState* PlayerProfile::currentStateOf(const std::string& sceneID) const {
    const sStoryJumpInfo* chapter = data_.getStoryJumpInfo(getCurrentChapterID());
    const auto* states = chapter ? findById(chapter->scenesStates, sceneID) : nullptr;
    return states ? data_.getActualStateForScene(*states) : nullptr;
}

void PlayerProfile::setSceneUnlock(const std::string& sceneID, bool unlocked) {
    if (isSceneUnlock(sceneID) == unlocked) return;
    setSceneUnlockWithoutSendingMetric(sceneID, unlocked);
    const sSceneInfo* scene = data_.getSceneInfo(sceneID);
    if (scene && scene->type == ST_LOCATION) surroundings_->reportEvent(unlocked ? locationUnlocked : locationLocked, {{"scene_id", sceneID}});
}

void PlayerProfile::setSceneUnlockWithoutSendingMetric(const std::string& sceneID, bool unlocked) {
    setBoolToTag("LOC_INFO", sceneID + "|LOCKED", unlocked); // true for an open scene, in spite of its name
    listeners_.each([&](PlayerProfileListener& listener) { listener.onPlayerProfileSceneChangeUnlockState(sceneID, unlocked); });
}

std::string PlayerProfile::getSceneMode(const std::string& sceneID) const {
    const sSceneStoryJumpState* state = data_.getSceneInfo(sceneID) ? currentStateOf(sceneID) : nullptr;
    const std::string mode = state ? state->mode : std::string();
    return isCurrentlyInMemories() ? mode : getStringFromTag("LOC_INFO", sceneID + "|MODE", mode);
}

void PlayerProfile::setSceneMode(const std::string& sceneID, const std::string& modeID) {
    setStringToTag("LOC_INFO", sceneID + "|MODE", modeID);
    listeners_.each([&](PlayerProfileListener& listener) { listener.onPlayerProfileSceneChangeMode(sceneID, modeID); });
}

bool PlayerProfile::isTeleportLockAnimTriggerComplete(const std::string& sceneID, const std::string& modeID, const std::string& triggerID) const {
    return getBoolFromTag("TELEPORTS", teleportKey("LOCK", sceneID, modeID, triggerID), false);
}

void PlayerProfile::setTeleportLockAnimTriggerComplete(const std::string& sceneID, const std::string& modeID, const std::string& triggerID) {
    setBoolToTag("TELEPORTS", teleportKey("LOCK", sceneID, modeID, triggerID), true);
}

bool PlayerProfile::isTeleportArrowActionComplete(const std::string& sceneID, const std::string& modeID, const std::string& switcherID) const {
    return getBoolFromTag("TELEPORTS", teleportKey("ARROW", sceneID, modeID, switcherID), false);
}

void PlayerProfile::setTeleportArrowActionComplete(const std::string& sceneID, const std::string& modeID, const std::string& switcherID) {
    setBoolToTag("TELEPORTS", teleportKey("ARROW", sceneID, modeID, switcherID), true);
}

// --- The end of the story, and progress of versions that this one can't read

void PlayerProfile::narrativeFinish() {
    if (isProgressLoaded()) setBoolToTag("PLAYER", "CH12_FINISH", true);
}

void PlayerProfile::restoreNarrativeFinishProgress() {
    if (!isNarrativeFinish()) return;
    switchChapter("CH13", false, false, false, true);
    saveLastVisitScene("MASTER_SUITE");
}

bool PlayerProfile::isNeedToRestoreIncompatibleProgress() const {
    const bool hasPlayed = getFirstPlayedTime() != 0 || getBoolFromTag("PLAYER", "IS_FIRST_PLAY_COMPLETE", false);
    return (hasPlayed && getCurrentGamePart().empty()) || !getSJStringForProgressRestore().empty();
}
