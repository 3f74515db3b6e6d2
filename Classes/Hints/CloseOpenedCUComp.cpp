#include "Classes/Hints/CloseOpenedCUComp.h"

#include "Classes/Sessions/GameContainer.h"

CloseOpenedCUComp::CloseOpenedCUComp(const GameContainer& covered) : HintVisualComponentBase(HINT_COMP_CLOSE_OPENED_CU), covered_(covered.getContainerNode()) {}

void CloseOpenedCUComp::onStartExecuting() {
    auto* covered = dynamic_cast<GameContainer*>(covered_.get());
    if (!covered || !covered->isCloseupOpened()) return onFinishExecuting();
    const std::string key = "CLOSE_CU_COMPONENT_" + covered->getNextContainer()->getContainerNode()->getName();
    finishAfter(covered->closeOpenedCloseup() + 0.1f, key);
}
