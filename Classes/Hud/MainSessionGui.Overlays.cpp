#include "Classes/Hud/MainSessionGui.h"

#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Cutscenes/CSPlayer.h"
#include "Classes/Cutscenes/Transitions/TransitionEffect.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"
#include "Classes/Resources/TexturesReserver.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/SceneTools/SceneCurtain.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cfloat>

using engine::Node;
using engine::RefPtr;

namespace {

constexpr int overlayZ = 500;
const sGuiElemsActionsForSwitch fastTracks{.show = "show_fast", .hide = "hide_fast"};
const std::string transitionLock = "TRANSITION_EFFECT", cutsceneLock = "CUTSCENE_LOCK", shadowName = "ShadowLockLayer";

// Black over the whole screen, which takes every touch.
RefPtr<engine::Layout> createShade(const std::string& name) {
    const auto shade = engine::Layout::create();
    shade->setName(name);
    shade->setContentSize(BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize());
    shade->setBackground(engine::Layout::Background::Solid);
    shade->setTouchEnabled(true);
    shade->setPropagatingTouches(false);
    return shade;
}

// It lives to the end of the frame: mostly it is the one that has called.
void dismiss(Node* overlay) {
    if (!overlay) return;
    overlay->retain();
    overlay->releaseLater();
    overlay->removeFromParent();
}

} // namespace

// --- Dialogs

void MainSessionGui::setDialogElementsContainer(DialogElementsContainer* container) {
    if (!container) return;
    dialogs_ = container;
    container->setSessionWidgetsActionsController(this);
}

void MainSessionGui::onBeforeDialogCreate(const std::string&) {
    stopBlackBar(); // it would lie over what is said
    switcher_.switchViewStateTo(MGVS_DIALOG, fastTracks);
}

void MainSessionGui::onDialogFinish(const std::string&) {
    switcher_.switchViewStateTo(MGVS_LOCATION, fastTracks);
}

void MainSessionGui::onDialogHistoryStartOpening() {
    savePreviousViewState("DLG_HISTORY");
    switcher_.switchViewStateTo(MGVS_DIALOG_HISTORY);
}

void MainSessionGui::onDialogHistoryStartClosing() {
    if (switcher_.getCurrentViewState() != MGVS_DIALOG_HISTORY) return;
    switcher_.switchViewStateTo(switcher_.getSavedViewState("DLG_HISTORY"));
    notifyListeners(&MainSessionGuiListener::onDialogHistoryStartToClose);
}

// --- Cutscenes

void MainSessionGui::placeCSPlayer(CSPlayer* player) {
    if (player) addChild(player, overlayZ);
}

void MainSessionGui::onCSOpen(const std::string& csID) {
    csRunning_ = true;
    engine::Stage::get().events().cancelTouches(); // one on an exit would leave the room under the cutscene
    addInfoBadgeLock(csID);
    sceneStateTimer_.stop();
    notifyListeners(&MainSessionGuiListener::onAutoActionStart);
    addGuiElementUniqueLock(MGE_BAR_INVENTORY, cutsceneLock);
}

void MainSessionGui::onCSFinish(const std::string& csID) {
    csRunning_ = false;
    delInfoBadgeLock(csID);
    checkAvailableStartingWindows();
    if (!csRunning_) notifyListeners(&MainSessionGuiListener::onAllAutoActionsFinish);
    if (CollectiblesManager::getInstance().isExplorationModeOn()) hideElement(MGE_BAR_INVENTORY);
    freeInventoryBarAfterCS();
}

// Not while another cutscene runs, which a listener may have started; nor while exploring, when there is nothing to use.
void MainSessionGui::freeInventoryBarAfterCS() {
    if (!csRunning_ && !CollectiblesManager::getInstance().isExplorationModeOn()) delGuiElementUniqueLock(MGE_BAR_INVENTORY, cutsceneLock);
}

void MainSessionGui::onCSDestroyed(const std::string&) {
    TexturesReserver::removeUnusedTextures();
    runAfter(0.1f, [this] { createUnloadedBeforeCSWindowsAndRemoveCurtain(); });
}

void MainSessionGui::createUnloadedBeforeCSWindowsAndRemoveCurtain() {
    GuiManager::getInstance().createAndRegisterWindowExternal("WND_MEMORIES_MENU");
    hideDelayedCurtain("LC_SESSION_AFTER_CS");
}

// --- Close-ups

void MainSessionGui::onCUStartOpen(const std::string& closeupID) {
    hideShownBadges();
    const eMainGuiViewState state = switcher_.getCurrentViewState();
    if (state == MGVS_LOCATION || state == MGVS_CUSTOM) switcher_.switchViewStateTo(MGVS_CLOSEUP);
    if (std::ranges::find(openCloseups_, closeupID) == openCloseups_.end()) {
        openCloseups_.push_back(closeupID);
        notifyListeners(&MainSessionGuiListener::onCUOpening, std::vector(openCloseups_));
    }
    setReceivedItemWndLocked(true);
}

void MainSessionGui::onCUClosed(const std::string& closeupID) {
    std::erase(openCloseups_, closeupID);
    notifyListeners(&MainSessionGuiListener::onCUClosed, std::vector(openCloseups_));
    if (!isInLocation() || !openCloseups_.empty()) return;

    // Quests that keep a received item waiting show it when they are done.
    const auto* quests = getElement<QuestsVisualisationOrderController>(MGE_QUESTS);
    if (!quests || !quests->isAutoUpdateActive() || !quests->isForbidShowItemPopupThrowAutoUpdate()) {
        setReceivedItemWndLocked(false);
        showPickUpReceivedItemAnim();
    }
    // A dialog or a running switch means that something else has taken over, unless it is still the close-up's own.
    const eMainGuiViewState state = switcher_.getCurrentViewState();
    if (state == MGVS_PHONE) switcher_.setStateBeneath(MGVS_LOCATION);
    else if (state == MGVS_CLOSEUP || (state != MGVS_DIALOG && !switcher_.isSwitcherInProgress())) switcher_.switchViewStateTo(MGVS_LOCATION);
    resumeStartingWindows();
}

void MainSessionGui::onCUClosedFast(const std::string& closeupID) { notifyListeners(&MainSessionGuiListener::onCUClosedFast, closeupID); }
void MainSessionGui::onFreezeStart() { notifyListeners(&MainSessionGuiListener::onFreezeStart); }
void MainSessionGui::onFreezeFinish() { notifyListeners(&MainSessionGuiListener::onFreezeFinish); }

// --- Black-bar texts

BlackBarNode* MainSessionGui::getBlackBar() const { return getElement<BlackBarNode>(MGE_BLACK_BAR); }

float MainSessionGui::showBlackBar(const std::string& id, float duration, bool reportPoints) {
    const std::string textID = id; // the caller's may go with the bar that is replaced
    // A replaced text ends like any other, or the story would wait for it for ever. Whoever hears of that may start a further one:
    // a remark then gives way to it, a story text replaces it in turn.
    constexpr int mostReplaced = 8;
    for (int replaced = 0; const RefPtr<BlackBarNode> bar = getBlackBar(); ++replaced) {
        if (bar->getStringID() == textID) return bar->runFromBegin(reportPoints);
        if (!sessionLogic_ || replaced == mostReplaced || (replaced > 0 && !reportPoints)) return 0;
        elements_.erase(MGE_BLACK_BAR);
        const bool wasReplacing = std::exchange(isReplacingBar_, true);
        bar->forceStopWithoutFade();
        isReplacingBar_ = wasReplacing;
    }
    if (!sessionLogic_ || textID.empty()) return 0;

    const auto bar = engine::refCast<BlackBarNode>(ViewsLoader::getInstance().createGUIView(isInLocation() ? "UI_BLACK_BAR_LC" : "UI_BLACK_BAR_MG_HO"));
    if (!bar) return 0;
    elements_[MGE_BLACK_BAR] = bar.get();
    unfinishedBars_.emplace_back(bar);
    addChild(bar, isPhoneGuiOpened() ? 51 : 49);
    bar->setListener(this);
    determineIfBlackBarKeepsTaps();
    if (duration <= FLT_EPSILON) duration = getCasualSoundDuration(sessionLogic_->getCasualSoundGroup(textID), textID);
    const float shows = bar->runWithParams(textID, reportPoints, duration, sessionLogic_->getSceneType());
    holdTextForQuestion();
    return shows;
}

// Over the phone it lies on the tabs, which still answer.
void MainSessionGui::determineIfBlackBarKeepsTaps() {
    if (BlackBarNode* bar = getBlackBar(); bar && sessionLogic_) bar->setKeepsTaps(!isPhoneGuiOpened() && sessionLogic_->doTextsKeepTaps());
}

void MainSessionGui::removeBlackBar() {
    // The room can't go on from a text any more, and mustn't take it for read. It shows it again.
    delMainGuiListener(sessionLogic_);
    if (BlackBarNode* bar = getBlackBar()) onBBTFinished(bar, bar->getStringID());
}

void MainSessionGui::removeBlackBarByID(const std::string& textID) {
    const BlackBarNode* bar = getBlackBar();
    if (!bar || bar->getStringID() != textID) return;
    infoBadgeLocks_.erase(textID);
    removeOverlay(MGE_BLACK_BAR);
}

// It fades, and reports its end, while the next may already show.
void MainSessionGui::stopBlackBar() {
    BlackBarNode* bar = getBlackBar();
    if (!bar) return;
    elements_.erase(MGE_BLACK_BAR);
    bar->forceResume();
    bar->forceStop();
}

void MainSessionGui::skipBBT() {
    BlackBarNode* bar = getBlackBar();
    if (!bar) return;
    bar->forceResume();
    bar->skip();
}

// What stood under a window has been read. What was only about to show still comes.
void MainSessionGui::endPauseOfBBT() {
    BlackBarNode* bar = getBlackBar();
    if (!bar || !bar->isFadingIn()) return skipBBT();
    bar->setVisible(true);
    holdTextForQuestion();
}

void MainSessionGui::pauseBBT() {
    BlackBarNode* bar = getBlackBar();
    if (!bar) return;
    bar->forcePause();
    bar->setVisible(false);
}

// Nobody reads on behind a question, be it whether to quit or another. The text goes on where it was.
void MainSessionGui::holdTextForQuestion() {
    BlackBarNode* bar = getBlackBar();
    if (bar && GuiManager::getInstance().isAskingAnything()) bar->forcePause();
    else if (bar && pauseReasons_.empty()) bar->forceResume();
}

bool MainSessionGui::isBBTRunning() const {
    const BlackBarNode* bar = getBlackBar();
    return bar && bar->isRunning();
}

std::string MainSessionGui::getRunningBBT() const { return isBBTRunning() ? getBlackBar()->getStringID() : std::string(); }

void MainSessionGui::onBBTStarted(const std::string& textID) {
    sceneStateTimer_.stop();
    addInfoBadgeLock(textID);
    if (tutorialProxy_) tutorialProxy_->onBBTStarted(textID);
    notifyListeners(&MainSessionGuiListener::onBlackBarStart, textID);
}

void MainSessionGui::onBBTDelayStarted(const std::string& textID) {
    if (sessionLogic_) sessionLogic_->playBBTVoiceSound(textID);
}

void MainSessionGui::onBBTFinished(BlackBarNode* bar, const std::string& textID) {
    // Once for each: a text that is replaced while it reports its own end comes here twice.
    std::erase(unfinishedBars_, nullptr);
    if (std::erase(unfinishedBars_, bar) == 0) return;
    if (bar == getBlackBar()) elements_.erase(MGE_BLACK_BAR);
    dismiss(bar);

    const bool shownAgain = getBlackBar() && getBlackBar()->getStringID() == textID;
    if (!shownAgain) delInfoBadgeLock(textID);
    if (tutorialProxy_) tutorialProxy_->onBBTFinished(textID);
    if (sessionLogic_ && !shownAgain) sessionLogic_->stopBBTVoiceSound(textID);
    const bool wasEnding = std::exchange(isBBTEnding_, true);
    notifyListeners(&MainSessionGuiListener::onBlackBarFinish, textID);
    isBBTEnding_ = wasEnding;
    if (getBlackBar() || isReplacingBar_) return;
    notifyListeners(&MainSessionGuiListener::onBlackBarsOver);
    resumeStartingWindows();
}

// --- Curtains

void MainSessionGui::removeOverlay(eMainGuiElementID id) {
    Node* overlay = getGuiElement(id);
    elements_.erase(id);
    dismiss(overlay);
}

void MainSessionGui::runSceneCurtain(const sSceneCutainShowInfo& info) {
    const auto curtain = SceneCurtain::create();
    if (!curtain) return;
    if (auto* former = getElement<SceneCurtain>(MGE_SCENE_CURTAIN)) {
        former->setRemoveFromParentAfterFinish(true);
        former->setSceneCurtainListener(nullptr);
        // Nobody could find it any more to let it go.
        if (former->isFadeOutDelayed()) former->runCurtainFadeOutAction();
    }
    elements_[MGE_SCENE_CURTAIN] = curtain.get();
    curtain->setSceneCurtainListener(this);
    placeInMiddle(*curtain, overlayZ);
    curtain->runCurtainCycle(info);

    if (tutorialProxy_) tutorialProxy_->onSceneCurtainFadeInStart(info.curtainID);
    addGuiElementUniqueLock(MGE_BAR_INVENTORY, transitionLock);
    if (info.curtainID != "CLOSE_HO_MEMORIES" && info.curtainID != "REINIT_COLLECTIBLES") playSpecSound(SSG_TRANSITIONS, "TRANSITION_DEFAULT");
}

std::string MainSessionGui::getRuningCurtainID() const {
    const auto* curtain = getElement<SceneCurtain>(MGE_SCENE_CURTAIN);
    return curtain ? curtain->getCurtainID() : "";
}

void MainSessionGui::hideDelayedCurtain(const std::string& curtainID) {
    auto* curtain = getElement<SceneCurtain>(MGE_SCENE_CURTAIN);
    if (curtain && curtain->getCurtainID() == curtainID && curtain->isFadeOutDelayed()) curtain->runCurtainFadeOutAction();
}

void MainSessionGui::onSceneCurtainFadeInFinish(const std::string& curtainID) { notifyListeners(&MainSessionGuiListener::onSceneCurtainFadeInFinish, curtainID); }
void MainSessionGui::onSceneCurtainFadeOutBegin(const std::string& curtainID) { notifyListeners(&MainSessionGuiListener::onSceneCurtainFadeOutBegin, curtainID); }

void MainSessionGui::onSceneCurtainFadeOutFinish(const std::string& curtainID) {
    removeOverlay(MGE_SCENE_CURTAIN);
    if (tutorialProxy_) tutorialProxy_->onSceneCurtainFadeOutFinish(curtainID);
    delGuiElementUniqueLock(MGE_BAR_INVENTORY, transitionLock);
    notifyListeners(&MainSessionGuiListener::onSceneCurtainFadeOutFinish, curtainID);
    resumeStartingWindows();
}

// --- Transition effects

void MainSessionGui::runTransitionEffect(const std::string& effectID, const std::string& viewID) {
    const sTransitionEffectInfo* info = DataManager::getInstance().getTransitionEffectInfo(effectID);
    if (!info) return;
    ViewsLoader& views = ViewsLoader::getInstance();
    auto effect = engine::refCast<TransitionEffect>(views.createGUIView(viewID));
    if (!effect) effect = views.createView<TransitionEffect>(viewID);
    if (!effect) return;

    // One that is still running plays to its end, and then removes only itself.
    if (auto* former = getElement<TransitionEffect>(MGE_TRANSITION_EFFECT)) replacedEffects_.emplace_back(transitionID_, former);
    elements_[MGE_TRANSITION_EFFECT] = effect.get();
    transitionID_ = effectID;
    effect->setTransitionEffectListener(this);
    placeInMiddle(*effect, overlayZ);
    effect->runTransitionEffect(*info);

    addGuiElementUniqueLock(MGE_BAR_INVENTORY, transitionLock);
    addInfoBadgeLock(transitionLock);
    playSpecSound(SSG_TRANSITIONS, "TRANSITION_DEFAULT");
    notifyListeners(&MainSessionGuiListener::onTransitionEffectStart, effectID);
}

void MainSessionGui::onTransitionEffectShowFinish(const std::string& effectID) { notifyListeners(&MainSessionGuiListener::onTransitionEffectShowFinish, effectID); }
void MainSessionGui::onTransitionEffectHideBegin(const std::string& effectID) { notifyListeners(&MainSessionGuiListener::onTransitionEffectHideBegin, effectID); }

void MainSessionGui::onTransitionEffectFinish(const std::string& effectID) {
    // A listener may start the next one, which makes this one a replaced one.
    notifyListeners(&MainSessionGuiListener::onTransitionEffectFinish, effectID);
    const auto replaced = std::ranges::find(replacedEffects_, effectID, [](const auto& entry) { return entry.first; });
    if (replaced != replacedEffects_.end()) {
        Node* effect = replaced->second.get();
        replacedEffects_.erase(replaced);
        return dismiss(effect);
    }
    removeOverlay(MGE_TRANSITION_EFFECT);
    transitionID_.clear();
    delGuiElementUniqueLock(MGE_BAR_INVENTORY, transitionLock);
    delInfoBadgeLock(transitionLock);
    resumeStartingWindows();
}

// --- Shades

void MainSessionGui::addBlackout() {
    if (blackout_) return;
    const auto blackout = createShade("blackout");
    blackout->setOpacity(180);
    blackout->setCascadeOpacity(true);
    blackout->setCascadeColor(true);
    placeInMiddle(*blackout, overlayZ);
    blackout_ = blackout.get();
}

void MainSessionGui::changeBlackoutLayer(int localZ) {
    if (blackout_) blackout_->setLocalZ(localZ);
}

void MainSessionGui::delBlackout() {
    if (Node* blackout = std::exchange(blackout_, nullptr).get()) blackout->removeFromParent();
}

void MainSessionGui::createShadowUnderlay(int localZ) {
    if (getChildByName(shadowName)) return;
    const auto shadow = createShade(shadowName);
    shadow->setBackgroundOpacity(200);
    placeInMiddle(*shadow, localZ == 0 ? overlayZ : localZ);
}

void MainSessionGui::delShadowUnderlay() {
    if (Node* shadow = getChildByName(shadowName)) shadow->removeFromParent();
}
