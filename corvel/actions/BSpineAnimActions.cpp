/*
 * Moves a skeleton's speed, or the colour of one of its slots, in a straight line from what is
 * found at the start to a given end. The slot actions share their start and update, and differ in
 * change(), which picks the channels to write. A target that is no skeleton is left as it is,
 * while the base class still gets its calls.
 */
#include "corvel/actions/BSpineAnimActions.h"

using engine::Color4F;
using engine::RefPtr;

RefPtr<BSpineAnimTimeScaleTo> BSpineAnimTimeScaleTo::create(double seconds, float timeScale) {
    auto action = RefPtr<BSpineAnimTimeScaleTo>::adopt(new BSpineAnimTimeScaleTo);
    action->setDuration(seconds);
    action->end_ = timeScale;
    return action;
}

BSpineAnimation* BSpineAnimTimeScaleTo::getSpineAnimation() const { return dynamic_cast<BSpineAnimation*>(getTarget()); }

void BSpineAnimTimeScaleTo::startWithTarget(engine::Node* target) {
    IntervalAction::startWithTarget(target);
    // Read at the start rather than on creation, so the change sets out from the speed at that
    // moment.
    if (const auto* skeleton = getSpineAnimation()) start_ = skeleton->getTimeScale();
}

void BSpineAnimTimeScaleTo::update(double progress) {
    // From speed 1 to 2, a progress of 0.25 gives 1.25.
    if (auto* skeleton = getSpineAnimation()) skeleton->setTimeScale(start_ + (end_ - start_) * static_cast<float>(progress));
    IntervalAction::update(progress);
}

bool BSpineSlotAction::initWithDuration(const std::string& slot, double seconds, const Color4F& end) {
    setDuration(seconds);
    slot_ = slot;
    end_ = end;
    return true;
}

sBSpineSlotModifier* BSpineSlotAction::getSlotModifier() const {
    auto* skeleton = dynamic_cast<BSpineAnimation*>(getTarget());
    // Asks with false and may return null, which callers must check.
    return skeleton ? skeleton->getSlotModifier(slot_, false) : nullptr;
}

void BSpineSlotAction::startWithTarget(engine::Node* target) {
    IntervalAction::startWithTarget(target);
    // Asks with true and uses the record unchecked, so that call has to return one for the slot.
    if (auto* skeleton = dynamic_cast<BSpineAnimation*>(target)) start_ = skeleton->getSlotModifier(slot_, true)->color;
}

void BSpineSlotAction::update(double progress) {
    // Looked up each time: the record may be cleared meanwhile.
    if (sBSpineSlotModifier* modifier = getSlotModifier()) change(modifier->color, start_, end_, static_cast<float>(progress));
    IntervalAction::update(progress);
}

RefPtr<BSpineSlotFadeTo> BSpineSlotFadeTo::create(const std::string& slot, double seconds, float alpha) {
    auto action = RefPtr<BSpineSlotFadeTo>::adopt(new BSpineSlotFadeTo);
    // The three ones are fillers: change() reads no more than the alpha of this colour.
    return action->initWithDuration(slot, seconds, {1, 1, 1, alpha}) ? action : nullptr;
}

// Red, green and blue stay untouched, so a colour change can run on the same slot at once. From
// alpha 1 to 0, a progress of 0.25 gives 0.75.
void BSpineSlotFadeTo::change(Color4F& color, const Color4F& start, const Color4F& end, float progress) { color.a = start.a + (end.a - start.a) * progress; }

RefPtr<BSpineSlotColorTo> BSpineSlotColorTo::create(const std::string& slot, double seconds, const Color4F& color) {
    auto action = RefPtr<BSpineSlotColorTo>::adopt(new BSpineSlotColorTo);
    return action->initWithDuration(slot, seconds, color) ? action : nullptr;
}

// Alpha is left out, as it belongs to the fade.
void BSpineSlotColorTo::change(Color4F& color, const Color4F& start, const Color4F& end, float progress) {
    color.r = start.r + (end.r - start.r) * progress;
    color.g = start.g + (end.g - start.g) * progress;
    color.b = start.b + (end.b - start.b) * progress;
}
