#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/ReportingEventsManager.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"

#include <utility>

using namespace sessions;

namespace {

const std::string dialogElementsLock = "DIALOG_ELEMENTS";

// Asked before the HUD makes room for it, and before it is saved as one that must be finished.
bool isKnownDialog(const std::string& dialogID) {
    if (DataManager::getInstance().getDialogInfo(dialogID)) return true;
    engine::logError("[LCSessionLogic::runDialog] there is no dialog \"%s\"", dialogID.c_str());
    return false;
}

} // namespace

void LCSessionLogic::runStoryDialog(const std::string& dialogID, float delay) {
    if (!isKnownDialog(dialogID) || isBeingLeft()) return;
    profile().saveLastNotFinishDialogID(dialogID);
    if (hud()) hud()->onBeforeDialogCreate(dialogID);
    runAfterLocked(delay, [this, dialogID] {
        if (runDialog(dialogID, true)) return;
        // What doesn't play can't be finished, and the story would wait for it for good.
        const DialogNode* running = getRunningDialog();
        const bool isStory = running && running->getIsGenerateStoryPoints();
        profile().saveLastNotFinishDialogID(isStory ? running->getDialogID() : std::string());
        // It asks again when the player's chat is over.
        if (running && !isStory) continueStoryRequested_ = true;
    });
}

void LCSessionLogic::runIdleDialog(const std::string& dialogID, float delay) {
    if (!isKnownDialog(dialogID) || isBeingLeft()) return;
    runAfterLocked(delay, [this, dialogID] {
        if (hud()) hud()->onBeforeDialogCreate(dialogID);
        runDialog(dialogID, false);
    });
}

void LCSessionLogic::runAfterLocked(float delay, std::function<void()> function) {
    if (!isDelay(delay)) return function();
    lockTouches();
    runAfter(delay, [this, function = std::move(function)] {
        unlockTouches();
        function();
    });
}

DialogNode* LCSessionLogic::getRunningDialog() const {
    const DialogElementsContainer* dialogs = getContainer() ? getContainer()->getDialogElementsContainer() : nullptr;
    return dialogs ? dialogs->getDialogNode() : nullptr;
}

// The player's own chat is heard out, and the history read, before the story goes on.
bool LCSessionLogic::isChatOrHistoryShown() const {
    const DialogElementsContainer* dialogs = getContainer() ? getContainer()->getDialogElementsContainer() : nullptr;
    const DialogNode* running = getRunningDialog();
    return (running && !running->getIsGenerateStoryPoints()) || (dialogs && dialogs->isHistoryShown());
}

bool LCSessionLogic::runDialog(const std::string& dialogID, bool generateStoryPoints) {
    if (const DialogNode* running = getRunningDialog(); running && running->getDialogID() != dialogID) return false;
    const engine::RefPtr<DialogNode> dialog(getContainer() && !isBeingLeft() ? getContainer()->createDialogFromInfo(dialogID) : nullptr);
    if (!dialog) {
        if (hud()) hud()->onDialogFinish(dialogID);
        return false;
    }
    dialog->setIsGenerateStoryPoints(generateStoryPoints);
    dialog->play();
    return true;
}

eExternalProviderEventType LCSessionLogic::getExternalEventTypeByDialogID(std::string_view dialogID) {
    static const ById<eExternalProviderEventType> milestones{
        {"DLG_CH1_D2", EPET_DIALOGUE_3_FIRST_END}, {"DLG_CH1_D3", EPET_DIALOGUE_4_FIRST_END}, {"DLG_CH1_D4", EPET_DIALOGUE_5_FIRST_END},
        {"DLG_CH1_D5", EPET_DIALOGUE_6_FIRST_END}, {"DLG_CH1_D6", EPET_DIALOGUE_7_FIRST_END}, {"DLG_CH1_D7", EPET_DIALOGUE_8_FIRST_END},
        {"DLG_CH1_D8", EPET_DIALOGUE_9_FIRST_END},
    };
    const eExternalProviderEventType* event = findById(milestones, dialogID);
    return event ? *event : EPET_NONE;
}

void LCSessionLogic::onDialogStarts(DialogNode* dialog, const std::string& dialogID) {
    if (dialog && dialog->getIsGenerateStoryPoints()) story().notifyStoryPointReached(dialogID + "@START");
}

void LCSessionLogic::onDialogChoiceSelected(DialogNode*, const std::string&, const std::string&, const std::string& storyID) {
    if (!storyID.empty()) story().notifyStoryPointReached(storyID + "@CHOICE");
}

void LCSessionLogic::onDialogCompleted(DialogNode* dialog, const std::string& dialogID) {
    SessionLogic::onDialogCompleted(dialog, dialogID);
    if (!dialog || !dialog->getIsGenerateStoryPoints()) {
        continueStoryIfRequested();
        return;
    }
    story().notifyStoryPointReached(dialogID + "@END");
    if (const auto milestone = getExternalEventTypeByDialogID(dialogID)) ReportingEventsManager::getInstance().sendExternalProvidersEvent(milestone);
}

bool LCSessionLogic::onQVCharSAPlayStoryDialog(const std::string& dialogID) {
    if (story().isPointReached(dialogID + "@END")) return false;
    runStoryDialog(dialogID);
    return true;
}

// --- The camera turns to whoever speaks, and the speech waits for it

void LCSessionLogic::setDialogCameraEnabled(bool enabled) {
    dialogCameraEnabled_ = enabled;
    if (auto* dialogs = getSession() ? getSession()->getDialogElementsContainer() : nullptr) dialogs->setDialogStepDelayed(enabled);
}

void LCSessionLogic::onDialogCharacterChanged(DialogNode* dialog, const std::string& charID) {
    if (!dialogCameraEnabled_ || !getParallaxer()) return;
    const float delta = dialog && !dialog->getIsCameraScrollDisabled() ? getDeltaParallaxMoveForFocusedOnCharacter(charID) : 0;
    getParallaxer()->runCustomSceneScrollWithDelta("DIALOG_CHAR_ALIGNMENT", delta);
}

// --- The history of dialogs takes the place of an open close-up for a while

void LCSessionLogic::onCloseupClosingBeforeDialogElementsContainerOpen(const std::string& name) {
    lockContinueStory(dialogElementsLock);
    closeupToReopen_ = name;
}

void LCSessionLogic::onDialogElementsContainerClosed() {
    // A menu that takes the history's place pauses the scene, and so holds this up until it has gone itself.
    runAfter(0, [this] {
        const std::string closeup = std::exchange(closeupToReopen_, {}), way = "cr_" + closeup;
        unlockContinueStory(dialogElementsLock);
        // Where the story goes on, or gives an item, the close-up stays closed; and so does one that can't be opened any more.
        const bool isOver = continueStoryRequested_ || getRunningDialog() || !InventorySystem::getInstance().getLastReceivedItemID().empty() ||
                            (getCatcher(way) && !getCatcherEnabled(way));
        if (isOver && !closeup.empty() && hud()) hud()->onCUClosed(closeup);
        if (!continueStoryIfRequested() && !isOver && !closeup.empty()) openCloseup(closeup, calculateCatcherStartPos(way));
    });
}
