#include "Classes/Hints/CloseOpenedCUComp.h"

#include "Classes/Sessions/GameContainer.h"

CloseOpenedCUComp::CloseOpenedCUComp(const GameContainer& covered) : HintVisualComponentBase(HINT_COMP_CLOSE_OPENED_CU), covered_(covered.getContainerNode()) {}

void CloseOpenedCUComp::onStartExecuting() {
    auto* covered = dynamic_cast<GameContainer*>(covered_.get());
    if (!covered || !covered->isCloseupOpened()) return onFinishExecuting();
    const float seconds = covered->closeOpenedCloseup() + 0.1f;
    // On a slow phone it may still be closing then, and would take the hint along.
    engine::Stage::get().scheduler().schedule(this, "CLOSE_CU_COMPONENT", [this](float) { onStartExecuting(); }, {.times = 1, .delay = seconds});
}
