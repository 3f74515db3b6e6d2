#pragma once

#include "engine/actions/Action.h"
#include "engine/core/Color.h"
#include "engine/core/Geometry.h"

#include <array>

namespace engine {

// Something of a node that takes up to three numbers, so that one action serves them all.
struct Property {
    using Numbers = std::array<float, 3>;
    Numbers (*get)(const Node&);
    void (*set)(Node&, const Numbers&);

    static const Property position, anchor, scale, rotation, skew, contentSize, opacity, color, tilt;
};

// Leads a property to a value, from whatever it finds at the start.
class ChangeTo : public IntervalAction {
public:
    static RefPtr<ChangeTo> create(const Property& property, double seconds, const Property::Numbers& end);
    RefPtr<Action> clone() const override { return create(*property_, getDuration(), end_); }
    void startWithTarget(Node* target) override;
    void update(double progress) override;

private:
    const Property* property_ = nullptr;
    Property::Numbers start_{}, delta_{}, end_{};
};

// Adds to a property. Several of these on one property add up.
class ChangeBy : public IntervalAction {
public:
    static RefPtr<ChangeBy> create(const Property& property, double seconds, const Property::Numbers& delta);
    RefPtr<Action> clone() const override { return create(*property_, getDuration(), delta_); }
    RefPtr<Action> reverse() const override { return create(*property_, getDuration(), {-delta_[0], -delta_[1], -delta_[2]}); }
    void startWithTarget(Node* target) override;
    void update(double progress) override;

private:
    const Property* property_ = nullptr;
    Property::Numbers start_{}, previous_{}, delta_{};
};

// --- Over time
RefPtr<IntervalAction> moveTo(double seconds, const Vec2& position);
RefPtr<IntervalAction> moveBy(double seconds, const Vec2& offset);
RefPtr<IntervalAction> scaleTo(double seconds, float scale);
RefPtr<IntervalAction> scaleTo(double seconds, float x, float y);
RefPtr<IntervalAction> scaleBy(double seconds, float x, float y); // times what it is at the start
// In degrees; to an angle the short way round.
RefPtr<IntervalAction> rotateTo(double seconds, float angle);
RefPtr<IntervalAction> rotateTo(double seconds, float x, float y);
RefPtr<IntervalAction> rotateBy(double seconds, float angle);
RefPtr<IntervalAction> rotateBy(double seconds, float x, float y);
RefPtr<IntervalAction> tiltTo(double seconds, float angle);
RefPtr<IntervalAction> skewTo(double seconds, float x, float y);
RefPtr<IntervalAction> anchorTo(double seconds, const Vec2& anchor);
RefPtr<IntervalAction> anchorBy(double seconds, const Vec2& offset);
RefPtr<IntervalAction> resizeTo(double seconds, const Size& size);
RefPtr<IntervalAction> resizeBy(double seconds, const Size& size);
RefPtr<IntervalAction> fadeTo(double seconds, uint8_t opacity);
RefPtr<IntervalAction> fadeIn(double seconds);
RefPtr<IntervalAction> fadeOut(double seconds);
RefPtr<IntervalAction> tintTo(double seconds, const Color3& color);
RefPtr<IntervalAction> tintBy(double seconds, int16_t red, int16_t green, int16_t blue);
RefPtr<IntervalAction> jumpTo(double seconds, const Vec2& position, float height, int jumps);
RefPtr<IntervalAction> jumpBy(double seconds, const Vec2& offset, float height, int jumps);
// A cubic curve: two points that bend it, then where it ends.
RefPtr<IntervalAction> bezierTo(double seconds, const Vec2& control1, const Vec2& control2, const Vec2& end);
RefPtr<IntervalAction> blink(double seconds, int times);
RefPtr<IntervalAction> delay(double seconds);

} // namespace engine
