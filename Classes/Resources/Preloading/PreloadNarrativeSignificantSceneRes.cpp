/*
 * Holds texture groups for guessed scenes in significantScenes_, sorted by kind so that packs can
 * come and go on their own. Once a scene is open, preloadAroundScene fills the map with the first
 * steps towards the active interest points, or with the unlocked neighbours if there are no such
 * steps. When the next scene is chosen, its groups move to openingGroups_ and the others are
 * released. Opening a cutscene empties the map, and changes of points, locks or modes adjust it in
 * between.
 */
#include "Classes/Resources/Preloading/PreloadNarrativeSignificantSceneRes.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataHelper.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Hints/LocationsNavigator.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/TexturesReserver.h"
#include "Classes/Resources/ViewsLoader.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <set>

PreloadNarrativeSignificantSceneRes::PreloadNarrativeSignificantSceneRes(ResourcesAnalyzer& analyzer, ITexturesReserverNotifyer& reserver,
                                                                         ResConversionActionsDelegate& phases)
    : ScenesPreloadPolicy(analyzer, reserver, phases) {
    InterestPointsManager::getInstance().addInterestPointsManagerListener(this);
}

PreloadNarrativeSignificantSceneRes::~PreloadNarrativeSignificantSceneRes() {
    if (engine::Stage::exists()) InterestPointsManager::getInstance().delInterestPointsManagerListener(this);
}

// The base class calls this as well, so after a memory warning loadOpeningScene and
// preloadResForFirstScene get no scene groups either.
ScenesPreloadPolicy::Groups PreloadNarrativeSignificantSceneRes::loadSceneRes(const std::string& sceneID, const std::string& modeID, int kinds) {
    return memoryWarning_ ? Groups() : ScenesPreloadPolicy::loadSceneRes(sceneID, modeID, kinds);
}

// --- The guess

std::vector<std::string> PreloadNarrativeSignificantSceneRes::determineNearestSignificantScenes(const std::string& sceneID) {
    // A set, as several points may lie behind the same first step, which then counts as one
    // candidate and may have its packs loaded.
    std::set<std::string> nearest;
    size_t shortest = SIZE_MAX;
    for (const sInterestPoint& point : InterestPointsManager::getInstance().getActiveInterestPoints()) {
        std::vector<std::string> path;
        LocationsNavigator::getInstance().getPathBetweenLocs(sceneID, "", point.sceneID, path);
        // Keeps the ties for the shortest way. With paths of 3, 2 and 2 scenes, the first sets
        // shortest to 3, the second clears its step and sets 2, and the third adds its own step
        // beside it. An empty path has no first step to take.
        if (path.empty() || path.size() > shortest) continue;
        if (path.size() < shortest) nearest.clear();
        shortest = path.size();
        nearest.insert(path.front());
    }
    return {nearest.begin(), nearest.end()};
}

void PreloadNarrativeSignificantSceneRes::preloadAroundScene() {
    if (memoryWarning_) return;
    std::vector<std::string> candidates = determineNearestSignificantScenes(sceneID_);
    if (candidates.empty()) {
        // neighbours_ keeps the locked scenes too, while candidates loses them in the next step;
        // that way onPlayerProfileSceneChangeUnlockState recognises a neighbour that opens later.
        candidates = neighbours_ = LocationsNavigator::getInstance().getNeighborScenes(sceneID_);
        std::erase_if(candidates, [](const std::string& scene) { return !PlayerProfile::getInstance().isSceneUnlock(scene); });
    }
    for (const std::string& scene : candidates) loadSignificantSceneRes(scene, modeOf(scene), kindsFor(candidates.size()));
}

// Its pictures are still in memory, so this only keeps them there.
void PreloadNarrativeSignificantSceneRes::reserveLeavedScenesResIfItSignificant(const std::string& leftModeID) {
    // The base class has already moved on: sceneID_ is the new scene, and the one being left is in
    // previousSceneID_.
    const std::string& left = previousSceneID_;
    const std::vector<std::string> nearest = determineNearestSignificantScenes(sceneID_);
    if (std::ranges::count(nearest, left) > 0) loadSignificantSceneRes(left, modeOf(left), kindsFor(nearest.size()));
    else if (isErrand(sceneID_)) loadSignificantSceneRes(left, leftModeID, AllKinds);
}

void PreloadNarrativeSignificantSceneRes::loadSignificantSceneRes(const std::string& sceneID, const std::string& modeID, int kinds) {
    if (memoryWarning_) return;
    // A kind that is already held isn't loaded again, so a call with AllKinds for a scene that has
    // all but its packs adds just the packs. For the same reason a new mode has no effect until
    // the old groups are unloaded.
    sScenePreloadResInfo& held = significantScenes_[sceneID];
    for (const Kinds kind : {Sprites, Packs, Spines, Characters})
        if (kinds & kind && held[kind].empty()) held[kind] = loadSceneRes(sceneID, modeID, kind);
}

// The name is taken by value, because callers pass the key of the very entry that is erased at the
// end.
void PreloadNarrativeSignificantSceneRes::unloadSignificantSceneRes(std::string sceneID, int kinds) {
    sScenePreloadResInfo* held = findById(significantScenes_, sceneID);
    if (!held) return;
    for (auto& [kind, groups] : *held)
        if (kinds & kind) release(groups);
    // An entry without groups has to go: unloadNarrativeSignificantScenesPreloadRes loops until
    // the map is empty, and the size of the map decides whether packs are loaded.
    if (std::ranges::all_of(*held, [](const auto& kind) { return kind.second.empty(); })) significantScenes_.erase(sceneID);
}

void PreloadNarrativeSignificantSceneRes::unloadNarrativeSignificantScenesPreloadRes() {
    while (!significantScenes_.empty()) unloadSignificantSceneRes(significantScenes_.begin()->first, AllKinds);
    neighbours_.clear();
}

void PreloadNarrativeSignificantSceneRes::preloadCollectiblesCU() const {
    for (const std::string& closeup : CollectiblesManager::getInstance().getAllCUInLoc(sceneID_, true))
        ViewsLoader::getInstance().preloadViewExternal(dataHelper::upperCase(closeup));
}

// --- Phases

void PreloadNarrativeSignificantSceneRes::onSceneChosen(const std::string& leftModeID) {
    // What was loaded for this very scene must outlast the fade, or it would be freed just before it is needed.
    if (const auto guessed = significantScenes_.extract(sceneID_))
        for (const auto& [kind, groups] : guessed.mapped()) openingGroups_.insert(openingGroups_.end(), groups.begin(), groups.end());
    // Has to come before the next call, which puts the scene being left into the same map and
    // would be undone by it.
    unloadNarrativeSignificantScenesPreloadRes();
    reserveLeavedScenesResIfItSignificant(leftModeID);
    ViewsLoader::getInstance().unloadAllCollectionCU();
    preloadCollectiblesCU();
}

void PreloadNarrativeSignificantSceneRes::onBeforeOpenCS(const std::string&) {
    unloadNarrativeSignificantScenesPreloadRes();
    release(closeupGroups_);
    ViewsLoader::getInstance().unloadAllCollectionCU();
    // Comes last, since the textures of the groups above only fall out of use once these are
    // released.
    TexturesReserver::removeUnusedTextures();
}

void PreloadNarrativeSignificantSceneRes::onAfterCloseCS() {
    if (memoryWarning_) return;
    // Opening the cutscene has released what was held, so the current scene itself is held now,
    // under its own name, until the map is next emptied.
    loadSignificantSceneRes(sceneID_, modeID_, AllKinds);
    preloadCollectiblesCU();
}

void PreloadNarrativeSignificantSceneRes::onCurrentSceneForciblyClosed() {
    // The base class removes the groups themselves; without this the map would go on listing their
    // ids.
    unloadNarrativeSignificantScenesPreloadRes();
    ScenesPreloadPolicy::onCurrentSceneForciblyClosed();
}

void PreloadNarrativeSignificantSceneRes::onReceiveMemoryWarning() {
    ScenesPreloadPolicy::onReceiveMemoryWarning();
    TexturesReserver::removeUnusedTextures();
}

// --- The story moves on

void PreloadNarrativeSignificantSceneRes::onPlayerProfileSceneChangeUnlockState(const std::string& sceneID, bool unlocked) {
    // neighbours_ is only filled where the story gave no candidates, so otherwise a change of
    // locks loads nothing here.
    if (std::ranges::count(neighbours_, sceneID) == 0) return;
    if (unlocked) {
        const size_t others = significantScenes_.size();
        // A sole scene holds its packs, which it loses when a second one joins. With one held, the
        // new scene gets kindsFor(2), all but packs; with none held, it gets kindsFor(1), all
        // kinds.
        if (others == 1) unloadSignificantSceneRes(significantScenes_.begin()->first, Packs);
        return loadSignificantSceneRes(sceneID, modeOf(sceneID), kindsFor(others + 1));
    }
    unloadSignificantSceneRes(sceneID, AllKinds);
    if (significantScenes_.size() != 1) return;
    const std::string& sole = significantScenes_.begin()->first;
    // The scene that is left alone becomes the sole candidate; its other kinds are held already,
    // so this adds its packs.
    loadSignificantSceneRes(sole, modeOf(sole), AllKinds);
}

void PreloadNarrativeSignificantSceneRes::onPlayerProfileSceneChangeMode(const std::string& sceneID, const std::string& modeID) {
    if (!significantScenes_.contains(sceneID)) return;
    unloadSignificantSceneRes(sceneID, AllKinds);
    // The unloading has just erased the entry, and the 1 counts it back in: a sole scene leaves 0
    // and gets kindsFor(1), with packs, while one of two leaves 1 and gets kindsFor(2), without.
    loadSignificantSceneRes(sceneID, modeID, kindsFor(significantScenes_.size() + 1));
}

void PreloadNarrativeSignificantSceneRes::onInterestPointsChanges(const std::vector<sInterestPoint>&) {
    unloadNarrativeSignificantScenesPreloadRes();
    preloadAroundScene();
}
