/*
 * Keeps two views of the surroundings: neighbours_ names the scenes next door, locked or not, and
 * neighbourGroups_ holds the texture groups loaded for a guess. When one of them is chosen, its
 * groups pass to openingGroups_ and the others are released; once it is open, preloadAroundScene
 * fills both anew.
 */
#include "Classes/Resources/Preloading/PreloadNeighborScenesRes.h"

#include "Classes/Hints/LocationsNavigator.h"
#include "Classes/Profile/PlayerProfile.h"

#include <utility>

void PreloadNeighborScenesRes::hold(const std::string& sceneID, const std::string& modeID, int kinds) {
    // The new groups are requested before the former ones go, so files that both need are held
    // throughout.
    Groups former = std::exchange(neighbourGroups_[sceneID], loadSceneRes(sceneID, modeID, kinds));
    release(former);
}

void PreloadNeighborScenesRes::onSceneChosen(const std::string&) {
    if (const auto guessed = neighbourGroups_.extract(sceneID_))
        openingGroups_.insert(openingGroups_.begin(), guessed.mapped().begin(), guessed.mapped().end());
    release(neighbourGroups_);
    neighbours_.clear();
}

void PreloadNeighborScenesRes::preloadAroundScene() {
    neighbours_.clear();
    // neighbours_ stays empty during an errand, so changes of locks and modes are ignored until
    // the next scene.
    if (isErrand(sceneID_)) return hold(previousSceneID_, modeOf(previousSceneID_), AllKinds);
    for (const std::string& neighbour : LocationsNavigator::getInstance().getNeighborScenes(sceneID_)) {
        neighbours_.insert(neighbour);
        if (PlayerProfile::getInstance().isSceneUnlock(neighbour)) hold(neighbour, modeOf(neighbour), Spines | Characters);
    }
}

void PreloadNeighborScenesRes::onCurrentSceneForciblyClosed() {
    neighbours_.clear();
    // Cleared without a release, because the base class removes all groups of this provider.
    neighbourGroups_.clear();
    ScenesPreloadPolicy::onCurrentSceneForciblyClosed();
}

void PreloadNeighborScenesRes::onReceiveMemoryWarning() {
    release(neighbourGroups_);
    ScenesPreloadPolicy::onReceiveMemoryWarning();
}

void PreloadNeighborScenesRes::onPlayerProfileSceneChangeUnlockState(const std::string& sceneID, bool unlocked) {
    // Also skips news that changes nothing, such as an unlock of a scene already held. Past this
    // line a scene that gets locked surely has groups, so the extract below finds an entry.
    if (!neighbours_.contains(sceneID) || unlocked == neighbourGroups_.contains(sceneID)) return;
    if (unlocked) hold(sceneID, modeOf(sceneID), Spines | Characters);
    else release(neighbourGroups_.extract(sceneID).mapped());
}

void PreloadNeighborScenesRes::onPlayerProfileSceneChangeMode(const std::string& sceneID, const std::string& modeID) {
    // A locked neighbour needs nothing now, as its mode is looked up when it is unlocked.
    if (neighbours_.contains(sceneID) && neighbourGroups_.contains(sceneID)) hold(sceneID, modeID, AllKinds);
}
