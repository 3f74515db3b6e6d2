#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogHistory.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Nodes/Story/QVStoryLineActionAnim.h"
#include "Classes/SceneTools/AnimTrackedLockModule.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/GameContainerDelegate.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <algorithm>

using namespace sessions;
using engine::Node;
using engine::RefPtr;
using engine::TrackEntry;
using Script = GameContainerDelegate;

namespace {

template <class T> void rememberOnce(std::vector<engine::WeakPtr<T>>& nodes, T& node) {
    std::erase_if(nodes, [&](const auto& known) { return !known || known == &node; });
    nodes.emplace_back(&node);
}

// Mostly sounds, which nobody wants to hear behind a cutscene or a memory's title card.
void playActionTrackOfSameName(BSpineAnimation& animation, const std::string& track) {
    if (!animation.getNodeModule(GNM_SPINE_EXTENDED) || dynamic_cast<QVStoryLineActionAnim*>(&animation)) return;
    if (MemoriesManager::getInstance().isMemTransitionRunning() || (hud() && hud()->isCSRunning())) return;
    views().playActionTrack(&animation, track);
}

bool isLocation(const sSceneInfo* scene) { return scene && scene->type == ST_LOCATION; }

// Else the player would leave this scene for an empty screen.
bool canBeOpened(const std::string& sceneID, const std::string& modeID) {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
    const sSceneModeInfo* mode = scene ? findById(scene->modes, modeID.empty() ? profile().getSceneMode(sceneID) : modeID) : nullptr;
    return mode && mode->logicFactory;
}

} // namespace

template <class... Parameters, class... Arguments> void GameContainer::tellOwn(void (Script::*hook)(Parameters...), Arguments&&... arguments) {
    const RefPtr<Node> alive(&node_);
    if (delegate_) (delegate_.get()->*hook)(arguments...);
}

// --- Skeletons

void GameContainer::listenToSpineAnimation(BSpineAnimation& animation) {
    animation.setBSpineAnimationListener(this);
    rememberOnce(listenedAnimations_, animation);
}

float GameContainer::runSpineAnimation(Node* node, const std::string& track, bool loop, bool lock) {
    const RefPtr<BSpineAnimation> animation(dynamic_cast<BSpineAnimation*>(node));
    if (!animation || track.empty()) return 0;
    listenToSpineAnimation(*animation);
    return startSpineTrack(*animation, animation->playTrack(track, loop ? SLM_LOOP : SLM_ONCE), track, lock);
}

float GameContainer::runMixedSpineAnimation(Node* node, const std::string& track, int trackIndex, bool loop, bool lock) {
    const RefPtr<BSpineAnimation> animation(dynamic_cast<BSpineAnimation*>(node));
    if (!animation || track.empty()) return 0;
    listenToSpineAnimation(*animation);
    return startSpineTrack(*animation, animation->setAnimation(trackIndex, track, loop), track, lock);
}

float GameContainer::startSpineTrack(BSpineAnimation& animation, const TrackEntry* entry, const std::string& track, bool lock) {
    if (!entry) return 0;
    const float duration = entry->getAnimationEnd() - entry->getAnimationStart();
    if (lock) addTrackLock(animation, track);
    if (tutorialProxy_) tutorialProxy_->onSpineAnimTrackStart(animation.getName(), track);
    accompanySpineTrack(animation, track);
    return duration;
}

void GameContainer::accompanySpineTrack(BSpineAnimation& animation, const std::string& track) {
    if (auto* locks = AnimTrackedLockModule::of(&animation, GNM_SPINE_TRACK_LOCK)) locks->onTrackStart(track);
    playActionTrackOfSameName(animation, track);
}

void GameContainer::setSpineAnimSlotVisibility(Node* node, const std::string& slot, bool visible) {
    auto* animation = dynamic_cast<BSpineAnimation*>(node);
    if (animation && !slot.empty()) animation->getSlotModifier(slot, true)->visible = visible;
}

void GameContainer::onBSpineAnimationTrackStart(const std::string& track, TrackEntry* entry) {
    BSpineAnimation* animation = BSpineAnimation::getNodeOf(entry);
    if (!animation) return;
    if (auto* locks = AnimTrackedLockModule::of(animation, GNM_SPINE_TRACK_LOCK)) locks->onTrackStart(track);
    tellOwn(&Script::onSpineAnimTrackStart, animation->getName(), track);
}

void GameContainer::onBSpineAnimationTrackEnd(const std::string& track, TrackEntry* entry) {
    BSpineAnimation* animation = BSpineAnimation::getNodeOf(entry);
    if (!animation) return;
    if (auto* locks = AnimTrackedLockModule::of(animation, GNM_SPINE_TRACK_LOCK)) locks->onTrackEnd(track);
    delTrackLock(*animation, track);
    tellOwn(&Script::onSpineAnimTrackEnd, animation->getName(), track);
}

void GameContainer::onBSpineAnimationTrackComplete(const std::string& track, TrackEntry* entry) {
    BSpineAnimation* animation = BSpineAnimation::getNodeOf(entry);
    if (!animation) return;
    const RefPtr<Node> alive(&node_);
    if (auto* locks = AnimTrackedLockModule::of(animation, GNM_SPINE_TRACK_LOCK)) locks->onTrackComplete(track);
    if (entry->isLooped()) playActionTrackOfSameName(*animation, track);
    delTrackLock(*animation, track);
    tellOwn(&Script::onSpineAnimTrackComplete, animation->getName(), track);
    if (tutorialProxy_) tutorialProxy_->onSpineAnimTrackComplete(animation->getName(), track);
}

void GameContainer::onBSpineAnimationTrackEvent(const std::string& track, TrackEntry* entry, const std::string& name, const engine::SkeletonEvent*) {
    if (BSpineAnimation* animation = BSpineAnimation::getNodeOf(entry)) tellOwn(&Script::onSpineAnimTrackEvent, animation->getName(), track, name);
}

// --- Action tracks

void GameContainer::listenToActionTracks(Node& node) {
    node.setNodeExtListener(this);
    rememberOnce(listenedNodes_, node);
}

void GameContainer::onNodeExtActionTrackCompleted(engine::NodeExt* extension, const std::string& track) {
    const RefPtr<Node> alive(&node_), node(dynamic_cast<Node*>(extension));
    if (!node) return;
    // Before the script hears of it, which may start the same track again.
    getLastContainer()->delTrackLock(*node, track);
    if (auto* locks = AnimTrackedLockModule::of(node.get(), GNM_ACTION_TRACK_LOCK)) locks->onTrackComplete(track);
    tellOwn(&Script::onNodeActionTrackCompleted, node.get(), track);
}

void GameContainer::onNodeExtCallStrAction(engine::NodeExt* extension, const std::string& text) {
    if (auto* node = dynamic_cast<Node*>(extension)) tellOwn(&Script::onNodeCallStrAction, node, text);
}

// --- Dialogs. They are the session's, whichever container asks for one.

DialogNode* GameContainer::createDialog(const std::string& dialogID) {
    DialogElementsContainer* dialogs = getFirstContainer()->getDialogElementsContainer();
    return dialogs ? dialogs->createDialog(dialogID) : nullptr;
}

DialogNode* GameContainer::createDialogFromInfo(const std::string& dialogID) {
    DialogElementsContainer* dialogs = getFirstContainer()->getDialogElementsContainer();
    return dialogs ? dialogs->createDialogFromInfo(dialogID) : nullptr;
}

void GameContainer::setDialogPause(bool paused) {
    if (dialogElements_) dialogElements_->setDialogPaused(paused);
}

void GameContainer::onDialogCreated(const std::string& dialogID) { tellOwn(&Script::onDialogCreate, dialogID); }

void GameContainer::onDialogStarts(DialogNode* dialog, const std::string& dialogID) { tellOwn(&Script::onDialogStarts, dialog, dialogID); }

void GameContainer::onDialogShowNextSpeech(DialogNode* dialog, const sDialogSpeechInfo* speech) {
    tellOwn(&Script::onDialogShowNextSpeech, dialog, speech);
}

void GameContainer::onDialogSpeechMarkTriggered(DialogNode* dialog, const std::string& mark) {
    tellOwn(&Script::onDialogSpeechMarkTriggered, dialog, mark);
}

void GameContainer::onDialogChoiceSelected(DialogNode* dialog, const std::string& dialogID, const std::string& choiceID, const std::string& storyID) {
    tellOwn(&Script::onDialogChoiceSelected, dialog, dialogID, choiceID, storyID);
}

void GameContainer::onDialogCharacterChanged(DialogNode* dialog, const std::string& charID) { tellOwn(&Script::onDialogCharacterChanged, dialog, charID); }

void GameContainer::onDialogStartCompleting(DialogNode* dialog, const std::string& dialogID) {
    tellOwn(&Script::onDialogStartCompleting, dialog, dialogID);
}

void GameContainer::onDialogCompleted(DialogNode* dialog, const std::string& dialogID) {
    profile().saveLastNotFinishDialogID({});
    DialogHistory::getInstance().onDialogCompleted(dialog, dialogID);
    tellOwn(&Script::onDialogCompleted, dialog, dialogID);
}

void GameContainer::onCloseupClosingBeforeDialogElementsContainerOpen(const std::string& name) {
    tellOwn(&Script::onCloseupClosingBeforeDialogElementsContainerOpen, name);
}

void GameContainer::onDialogElementsContainerClosed() { tellOwn(&Script::onDialogElementsContainerClosed); }

// --- Leaving

void GameContainer::teleportToPrevScene() {
    const std::string sceneID = profile().loadLastVisitScene();
    teleportToGameScene(sceneID, profile().getSceneMode(sceneID));
}

float GameContainer::teleportToGameScene(std::string sceneID, std::string modeID) {
    const sSceneInfo* asked = DataManager::getInstance().getSceneInfo(sceneID);
    if (!asked || modeID.empty()) return -1;
    const RefPtr<Node> alive(&node_);

    const std::vector<std::string> words = engine::split(sceneID, '_');
    const std::string beforeStart = sceneID + "@" + modeID + "@BEFORESTART";
    if (std::ranges::find(words, "HO") != words.end() && !story().isPointReached(beforeStart)) story().notifyStoryPointReached(beforeStart);
    tellOwn(&Script::onBeforeTeleportToScene, sceneID, modeID);

    const std::string here = profile().getCurrentLocationID();
    profile().savePreviousLocationID(here);
    if (isLocation(asked) && isLocation(DataManager::getInstance().getSceneInfo(here)) && !CollectiblesManager::getInstance().isExplorationModeOn())
        MetricEventsManager::getInstance().reportEvent(eMetricType::LOCATION_TRANSITION_START, {{"scene_id", here}, {"transition_id", here + "|" + asked->id}});
    if (!needToOpenNewScene_) return -1;
    if (canBeOpened(sceneID, modeID)) return GameDirector::getInstance().openGameScene(sceneID, modeID, true);
    engine::logError("[GameContainer::teleportToGameScene] nothing plays \"%s\" in \"%s\"", sceneID.c_str(), modeID.c_str());
    return -1;
}
