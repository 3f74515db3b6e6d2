/*
 * Runs dialogs for the game scene: it makes the dialog's node, places it above the history's
 * viewer and passes what the node tells on to the history, the reports, the viewer, the listeners
 * and the tutorial. createDialog sets dialog_, onDialogStarts marks it as running, and
 * onDialogCompleted or clearDialogNode forgets it, after which another can be made. The tap layer
 * and the camera's lock are worked out from these states by updateLocks, which has to follow a
 * change to them. The nodes are held weakly and may be missing.
 */
#include "Classes/Dialogs/DialogElementsContainer.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogHistory.h"
#include "Classes/Dialogs/DialogHistoryViewer.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Gui/SessionWidgetsActionsController.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Tutorials/TutorialDialogElementsProxy.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/core/Log.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"

using engine::TouchPhase;
using engine::Widget;
using Listener = DialogElementsContainerListener;

namespace {

const SessionView<DialogElementsContainer> dialogLayer{ViewKey::RootCustomID, "DIALOG_ELEMENTS_CONTAINER"};

// The dialog lies above the history's viewer, so its box stays in sight while the history is open.
// The scene's history button lies above both.
constexpr int tapLayerZ = 0, viewerZ = 100, dialogZ = 1000, historyButtonZ = 2000;
const std::string cameraLock = "DIALOG_ELEMENTS_CONTAINER";

// Asked for anew at each use and null while there is no main interface, so callers test it.
IMainSessionGui* hud() { return GuiManager::getInstance().getMainGui(); }

using metrics::report;

} // namespace

// The interface may not exist yet. In that case onMainGuiCreated registers this layer later.
DialogElementsContainer::DialogElementsContainer() : AudioProvider(AudioManager::getInstance()) {
    if (hud()) hud()->addMainGuiListener(this);
}

DialogElementsContainer::~DialogElementsContainer() {
    // The viewer and the tap layer are let go before forgetDialog, which would otherwise still
    // work on them. With viewer_ empty the history counts as closed, so the updateLocks in there
    // also takes the lock off the camera.
    if (viewer_) viewer_->setListener(nullptr);
    viewer_ = nullptr;
    tapLayer_ = nullptr;
    forgetDialog();
    if (!hud()) return;
    hud()->delMainGuiListener(this);
    // A newer layer may have taken its place.
    if (!hud()->getDialogElementsContainer()) hud()->delExternalGuiElement(MGE_BTN_DIALOG_HISTORY);
}

// Finds the parts by their names in the view. A missing one leaves its pointer empty, and the rest
// works without it.
void DialogElementsContainer::setup() {
    tapLayer_ = dynamic_cast<Widget*>(getChildByName("lock_layer"));
    if (tapLayer_) {
        tapLayer_->setLocalZ(tapLayerZ);
        tapLayer_->setTouchCallback([this](Widget&, TouchPhase phase) { onLockLayerTouch(phase); });
    }
    sceneHistoryButton_ = dynamic_cast<engine::Button*>(getChildByName("btn_dialog_history"));
    if (sceneHistoryButton_) {
        sceneHistoryButton_->setLocalZ(historyButtonZ);
        sceneHistoryButton_->setTouchCallback([this](Widget&, TouchPhase phase) { onSceneDialogHistoryButtonTouch(phase); });
    }
    setDialogHistoryViewer(dynamic_cast<DialogHistoryViewer*>(getChildByName("dialog_history_viewer")));
    // With no dialog and a closed history this turns the tap layer's touch off.
    updateLocks();
}

void DialogElementsContainer::onMainGuiCreated(IMainSessionGui* gui) {
    if (!gui) return;
    gui->addMainGuiListener(this);
    if (sceneHistoryButton_) {
        // The button may come to an interface that is already hidden, so it takes on that state
        // before it is handed over.
        if (gui->getCurrentMainGuiViewState() == MGVS_HIDDEN) sceneHistoryButton_->setVisible(false);
        gui->addExternalGuiElement(MGE_BTN_DIALOG_HISTORY, sceneHistoryButton_.get());
    }
    if (viewer_) viewer_->adjustHistoryViewHeight();
}

void DialogElementsContainer::setGameSession(GameSession* session) { session_ = session; }

GameSession* DialogElementsContainer::getGameSession() const { return session_.get(); }

SessionParallaxerNode* DialogElementsContainer::getCamera() const { return session_ ? session_->getSessionParallaxer() : nullptr; }

bool DialogElementsContainer::isHistoryShown() const { return viewer_ && viewer_->getViewerState() != DHVS_CLOSED; }

// Works from the present state alone, so an extra call does no harm. The two conditions differ: a
// dialog that is created but not started takes taps while the camera is still free, and a paused
// one takes no taps but keeps the camera locked.
void DialogElementsContainer::updateLocks() {
    if (tapLayer_) tapLayer_->setTouchEnabled(!dialogPaused_ && (dialog_ || isHistoryShown()));
    SessionParallaxerNode* camera = dialogStarted_ || isHistoryShown() ? getCamera() : nullptr;
    // A camera that holds the lock already isn't locked again. After a change of session the
    // cameras differ, and the lock moves from the old one to the new one.
    if (lockedCamera_ == camera) return;
    if (lockedCamera_) lockedCamera_->delUniqueLock(cameraLock);
    lockedCamera_ = camera;
    if (camera) camera->addUniqueLock(cameraLock);
}

// --- Running a dialog

DialogNode* DialogElementsContainer::createDialog(const std::string& dialogID) {
    // The running dialog is returned even if another ID was asked for, so a caller that cares must
    // compare the IDs.
    if (dialog_) return dialog_.get();
    const auto node = engine::refCast<DialogNode>(ViewsLoader::getInstance().createGUIView("DLG_NODE"));
    if (!node) {
        engine::logError("[DialogElementsContainer::createDialog] no view \"DLG_NODE\" for \"%s\"", dialogID.c_str());
        return nullptr;
    }
    // Done while dialog_ is still empty, so that a closing that is told at once doesn't touch the
    // new dialog's button and choices.
    closeDialogHistoryViewer();
    // dialog_ is a weak pointer. Until addChild the local reference is what keeps the node alive.
    dialog_ = node;
    // One that already lies on an exit, or holds an item, would act under the dialog.
    engine::Stage::get().events().cancelTouches();
    addChild(node, dialogZ);
    node->setDialogID(dialogID);
    node->setDialogNodeListener(this);
    node->setPaymentObject(&InventorySystem::getInstance());
    node->setAnchorPoint({0, 0});
    node->setPosition({0, 0});
    if (Widget* button = node->getDialogHistoryButton())
        button->setTouchCallback([this](Widget&, TouchPhase phase) { onDialogNodeDialogHistoryButtonTouch(phase); });
    updateLocks();
    // Without a session the node still works, but no camera is followed, and neither the interface
    // nor the listeners hear of it.
    if (!session_) return node.get();

    // Kept apart from session_, which may be another one by the time the dialog has to be taken
    // off this camera again.
    followedCamera_ = getCamera();
    if (followedCamera_) followedCamera_->addSessionParallaxerNodeListener(node.get());
    if (hud()) hud()->onDialogCreate(dialogID);
    tell(&Listener::onDialogCreated, dialogID);
    // Not the local node: a listener may have broken the dialog off just now, and then the answer
    // is null.
    return dialog_.get();
}

DialogNode* DialogElementsContainer::createDialogFromInfo(const std::string& dialogID) {
    const sDialogInfo* info = DataManager::getInstance().getDialogInfo(dialogID);
    if (!info) {
        engine::logError("[DialogElementsContainer::createDialogFromInfo] there is no dialog \"%s\"", dialogID.c_str());
        return dialog_.get();
    }
    DialogNode* node = createDialog(info->id);
    if (!node) return nullptr;
    // The flag may have been set before there was a dialog, so the node gets it here, ahead of its
    // speeches.
    node->setIsStepDelayed(stepDelayed_);
    // createDialog may have answered with another dialog that was running. If "a" runs and "b" is
    // asked for, the caller gets the node of "a", and the speeches of "b" are not pushed into it.
    if (node->getDialogID() == info->id) node->pushDialogInfo(info);
    return node;
}

std::string DialogElementsContainer::getRunningDialogID() const { return dialog_ ? dialog_->getDialogID() : std::string(); }

float DialogElementsContainer::getChoiceButtonsWorldPosY() const { return dialog_ ? dialog_->getChoiceButtonsWorldPosY() : 0; }

void DialogElementsContainer::continueDialog() {
    if (dialog_) dialog_->continueDialog();
}

void DialogElementsContainer::onLockLayerTouch(TouchPhase phase) {
    // The step comes as the finger is lifted. While the history is open, the end of a swipe is
    // scrolling and must not move the dialog on, but a plain tap still does.
    if (phase == TouchPhase::Ended && !(isHistoryShown() && viewer_->isSwipeActive())) continueDialog();
}

// A speech that is still heard moves the dialog on at its end, and the history does so as it closes. A dialog that begins as the
// window closes would end unheard.
void DialogElementsContainer::resumeAutoPlay() {
    const SessionLogic* script = session_ ? session_->getSessionLogic() : nullptr;
    // Each of these conditions means that something else will move the dialog on, or that the
    // player can't follow it now.
    const bool isWaiting = dialogStarted_ && !isHistoryShown() && !isCovered() && !(script && script->isSpeaking());
    if (isWaiting && DataManager::getInstance().getDialogAutoPlayEnable()) continueDialog();
}

// The phone's state is asked of the interface, while that of the quit question is kept here, from
// its opening and closing events.
bool DialogElementsContainer::isCovered() const { return quitAsked_ || (hud() && hud()->isPhoneGuiOpened()); }

void DialogElementsContainer::onUncovered() {
    // Autoplay must be on both in the interface and in the data, which resumeAutoPlay asks. It
    // also checks again for a cover: if the quit question closes over an open phone, nothing moves
    // until the phone has closed too.
    if (hud() && hud()->isAutoPlayEnabled()) resumeAutoPlay();
}

void DialogElementsContainer::onQuitGameWindowStartClosing() {
    // Cleared first, or isCovered would still say yes and the dialog would stay where it is.
    quitAsked_ = false;
    onUncovered();
}

void DialogElementsContainer::setDialogStepDelayed(bool delayed) {
    // Remembered even without a dialog, for those that createDialogFromInfo makes later.
    stepDelayed_ = delayed;
    if (dialog_) dialog_->setIsStepDelayed(delayed);
}

void DialogElementsContainer::setDialogPaused(bool paused) {
    // A paused button doesn't hear the finger go.
    if (dialog_ && paused) dialog_->releaseChoice();
    // Tested again because letting go of a choice may have ended the dialog. Without one the call
    // does nothing, so a pause is not carried over to the next dialog.
    if (!dialog_) return;
    dialogPaused_ = paused;
    dialog_->setVisible(!paused);
    updateLocks();
    SceneHelper::recursiveApplyFuncForNodes(dialog_.get(), [paused](engine::Node* node) { paused ? node->pause() : node->resume(); }, 3);
}

void DialogElementsContainer::reset() {
    clearDialogNode();
    lineCounter_ = 0;
    // Otherwise a close-up that finishes closing after the reset would still open the history.
    closeupClosedForHistory_.reset();
}

void DialogElementsContainer::clearDialogNode() {
    // forgetDialog empties dialog_, so the node is held here for its removal. Its listener is gone
    // by then, which is why nobody hears of the break.
    const engine::RefPtr<DialogNode> node(dialog_.get());
    forgetDialog();
    if (node) node->removeFromParent();
}

// Cuts the ties to the dialog but leaves the node in the scene; clearDialogNode takes it out. The
// node is detached from its listener and camera while dialog_ still points to it, and the flags
// are cleared before updateLocks reads them.
void DialogElementsContainer::forgetDialog() {
    if (dialog_) dialog_->setDialogNodeListener(nullptr);
    if (followedCamera_) followedCamera_->delSessionParallaxerNodeListener(dialog_.get());
    followedCamera_ = nullptr;
    dialog_ = nullptr;
    dialogStarted_ = dialogPaused_ = false;
    updateLocks();
    // Takes back the fitting to the dialog's box that onHistoryOpening made.
    if (viewer_) viewer_->stretchScrollContentToDefaultPosition();
}

// --- What the dialog tells

void DialogElementsContainer::onDialogStarts(DialogNode* node, const std::string& dialogID) {
    // A dialog that yields story points is reported as started, and later as ended. Another one
    // gets a single report, with the character of its current speech, or none if it has no speech
    // yet.
    if (node->getIsGenerateStoryPoints()) report(eMetricType::DIALOGUE_START, {{"dialog_id", dialogID}});
    else if (const sDialogSpeechInfo* speech = node->getCurrentSpeechInfo())
        report(eMetricType::DIALOGUE_INIT, {{"dialog_id", dialogID}, {"char_id", speech->characterID}});
    // The history learns of the dialog before the viewer and the listeners, who may read it as
    // they are told.
    DialogHistory::getInstance().onDialogStarted(node, dialogID);
    dialogStarted_ = true;
    updateLocks();
    if (viewer_) viewer_->notifyDialogStarted(node, dialogID);
    tell(&Listener::onDialogStarts, node, dialogID);
    if (tutorialProxy_) tutorialProxy_->onDialogStart();
}

void DialogElementsContainer::reportLine(const std::string& dialogID, const sDialogSpeechInfo& speech, const std::string* branchID) {
    // A line with its own number sets the counter, and those with -1 count on from there: a line
    // with 7 and then two with -1 are reported as 7, 8 and 9.
    if (speech.dialogLineID != -1) lineCounter_ = speech.dialogLineID;
    BValue::Map params{{"dialog_id", dialogID}, {"line_id", lineCounter_++}};
    // A null branch is left out of the report, an empty one is named SINGLE.
    if (branchID) params["branch_id"] = branchID->empty() ? "SINGLE" : *branchID;
    report(eMetricType::DIALOGUE_SELECT, params);
}

void DialogElementsContainer::onDialogShowNextSpeech(DialogNode* node, const sDialogSpeechInfo* speech) {
    // A speech with choices is reported once the player has chosen, in onDialogChoiceSelected,
    // because its branch is that of the choice.
    if (speech->choices.empty()) reportLine(node->getDialogID(), *speech, &speech->branchID);
    DialogHistory::getInstance().onDialogShowNextSpeech(node, speech);
    tell(&Listener::onDialogShowNextSpeech, node, speech);
}

void DialogElementsContainer::onDialogSpeechMarkTriggered(DialogNode* node, const std::string& mark) {
    tell(&Listener::onDialogSpeechMarkTriggered, node, mark);
}

void DialogElementsContainer::onDialogCharacterChanged(DialogNode* node, const std::string& characterID) {
    tell(&Listener::onDialogCharacterChanged, node, characterID);
}

void DialogElementsContainer::onDialogChoicesStartToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo* speech) {
    if (viewer_) viewer_->notifyDialogChoicesStartToShow(node, dialogID, speech);
    tell(&Listener::onDialogChoicesStartToShow, node, dialogID, speech);
    // The tutorial takes the speech by reference, so it must not be null here.
    if (tutorialProxy_) tutorialProxy_->onDialogChoicesStartToShow(node, dialogID, *speech);
}

void DialogElementsContainer::onDialogChoicesFinishToShow(DialogNode* node, const std::string& dialogID, const sDialogSpeechInfo* speech) {
    tell(&Listener::onDialogChoicesFinishToShow, node, dialogID, speech);
    if (tutorialProxy_) tutorialProxy_->onDialogChoicesFinishToShow(node, dialogID, *speech);
}

void DialogElementsContainer::onDialogChoiceStart() {
    tell(&Listener::onDialogChoiceStart);
    if (tutorialProxy_) tutorialProxy_->onDialogChoiceStart();
}

void DialogElementsContainer::onDialogChoiceUnfinished(engine::Node* heldButton, engine::Node* otherButton) {
    tell(&Listener::onDialogChoiceUnfinished, heldButton, otherButton);
    if (tutorialProxy_) tutorialProxy_->onDialogChoiceUnfinished(heldButton, otherButton);
}

void DialogElementsContainer::onDialogChoiceFinish() {
    AchievementsManager::getInstance().achieve("ACH_CHOICE", 0);
    tell(&Listener::onDialogChoiceFinish);
    if (tutorialProxy_) tutorialProxy_->onDialogChoiceFinish();
}

void DialogElementsContainer::onDialogChoiceSelected(DialogNode* node, const std::string& dialogID, const std::string& choiceID, const std::string& dependent) {
    // Stores the answer first, so that those told below find it in the profile.
    DialogHistory::getInstance().onDialogChoiceSelected(node, dialogID, choiceID);
    if (const sDialogSpeechInfo* speech = node->getCurrentSpeechInfo()) {
        const sDialogSpeechChoiceInfo* choice = speech->findChoice(choiceID);
        // An unknown choice is still reported, without a branch, so that the count of lines goes
        // on.
        reportLine(dialogID, *speech, choice ? &choice->branchID : nullptr);
        // Only a speech marked as significant leaves a trace in the profile, and only for a choice
        // that names a variant.
        if (speech->significantForStoryChoice && choice && !choice->significantVariant.empty())
            PlayerProfile::getInstance().addNewSignificantForStoryChoiceVariant(choice->significantVariant);
    }
    if (viewer_) viewer_->notifyDialogChoiceSelected(node, dialogID, choiceID);
    tell(&Listener::onDialogChoiceSelected, node, dialogID, choiceID, dependent);
}

void DialogElementsContainer::onDialogStartCompleting(DialogNode* node, const std::string& dialogID) {
    if (viewer_) viewer_->notifyDialogStartCompleting(node, dialogID);
    // dialog_ is still set at this point, so no other dialog can be made before onDialogCompleted.
    if (hud()) hud()->onDialogFinish(dialogID);
    tell(&Listener::onDialogStartCompleting, node, dialogID);
}

// Whoever hears of it may begin the next one.
void DialogElementsContainer::onDialogCompleted(DialogNode* node, const std::string& dialogID) {
    if (node->getIsGenerateStoryPoints()) report(eMetricType::DIALOGUE_END, {{"dialog_id", dialogID}});
    if (tutorialProxy_) tutorialProxy_->onDialogFinish();
    // Before the listeners are told, or createDialog would hand them the finished node. The
    // counter is reset before that too, since afterwards it may already belong to the next dialog.
    forgetDialog();
    lineCounter_ = 0;
    tell(&Listener::onDialogCompleted, node, dialogID);
}

// --- The history

void DialogElementsContainer::setDialogHistoryViewer(DialogHistoryViewer* viewer) {
    // Null leaves the present viewer in place.
    if (!viewer) return;
    viewer_ = viewer;
    viewer->setListener(this);
    // A viewer from elsewhere becomes a child of this layer, because its z order counts among
    // siblings.
    if (viewer->getParent() != this) BCommonHelper::changeParentNode(viewer, this);
    viewer->setLocalZ(viewerZ);
    if (auto* button = NodeHelper::getChild<engine::Button>("background|btn_close", viewer))
        button->setTouchCallback([this](Widget&, TouchPhase phase) { onDialogHistoryCloseButtonTouch(phase); });
    viewer->setClosed();
}

void DialogElementsContainer::closeDialogHistoryViewer() {
    if (viewer_) viewer_->close();
}

void DialogElementsContainer::setDialogHistoryButtonEnabled(bool enabled) {
    // Turning the button off goes through whenever there is an interface. Turning it on also needs
    // the interface to show the button in its current state, so an unlock can't wake it in a view
    // that leaves it out.
    if (sceneHistoryButton_ && hud() && (!enabled || hud()->isGuiElementInCurrentState(MGE_BTN_DIALOG_HISTORY)))
        sceneHistoryButton_->setTouchEnabled(enabled);
}

// Must hear of each phase for the sound to play at the press, so callers ask it ahead of their
// other conditions.
bool DialogElementsContainer::isClick(TouchPhase phase) {
    if (phase == TouchPhase::Began) playSpecSound(SSG_GUI, "GUI_TAP");
    return phase == TouchPhase::Ended;
}

void DialogElementsContainer::onSceneDialogHistoryButtonTouch(TouchPhase phase) {
    // While story actions are unfinished, the click completes them instead, without the sound.
    // Opening the history then takes another click.
    if (storyActions_ && storyActions_->checkNotFinishedStoryActions()) {
        if (phase == TouchPhase::Ended) storyActions_->processNotFinishedStoryActions();
        return;
    }
    if (!isClick(phase) || !viewer_ || !session_) return;
    if (!session_->isCloseupOpened()) return viewer_->open();

    const std::string closeup = session_->getNextContainer()->getContainerNode()->getName(); // it takes those within it along
    // Noted before the closing begins, since onCUClosedFast may be called within it and compares
    // this name.
    closeupClosedForHistory_ = closeup;
    session_->setIsCloseupClosingManually(true);
    session_->closeOpenedCloseupFast();
    tell(&Listener::onCloseupClosingBeforeDialogElementsContainerOpen, closeup);
}

void DialogElementsContainer::onCUClosedFast(const std::string& closeupID) {
    // An empty optional equals no name, so a close-up that closes for another reason doesn't open
    // the history.
    if (closeupClosedForHistory_ != closeupID) return;
    closeupClosedForHistory_.reset();
    if (viewer_) viewer_->open();
}

void DialogElementsContainer::onDialogNodeDialogHistoryButtonTouch(TouchPhase phase) {
    if (isClick(phase) && viewer_) viewer_->open();
}

void DialogElementsContainer::onDialogHistoryCloseButtonTouch(TouchPhase phase) {
    if (isClick(phase)) closeDialogHistoryViewer();
}

void DialogElementsContainer::onViewerSwitchedState(eDialogHistoryViewerState state) {
    // The history counts as shown until it is fully closed, so the camera stays locked through the
    // closing movement, and beyond it if a dialog is running.
    updateLocks();
    if (state == DHVS_OPENING) onHistoryOpening();
    if (state == DHVS_CLOSING) onHistoryClosing();
    if (state == DHVS_CLOSED && session_) tell(&Listener::onDialogElementsContainerClosed);
}

void DialogElementsContainer::onHistoryOpening() {
    if (tutorialProxy_) tutorialProxy_->onDialogHistoryViewerStartOpen();
    if (hud()) hud()->onDialogHistoryStartOpening();
    if (!dialog_) return;
    dialog_->hideDialogHistoryButton();
    if (Widget* button = dialog_->getDialogHistoryButton()) button->setTouchEnabled(false);
    dialog_->setChoicesCovered(true);
    // The dialog is drawn over the viewer, so the list is fitted to the top edge of its box.
    // viewer_ is set, as the call comes from the viewer's own report.
    viewer_->stretchScrollContentToYPosition(dialog_->getDialogBoxBoundingBox().maxY());
}

void DialogElementsContainer::onHistoryClosing() {
    if (tutorialProxy_) tutorialProxy_->onDialogHistoryViewerStartClosing();
    if (dialog_) {
        dialog_->showDialogHistoryButton();
        dialog_->setChoicesCovered(false);
        if (Widget* button = dialog_->getDialogHistoryButton()) button->setTouchEnabled(true);
    }
    // Told last, when the dialog's button and choices are already back in use.
    if (hud()) hud()->onDialogHistoryStartClosing();
}

void DialogElementsContainer::onMainGuiViewSwitchingStart(eMainGuiViewState, eMainGuiViewState to) {
    // The history goes with the three views named here. A switch to any other, such as the hidden
    // one, closes it.
    if (to != MGVS_LOCATION && to != MGVS_DIALOG && to != MGVS_DIALOG_HISTORY) closeDialogHistoryViewer();
}
