/*
 * Lights the exit to one scene, with its board and a sound, until the controller reports that the
 * highlight is over. The preparation provides the board and answers a component that brings the
 * exit into view. The start then shows the board, registers as a listener and begins the
 * highlight, and onCleanup takes back the listener, the highlight and the sound. All of it goes by
 * sceneID_, which therefore has to be set beforehand.
 */
#include "Classes/Hints/TeleportHighlightComp.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Hints/HintBoards.h"
#include "Classes/Hints/SceneAlignmentComp.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/TeleportsController.h"

TeleportHighlightComp::TeleportHighlightComp() : HintVisualComponentBase(HINT_COMP_TELEPORT_HIGHLIGHT), AudioProvider(AudioManager::getInstance()) {}

engine::RefPtr<TeleportHighlightComp> TeleportHighlightComp::create(const std::string& sceneID) {
    const auto component = engine::RefPtr<TeleportHighlightComp>::adopt(new TeleportHighlightComp);
    component->setTeleportLockID(sceneID);
    return component;
}

HintVisualComponentBase::Ptr TeleportHighlightComp::doVisualPreparation() {
    GameSession* session = getGameSession();
    const TeleportsController* teleports = session ? session->getTeleportsController() : nullptr;
    if (!teleports) return nullptr;
    if (QVSceneTeleport* teleport = teleports->getTeleportBySceneID(sceneID_)) hintBoards::provide(*session, *teleport);
    // The points are world positions, while the middle is in the room's space, as bringIntoView
    // expects.
    return SceneAlignmentComp::bringIntoView(*session, teleports->getTeleportWorldPosPoints(sceneID_), teleports->getTeleportMiddlePoint(sceneID_).x);
}

void TeleportHighlightComp::onStartExecuting() {
    const GameSession* session = getGameSession();
    teleports_ = session ? session->getTeleportsController() : nullptr;
    if (!teleports_) return;
    // Only looks the board up by the exit's name; it is provided in doVisualPreparation.
    if (const QVSceneTeleport* teleport = teleports_->getTeleportBySceneID(sceneID_)) hintBoards::show(session->getCreatedChessBoardNode(teleport->getName()));
    playSpecSound(SSG_GUI, "HINT_ROUND");
    // Registered before the highlight begins, so that its end can't be missed.
    teleports_->addTeleportsControllerListener(this);
    teleports_->highlightTeleport(sceneID_);
    teleports_->showEnabledTeleportsNames();
}

void TeleportHighlightComp::onSceneTeleportFinishHighlight(QVSceneTeleport* teleport) {
    // The controller may report another exit, which must not end this component.
    if (teleport->getTeleportSceneID() == sceneID_) onFinishExecuting();
}

void TeleportHighlightComp::onCleanup() {
    // Empty if the start found no controller, and then there is nothing to take back.
    if (!teleports_) return;
    teleports_->delTeleportsControllerListener(this);
    teleports_->stopTeleportHighlight(sceneID_);
    stopSpecSound(SSG_GUI, "HINT_ROUND");
}
