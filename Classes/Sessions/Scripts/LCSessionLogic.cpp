#include "Classes/Sessions/Scripts/LCSessionLogic.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/Animations/QVRandomActionsController.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SceneTransformationUseView.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/scenes/BSceneManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/ui/Layout.h"

#include <climits>
#include <functional>
#include <optional>
#include <utility>

using namespace sessions;

namespace {

InventorySystem& inventory() { return InventorySystem::getInstance(); }

bool locksRoomWhenUnpaid(const std::string& minigameID) {
    const sMinigameInfo* minigame = DataManager::getInstance().getMinigameInfo(minigameID);
    return minigame && minigame->lockLayerWhenNotPaid;
}

// A move that was refused for want of energy for its cutscene, and that the story can't go on without.
std::optional<TranstionCSManager::sTransitionTarget> owedTransition() {
    const TranstionCSManager& transitions = TranstionCSManager::getInstance();
    const auto target = transitions.getLastNotCompleteTransition();
    if (target.sceneID.empty() || target.modeID.empty()) return std::nullopt;
    if (transitions.getTransitionType(target.sceneID, target.modeID) != TranstionCSManager::TT_MANDATORY) return std::nullopt;
    return target;
}

} // namespace

LCSessionLogic::LCSessionLogic() {
    CharactersManager::getInstance().addCharactersManagerListener(this);
    inventory().addInventorySystemListener(this);
    TranstionCSManager::getInstance().addTranstionCSManagerListener(this);
}

LCSessionLogic::~LCSessionLogic() {
    story().delStoryLineListener(this);
    CharactersManager::getInstance().delCharactersManagerListener(this);
    inventory().delInventorySystemListener(this);
    TranstionCSManager::getInstance().delTranstionCSManagerListener(this);
    releaseCSPlayer();
}

SessionParallaxerNode* LCSessionLogic::getParallaxer() const { return getSession() ? getSession()->getSessionParallaxer() : nullptr; }

TutorialGameSessionProxy* LCSessionLogic::getTutorialProxy() const { return getSession() ? getSession()->getTutorialProxy() : nullptr; }

void LCSessionLogic::setPanningLocked(const std::string& name, bool locked) {
    if (getSession()) getSession()->setParallaxerLocked(name, locked);
}

// --- Opening and leaving

void LCSessionLogic::onSessionLogicInited(const std::string&, const BValue::Map&) {
    if (const BValue& texts = getSessionParam("bb_for_wrong_item_drop_on_catcher"); texts.isStringMap())
        for (const auto& [catcher, textID] : texts.getValueMap()) wrongDropBlackBars_[catcher] = textID.getString();
    InterestPointsManager::getInstance().restorHintsService();
}

void LCSessionLogic::onBGDFactoryNodeConstructed(Node* node, const std::string& closeup) {
    if (node->getCustomID() == "COLLECTIBLE") return addCollectible(*node, closeup);
    auto* controller = dynamic_cast<QVRandomActionsController*>(node);
    if (!controller || !controller->isStopOnCS()) return;
    std::erase_if(csStoppedControllers_, std::logical_not());
    csStoppedControllers_.emplace_back(controller);
}

void LCSessionLogic::onSessionLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    if (session) {
        session->setupSessionParallaxerNode();
        session->createAndSetupSessionFreezer();
        SessionFreezer* freezer = session->getSessionFreezer();
        if (freezer && CollectiblesManager::getInstance().isExplorationModeOn()) freezer->setTouchRegistrarEnabled(true);
    }
    openedInMemory_ = MemoriesManager::getInstance().isCurrentlyInMemories();
    profile().saveLastVisitScene(sceneID);
    if (hasInterruptedAction()) createAnyTouchLayer();
    prepareCharAvatars();
    inventory().restoreUnhandledItemCallbacks();
    setDialogCameraEnabled(false);
    updateSceneCollectibles(false);
    if (hud()) hud()->showMemoriesStoryPopup();
    onLCLogicOpened(sceneID, params, session);
}

void LCSessionLogic::onLCLogicOpened(const std::string&, const BValue::Map&, GameSession* session) {
    CollectiblesManager& collectibles = CollectiblesManager::getInstance();
    if (collectibles.isExplorationModeOn()) collectibles.executeSceneEnteringLogic();
    story().addStoryLineListener(this);
    if (!session) return;
    if (profile().getCurrentGamePart() == "MEMORIES" && MemoriesManager::getInstance().isSceneModeFromMemories(profile().getSceneMode(getSessionSceneID())))
        addMemoriesFilter(*session);
}

void LCSessionLogic::addMemoriesFilter(GameSession& session) {
    const BScene* scene = BGameManager::getInstance()->getSceneManager()->getCurrentScene();
    const auto view = engine::refCast<SceneTransformationUseView>(ViewsLoader::getInstance().createGUIView("MEM_FILTER"));
    if (!scene || !view) return;
    const engine::Size screen = scene->getContentSize(), size = view->getContentSize();
    if (size.width > 0 && size.height > 0) {
        view->setScaleX(screen.width / size.width);
        view->setScaleY(screen.height / size.height);
    }
    view->setAnchorPoint(middle);
    view->setFixedPosition(middleOf(screen));
    const Node* filter = view->getChildByName("filter");
    session.addChild(view, filter ? filter->getLocalZ() : 0);
}

// The memories and their map only interrupt a room of the story, and lead back to it: it isn't left.
void LCSessionLogic::onSessionLogicClosed(const std::string& sceneID, GameSession* session, const std::string& nextSceneID) {
    const GameScene* scene = GameDirector::getInstance().getGameScene();
    const bool isForMap = scene && scene->getOpeningState() != GameScene::OpeningState::Destroying;
    const bool isForMemory = !openedInMemory_ && MemoriesManager::getInstance().isCurrentlyInMemories();
    SessionLogic::onSessionLogicClosed(sceneID, session, isForMap || isForMemory ? std::string() : nextSceneID);
    if (std::exchange(collectiblesReinitPending_, false)) CollectiblesManager::getInstance().onReinitingCollectiblesFinish();
}

void LCSessionLogic::onBeforeTeleportToScene(std::string&, std::string&) {
    for (const std::string& charID : std::exchange(charsToVoidOnLeave_, {})) CharactersManager::getInstance().moveCharToVoid(charID);
}

// --- The story

void LCSessionLogic::continueStory() {
    // The next visit takes the step, unless it may be a text that follows the one that has just ended.
    if (isBeingLeft()) {
        continueStoryAfterText_ |= isTextEnding();
        return;
    }
    if (storyLocker_.isLocksExist() || MemoriesManager::getInstance().isMemTransitionRunning() || isChatOrHistoryShown()) {
        continueStoryRequested_ = true;
        return;
    }
    continueStoryAfterText_ = false;
    if (!inventory().getLastNotPaidCSInfo().id.empty() || !inventory().getLastTakenReceivedItemID().empty()) return;
    if (profile().loadLastNotFinishDialogID().empty()) askForStep(Moment::Step);
}

void LCSessionLogic::askForStep(Moment purpose) {
    const Moment before = std::exchange(moment_, purpose);
    updateSceneDynamicState();
    moment_ = before;
}

bool LCSessionLogic::continueStoryIfRequested() {
    if (!std::exchange(continueStoryRequested_, false)) return false;
    continueStory();
    return true;
}

void LCSessionLogic::onBlackBarsOver() {
    if (isBeingLeft()) return readOn();
    if (!std::exchange(continueStoryAfterText_, false)) return;
    continueStory();
    // That step may be a text too, and the one that was waited for still to come.
    continueStoryAfterText_ = hud() && !hud()->getRunningBBT().empty();
}

// Whoever walks off under a text has read those that follow it, as other rooms may wait for them. The first step that is more
// than a text ends that, and waits for the next visit.
void LCSessionLogic::readOn() {
    if (storyLocker_.isLocksExist() || !inventory().getLastNotPaidCSInfo().id.empty() || !profile().loadLastNotFinishDialogID().empty()) return;
    constexpr int mostTexts = 8;
    for (int texts = 0; texts < mostTexts && std::exchange(continueStoryAfterText_, false); ++texts) askForStep(Moment::ReadingStep);
}

bool LCSessionLogic::isTextEnding() { return moment_ == Moment::EndOfReadText || (hud() && hud()->isBBTEnding()); }

void LCSessionLogic::countAsRead(const std::string& textID, bool reportPoints) {
    if (moment_ != Moment::ReadingStep && !isTextEnding()) return;
    const Moment before = std::exchange(moment_, Moment::EndOfReadText);
    for (const char* point : {"@START", "@END"})
        if (reportPoints) story().notifyStoryPointReached(textID + point);
    onBlackBarFinish(textID);
    moment_ = before;
}

// What such a flag keeps from happening twice would happen unseen. If it is still to come, it ends the reading.
bool LCSessionLogic::once(const Flag& flag) {
    if (moment_ != Moment::ReadingStep && moment_ != Moment::ReadingStepOver) return SessionLogic::once(flag);
    if (!flag) moment_ = Moment::ReadingStepOver;
    return false;
}

// A step that only begins the running text anew was asked for what comes after it.
void LCSessionLogic::followTextIfRepeated(const std::string& textID) {
    if (moment_ == Moment::Step && hud() && hud()->getRunningBBT() == textID) continueStoryAfterText_ = true;
}

void LCSessionLogic::onPopupWindowStartOpening(const std::string& windowID) {
    lockContinueStory(windowID);
    if (MemoriesManager::isMemoryStoryPopupName(windowID)) awaitsMemoryPopup_ = false;
}

void LCSessionLogic::onPopupWindowClosed(const std::string& windowID) {
    unlockContinueStory(windowID);
    continueStoryIfRequested();
}

void LCSessionLogic::onPauseTurnOn() {
    SessionLogic::onPauseTurnOn();
    lockContinueStory("PAUSE");
}

void LCSessionLogic::onPauseTurnOff() {
    SessionLogic::onPauseTurnOff();
    unlockContinueStory("PAUSE");
    if (!continueStoryIfRequested() && std::exchange(collectiblesReinitPending_, false)) runCollectiblesReinitCurtain();
}

void LCSessionLogic::handleStoryAction(const sStoryAction& action) {
    if (action.type == SAT_BLACK_BAR_TEXT) showStoryBBT(action.id);
    else if (action.type == SAT_PHOTO) runCameraWithTemplate(action.id);
    else if (action.type == SAT_DIALOG) runStoryDialog(action.id);
}

// Until the phone has closed, or the item has landed.
bool LCSessionLogic::isStoryPointDelayed(const std::string& point) {
    return point.find("PHONE_CLOSE") != std::string::npos || point.find("TAKEN_ANIM") != std::string::npos;
}

void LCSessionLogic::showIdleBBT(const std::string& textID, float delay) {
    if (isBeingLeft()) return countAsRead(textID, false);
    followTextIfRepeated(textID);
    SessionLogic::showIdleBBT(textID, delay);
}

void LCSessionLogic::showStoryBBT(const std::string& textID, float delay) {
    if (isBeingLeft()) return countAsRead(textID, true);
    followTextIfRepeated(textID);
    SessionLogic::showStoryBBT(textID, delay);
}

// --- Interrupted actions

bool LCSessionLogic::hasInterruptedAction() const {
    return !inventory().getLastNotPaidCSInfo().id.empty() || !profile().loadLastNotFinishDialogID().empty() ||
           locksRoomWhenUnpaid(profile().loadLastNotPayedMGID()) || owedTransition();
}

void LCSessionLogic::onMGNotPaid(const std::string& minigameID) {
    if (!locksRoomWhenUnpaid(minigameID)) return;
    createAnyTouchLayer();
    profile().saveLastNotPaidMGID(minigameID);
}

void LCSessionLogic::onTransitionCSNotPaied(const std::string&, const std::string&, const std::string&) {
    if (owedTransition()) createAnyTouchLayer();
}

bool LCSessionLogic::isAnyTouchLayerExists() const { return bool(anyTouchLayer_); }

void LCSessionLogic::createAnyTouchLayer() {
    if (anyTouchLayer_ || !getContainer()) return;
    Node& room = *getContainer()->getContainerNode();
    const auto layer = engine::Layout::create();
    anyTouchLayer_ = layer.get();
    layer->setName("any_touch_layer");
    layer->setContentSize(room.getContentSize());
    layer->setAnchorPoint(middle);
    layer->setPosition(middleOf(room.getContentSize()));
    layer->setTouchEnabled(true);
    layer->setTouchCallback([this, &room](engine::Widget&, engine::TouchPhase phase) {
        const engine::RefPtr<Node> alive(&room);
        if (phase == engine::TouchPhase::Ended) processNotFinishedStoryActions();
    });
    constexpr int topmost = 2'000'000'000; // without the depth by which a layer slides as the room pans
    room.addChild(layer, topmost);
    if (auto* proxy = getTutorialProxy()) proxy->onAnyTouchLayerCreated();
}

void LCSessionLogic::removeAnyTouchLayer() {
    if (!anyTouchLayer_) return;
    std::exchange(anyTouchLayer_, nullptr)->removeFromParent();
    if (auto* proxy = getTutorialProxy()) proxy->onAnyTouchLayerRemoved();
}

void LCSessionLogic::processNotFinishedStoryActions() {
    if (const sLastNotPaidCSInfo cutscene = inventory().getLastNotPaidCSInfo(); !cutscene.id.empty()) {
        // The room that it belongs to asks for it again, and pays.
        if (cutscene.sceneID == getSessionKey()) return updateSceneDynamicState();
        inventory().resetLastNotPaidCSInfo();
        return teleportToScene(cutscene.sceneID);
    }
    if (const std::string minigameID = profile().loadLastNotPayedMGID(); !minigameID.empty()) {
        if (!inventory().payForMiniGame(minigameID)) return;
        profile().saveLastNotPaidMGID({});
        removeAnyTouchLayer();
        return teleportToScene(minigameID);
    }
    if (const std::string dialogID = profile().loadLastNotFinishDialogID(); !dialogID.empty()) {
        profile().saveLastNotFinishDialogID({});
        runStoryDialog(dialogID);
        return removeAnyTouchLayer();
    }
    if (hud() && hud()->isExistNotFinishCameraTempalte()) return hud()->finishNotFinishCameraTemplate();
    if (const auto target = owedTransition()) {
        if (!TranstionCSManager::getInstance().transitionTo(target->sceneID, target->modeID)) return;
        teleportToScene(target->sceneID, target->modeID);
        return removeAnyTouchLayer();
    }
    removeAnyTouchLayer();
    updateSceneDynamicState();
}

// --- Items, close-ups and hints

void LCSessionLogic::checkReceivedItems() {
    if (hud() && !isBeingLeft()) hud()->showPickUpReceivedItemAnim();
}

void LCSessionLogic::insistOnPopupOf(const std::string& memory) {
    constexpr float longEnoughForTheQuests = 4;
    awaitsMemoryPopup_ = true;
    runAfter(longEnoughForTheQuests, [this, memory] {
        if (!awaitsMemoryPopup_ || MemoriesManager::getInstance().isMemoryStoryPopupShown(memory)) return;
        if (hud()) hud()->showMemoriesStoryPopup();
        insistOnPopupOf(memory);
    });
}

void LCSessionLogic::onSceneTeleportFakeOpenWithItem(QVSceneTeleport* teleport, const std::string& item) {
    if (!teleport || teleport->getTeleportSceneType() == ST_LOCATION) return;
    inventory().addReceivedItemID(item);
    checkReceivedItems();
    profile().setSceneUnlock(teleport->getTeleportSceneID(), false);
}

bool LCSessionLogic::checkCloseupOpenConditions(const std::string& name, const sBGDNodeInfo& info) {
    if (info.customId == "CLOSEUP_COLLECTIBLE" || info.customId == "MINI_CU_COLLECTIBLE") return true;
    return profile().isCloseupFirstEnterPayed(name) || !needToPayForCloseupFirstEnter(name) || inventory().payForFirstCUEnter(name);
}

void LCSessionLogic::onWrongInvItemDrop(QVCatcherNode* catcher, const std::string&, const std::string&, const Vec2&) { showWrongDropText(catcher); }

void LCSessionLogic::onCloseupWrongInvItemDrop(const std::string&, QVCatcherNode* catcher, const std::string&, const std::string&, const Vec2&) {
    showWrongDropText(catcher);
}

void LCSessionLogic::showWrongDropText(const QVCatcherNode* catcher) {
    if (const std::string* textID = catcher ? findById(wrongDropBlackBars_, catcher->getName()) : nullptr) showIdleBBT(*textID);
}

void LCSessionLogic::onPhoneStartOpen() { InterestPointsManager::getInstance().interruptHintToPhone(); }

void LCSessionLogic::onInventorySystemRemoveItem(const std::string& item) { InterestPointsManager::getInstance().interruptHintToInvItem(item); }

// --- The camera

void LCSessionLogic::onTransitionEffectHideBegin(const std::string&) {
    if (getSession()) getSession()->applyCurrentSceneModeSPAlignment();
}

void LCSessionLogic::runSceneCustomScroll(float percent, const std::string& point) {
    SessionParallaxerNode* parallaxer = getParallaxer();
    if (!parallaxer || parallaxer->isCustomSceneScrollActive() || isBeingLeft()) return;
    parallaxer->stopParallaxMove(); // before the room listens: the end of the player's own swipe isn't that of the scroll
    parallaxer->addSessionParallaxerNodeListener(this);
    lockTouches();
    lockMainGui();
    parallaxer->runCustomSceneScrollWithAlignmentPercent(point, percent);
}

void LCSessionLogic::onSessionParallaxerCustomScrollFinished(const std::string& point) {
    if (SessionParallaxerNode* parallaxer = getParallaxer()) parallaxer->delSessionParallaxerNodeListener(this);
    unlockTouches();
    unlockMainGui();
    onSceneCustomScrollFinished(point);
}

// --- Small things

void LCSessionLogic::playDoorAnimation(const std::string& name) {
    Node* door = getNode(name);
    if (!door) return;
    if (dynamic_cast<BSpineAnimation*>(door)) {
        runSpineAnimation(door, "shake");
        return;
    }
    constexpr int shakeTag = 999;
    const auto squeeze = engine::sequence(engine::scaleTo(0.1, 0.9f, 1), engine::scaleTo(0.1, 1, 1));
    const auto shake = engine::sequence(engine::delay(0.1), engine::repeat(2, squeeze));
    shake->setTag(shakeTag);
    door->stopAllActionsByTag(shakeTag);
    door->setScaleX(1);
    door->runAction(shake);
}

void LCSessionLogic::playPhoneMessageSound() { playSpecSound(SSG_GUI, "PHONE_NEW_MESSAGE_OUTSIDE"); }

void LCSessionLogic::openExplorationWelcomeWindow() { GuiManager::getInstance().addOpenWndAction("WND_EXPLORATION_WELCOME"); }
void LCSessionLogic::openEnergyBankIntroWindow() { GuiManager::getInstance().addOpenWndAction("WND_ENERGY_BANK_INTRO"); }
void LCSessionLogic::openEnergyBankResetWindow() { GuiManager::getInstance().addOpenWndAction("WND_ENERGY_BANK_RESET"); }
