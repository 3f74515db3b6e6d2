/*
 * Locks the main GUI, brings the session back to its normal position and scale, and waits for the
 * zoomer to report the end.
 */
#include "Classes/Hints/ZoomOutComp.h"

#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/Sessions/GameSession.h"

void ZoomOutComp::onStartExecuting() {
    const GameSession* session = getGameSession();
    zoomer_ = session ? session->getSessionZoomerNode() : nullptr;
    if (!zoomer_) return;
    // With a close-up open it finishes at once, before locking or zooming anything.
    if (session->isCloseupOpened()) return onFinishExecuting();
    lockMainGui();
    zoomer_->normalizeSessionPosAndScale(0.3f, 1.2f, true);
    zoomer_->addSessionZoomerNodeListener(this);
}

void ZoomOutComp::onCleanup() {
    unlockMainGui();
    if (zoomer_) zoomer_->delSessionZoomerNodeListener(this);
}
