/*
 * Turns a scene and its mode into texture groups and keeps their ids in lists by purpose: for the
 * first scene, the opening one and the closeups. onNewSceneStartOpening records the change of
 * scene and lets the subclass sort its guesses through onSceneChosen; onGroupLoaded announces when
 * the awaited list is complete. onAfterOpeningSessionCreated then drops the opening lists and
 * loads closeups and, through preloadAroundScene, what the subclass expects next. A memory warning
 * releases the lists and ends this loading ahead.
 */
#include "Classes/Resources/Preloading/ScenesPreloadPolicy.h"

#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/ResConversionActionsDelegate.h"
#include "Classes/Resources/ResourcesAnalyzer.h"
#include "engine/files/Files.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <utility>

ScenesPreloadPolicy::ScenesPreloadPolicy(ResourcesAnalyzer& analyzer, ITexturesReserverNotifyer& reserver, ResConversionActionsDelegate& phases)
    : TexturesReserverProvider(&reserver), analyzer_(analyzer), phases_(phases) {
    phases_.addResConversionActionsDelegateListener(this);
    PlayerProfile::getInstance().addPlayerProfileListener(this);
}

ScenesPreloadPolicy::~ScenesPreloadPolicy() {
    phases_.delResConversionActionsDelegateListener(this);
    // Without the stage the program is ending, and the profile may be gone.
    if (engine::Stage::exists()) PlayerProfile::getInstance().delPlayerProfileListener(this);
}

// --- Groups

const sSceneModeRes* ScenesPreloadPolicy::resourcesOf(const std::string& sceneID, const std::string& modeID) const {
    return analyzer_.getSceneModeRes(sceneID, modeID);
}

std::string ScenesPreloadPolicy::modeOf(const std::string& sceneID) { return PlayerProfile::getInstance().getSceneMode(sceneID); }

bool ScenesPreloadPolicy::isErrand(const std::string& sceneID) {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
    return scene && (scene->type == ST_MINIGAME || scene->type == ST_HIDDEN);
}

void ScenesPreloadPolicy::request(const TextureFiles& files, Groups& groups) {
    // A guess may fall on a scene whose content pack hasn't arrived.
    TextureFiles present;
    std::ranges::copy_if(files, std::back_inserter(present), [](const std::string& file) { return engine::Files::get().exists(file); });
    // A negative id isn't stored, so the lists only hold ids that can be asked about and removed
    // later.
    if (const int id = addTexturesGroupForLoad(present).id; id >= 0) groups.push_back(id);
}

void ScenesPreloadPolicy::release(Groups& groups) {
    // The list is emptied before the first group goes, so releasing it a second time does nothing.
    for (const int id : std::exchange(groups, {})) removeTexturesGroup(id);
}

void ScenesPreloadPolicy::release(ById<Groups>& groups) {
    for (auto& [name, ids] : groups) release(ids);
    groups.clear();
}

bool ScenesPreloadPolicy::areLoaded(const Groups& groups) const {
    // An empty list counts as loaded, which is why nobody is told about a first scene that was
    // never requested.
    return std::ranges::all_of(groups, [this](int id) { return isTexturesGroupLoaded(id); });
}

// kinds is a mask, and a scene without known resources gives no groups. Each state of a character
// becomes a group of its own: two characters with three states each give up to six.
ScenesPreloadPolicy::Groups ScenesPreloadPolicy::loadSceneRes(const std::string& sceneID, const std::string& modeID, int kinds) {
    Groups groups;
    const sSceneModeRes* resources = resourcesOf(sceneID, modeID);
    if (!resources) return groups;
    if (kinds & Sprites) request(resources->scene.spritesTextures, groups);
    if (kinds & Packs) request(resources->scene.packsTextures, groups);
    if (kinds & Spines) request(resources->scene.spineTextures, groups);
    if (kinds & Characters)
        for (const auto& [character, states] : resources->scene.charactersStates)
            for (const auto& [state, files] : states) request(files, groups);
    return groups;
}

void ScenesPreloadPolicy::loadOpeningScene(int kinds) {
    // Appended, as onSceneChosen may already have put the groups of a right guess into the list.
    std::ranges::copy(loadSceneRes(sceneID_, modeID_, kinds), std::back_inserter(openingGroups_));
}

void ScenesPreloadPolicy::loadCloseups() {
    // The groups are listed by closeup, so that onBeforeCreateCU can stop the loading of one and
    // leave the others running.
    const sSceneModeRes* resources = resourcesOf(sceneID_, modeID_);
    if (!resources) return;
    for (const auto& [name, closeup] : resources->closeups)
        for (const TextureFiles* files : {&closeup.packsTextures, &closeup.spineTextures, &closeup.spritesTextures}) request(*files, closeupGroups_[name]);
}

// --- The first scene

void ScenesPreloadPolicy::preloadResForFirstScene() {
    const std::string sceneID = PlayerProfile::getInstance().loadLastVisitScene(), modeID = modeOf(sceneID);
    Groups former = std::exchange(firstSceneGroups_, loadSceneRes(sceneID, modeID, AllKinds));
    // Released only after the new request, so files that both need are held throughout.
    release(former);

    // If a cutscene leads into the scene, its pages join the same list, and the wait for the first
    // scene covers them too.
    const std::string cutsceneID = TranstionCSManager::getInstance().getCSForTrasition(sceneID, modeID);
    if (const CSPagesRes* pages = cutsceneID.empty() ? nullptr : analyzer_.getCSPagesRes(cutsceneID))
        for (const auto& [page, files] : *pages) request(files, firstSceneGroups_);
    firstScenePending_ = true;
}

void ScenesPreloadPolicy::onGroupLoaded(int id) {
    // While the first scene is pending, opening groups aren't announced. Later the id has to be
    // one of the opening groups, or each closeup or neighbour that arrives would announce the
    // scene again.
    if (firstScenePending_) {
        if (areLoaded(firstSceneGroups_)) onResForFirstSceneProloaded();
    } else if (std::ranges::count(openingGroups_, id) > 0 && areLoaded(openingGroups_)) {
        onOpeningSceneResPreloadFinish(sceneID_);
    }
}

// --- Phases

void ScenesPreloadPolicy::onNewSceneStartOpening(const std::string& sceneID, const std::string& modeID) {
    release(closeupGroups_);
    // Going from A to B leaves B in sceneID_ and A in previousSceneID_. Both must be set before
    // onSceneChosen, which reads them; A's mode goes along as the argument, since modeID_ is
    // already B's.
    previousSceneID_ = std::exchange(sceneID_, sceneID);
    onSceneChosen(std::exchange(modeID_, modeID));
}

void ScenesPreloadPolicy::onAfterOpeningSessionCreated() {
    // From here on onGroupLoaded looks at the opening groups instead of the first scene's.
    firstScenePending_ = false;
    release(firstSceneGroups_);
    release(openingGroups_);
    if (memoryWarning_) return;
    loadCloseups();
    preloadAroundScene();
}

// The groups stay listed in closeupGroups_ and are released with the others later.
void ScenesPreloadPolicy::onBeforeCreateCU(const std::string& closeup) {
    // It loads what it still lacks by itself now.
    if (const Groups* groups = findById(closeupGroups_, closeup))
        for (const int id : *groups) stopTexturesGroupLoad(id);
}

void ScenesPreloadPolicy::onCurrentSceneForciblyClosed() {
    sceneID_ = modeID_ = previousSceneID_ = {};
    // Cleared without a release, as removeAllProviderGroups takes the groups themselves away.
    openingGroups_.clear();
    closeupGroups_.clear();
    // Has to be asked before the groups are removed. If some were still loading, the listeners are
    // told below, as no group will report any more.
    const bool awaited = !areLoaded(firstSceneGroups_);
    removeAllProviderGroups();
    if (awaited) onResForFirstSceneProloaded();
}

void ScenesPreloadPolicy::onReceiveMemoryWarning() {
    // Makes onAfterOpeningSessionCreated skip closeups and surroundings from now on.
    memoryWarning_ = true;
    // Asked before the release, which empties the list and would make it count as loaded.
    const bool awaited = !areLoaded(firstSceneGroups_);
    release(openingGroups_);
    release(closeupGroups_);
    release(firstSceneGroups_);
    // No group is left to tell those who wait.
    if (awaited) onResForFirstSceneProloaded();
}
