#pragma once

#include "Classes/SceneTools/SessionRandomGeneratorBase.h"
#include "corvel/nodes/BSpineAnimation.h"

// At most one animal a visit, which sits somewhere and stirs when it is tapped.
class RandomAnimalGenerator : public SessionRandomGeneratorBase, private BSpineAnimationListener {
public:
    // Whether it stirs never, once, each time, or each time into its other pose.
    enum class AnimType { None, Single, InfiniteSingle, InfiniteDouble };

    static AnimType getAnimalAnimTypeFromString(std::string_view name);
    static AnimType getAnimalAnimTypeFromParams(const BValue::Map& params);

private:
    void initInternal(const BValue::Map& params) override { readNumber(params, "delay_between_animations", delayBetweenAnimations_); }
    void startLogicInternal() override;
    void onActiveNodeTouched(sRandomNodeInfo* candidate, engine::Touch*) override;
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) override;
    static void runAnim(BSpineAnimation& animal, const std::string& track, bool looped);
    static void setActivePolyForAnimalNode(engine::Node& animal, const std::string& polygon);

    float delayBetweenAnimations_ = 0;
    bool busy_ = false;
};
