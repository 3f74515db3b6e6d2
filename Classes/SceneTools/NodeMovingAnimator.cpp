/*
 * Lowers its target by one step per update, and asks the wrap function for a new y once the target
 * is far enough below the limit. The step belongs to an update, not to a second, so the distance
 * covered depends on the number of frames.
 */
#include "Classes/SceneTools/NodeMovingAnimator.h"

#include "engine/scene/Node.h"

using engine::RefPtr;

RefPtr<NodeMovingAnimator> NodeMovingAnimator::create(int element, double seconds, float lowerLimit, float gap, float speed, float speedFactor,
                                                      bool progressive) {
    const auto action = RefPtr<NodeMovingAnimator>::adopt(new NodeMovingAnimator);
    action->setDuration(seconds);
    action->element_ = element;
    action->lowerLimit_ = lowerLimit;
    action->gap_ = gap;
    action->step_ = speed * speedFactor;
    action->progressive_ = progressive;
    return action;
}

RefPtr<engine::Action> NodeMovingAnimator::clone() const {
    // step_ already contains the factor, so it goes in as the speed with a factor of 1: 4 times
    // 1.5 was stored as 6 and stays 6.
    const auto copy = create(element_, getDuration(), lowerLimit_, gap_, step_, 1, progressive_);
    copy->wrap_ = wrap_;
    return copy;
}

void NodeMovingAnimator::update(double progress) {
    if (engine::Node* node = getTarget()) {
        float y = node->getPositionY();
        // With a limit of 0, a height of 100 and a gap of 10, it wraps below -110. The function is
        // given y as 0, which stands if it writes nothing. That update takes no step.
        if (wrap_ && y + node->getContentSize().height + gap_ < lowerLimit_) wrap_(element_, y = 0);
        else y -= progressive_ ? step_ * static_cast<float>(progress) : step_;
        node->setPositionY(y);
    }
    IntervalAction::update(progress);
}
