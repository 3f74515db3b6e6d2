#pragma once

#include "corvel/nodes/BRichText.h"
#include "corvel/view/NTableAdapter.h"

// A text with tags, from a label configuration.
class NARichText : public NTableAdapter<BRichText> {
public:
    static NAdapter* create() { return createAdapter<NARichText>(); }
    NARichText();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
    bool fillParamDefaultValueInternal(int id, BValue& value) override;
};
