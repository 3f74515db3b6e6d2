#include "Classes/Achievements/Collectibles/CollectiblesManager.h"

#include "Classes/Achievements/Collectibles/CollectibleHintsService.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"

using sessions::profile;

namespace {
const std::string trackTutorial = "COLLECTIBLES_TRACK", firstTutorial = "COLLECTIBLES_X1", secondTutorial = "COLLECTIBLES_X2", thirdTutorial = "COLLECTIBLES_X3";
}

bool CollectiblesManager::isExplorationModeOn() const { return profile().getCurrentWorldState().find("EXPLORATION") != std::string::npos; }

// --- What is tracked

sCollectibleInfo* CollectiblesManager::calculateNearestCollectible(const std::string& collectionID) {
    const std::string here = CollectibleHintsService::getCurrentLocationID();
    sCollectionInfo* collection = getCollectionInfo(collectionID);
    if (!collection || here.empty()) return nullptr;

    sCollectibleInfo* nearest = nullptr;
    size_t shortest = SIZE_MAX;
    for (sCollectibleInfo& collectible : collection->collectibles) {
        if (collectible.state != COLLECTIBLE_NOT_TAKEN || collectible.locationID.empty()) continue;
        if (collectible.locationID == here) return &collectible;
        const size_t distance = hints_->getPath(here, collectible.locationID).size();
        if (distance == 0 || distance > shortest || (distance == shortest && &collectible != tracked_)) continue;
        nearest = &collectible;
        shortest = distance;
    }
    return nearest;
}

void CollectiblesManager::track(sCollectibleInfo* collectible, bool restoreHints) {
    tracked_ = collectible;
    hints_->createHintsForCollectible(collectible, restoreHints);
}

void CollectiblesManager::setCollectionTracked(const std::string& collectionID) {
    if (!isExplorationModeOn()) return;
    const auto mark = [this](const std::string& id, bool tracked) {
        sCollectionInfo& collection = *getCollectionInfo(id);
        collection.tracked = tracked;
        saveCollectionState(collection);
    };
    if (tracked_ && tracked_->collectionID != collectionID) mark(tracked_->collectionID, false);

    tracked_ = nullptr; // so that it isn't preferred to its equals
    track(calculateNearestCollectible(collectionID));
    if (tracked_) mark(collectionID, true);
    if (tracked_ && tutorialState_ == CHTS_FIRST_DONE) tutorialState_ = CHTS_FIRST_DONE_AND_TRACKED;
    if (!reiniting_) showTrackedCollection();
}

void CollectiblesManager::showTrackedCollection() {
    if (questsController_) questsController_->setNeedToShowCollectionTracked(true);
}

void CollectiblesManager::onReinitingCollectiblesFinish() {
    reiniting_ = false;
    showTrackedCollection();
}

bool CollectiblesManager::isAtTrackedCollectible() const { return tracked_ && tracked_->locationID == CollectibleHintsService::getCurrentLocationID(); }

// --- Hints

void CollectiblesManager::generateHintInternally() { hints_->generateHint(); }

void CollectiblesManager::generateHint() {
    if (!hintsAvailable_) return;
    const auto showPage = [](const std::string& page) { GuiManager::getInstance().addOpenWndAction("WND_PACK_COLLECTED", BValue::Map{{"pack_id", page}}); };
    if (const sCollectionsPackInfo* pack = getNotFinalizedCollectedPack(); pack && !pack->id.empty()) return showPage(pack->id);
    if (!tracked_) {
        const std::string pack = profile().getCurrentCollectionsPack();
        if (!pack.empty() && !sessions::story().isPointReached(getPackCollectedSP(pack))) showPage("try_track");
        return;
    }

    sCollectibleInfo* nearest = calculateNearestCollectible(tracked_->collectionID);
    if (!nearest || !InventorySystem::getInstance().useHint()) return;
    track(nearest);
    if (tutorialState_ == CHTS_FIRST_DONE_AND_TRACKED) processExpHintTutorialsNecessity();
    generateHintInternally();
}

void CollectiblesManager::executeSceneEnteringLogic() {
    if (!tracked_) return;
    hints_->tryGenerateRepeatedHInt();
    // Nobody could follow a lesson under the menu, which may open with the scene, or over the memories' map. As they close, this is asked again.
    const GuiManager& windows = GuiManager::getInstance();
    const SessionLogic* room = sessions::hud() ? sessions::hud()->getSessionLogic() : nullptr;
    const bool isInPlainView = room && room->getSceneType() == ST_LOCATION && windows.checkWindowState("WND_PAUSE", WS_CLOSED);
    if (isInPlainView && !windows.areWindowsSavedForReopen()) processExpHintTutorialsNecessity();
}

void CollectiblesManager::onCollectibleWndClosed() {
    if (tutorialState_ != CHTS_FIRST_DONE_AND_TRACKED || !tracked_) return;
    if (isAtTrackedCollectible()) generateHintInternally();
    processExpHintTutorialsNecessity();
}

// --- Their tutorials

void CollectiblesManager::saveHintsTutorialState(eCollectiblesHintsTutorialState state) { profile().setIntToTag("COLLECTIBLES", "HINTS_TRL_STATE", state); }

void CollectiblesManager::processExpHintTutorialsNecessity() {
    if (!tracked_) return;
    TutorialsSystem& tutorials = TutorialsSystem::getInstance();
    if (!isAtTrackedCollectible()) {
        const GuiManager& windows = GuiManager::getInstance();
        const bool windowsFirst = windows.areThereStartingWindowsForHandle() || windows.isStartingWindowsHandlingStarted();
        if (tutorialState_ != CHTS_FIRST_STARTED && (tutorialState_ != CHTS_FIRST_DUE || windowsFirst)) return;
        if (tutorials.isTutorialCompleted(firstTutorial)) tutorials.resetTutorial(firstTutorial);
        return tutorials.runTutorial(firstTutorial);
    }

    switch (tutorialState_) {
    case CHTS_FIRST_DUE: case CHTS_FIRST_STARTED:
        tutorialState_ = CHTS_FIRST_STARTED;
        return tutorials.runTutorial(firstTutorial);
    case CHTS_FIRST_DONE: case CHTS_FIRST_DONE_AND_TRACKED:
        saveHintsTutorialState(CHTS_SECOND_DUE);
        tutorialState_ = CHTS_SECOND_STARTED;
        [[fallthrough]];
    case CHTS_SECOND_DUE: return tutorials.runTutorial(secondTutorial);
    case CHTS_THIRD_DUE: case CHTS_SECOND_REMOVED: return tutorials.runTutorial(thirdTutorial);
    default: return;
    }
}

void CollectiblesManager::onTutorialComplete(const std::string& id) {
    if (id == trackTutorial) {
        profile().setBoolToTag("PLAYER", "EXPLORATION_WELCOME_SHOWN", true);
        saveHintsTutorialState(CHTS_FIRST_DUE);
        tutorialState_ = CHTS_FIRST_STARTED;
    } else if (id == firstTutorial) {
        tutorialState_ = CHTS_FIRST_DONE;
    } else if (id == secondTutorial) {
        saveHintsTutorialState(CHTS_THIRD_DUE);
        tutorialState_ = CHTS_SECOND_DONE;
    } else if (id == thirdTutorial) {
        saveHintsTutorialState(CHTS_ALL_DONE);
        tutorialState_ = CHTS_THIRD_DONE;
    }
}

void CollectiblesManager::onTutorialRemoved(const std::string& id) {
    if (id == trackTutorial) return processExpHintTutorialsNecessity();
    if (id.find("COLLECTIBLES_X") == std::string::npos) return;
    generateHintInternally();
    if (id == thirdTutorial) tutorialState_ = CHTS_ALL_DONE;
    if (id != secondTutorial) return;
    tutorialState_ = CHTS_SECOND_REMOVED;
    processExpHintTutorialsNecessity();
}
