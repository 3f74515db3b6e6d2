#pragma once

#include "Classes/Hints/HintVisualComponentBase.h"

// Closes the close-up that hides what a hint points at.
class CloseOpenedCUComp : public HintVisualComponentBase {
public:
    static Ptr create() { return Ptr::adopt(new CloseOpenedCUComp); }

private:
    CloseOpenedCUComp() : HintVisualComponentBase(HINT_COMP_CLOSE_OPENED_CU) {}

    void onStartExecuting() override;
};
