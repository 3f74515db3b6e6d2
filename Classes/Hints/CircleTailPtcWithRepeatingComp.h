#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Hints/HintVisualComponentBase.h"
#include "Classes/SceneTools/ContainerNodeAssociator.h"

// Sends a spark to a hidden object and circles it twice. It never finishes: its scene interrupts it.
class CircleTailPtcWithRepeatingComp : public HintVisualComponentBase, public ContainerNodeAssociator, public AudioProvider {
public:
    static engine::RefPtr<CircleTailPtcWithRepeatingComp> create();

    // In the world: the middle of its polygon "HINT", else of "POLY", else of the node.
    static engine::Vec2 getHintPosForNode(engine::Node* node);

    void setSoundsEnabled(bool enabled) { soundsEnabled_ = enabled; }
    Ptr doVisualPreparation() override;

private:
    CircleTailPtcWithRepeatingComp();

    void onStartExecuting() override;

    bool soundsEnabled_ = true;
};
