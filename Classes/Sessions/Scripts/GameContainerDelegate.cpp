#include "Classes/Sessions/Scripts/GameContainerDelegate.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/SceneTools/AnimTrackedLockModule.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

#include <algorithm>

using namespace sessions;
using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

using TimedAction = GameContainerDelegate::TimedAction;

Node* nodeOf(const GameContainer* container) { return container ? container->getContainerNode() : nullptr; }

Node* findNode(Node* root, const std::string& name) {
    Node* child = root ? root->getChildByName(name) : nullptr;
    return child ? child : GameContainerDelegate::getChildByPath(root, name);
}

// A catcher's place is the container's, whatever it hangs below; any other node's is its parent's.
Vec2 positionIn(const Node* container, const Node* node) {
    if (!node) return {};
    const Node* parent = node->getParent();
    if (parent == container || !dynamic_cast<const QVCatcherNode*>(node)) return node->getPosition();
    return container->convertToNodeSpace(parent->convertToWorldSpace(node->getPosition()));
}

Node* showWith(Node* node, TimedAction action) {
    if (!node) return nullptr;
    if (action) node->runAction(engine::sequence(engine::show(), std::move(action)));
    else node->setVisible(true);
    return node;
}

Node* hideWith(Node* node, TimedAction action) {
    if (!node) return nullptr;
    if (action) node->runAction(engine::sequence(std::move(action), engine::hide()));
    else node->setVisible(false);
    return node;
}

void removeWith(Node* node, TimedAction action) {
    if (!node) return;
    if (action) node->runAction(engine::sequence(std::move(action), engine::removeSelf()));
    else node->removeFromParent();
}

void setAllEnabled(GameContainer* container, bool enabled) {
    if (!container) return;
    for (const std::string& name : std::vector(container->getCatcherNodesNames())) container->setCatcherEnabled(name, enabled);
}

bool stopActionTrack(Node* node, const std::string& track) {
    if (!node) return false;
    node->clearNodeExtListener();
    const bool stopped = views().stopActionTrack(node, track);
    if (auto* locks = AnimTrackedLockModule::of(node, GNM_ACTION_TRACK_LOCK)) locks->onTrackEnd(track);
    return stopped;
}

// Whether the contact has said anything in it, or is about to.
bool hasMessageFromContact(const sPlayableBlockInfo& block) {
    return std::ranges::any_of(block.messages, [&](const auto& entry) {
        const auto& [number, message] = entry;
        return message.sender == MST_ABONENT && (number == block.firstMessage || (number >= 0 && number <= block.currentMsgId));
    });
}

} // namespace

GameContainerDelegate::GameContainerDelegate() : AudioProvider(AudioManager::getInstance()) {}

GameContainerDelegate::~GameContainerDelegate() = default;

void GameContainerDelegate::setContainer(GameContainer* container) {
    if (container_ || !container) return;
    container_ = container;
    container->setContainerDelegate(this);
}

GameSession* GameContainerDelegate::getSession() const { return container_ ? container_->getChainSession() : nullptr; }

// --- Hooks

void GameContainerDelegate::onBBTCatcherTouched(QVCatcherNode*, const std::string& textID, Touch*, Event*) { showIdleBBT(textID); }

void GameContainerDelegate::onCloseupBeforeOpened(const std::string&, GameCloseup*) {
    stopSpecSound(SSG_GUI, "CU_IN");
    playSpecSound(SSG_GUI, "CU_IN");
}

void GameContainerDelegate::onCloseupBeforeClosed(const std::string&, GameCloseup*) {
    stopSpecSound(SSG_GUI, "CU_OUT");
    playSpecSound(SSG_GUI, "CU_OUT");
}

void GameContainerDelegate::onDialogCreate(const std::string&) {
    if (GameSession* session = getSession()) session->hideTeleportCatchersName();
}

void GameContainerDelegate::onDialogCompleted(DialogNode*, const std::string&) {
    if (GameSession* session = getSession()) session->showTeleportCatchersName();
}

// --- Nodes

std::vector<std::string> GameContainerDelegate::splitString(const std::string& text, char separator) {
    std::vector<std::string> parts;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find(separator, start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

Node* GameContainerDelegate::getChildByPath(Node* node, const std::string& path) {
    if (path.empty()) return nullptr;
    for (const std::string& name : splitString(path, '/'))
        if (node) node = node->getChildByName(name);
    return node;
}

Node* GameContainerDelegate::getNode(const std::string& name) const {
    Node* node = findNode(nodeOf(container_), name);
    return node ? node : getCatcher(name);
}
Node* GameContainerDelegate::getNodeByPath(const std::string& path) const { return getChildByPath(nodeOf(container_), path); }
Vec2 GameContainerDelegate::getNodePos(const std::string& name) const { return positionIn(nodeOf(container_), getNode(name)); }
Node* GameContainerDelegate::showNode(const std::string& name, TimedAction action) { return showWith(getNode(name), std::move(action)); }
Node* GameContainerDelegate::hideNode(const std::string& name, TimedAction action) { return hideWith(getNode(name), std::move(action)); }
void GameContainerDelegate::removeNode(const std::string& name, TimedAction action) { removeWith(getNode(name), std::move(action)); }

Node* GameContainerDelegate::getCUNode(const std::string& name) const {
    Node* node = findNode(getCU(), name);
    return node ? node : getCUCatcher(name);
}
Node* GameContainerDelegate::getCUNodeByPath(const std::string& path) const { return getChildByPath(getCU(), path); }
Vec2 GameContainerDelegate::getCUNodePos(const std::string& name) const { return positionIn(getCU(), getCUNode(name)); }
Node* GameContainerDelegate::showCUNode(const std::string& name, TimedAction action) { return showWith(getCUNode(name), std::move(action)); }
Node* GameContainerDelegate::hideCUNode(const std::string& name, TimedAction action) { return hideWith(getCUNode(name), std::move(action)); }
void GameContainerDelegate::removeCUNode(const std::string& name, TimedAction action) { removeWith(getCUNode(name), std::move(action)); }

// --- Catchers

QVCatcherNode* GameContainerDelegate::getCatcher(const std::string& name) const { return container_ ? container_->getCatcherNode(name) : nullptr; }

bool GameContainerDelegate::getCatcherEnabled(const std::string& name) const { return container_ && container_->getCatcherEnabled(name); }

void GameContainerDelegate::setCatcherEnabled(const std::string& name, bool enabled) {
    if (container_) container_->setCatcherEnabled(name, enabled);
}

void GameContainerDelegate::setAllCatchersEnabled(bool enabled) { setAllEnabled(container_, enabled); }

void GameContainerDelegate::enableCatcherGestures(const std::string& name) {
    if (QVCatcherNode* catcher = getCatcher(name)) catcher->enableAllGestures();
}

QVCatcherNode* GameContainerDelegate::getCUCatcher(const std::string& name) const { return getCU() ? getCU()->getCatcherNode(name) : nullptr; }

void GameContainerDelegate::setCUCatcherEnabled(const std::string& name, bool enabled) {
    if (GameCloseup* closeup = getCU()) closeup->storeCatcherEnabled(name, enabled);
}

void GameContainerDelegate::setCUAllCatchersEnabled(bool enabled) { setAllEnabled(getCU(), enabled); }

void GameContainerDelegate::enableCUCatcherGestures(const std::string& name) {
    if (QVCatcherNode* catcher = getCUCatcher(name)) catcher->enableAllGestures();
}

// --- Close-ups

GameCloseup* GameContainerDelegate::getCU() const { return container_ ? container_->getLastContainer()->asCloseup() : nullptr; }

bool GameContainerDelegate::checkCUName(const std::string& name) const { return getCU() && getCU()->checkCloseupName(name); }

GameContainer* GameContainerDelegate::innerContainer() const {
    return container_ && container_->getNextContainer() ? container_->getLastContainer() : nullptr;
}

Vec2 GameContainerDelegate::calculateCatcherStartPos(const std::string& catcher) const {
    return GameContainer::calculateCatcherStartPos(getCatcher(catcher));
}

bool GameContainerDelegate::openCloseup(const std::string& name, const Vec2& from) { return container_ && container_->openCloseup(name, from); }

void GameContainerDelegate::setCUStateFunc(const std::string& name, std::function<void()> function) {
    if (container_) container_->addCloseupInfoStateFunc(name, std::move(function));
}

void GameContainerDelegate::runCUStateFunc(const std::string& name, float delay) {
    if (delay > 0) runAfter(delay, [this, name] { runCUStateFunc(name); });
    else if (container_) container_->execCloseupStateFunc(name);
}

GameContainer* GameContainerDelegate::closingContainer() const {
    if (!container_) return nullptr;
    return container_->asCloseup() ? container_->getPrevContainer() : container_->getLastContainer()->getPrevContainer();
}

float GameContainerDelegate::closeCUInternal() {
    GameContainer* opener = closingContainer();
    return opener ? opener->closeOpenedCloseup() : 0;
}

void GameContainerDelegate::closeCUByHand() {
    // Only the innermost frame can be pressed, and it may have no script of its own.
    GameContainer* opener = container_ ? container_->getLastContainer()->getPrevContainer() : nullptr;
    if (!opener || opener->isCloseupClosing()) return;
    opener->setIsCloseupClosingManually(true);
    opener->closeOpenedCloseup();
}

void GameContainerDelegate::closeCU(float delay) {
    if (!container_) return;
    if (delay <= 0) {
        closeCUInternal();
        return;
    }
    lockTouches();
    unlockTouches(delay);
    lockMainGui();
    runAfter(delay, [this] {
        closeCUInternal();
        unlockMainGui();
    });
}

void GameContainerDelegate::closeAllCU(float delay) {
    if (delay > 0) runAfter(delay, [this] { closeAllCUInternal(); });
    else closeAllCUInternal();
}

void GameContainerDelegate::closeAllCUInternal() {
    if (!innerContainer()) return;
    GameContainer* opener = innerContainer()->getPrevContainer();
    const float duration = opener->closeOpenedCloseup();
    for (float delay = duration; opener != container_; delay += duration) {
        runAfter(delay, [closeup = engine::WeakPtr<GameCloseup>(opener->asCloseup())] {
            if (closeup) closeup->closeSelf();
        });
        opener = opener->getPrevContainer();
    }
}

// --- Locks

void GameContainerDelegate::lockTouches() {
    if (container_) container_->touchLock();
}

void GameContainerDelegate::unlockTouches(float delay) {
    if (container_) container_->touchUnlock(delay);
}

void GameContainerDelegate::lockCUTouches() {
    if (GameContainer* closeup = innerContainer()) closeup->touchLock();
}

void GameContainerDelegate::unlockCUTouches(float delay) {
    if (GameContainer* closeup = innerContainer()) closeup->touchUnlock(delay);
}

void GameContainerDelegate::addTouchLock() {
    if (container_) container_->addTouchLock();
}

void GameContainerDelegate::delTouchLock(float delay) {
    if (container_) container_->delTouchLock(delay);
}

void GameContainerDelegate::addTouchLock(const std::string& name) {
    if (container_) container_->addTouchLock(name);
}

void GameContainerDelegate::delTouchLock(const std::string& name, float delay) {
    if (container_) container_->delTouchLock(name, delay);
}

void GameContainerDelegate::addUniqueTouchLock(const std::string& name) {
    if (container_) container_->addUniqueTouchLock(name);
}

void GameContainerDelegate::delUniqueTouchLock(const std::string& name, float delay) {
    if (container_) container_->delUniqueTouchLock(name, delay);
}

void GameContainerDelegate::runActionAfter(TimedAction action, float delay) {
    if (container_) container_->runActionAfter(std::move(action), delay);
}

void GameContainerDelegate::runAfter(float delay, std::function<void()> function) { runActionAfter(engine::call(std::move(function)), delay); }

// --- Tracks

float GameContainerDelegate::runSpineAnimation(Node* node, const std::string& track, bool loop, bool lock) {
    return container_ ? container_->runSpineAnimation(node, track, loop, lock) : 0;
}

float GameContainerDelegate::runMixedSpineAnimation(Node* node, const std::string& track, int trackIndex, bool loop, bool lock) {
    return container_ ? container_->runMixedSpineAnimation(node, track, trackIndex, loop, lock) : 0;
}

void GameContainerDelegate::setSpineAnimSlotVisibility(Node* node, const std::string& slot, bool visible) {
    GameContainer::setSpineAnimSlotVisibility(node, slot, visible);
}

engine::Action* GameContainerDelegate::playActionTrack(Node* node, const std::string& track) {
    if (!node) return nullptr;
    if (GameSession* session = getSession()) session->listenToActionTracks(*node);
    engine::Action* action = views().playActionTrack(node, track);
    auto* locks = AnimTrackedLockModule::of(node, GNM_ACTION_TRACK_LOCK);
    if (action && locks) locks->onTrackStart(track);
    return action;
}

float GameContainerDelegate::playNodeActionTrack(const std::string& node, const std::string& track) {
    return durationOf(playActionTrack(getNode(node), track));
}

bool GameContainerDelegate::stopNodeActionTrack(const std::string& node, const std::string& track) { return stopActionTrack(getNode(node), track); }

float GameContainerDelegate::playCUSelfActionTrack(const std::string& track) { return durationOf(playActionTrack(getCU(), track)); }

float GameContainerDelegate::playCUNodeActionTrack(const std::string& name, const std::string& track, bool lock) {
    Node* node = getCUNode(name);
    const RefPtr<engine::Action> action(playActionTrack(node, track));
    if (action && lock && innerContainer()) innerContainer()->addTrackLock(*node, track, action.get());
    return durationOf(action.get());
}

bool GameContainerDelegate::stopCUNodeActionTrack(const std::string& name, const std::string& track) {
    const RefPtr<Node> node(getCUNode(name));
    const bool stopped = stopActionTrack(node.get(), track);
    if (node && innerContainer()) innerContainer()->delTrackLock(*node, track);
    return stopped;
}

// --- Texts and dialogs

void GameContainerDelegate::showIdleBBT(const std::string& textID, float delay) {
    if (hud() && !isBeingLeft()) hud()->showBlackBar(textID, delay, false);
}

void GameContainerDelegate::showStoryBBT(const std::string& textID, float delay) {
    if (hud() && !isBeingLeft()) hud()->showBlackBar(textID, delay, true);
}

DialogNode* GameContainerDelegate::createDialog(const std::string& dialogID) { return container_ ? container_->createDialog(dialogID) : nullptr; }

void GameContainerDelegate::sendUniformEventFromSessionLogic(const std::string& name, const BValue& value) {
    if (auto* proxy = container_ ? container_->getTutorialProxy() : nullptr) proxy->receiveUniformEventFromSessionLogic(name, value);
}

// --- Items

bool GameContainerDelegate::takeItemToInventory(const std::string& item, const Vec2& from) {
    return InventorySystem::getInstance().addItem(item, from, true);
}

bool GameContainerDelegate::takeItemToInventory(const std::string& item, Node* from) {
    return takeItemToInventory(item, from && from->getParent() ? from->getParent()->convertToWorldSpace(from->getPosition()) : Vec2());
}

void GameContainerDelegate::takeSeveralItemToInventory(const std::map<std::string, Vec2>& items) { InventorySystem::getInstance().addSeveralItems(items); }

void GameContainerDelegate::removeItemFromInventory(const std::string& item) { InventorySystem::getInstance().removeItem(item); }

bool GameContainerDelegate::isItemTaken(const std::string& item) const { return story().isPointReached(item + "@TAKEN"); }

bool GameContainerDelegate::isItemUsed(const std::string& item) const {
    return InventorySystem::getInstance().getItemCount(item) == 0 && isItemTaken(item);
}

// --- The phone

void GameContainerDelegate::openPhoneMap() {
    if (hud() && !isBeingLeft()) hud()->openPhone(PGST_MAP, BValue::Null);
}

void GameContainerDelegate::runCameraWithTemplate(const std::string& templateID) {
    if (hud() && !isBeingLeft()) hud()->openPhone(PGST_CAMERA, BValue::Map{{"template", templateID}});
}

void GameContainerDelegate::runAbonentPlayableBlock(const std::string& contact, const std::string& blockID) {
    MessagesManager& messages = MessagesManager::getInstance();
    const sPlayableBlockInfo* block = messages.getAbonentPlayableBlock(contact, blockID);
    if (!block || isBeingLeft()) return;
    const bool isCalledBack = std::exchange(shownMessages_, blockID) == blockID;
    if (!hasMessageFromContact(*block)) return messages.startAbonentPlayableBlock(contact, blockID);
    // Whoever has put the phone away for want of energy isn't called back to it before the next visit.
    if (isCalledBack && !InventorySystem::getInstance().isEnoughEnergy({eEnergyOperationType::PAY_FOR_MESSAGE})) return;
    if (hud()) hud()->openPhone(PGST_MESSAGES, BValue::Map{{"abonent_id", contact}, {"block_id", blockID}});
}

// --- Leaving

bool GameContainerDelegate::isBeingLeft() {
    const GameScene* scene = GameDirector::getInstance().getGameScene();
    return scene && scene->getOpeningState() == GameScene::OpeningState::FadingToBlack;
}

void GameContainerDelegate::teleportToScene(const std::string& sceneID, const std::string& modeID) {
    if (!container_ || isBeingLeft() || !TranstionCSManager::getInstance().transitionTo(sceneID, modeID)) return;
    container_->teleportToGameScene(sceneID, modeID.empty() ? profile().getSceneMode(sceneID) : modeID);
}

void GameContainerDelegate::teleportToSceneWithVisualEffect(const std::string& sceneID, const std::string& modeID) {
    const GameSession* session = getSession();
    if (isBeingLeft() || !session || !session->getTeleportsController() || !session->getSessionVisualModifier()) return;
    const TeleportsController& teleports = *session->getTeleportsController();
    if (!teleports.isTeleportToPrevScene(sceneID)) session->getSessionVisualModifier()->runZoomToPointEffect(teleports.getTeleportMiddlePoint(sceneID));
    container_->teleportToGameScene(sceneID, modeID);
}
