#include "Classes/Hints/CloseOpenedCUComp.h"

#include "Classes/Sessions/GameSession.h"

void CloseOpenedCUComp::onStartExecuting() {
    GameSession* session = getGameSession();
    if (!session) return;
    const GameContainer* top = session->getLastContainer();
    GameContainer* below = top->getPrevContainer();
    if (!below) return onFinishExecuting();
    const std::string key = "CLOSE_CU_COMPONENT_" + top->getContainerNode()->getName();
    finishAfter(below->closeOpenedCloseup() + 0.1f, key);
}
