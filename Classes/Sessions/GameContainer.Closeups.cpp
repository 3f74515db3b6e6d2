#include "Classes/Data/DataManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/Resources/TexturesReserver.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"

#include <utility>

using namespace sessions;
using namespace engine;

namespace {

constexpr float closeupTime = 0.3f, inventoryCloseTime = 0.2f;
constexpr float leanAmount = 0.3f; // what the container's scale grows by while its close-up is open
constexpr int closeupOverlayZ = 1000000, closeupMoveTag = 98;
const Curve easeIn{Ease::PowerIn, 2}, easeOut{Ease::PowerOut, 2}, easeInOut{Ease::PowerInOut, 3};

// In place of what it was doing: a close-up may be closed before it has arrived.
void runMove(Node& node, const RefPtr<Action>& move) {
    node.stopActionByTag(closeupMoveTag);
    move->setTag(closeupMoveTag);
    node.runAction(move);
}

// A close-up may stand in a view of its own, under the same name.
sBGDNodeInfo& resolveViewReference(sBGDNodeInfo& info) {
    const BValue& viewID = info.creation.at("view_id");
    const BValue& skinID = info.creation.at("skin_id");
    if (info.typeId != NT_BGD_VIEW || !viewID.checkType(BValue::STRING)) return info;
    sBGDNodeInfo* found = views().getNodeInfo(viewID.getString(), info.name, skinID.checkType(BValue::STRING) ? skinID.getString() : "DEFAULT");
    return found ? *found : info;
}

// Towards the middle of the screen, the more the farther out it lies.
float shiftedToMiddle(float place, float middle, float reach) {
    const float distance = std::abs(middle - place), shift = reach * distance / middle;
    if (distance < shift) return middle;
    return place < middle ? place + shift : place - shift;
}

Vec2 worldMiddleOf(const Node& node) { return node.convertToWorldSpace(middleOf(node.getContentSize())); }

Vec2 inParentSpace(Node& node, const Vec2& world) { return node.getParent() ? node.getParent()->convertToNodeSpace(world) : world; }

void placeFreezerRegistrar(GameContainer& container) {
    GameSession* session = container.getChainSession();
    if (session && session->getSessionFreezer()) session->getSessionFreezer()->placeTouchRegistrarOnNode(container.getContainerNode());
}

} // namespace

// --- What can be opened

void GameContainer::createCloseupInfo(const sBGDNodeInfo& info) {
    if (!closeupInfos_.contains(info.name)) closeupInfos_[info.name].nodeInfo = info;
}

void GameContainer::addCloseupInfoStateFunc(const std::string& name, std::function<void()> function) {
    if (sCloseupInfo* info = findById(closeupInfos_, name)) info->stateFunction = std::move(function);
}

void GameContainer::execCloseupStateFunc(const std::string& name) {
    const sCloseupInfo* info = findById(closeupInfos_, name);
    if (const auto function = info ? info->stateFunction : nullptr) function();
}

Vec2 GameContainer::calculateCatcherStartPos(QVCatcherNode* catcher) {
    if (!catcher) return {};
    NModuleGraphs* graphs = BGDHelper::getModuleGraphs(catcher, false);
    if (const sGraphNode* point = graphs ? graphs->getGraphNode("OPEN_CU_POINT", 0) : nullptr) return catcher->convertToWorldSpace(point->pos);
    const Vec2 center = catcher->getBoundingBox().origin + middleOf(catcher->getContentSize());
    return catcher->getParent() ? catcher->getParent()->convertToWorldSpace(center) : center;
}

// --- Opening

bool GameContainer::openCloseup(const std::string& name, const Vec2& from) {
    sCloseupInfo* info = findById(closeupInfos_, name);
    // The script is asked last, for its answer may cost energy.
    if (!info || closeupOverlay_ || (delegate_ && !delegate_->checkCloseupOpenConditions(name, info->nodeInfo))) return false;

    ResConversionActionsDelegate& resources = ResourcesManageToolset::getInstance().getResConverstionActionsDelegate();
    resources.onBeforeCreateCU(name);
    const bool opened = openCloseupWithInfo(resolveViewReference(info->nodeInfo), from, false, std::function(info->stateFunction));
    resources.onAfterCreateCU(name);
    return opened;
}

bool GameContainer::openInvItemCloseupInternal(const std::string& item, const Vec2& from) {
    sBGDViewInfo* view = views().getViewInfo(item);
    if (!view) return false;
    for (auto& [name, child] : view->nodeInfo.children.nodes)
        if (child.typeId == NT_UI_LAYOUT) return openCloseupWithInfo(child, from, true);
    return false;
}

bool GameContainer::openCloseupWithInfo(sBGDNodeInfo& info, const Vec2& from, bool inventory, const std::function<void()>& stateFunction) {
    if (closeupOverlay_ || !views().getFactory()) return false;
    const RefPtr<Node> alive(&node_);
    createCloseupOverlay();
    const RefPtr<GameCloseup> closeup = buildCloseup(info, from, inventory);
    if (!closeup) {
        logError("[GameContainer::openCloseupWithInfo] \"%s\" is no close-up", info.name.c_str());
        clearCloseupOverlay();
        return false;
    }
    if (!inventory && stateFunction) stateFunction();

    openedCloseup_ = closeup.get();
    animateCloseupAppearance(*closeup);
    animateContainerZoomInOnCloseupOpen(from);
    reportCloseup(true);
    if (inventory) return true;

    closeupOverlay_->runAction(sequence(delay(closeupTime), call([this] { onCloseupOpened(); })));
    if (GameContainerDelegate* script = getTopDelegate()) script->onCloseupBeforeOpened(closeup->getName(), closeup.get());
    if (hud()) hud()->onCUStartOpen(closeup->getName());
    if (tutorialProxy_) tutorialProxy_->onCUStartOpening(closeup->getName());
    return true;
}

RefPtr<GameCloseup> GameContainer::buildCloseup(sBGDNodeInfo& info, const Vec2& from, bool inventory) {
    BGDFactory& factory = *views().getFactory();
    const auto closeup = refCast<GameCloseup>(factory.buildWithAll([&] { return factory.createNodeInstanceFromInfo(info, nullptr); }));
    if (!closeup) return nullptr;

    // Built under the container's node, to whose size its own relates; as the last of the chain, so that its catchers become its own.
    node_.addChild(closeup);
    onCloseupBeforeOpenedInternal(*closeup);
    next_ = closeup.get();
    next_->previous_ = this;
    closeup->setIsInventoryCloseup(inventory);
    closeup->setStartShowPos(from);
    GameSession* session = getChainSession();
    if (session && session->getSessionLogic()) closeup->setSceneID(session->getSessionLogic()->getSessionSceneID());
    factory.setupNodeInstanceFromInfo(closeup.get(), info, {});

    if (Node* parent = node_.getParent()) BCommonHelper::changeParentNode(closeup.get(), parent);
    closeup->setLocalZ(node_.getLocalZ() + 1);
    closeup->setAnchorPoint(middle);
    closeup->setVisible(true);
    const Vec2 place = closeup->isMini() ? onSetupMiniCUStartPosition(calculateMiniCUOpeningPosition(*closeup, from))
                                         : onSetupCUStartPosition(worldMiddleOf(node_));
    closeup->setPosition(inParentSpace(*closeup, place));
    onCloseupConstructedInternal(*closeup);
    return closeup;
}

Vec2 GameContainer::calculateMiniCUOpeningPosition(const GameCloseup& closeup, const Vec2& from) const {
    const Vec2 center = middleOf(screenSize()), reach = middleOf(closeup.getContentSize());
    return {shiftedToMiddle(from.x, center.x, reach.x), shiftedToMiddle(from.y, center.y, reach.y * 1.5f)};
}

void GameContainer::createCloseupOverlay() {
    const auto overlay = Layout::create();
    overlay->setName("closeup_overlay");
    overlay->setAnchorPoint(middle);
    overlay->setBackground(Layout::Background::Solid);
    overlay->setBackgroundOpacity(150);
    overlay->setContentSize(screenSize() * 2);
    overlay->setPosition(middleOf(node_.getContentSize()));
    overlay->setTouchEnabled(true);
    overlay->setTouchCallback([this](Widget&, TouchPhase phase) {
        if (phase != TouchPhase::Ended || closeupClosing_) return;
        closingManually_ = true;
        closeOpenedCloseup();
    });
    closeupOverlay_ = overlay;
    node_.addChild(overlay, closeupOverlayZ);
}

void GameContainer::clearCloseupOverlay() {
    if (const RefPtr<Node> overlay = std::move(closeupOverlay_)) overlay->removeFromParent();
}

void GameContainer::animateCloseupAppearance(GameCloseup& closeup) {
    // The middle of a panned room is not that of the screen; that of a close-up is.
    const Vec2 target = closeup.getPosition() + (asSession() && !closeup.isMini() ? asSession()->getOffsetForCU() : Vec2());
    GameContainerDelegate* script = getTopDelegate();
    const bool inventory = closeup.isInventoryCloseup();

    if (inventory || !script || !script->onCloseupOpenAnimationHook(closeup.getName(), &closeup, closeupTime)) {
        const auto arrive = spawn(moveTo(closeupTime, target), scaleTo(closeupTime, closeup.getScaleY()));
        closeup.setStartShowPos(inParentSpace(closeup, closeup.getStartShowPos()));
        closeup.setPosition(closeup.getStartShowPos());
        closeup.setScale(inventory ? 0.2f : 0);
        if (inventory) closeup.setOpacity(0);
        runMove(closeup, inventory ? RefPtr<Action>(spawn(eased(easeIn, fadeIn(closeupTime)), arrive)) : eased(easeIn, arrive));
    }

    closeupOverlay_->setOpacity(0);
    runMove(*closeupOverlay_, fadeIn(closeupTime));
    for (GameContainer* container : {static_cast<GameContainer*>(&closeup), getFirstContainer()}) {
        container->touchLock();
        container->touchUnlock(closeupTime);
    }
}

// By amounts, not to places: the way back is right even when it begins halfway, or the room has panned meanwhile.
void GameContainer::animateContainerZoomInOnCloseupOpen(const Vec2& towards) {
    const float scale = node_.getScale();
    const float share = std::abs(scale) > FLT_EPSILON ? leanAmount / scale : 0;
    leanOffset_ = (worldMiddleOf(node_) - towards) * share;
    leanScale_ = Vec2(node_.getScaleX(), node_.getScaleY()) * share;
    const auto lean = spawn(moveBy(closeupTime, leanOffset_), ChangeBy::create(Property::scale, closeupTime, {leanScale_.x, leanScale_.y}));
    node_.runAction(sequence(eased(easeInOut, lean), call([this] { onContainerZoomInOnCloseupOpenFinished(); })));
}

void GameContainer::onCloseupOpened() {
    const RefPtr<Node> alive(&node_);
    const RefPtr<GameCloseup> closeup(openedCloseup_);
    placeFreezerRegistrar(*closeup);
    if (GameContainerDelegate* script = getTopDelegate()) script->onCloseupOpened(closeup->getName(), closeup.get());
    if (tutorialProxy_) tutorialProxy_->onCUOpened(closeup->getName());
}

// --- Closing

float GameContainer::closeOpenedCloseup() { return openedCloseup_ && !closeupClosing_ ? startClosingCloseup(closeupTime, false) : 0; }

float GameContainer::closeOpenedCloseupFast() {
    return openedCloseup_ ? startClosingCloseup(DataManager::getInstance().getGameMainInfo().cuFastCloseTime, true) : 0;
}

float GameContainer::startClosingCloseup(float duration, bool fast) {
    const RefPtr<Node> alive(&node_);
    const RefPtr<GameCloseup> closeup(openedCloseup_);
    closingFast_ = closingFast_ || fast;
    // A close that is only hurried has been told of, and holds its lock already.
    const bool hurried = std::exchange(closeupClosing_, true);
    if (!hurried) {
        if (GameSession* session = getChainSession()) session->stopDragNodeByDragger();
        reportCloseup(false);
        if (tutorialProxy_ && !fast) tutorialProxy_->onCUStartClosing(closeup->getName());
        lockMainGui();
        GameContainerDelegate* script = getTopDelegate();
        if (script && !closeup->isInventoryCloseup()) script->onCloseupBeforeClosed(closeup->getName(), closeup.get());
        if (openedCloseup_ != closeup.get()) return 0;
    }
    closingManually_ = false;

    duration = animateCloseupClose(*closeup, duration);
    if (!hurried) animateContainerZoomOutOnCloseupClose(duration);
    closeupOverlay_->runAction(sequence(delay(duration), call([this] { onCloseupClosed(); })));
    getFirstContainer()->touchLock();
    getFirstContainer()->touchUnlock(duration);
    return duration;
}

float GameContainer::animateCloseupClose(GameCloseup& closeup, float duration) {
    const auto leave = [&] { return spawn(moveTo(duration, closeup.getStartShowPos()), scaleTo(duration, 0)); };
    GameContainerDelegate* script = getTopDelegate();
    if (closeup.isInventoryCloseup()) {
        duration = inventoryCloseTime;
        runMove(closeup, spawn(eased(easeOut, fadeOut(0.18)), leave()));
    } else if (!script || !script->onCloseupCloseAnimationHook(closeup.getName(), &closeup, duration)) {
        runMove(closeup, spawn(fadeOut(duration / 2), eased(easeIn, leave())));
    }
    runMove(*closeupOverlay_, eased(easeIn, fadeOut(duration)));
    closeup.touchLock();
    return duration;
}

void GameContainer::animateContainerZoomOutOnCloseupClose(float duration) {
    const auto back = spawn(moveBy(duration, -leanOffset_), ChangeBy::create(Property::scale, duration, {-leanScale_.x, -leanScale_.y}));
    node_.runAction(sequence(back, call([this] { onContainerZoomOutOnCloseupCloseFinished(); })));
}

void GameContainer::onCloseupClosed() {
    if (!openedCloseup_) return;
    const RefPtr<Node> alive(&node_);
    RefPtr<GameCloseup> closeup(openedCloseup_);
    // One that was opened from it goes with it, and everybody hears of that too.
    static_cast<GameContainer&>(*closeup).onCloseupClosed();

    const std::string name = closeup->getName();
    const bool scripted = !closeup->isInventoryCloseup(), fast = std::exchange(closingFast_, false);
    const bool lockedHud = std::exchange(closeupClosing_, false);
    GameSession* session = getChainSession();
    openedCloseup_ = nullptr;
    clearCloseupOverlay();
    if (session && !scripted) session->setIsInvCloseupOpened(false);
    if (fast && hud()) hud()->onCUClosedFast(name);
    onCloseupClosedInternal(*closeup);

    GameContainer* outer = this;
    while (outer && !outer->delegate_) outer = outer->previous_;
    if (outer && scripted) outer->delegate_->onCloseupClosed(name, closeup.get());
    if (hud()) hud()->onCUClosed(name);
    if (lockedHud) unlockMainGui();
    placeFreezerRegistrar(*this);
    if (tutorialProxy_) tutorialProxy_->onCUClosed(name);
    if (session && session->getSessionLogic() && scripted) session->getSessionLogic()->processInternalActionsAfterCUClosed(name);

    detach(*closeup);
    closeup = nullptr;
    TexturesReserver::removeUnusedTextures();
}

void GameContainer::discardOpenedCloseup() {
    if (!next_) return;
    next_->discardOpenedCloseup();
    if (std::exchange(closeupClosing_, false)) unlockMainGui();
    openedCloseup_ = nullptr;
    clearCloseupOverlay();
    detach(*next_);
}

void GameContainer::detach(GameContainer& closeup) {
    // The script may have opened the next one when it heard that this one has closed.
    if (next_ == &closeup) next_ = nullptr;
    closeup.previous_ = nullptr;
    closeup.node_.removeFromParent();
}

void GameContainer::reportCloseup(bool opening) {
    const auto* logic = dynamic_cast<const SessionLogic*>(delegate_.get());
    if (!logic) return;
    const std::string& sceneID = logic->getSessionSceneID();
    BValue::Map params{{"scene_id", sceneID}, {"closeup_id", sceneID + "|" + openedCloseup_->getName()}};
    if (logic->getSceneType() == ST_LOCATION) params["scene_type"] = "LC";
    if (logic->getSceneType() == ST_HIDDEN) {
        params["scene_type"] = "HO";
        params["scene_id"] = sceneID + "@" + logic->getSessionSceneModeID();
    }
    if (!opening) params["action_type"] = closingManually_ ? "MANUALCLOSE" : "AUTOCLOSE";
    MetricEventsManager::getInstance().reportEvent(opening ? eMetricType::CLOSEUP_OPEN : eMetricType::CLOSEUP_CLOSE, params);
}
