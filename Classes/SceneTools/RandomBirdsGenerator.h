#pragma once

#include "Classes/SceneTools/SessionRandomGeneratorBase.h"
#include "corvel/nodes/BSpineAnimation.h"

// Birds that fly through a scene, one at a time, for a number of tries.
class RandomBirdsGenerator : public SessionRandomGeneratorBase, private BSpineAnimationListener {
    void initInternal(const BValue::Map& params) override;
    void startLogicInternal() override { spawnRandomBirdAfterDelay(calculateRandomDelayForFirstAnimation()); }
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) override;
    float calculateRandomDelayForFirstAnimation() const;
    void spawnRandomBirdAfterDelay(float delay);
    void spawnRandomBird();

    float spawnDelay_ = 0, firstDelayMin_ = 0, firstDelayMax_ = 0;
    int cyclesLeft_ = 0;
};
