#pragma once

#include "Classes/Nodes/CUFrame.h"
#include "Classes/Nodes/GameAdapters.h"

// For an editor to register. The game doesn't: its scenes make their frames by the custom id.

class NACloseupFrame : public NAGameNode<CloseupFrame> {
protected:
    explicit NACloseupFrame(const NTypeInfo& info);
};

class NAQVCUFrame : public NACloseupFrame {
public:
    NAQVCUFrame();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
};

class NAQVCURoundFrame : public NACloseupFrame {
public:
    NAQVCURoundFrame();

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override;
};
