#pragma once

#include "corvel/view/NTableAdapter.h"

// Makes the placeholder for nodes that can't be built.
class NABGDErrorNode : public NTableAdapter<engine::Node> {
public:
    static NAdapter* create() { return createAdapter<NABGDErrorNode>(); }
    NABGDErrorNode();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
};
