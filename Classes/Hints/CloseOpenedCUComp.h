#pragma once

#include "Classes/Hints/HintVisualComponentBase.h"

class GameContainer;

// Closes the close-up that hides what a hint points at, with all within it.
class CloseOpenedCUComp : public HintVisualComponentBase {
public:
    static Ptr create(const GameContainer& covered) { return Ptr::adopt(new CloseOpenedCUComp(covered)); }

private:
    explicit CloseOpenedCUComp(const GameContainer& covered);

    void onStartExecuting() override;

    engine::WeakPtr<engine::Node> covered_;
};
