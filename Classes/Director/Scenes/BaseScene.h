#pragma once

#include "corvel/scenes/HTInputInterface.h"

// What the loading scene and the game scene share: they keep the offers ticking and the caches tidy.
class BaseScene : public HTScene, public HTInputInterface {
public:
    BaseScene();

    void update(float seconds) override;
    void onSceneInit(const BValue& params) override;
    void onSceneOpen(const BValue& params) override;

    engine::Mat4 getModeViewTransform() const { return getNodeToWorldTransform(); }

protected:
    void addCentred(engine::RefPtr<engine::Node> node, int localZ);
};
