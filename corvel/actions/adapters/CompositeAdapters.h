#pragma once

#include "corvel/view/ATableAdapter.h"

// Built empty; the actions that it takes come when the whole track is there.
class AASequence : public ATableAdapter {
public:
    static AAdapter* create() { return createAdapter<AASequence>(); }
    AASequence();

private:
    engine::RefPtr<engine::Action> createActionFromInfoInternal(const sBGDActionInfo& info, engine::Node* node) override;
    void linkActionFromInfoInternal(engine::Action* action, const LinkedActions& inputs, const sBGDActionInfo& info) override;
};
