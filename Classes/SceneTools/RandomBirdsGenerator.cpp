/*
 * Sends birds one after another. Each try uses up a cycle and schedules either a bird or, when the
 * draw fails, another try; the end of a bird's flight leads to the next one. The chain stops when
 * no cycles are left.
 */
#include "Classes/SceneTools/RandomBirdsGenerator.h"

#include "engine/core/Random.h"

#include <cfloat>
#include <cmath>

void RandomBirdsGenerator::initInternal(const BValue::Map& params) {
    float cycles = 0;
    readNumber(params, "spawn_delay", spawnDelay_);
    readNumber(params, "delay_before_anim_min", firstDelayMin_);
    readNumber(params, "delay_before_anim_max", firstDelayMax_);
    readNumber(params, "max_cycles_count", cycles);
    // The fraction is dropped: 2.9 allows 2 tries.
    cyclesLeft_ = static_cast<int>(cycles);
}

float RandomBirdsGenerator::calculateRandomDelayForFirstAnimation() const {
    // From 2 to 6, a random 0.5 gives 4. A negative minimum or a maximum of zero means no delay.
    return firstDelayMin_ >= 0 && firstDelayMax_ > FLT_EPSILON ? std::lerp(firstDelayMin_, firstDelayMax_, engine::randomFloat()) : 0;
}

void RandomBirdsGenerator::spawnRandomBirdAfterDelay(float delay) {
    if (cyclesLeft_ <= 0) return;
    --cyclesLeft_;
    // After a flight with a spawn delay of 10, a bird would come at 10. If the draw fails, the
    // next try comes at 20 and adds no further delay.
    if (randomStartProbability()) callAfter(delay, [this] { spawnRandomBird(); });
    else callAfter(spawnDelay_ + delay, [this] { spawnRandomBirdAfterDelay(0); });
}

void RandomBirdsGenerator::spawnRandomBird() {
    showRandomNode();
    BSpineAnimation* bird = getActiveAnimation();
    if (!bird) return;
    bird->setBSpineAnimationListener(this);
    bird->playTrack("action_1", SLM_ONCE);
}

void RandomBirdsGenerator::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    BSpineAnimation* bird = getActiveAnimation();
    if (!bird || track != "action_1") return;
    bird->setBSpineAnimationListener(nullptr);
    bird->setVisible(false);
    // Scheduled when the flight is over, so two birds never overlap.
    spawnRandomBirdAfterDelay(spawnDelay_);
}
