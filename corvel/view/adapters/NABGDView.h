#pragma once

#include "corvel/view/BGDView.h"
#include "corvel/view/NTableAdapter.h"

// Puts one view inside another.
class NABGDView : public NTableAdapter<BGDView> {
public:
    static NAdapter* create() { return createAdapter<NABGDView>(); }
    NABGDView();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
};
