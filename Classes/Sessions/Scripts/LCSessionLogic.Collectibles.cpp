#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/Collectibles/CollectibleObject.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/SceneTools/SceneCurtainListener.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/core/Text.h"

#include <climits>
#include <utility>

using namespace sessions;
using engine::Node;

namespace {

const std::string reinitCurtain = "REINIT_COLLECTIBLES", packCollectedLock = "PACK_COLLECTED";

CollectiblesManager& collections() { return CollectiblesManager::getInstance(); }

// Besides its own node, a collectible may be seen in a node of its name in small letters, and in slots of any skeleton.
// The scene is searched once for all of them.
class CollectibleLooks {
public:
    explicit CollectibleLooks(const LCSessionLogic& room) : room_(room) {}

    void add(const sCollectibleInfo& info) {
        const bool visible = collections().isCollectibleCanBeTaken(info.collectionID, info.id) && !collections().isCollectiblesShowBlocked();
        Node* node = room_.getNode(engine::lowerCase(info.getFullIDUppercase()));
        if (node && node->getCustomID() != "COLLECTIBLE") node->setVisible(visible);
        for (const std::string& slot : info.animSlotIDs) slots_[slot] = visible;
    }

    void applySlots(Node* root) const {
        if (slots_.empty()) return;
        const auto apply = [&](Node* node) {
            if (!dynamic_cast<BSpineAnimation*>(node)) return;
            for (const auto& [slot, visible] : slots_) GameContainer::setSpineAnimSlotVisibility(node, slot, visible);
        };
        SceneHelper::recursiveApplyFuncForNodes(root, apply, INT_MAX);
    }

private:
    const LCSessionLogic& room_;
    ById<bool> slots_;
};

// With the close-up of the room that each lies in.
std::vector<std::pair<const sCollectibleInfo*, std::string>> collectiblesInCloseups(const sSceneInfo* scene) {
    std::vector<std::pair<const sCollectibleInfo*, std::string>> found;
    if (!scene) return found;
    for (const auto& [fullID, closeup] : scene->collectiblesCloseups)
        if (const sCollectibleInfo* info = SceneHelper::getCollectibleInfoFromFullID(fullID)) found.emplace_back(info, closeup);
    return found;
}

} // namespace

void LCSessionLogic::addCollectible(Node& node, const std::string& closeup) {
    const sCollectibleInfo* named = SceneHelper::getCollectibleInfoFromFullID(node.getName());
    sCollectibleInfo* info = named ? collections().getCollectibleInfo(named->collectionID, named->id) : nullptr;
    if (!info) return;
    const auto object = std::make_shared<CollectibleObject>(info, &node);
    auto& objects = collectibles_[closeup.empty() ? "Scene" : closeup];
    objects.insert(objects.begin(), object);
    object->init();
    object->setCollectibleObjectListener(this);
    const sSceneInfo* scene = getSceneInfo();
    if (const std::string* holder = scene ? findById(scene->collectiblesCloseups, info->getFullIDUppercase()) : nullptr)
        object->setCUCatcherName("cr_" + *holder);
}

void LCSessionLogic::eachCollectible(const std::function<void(CollectibleObject&)>& visit) {
    for (const auto& [closeup, objects] : collectibles_)
        for (const auto& object : objects) visit(*object);
}

// --- What can be seen and taken

void LCSessionLogic::updateSceneCollectibles(bool reinit) {
    CollectibleLooks looks(*this);
    eachCollectible([&](CollectibleObject& object) {
        if (reinit) object.init();
        looks.add(*object.getCollectibleInfo());
    });
    looks.applySlots(getSession());
    initCollectiblesCloseups();
}

void LCSessionLogic::initCollectiblesCloseups() {
    CollectibleLooks looks(*this);
    for (const auto& [info, closeup] : collectiblesInCloseups(getSceneInfo())) {
        if (info->autoEnableCloseup) determineCollectibleCUCatcherState(info->collectionID, info->id, "cr_" + closeup);
        looks.add(*info);
    }
    looks.applySlots(getSession());
}

void LCSessionLogic::determineCollectibleCUCatcherState(const std::string& packID, const std::string& collectibleID, const std::string& catcher) {
    setCatcherEnabled(catcher, collections().isCollectibleCanBeTaken(packID, collectibleID));
}

void LCSessionLogic::updateCollectibleAdditionalVisualNodesVisibility(const std::string& packID, const std::string& collectibleID, bool inScene,
                                                                      bool inCloseup) {
    const sCollectibleInfo* info = collections().getCollectibleInfo(packID, collectibleID);
    if (!info) return;
    CollectibleLooks looks(*this);
    looks.add(*info);
    if (inScene) looks.applySlots(getSession());
    if (inCloseup && checkCUName(info->closeupID)) looks.applySlots(getCU());
}

void LCSessionLogic::setCollectibleGatherable(const std::string& packID, const std::string& collectibleID, bool gatherable) {
    eachCollectible([&](CollectibleObject& object) {
        const sCollectibleInfo& info = *object.getCollectibleInfo();
        if (info.collectionID == packID && info.id == collectibleID) object.setGatherable(gatherable);
    });
}

void LCSessionLogic::lockAllCollectibles() {
    eachCollectible([](CollectibleObject& object) { object.setTouchEnabled(false); });
}

void LCSessionLogic::unlockAllCollectibles() {
    eachCollectible([](CollectibleObject& object) { object.setTouchEnabled(true); });
}

void LCSessionLogic::onCloseupBeforeOpened(const std::string& name, GameCloseup* closeup) {
    SessionLogic::onCloseupBeforeOpened(name, closeup);
    for (const auto& [info, holder] : collectiblesInCloseups(getSceneInfo()))
        if (holder == name) updateCollectibleAdditionalVisualNodesVisibility(info->collectionID, info->id, false, true);
}

void LCSessionLogic::processInternalActionsAfterCUClosed(const std::string& name) {
    collectibles_.erase(name);
    const sCollectibleInfo* badge = std::exchange(pendingBadge_, nullptr);
    if (badge && hud()) hud()->showCollectibleBadge(badge);
}

// --- Taking one

void LCSessionLogic::onCollectibleObjectTaken(CollectibleObject* object) {
    const sCollectibleInfo* info = object ? object->getCollectibleInfo() : nullptr;
    if (!info) return;
    const std::string sound = info->getFullIDUppercase();
    if (const std::string group = getCasualSoundGroup(sound); !group.empty()) playCasualSound(group, sound);
    updateCollectibleAdditionalVisualNodesVisibility(info->collectionID, info->id, true, true);
    setCatcherEnabled(object->getCUCatcherName(), false);
    if (auto* proxy = getTutorialProxy()) proxy->onCollectibleObjectTaken(object);
}

void LCSessionLogic::onCollectibleFlyAnimationCompleted(CollectibleObject* object) {
    const sCollectibleInfo* info = object ? object->getCollectibleInfo() : nullptr;
    if (!info) return;
    if (!object->getCUCatcherName().empty() && info->closeCloseupDelay >= 0 && getCU() && checkCollectibleCUCloseCondition(getCU()->getName(), *info)) {
        pendingBadge_ = info;
        closeCU(info->closeCloseupDelay);
    } else if (hud()) {
        hud()->showCollectibleBadge(info);
    }
    if (auto* proxy = getTutorialProxy()) proxy->onCollectibleFlyAnimationCompleted(object);
}

// --- A pack is complete, and the next one is laid out behind a curtain

void LCSessionLogic::onCurrentlyShownBadgeFinishHide() {
    if (isBeingLeft()) return; // the next room presents it, and lays out the new pieces
    const sGamePartInfo* part = DataManager::getInstance().getGamePartInfo(profile().getCurrentGamePart());
    const sCollectionsPackInfo* pack = part && part->notifyOnPackCollected ? collections().getNotFinalizedCollectedPack() : nullptr;
    if (!pack || !openPackCollectedWindow(pack->id) || !getSession()) return;
    getSession()->delUniqueTouchLock("PACK_COLLECTED_WAIT");
    if (getParallaxer()) getParallaxer()->stopParallaxMove();
    setPanningLocked(packCollectedLock, true);
}

bool LCSessionLogic::openPackCollectedWindow(const std::string& packID) {
    if (!collections().isExplorationModeOn()) return false;
    GuiManager::getInstance().addOpenWndAction("WND_PACK_COLLECTED", BValue::Map{{"pack_id", packID}});
    return true;
}

void LCSessionLogic::onPackCollectedWindowClosed() { setPanningLocked(packCollectedLock, false); }

void LCSessionLogic::requestCollectiblesReinit() {
    collectiblesReinitPending_ = true;
    collections().onReinitingCollectiblesStart();
}

void LCSessionLogic::runCollectiblesReinitCurtain() {
    if (hud()) hud()->runSceneCurtain({.curtainID = reinitCurtain, .fadeInTime = 0, .holdTime = 0, .fadeOutTime = 0});
}

void LCSessionLogic::onSceneCurtainFadeInFinish(const std::string& curtainID) {
    if (curtainID == reinitCurtain) updateSceneCollectibles(true);
}

void LCSessionLogic::onSceneCurtainFadeOutFinish(const std::string& curtainID) {
    if (curtainID == reinitCurtain) collections().onReinitingCollectiblesFinish();
}
