#include "Classes/Tutorials/Lessons/HintButtonTutorial.h"

#include "Classes/Inventory/InventorySystem.h"

void HintButtonTutorial::onTutorialStart() {
    if (isSecondary()) TutorialsSystem::getInstance().terminateTutorial(kind_.primaryID);
    isSecondary() ? lockAllInteractions() : unlockAllInteractions();
    getGameSession().setCatcherLockEnabled(false);
}

void HintButtonTutorial::presentHintButton() {
    InventorySystem::getInstance().setHintTutorialEnabled(true);
    stopIdleTimer();
    lockAllInteractions();
    showPopupWindow();
    getMainGui().setGuiElelmentLocked(MGE_BTN_HINT, false);
}

void HintButtonTutorial::showPopupWindow() {
    Node* popup = getTutorialElement("popup_window");
    if (!popup) return;
    setShown(popup->getChildByName(kind_.label), true);
    popup->setOpacity(0);
    popup->setVisible(true);
    playTrack(popup, "show");
}

void HintButtonTutorial::onHintButtonPressed() {
    if (isEnding()) return;
    const bool presented = getCurrentStep() == 2;
    if (presented) {
        setShown(getTutorialElement("hand_anim"), false);
        playTrack(getTutorialElement("popup_window"), "hide");
        if (!isSecondary()) TutorialsSystem::getInstance().terminateTutorial(kind_.secondaryID);
    }
    sendMetric(!presented ? 0 : isSecondary() ? kind_.secondaryPressed : kind_.primaryPressed);
    finishTutorial();
}

void HintButtonTutorial::onCleanup() { InventorySystem::getInstance().setHintTutorialEnabled(false); }

std::string HintButtonTutorial::getSceneName() {
    const Node* scene = getGameSession().getContainerNode();
    return scene ? scene->getName() : "";
}
