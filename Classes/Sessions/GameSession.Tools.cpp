#include "Classes/Data/DataManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/RandomAnimalGenerator.h"
#include "Classes/SceneTools/RandomBirdsGenerator.h"
#include "Classes/SceneTools/SessionAttentionPointer.h"
#include "Classes/SceneTools/SessionElementDraggerNode.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/Sessions/CharactersCreator.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/SessionSubstrate.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "engine/scene/Stage.h"

#include <utility>

using namespace sessions;
using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

constexpr int teleportsZ = 50000, cameraZ = 999999;

template <class Tool> void removeTool(engine::WeakPtr<Tool>& tool) {
    if (const RefPtr<Tool> leaving = std::exchange(tool, nullptr).get()) leaving->removeFromParent();
}

// With what the main configuration says of its kind put into the parameters. Null for an unknown kind.
std::unique_ptr<SessionRandomGeneratorBase> makeGenerator(const std::string& kind, BValue::Map& params) {
    const sGameMainInfo& info = DataManager::getInstance().getGameMainInfo();
    if (kind == "BIRD") {
        params["start_probability"] = info.randomBirdsSpawnProbability;
        params["spawn_delay"] = info.randomBirdsSpawnDelay;
        params["delay_before_anim_min"] = info.randomBirdsDelayBeforeAnimMin;
        params["delay_before_anim_max"] = info.randomBirdsDelayBeforeAnimMax;
        params["max_cycles_count"] = info.randomBirdsMaxCyclesCount;
        return std::make_unique<RandomBirdsGenerator>();
    }
    if (kind != "ANIMAL") return nullptr;
    params["start_probability"] = info.randomAnimalsSpawnProbability;
    params["delay_between_animations"] = info.randomAnimalsGeneratorDelayBetweenAnimations;
    return std::make_unique<RandomAnimalGenerator>();
}

std::vector<SessionRandomGeneratorBase::sRandomNodeInfo> candidatesOf(const BValue::Map& nodes, const sSceneModeInfo& mode) {
    std::vector<SessionRandomGeneratorBase::sRandomNodeInfo> candidates;
    for (const auto& [name, params] : nodes) {
        if (!params.isStringMap()) continue;
        auto& candidate = candidates.emplace_back();
        candidate.params = params.getValueMap();
        if (const sBGDNodeInfo* info = views().getNodeInfo(mode.viewID, name, mode.skinID)) candidate.nodeInfo = *info;
    }
    return candidates;
}

} // namespace

SessionParallaxerNode* GameSession::getSessionParallaxer() const { return parallaxer_.get(); }
SessionZoomerNode* GameSession::getSessionZoomerNode() const { return zoomer_.get(); }
SessionFreezer* GameSession::getSessionFreezer() const { return freezer_.get(); }
SessionVisualModifier* GameSession::getSessionVisualModifier() const { return visualModifier_.get(); }
SessionAttentionPointer* GameSession::getSessionAttentionPointer() const { return attentionPointer_.get(); }
TeleportsController* GameSession::getTeleportsController() const { return teleports_.get(); }

void GameSession::cleanupSessionExtensions() {
    if (freezer_ && freezer_->isFrozen() && hud()) hud()->onFreezeFinish(); // the HUD's buttons outlive the scene
    if (parallaxer_) parallaxer_->delSessionParallaxerNodeListener(teleports_.get());
    removeTool(zoomer_);
    removeTool(parallaxer_);
    removeTool(dragger_);
    removeTool(freezer_);
    removeTool(visualModifier_);
    removeTool(attentionPointer_);
    removeTool(teleports_);
    charactersCreator_.reset();
    randomGenerators_.clear();
}

// --- Teleports

void GameSession::createAndSetupTeleportsController() {
    if (teleports_) return;
    const auto controller = TeleportsController::create(*this);
    teleports_ = controller;
    controller->setContentSize(getContentSize());
    controller->addTeleportsControllerListener(this);
    addChild(controller, teleportsZ);
}

QVSceneTeleport* GameSession::getTeleportToPrevScene() const { return teleports_ ? teleports_->getTeleportToPrevScene() : nullptr; }

QVSceneTeleport* GameSession::getTeleportByName(const std::string& name) const { return teleports_ ? teleports_->getTeleportByName(name) : nullptr; }

void GameSession::showEnabledTeleportCatchersName() {
    if (teleports_) teleports_->showEnabledTeleportsNames();
}

void GameSession::showTeleportCatchersName() {
    if (teleports_) teleports_->showTeleportsArrows();
}

void GameSession::hideTeleportCatchersName() {
    if (teleports_) teleports_->hideTeleportArrowsAndNames();
}

// --- Cameras

void GameSession::setupSessionParallaxerNode() {
    if (!parallaxer_) setupSessionParallaxerNode(SessionParallaxerNode::create(this));
}

void GameSession::setupSessionParallaxerNode(RefPtr<SessionParallaxerNode> parallaxer) {
    if (parallaxer_ || !parallaxer) return;
    addChild(parallaxer, cameraZ);
    parallaxer_ = parallaxer;
    parallaxer->initParallaxer();
    parallaxer->addSessionParallaxerNodeListener(this);
    parallaxer->addSessionParallaxerNodeListener(teleports_.get());
    applyTouchLock();
}

void GameSession::setParallaxerLocked(const std::string& name, bool locked) {
    if (!parallaxer_) return;
    if (locked) parallaxer_->addUniqueLock(name);
    else parallaxer_->delUniqueLock(name);
}

void GameSession::onNodeAddChild(Node* child, const std::string&, int) {
    if (parallaxer_) parallaxer_->onChildAdded(child);
}

void GameSession::onNodeRemoveChild(Node* child, const std::string&) {
    if (parallaxer_) parallaxer_->onChildDeleted(child);
}

void GameSession::createAndSetupSessionZoomerNode() {
    if (zoomer_) return;
    const engine::Size design = engine::Stage::get().screen().getDesignSize();
    const auto zoomer = SessionZoomerNode::create(this, {middleOf(design), design});
    zoomer_ = zoomer;
    zoomer->initZoomer();
    zoomer->setScaleRangeMin(1);
    zoomer->setScaleRangeMax(1.55f);
    zoomer->addSessionZoomerNodeListener(this);
    addChild(zoomer, cameraZ);
}

void GameSession::turnZoomerOn() {
    if (zoomer_ && !isCloseupOpened()) zoomer_->setEnableEvents(true);
}

void GameSession::refreshZoomer() {
    if (zoomer_) zoomer_->updateNodePosAndScale();
}

void GameSession::createAndSetupSessionAttentionPointer(const std::vector<sSceneAttentionPoint>& points) {
    if (attentionPointer_ || points.empty()) return;
    const auto pointer = SessionAttentionPointer::create(this);
    attentionPointer_ = pointer;
    pointer->setupAttentionPoints(points);
    pointer->setSessionAttentionPointerListener(this);
    addChild(pointer);
}

// --- What covers the scene

void GameSession::createAndSetupSessionFreezer() {
    if (freezer_ || !substrate_ || !getParent()) return;
    const auto freezer = ViewsLoader::getInstance().createView<SessionFreezer>("FREEZE_CURTAIN");
    if (!freezer) return;
    freezer_ = freezer;
    freezer->setupSession(this);
    freezer->addSessionFreezerListener(this);
    freezer->setTouchRegistrarEnabled(false);
    // One without a size of its own is laid out on the screen.
    if (freezer->getContentSize().width < substrate_->getContentSize().width) freezer->setContentSize(substrate_->getContentSize());
    freezer->setAnchorPoint(getAnchorPoint());
    freezer->setPosition(getPosition());
    substrate_->placeNodeOnSubstrate(freezer, SZO_FREEZER);
    cacheSpecSound(SSG_GUI, "HO_FREEZ");
}

void GameSession::createAndSetupSessionVisualModifier() {
    if (visualModifier_ || !substrate_) return;
    const auto modifier = SessionVisualModifier::create(this);
    visualModifier_ = modifier;
    modifier->setAnchorPoint(middle);
    modifier->setContentSize(substrate_->getContentSize());
    modifier->setPosition(middleOf(substrate_->getContentSize()));
    substrate_->placeNodeOnSubstrate(modifier, SZO_VISUAL_MODIFIER);
}

// --- Birds and animals

void GameSession::createAndRunSessionRandomGenerators(const sSceneInfo& scene, const sSceneModeInfo& mode) {
    for (const std::string& id : mode.randomGenerators) {
        const BValue* description = findById(scene.randomGenerators, id);
        if (!description || !description->isStringMap() || !description->at("nodes").isStringMap()) continue;
        BValue::Map params = description->getValueMap();
        auto generator = makeGenerator(description->at("type").getString(), params);
        if (!generator) continue;
        generator->init(this, candidatesOf(description->at("nodes").getValueMap(), mode), params);
        generator->startLogic();
        randomGenerators_[id] = std::move(generator);
    }
}

// --- Dragging

void GameSession::createAndSetupSessionElementDraggerNode() {
    Node& container = *getLastContainer()->getContainerNode();
    Node* parent = container.getParent();
    if (!parent) return;
    const auto dragger = SessionElementDraggerNode::create();
    dragger_ = dragger;
    draggerInCloseup_ = &container != this;
    dragger->setAnchorPoint(middle);
    dragger->setSessionElementDraggerNodeListener(this);
    dragger->setGameSession(this);
    if (draggerInCloseup_) {
        const Node* frame = container.getChildByName("cu_frame");
        dragger->setPosition(container.convertToNodeSpace(parent->convertToWorldSpace(container.getPosition())));
        container.addChild(dragger, frame ? frame->getLocalZ() - 1 : getLocalZ() + 1);
    } else {
        dragger->setPosition(getPosition());
        parent->addChild(dragger, getLocalZ() + 1);
    }
    draggerZOrder_ = dragger->getLocalZ();
}

SessionElementDraggerNode* GameSession::setupDraggerBeforeStartDrag() {
    GameContainer* container = getLastContainer();
    if (container != this && !draggerInCloseup_) removeTool(dragger_);
    if (!dragger_) createAndSetupSessionElementDraggerNode();
    if (!dragger_ || !dragger_->isDraggerEmpty()) return dragger_.get();

    if (zoomer_) {
        zoomer_->normalizeSessionPosAndScale(0.3f, 0, true);
        zoomer_->setEnableEvents(false);
    }
    const BDrawNode* stencil = container->getContainerClippingStencil();
    dragger_->setDragClippingStencil(stencil);
    dragger_->setIsClippingEnabled(stencil);
    return dragger_.get();
}

void GameSession::startDragNodeByDragger(const Vec2& start, Node* node, QVCatcherNode* catcher, const std::string& destination, eDragTrackingType tracking) {
    SessionElementDraggerNode* dragger = setupDraggerBeforeStartDrag();
    if (!dragger) return;
    dragger->startDragNodeToDestPoly(start, node, catcher, destination, tracking);
    if (auto* proxy = getTutorialProxy()) proxy->onDraggerStartDragNode(node);
}

void GameSession::startMultipleDestDragger(const Vec2& start, Node* node, QVCatcherNode* catcher, const std::vector<std::string>& destinations,
                                           const std::vector<std::string>& fakes, eDragTrackingType tracking) {
    SessionElementDraggerNode* dragger = setupDraggerBeforeStartDrag();
    if (!dragger) return;
    dragger->startDragNodeToDestPolyVec(start, node, catcher, destinations, fakes, tracking);
    if (auto* proxy = getTutorialProxy()) proxy->onDraggerStartDragNode(node);
}

void GameSession::stopDragNodeByDragger() {
    if (!isDraggerEmpty()) dragger_->forcedStopDragNode();
}

bool GameSession::isDraggerEmpty() const { return !dragger_ || dragger_->isDraggerEmpty(); }

void GameSession::setDraggerLocalZOrder(int z) {
    if (!dragger_) return;
    draggerZOrder_ = dragger_->getLocalZ();
    dragger_->setLocalZ(z);
}

void GameSession::finishDrag() {
    turnZoomerOn();
    if (dragger_) dragger_->setLocalZ(draggerZOrder_);
}

void GameSession::removeCloseupDragger() {
    if (std::exchange(draggerInCloseup_, false)) removeTool(dragger_);
}
