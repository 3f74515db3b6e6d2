#include "Classes/Nodes/Animations/QVRandomActionsController.h"
#include "Classes/Nodes/GameTypes.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Nodes/Story/QVCharSceneAvatar.h"
#include "Classes/Nodes/Story/QVStoryLineActionAnim.h"
#include "Classes/Nodes/Story/QVStoryLineAnim.h"
#include "Classes/Nodes/Story/QVStoryLineBBT.h"
#include "Classes/Nodes/Story/QVStoryLineSprite.h"
#include "Classes/Resources/ResourcesAnalyzer.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/Sessions/CharactersCreator.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TeleportsController.h"
#include "corvel/files/BTCacheWrapper.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/files/Files.h"

#include <algorithm>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::RefPtr;

namespace {

// Each as a single point: a light whose goal joins several keeps still.
bool checkStoryLineGoalExpressions(const Node& node) {
    const auto* gate = dynamic_cast<const StoryGate*>(&node);
    if (!gate) return true;
    const std::string &enable = gate->getEnableGoalExpression(), &disable = gate->getDisableGoalExpression();
    return (enable.empty() || story().isPointReached(enable)) && (disable.empty() || !story().isPointReached(disable));
}

void setAsleep(Node& node, bool asleep) {
    if (asleep) node.pause();
    else node.resume();
    const auto skeletons = [asleep](Node* below) {
        if (auto* animation = dynamic_cast<BSpineAnimation*>(below)) animation->setAnimationPaused(asleep);
    };
    SceneHelper::recursiveApplyFuncForNodes(&node, skeletons, 5);
}

void loadCloseupPacks(const sSceneInfo& scene, const sSceneModeInfo& mode, const std::string& closeup) {
    const sSceneModeRes* resources = ResourcesManageToolset::getInstance().getResAnalyzer().getSceneModeRes(scene.id, mode.id);
    const sContainerRes* pictures = resources ? findById(resources->closeups, closeup) : nullptr;
    if (!pictures) return;
    for (const std::string& picture : pictures->packsTextures) {
        // A picture that stands alone has no pack.
        const std::string pack = picture.substr(0, picture.rfind('.')) + ".plist";
        if (engine::Files::get().exists(pack)) BTCacheWrapper::getInstance()->loadTexturePackFile(pack);
    }
}

void putAway(QVCharSceneAvatar& avatar) {
    avatar.setIsTouchEnabled(false);
    if (Node* node = avatar.getAvatarNode()) node->setVisible(false);
}

} // namespace

// --- Following the factory

std::string GameSession::closeupInConstruction() const {
    return closeupsInConstruction_.empty() || !closeupsInConstruction_.back() ? std::string() : closeupsInConstruction_.back()->getName();
}

void GameSession::onFactoryCreateCU(GameCloseup& closeup) { closeupsInConstruction_.emplace_back(&closeup); }

RefPtr<Node> GameSession::onBGDFactoryCreateNodeHook(const std::vector<std::string>& path, sBGDNodeInfo& info, const std::string& skin) {
    SessionLogic* logic = isBuilding() ? getSessionLogic() : nullptr;
    return logic ? logic->onBGDFactoryCreateNodeHook(path, info, skin, closeupInConstruction()) : nullptr;
}

void GameSession::onBGDFactoryNodeConstructed(Node& node) {
    if (node.getCustomID() == "LIGHT_MAP") {
        if (checkStoryLineGoalExpressions(node)) runLightMapActions(node);
        if (dynamic_cast<StoryGate*>(&node)) registerGameNode(node);
        return;
    }
    if (!isBuilding()) return;

    if (&node == this) creating_ = false;
    else if (!registerGameNode(node) && getSessionLogic()) getSessionLogic()->onBGDFactoryNodeConstructed(&node, closeupInConstruction());
    if (!closeupsInConstruction_.empty() && closeupsInConstruction_.back().get() == &node) closeupsInConstruction_.pop_back();
}

bool GameSession::registerGameNode(Node& node) {
    GameContainer& container = *getLastContainer();
    switch (node.getTypeID()) {
    case NT_SCENE_TELEPORT:
        if (teleports_) teleports_->registerSceneTeleport(dynamic_cast<QVSceneTeleport*>(&node));
        [[fallthrough]];
    case NT_QV_CATCHER: container.addCatcherNode(node.getName(), dynamic_cast<QVCatcherNode*>(&node)); return true;
    case NT_STORY_LINE_BBT: container.addStoryLineBBT(dynamic_cast<QVStoryLineBBT*>(&node)); return true;
    case NT_STORY_LINE_SPRITE: container.addStoryLineSprite(dynamic_cast<QVStoryLineSprite*>(&node)); return true;
    case NT_STORY_LINE_ANIM: container.addStoryLineAnim(dynamic_cast<QVStoryLineAnim*>(&node)); return true;
    case NT_STORY_LINE_ACTION_ANIM: container.addStoryLineActionAnim(dynamic_cast<QVStoryLineActionAnim*>(&node)); return true;
    case NT_RANDOM_ACTIONS_CONTROLLER: return !container.addRandomActionsController(dynamic_cast<QVRandomActionsController*>(&node));
    default: return false;
    }
}

void GameSession::runLightMapActions(Node& node) {
    if (SessionLogic* logic = getSessionLogic()) logic->onLightMapNodeCreated(&node);
    views().playActionTrack(&node, "light");
    if (!lightSoundPlayed_) lightSoundPlayed_ = views().playActionTrack(&node, "light_sound");
}

bool GameSession::onBGDFactoryNodeSkipped(const std::vector<std::string>& path, sBGDNodeInfo& info) {
    if (!isBuilding()) return true;
    GameContainer& container = *getLastContainer();
    SessionLogic* logic = getSessionLogic();
    if (GameCloseup::isCloseupID(info.customId)) {
        container.createCloseupInfo(info);
        if (logic) logic->onBGDFactoryCUNodeSkipped(info);
        return false;
    }

    const bool leftOut = isSkipSceneBackground(info.customId);
    if (!leftOut) SceneHelper::createNodeWithInfo(info, this);
    switch (info.intTypeId) {
    case NT_CHAR_SA_SPRITE:
    case NT_CHAR_SA_ANIM: createCharactersCreator().saveCharCreateInfo(info, path); break;
    case NT_HINT_ZONE: container.addHintZoneNodeInfo(info); break;
    case NT_QAA_CHESS_BOARD: container.addChessBoardNodeInfo(info, path.empty() ? std::string() : path.back()); break;
    default:
        if (logic) logic->onBGDFactoryNodeSkipped(info);
    }
    return leftOut;
}

// --- Nodes lent to close-ups

void GameSession::cacheCUNodes(const sSceneInfo& scene, const sSceneModeInfo& mode) {
    for (const sCUCachedNodeInfo& entry : mode.cachedCloseupNodes) {
        loadCloseupPacks(scene, mode, entry.closeupName);
        sBGDNodeInfo* info = views().getNodeInfo({mode.viewID, "closeups", entry.closeupName}, entry.nodeName, mode.skinID);
        if (!info) continue;
        const Children before = getChildren();
        const RefPtr<Node> made = SceneHelper::createNodeWithInfo(*info, this);
        // A container of languages leaves the one element in its place that it builds itself.
        const bool translated = info->customId == "LANGUAGE_CONTAINER";
        Node* node = translated ? findLanguageDependentNode(before) : made.get();
        if (!node) continue;
        cachedCUNodes_[entry.closeupName].push_back({node, node->isVisible(), entry.paused, translated, node->getLocalZ()});
        node->setLocalZ(0);
        node->setVisible(false);
        if (entry.paused) setAsleep(*node, true);
    }
}

Node* GameSession::findLanguageDependentNode(const Children& others) const {
    for (const auto& child : getChildren())
        if (child->getCustomID() == "LANG_CONTAINER_ELEMENT" && std::ranges::find(others, child) == others.end()) return child.get();
    return nullptr;
}

void GameSession::onEnter() {
    UIAdaptiveView::onEnter();
    // Entering has woken everything.
    for (const auto& [closeup, nodes] : cachedCUNodes_)
        for (const CachedCUNode& cached : nodes)
            if (cached.node && cached.paused && cached.node->getParent() == this) cached.node->pause();
}

void GameSession::onCloseupBeforeOpenedInternal(GameCloseup&) {
    if (teleports_) teleports_->pauseLockAnimation();
    if (parallaxer_) parallaxer_->stopParallaxMove();
}

void GameSession::onCloseupConstructedInternal(GameCloseup& closeup) {
    auto* nodes = findById(cachedCUNodes_, closeup.getName());
    if (!nodes) return;
    for (CachedCUNode& cached : *nodes) {
        if (!cached.node) continue;
        BCommonHelper::changeParentNode(cached.node.get(), &closeup);
        cached.node->setLocalZ(cached.layer);
        if (!std::exchange(cached.positioned, true)) updateNodePositionForCU(*cached.node, closeup);
        cached.node->setVisible(cached.visible);
        if (cached.paused) setAsleep(*cached.node, false);
    }
}

// It was placed by fractions of the scene's size.
void GameSession::updateNodePositionForCU(Node& node, const GameCloseup& closeup) const {
    const engine::Size scene = getContentSize(), target = closeup.getContentSize();
    if (scene.width > 0 && scene.height > 0)
        node.setPosition(node.getPositionX() * target.width / scene.width, node.getPositionY() * target.height / scene.height);
}

void GameSession::onCloseupClosedInternal(GameCloseup& closeup) {
    if (auto* nodes = findById(cachedCUNodes_, closeup.getName())) {
        for (CachedCUNode& cached : *nodes) {
            if (!cached.node) continue;
            cached.layer = cached.node->getLocalZ();
            cached.node->setLocalZ(0);
            BCommonHelper::changeParentNode(cached.node.get(), this);
            cached.node->setVisible(false);
            if (cached.paused) setAsleep(*cached.node, true);
        }
    }
    if (teleports_) teleports_->resumeLockAnimation();
    turnZoomerOn();
    refreshZoomer();
}

// --- Avatars made in advance

CharactersCreator& GameSession::createCharactersCreator() {
    if (!charactersCreator_) charactersCreator_ = std::make_unique<CharactersCreator>(*this);
    return *charactersCreator_;
}

void GameSession::cacheCharactersAvatars(const sSceneModeInfo& mode) {
    for (const auto& [charID, states] : mode.charactersStates) {
        for (const auto& [state, logic] : states) {
            QVCharSceneAvatar* avatar = logic.cached ? createCharactersCreator().createCharSceneAvatar(charID, state) : nullptr;
            if (!avatar) continue;
            cachedAvatars_[charID][state] = avatar->getAvatarNode();
            putAway(*avatar);
        }
    }
}

QVCharSceneAvatar* GameSession::getCachedCharSceneAvatar(const std::string& charID, const std::string& state) const {
    const auto* states = findById(cachedAvatars_, charID);
    const auto* node = states ? findById(*states, state) : nullptr;
    return node ? dynamic_cast<QVCharSceneAvatar*>(node->get()) : nullptr;
}

void GameSession::removeCharSceneAvatar(QVCharSceneAvatar* avatar) {
    if (!avatar) return;
    if (getCachedCharSceneAvatar(avatar->getCSACharID(), avatar->getCSAState()) == avatar) putAway(*avatar);
    else avatar->removeAvatarNode();
}
