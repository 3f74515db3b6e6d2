/*
 * Holds the actions that change one node over time, and the functions that make them. Most are a
 * ChangeTo or ChangeBy on a Property, a pair of functions that reads and writes up to three
 * floats; scaling by a factor, curves, blinking and waiting have classes of their own. Each notes
 * the node's state in startWithTarget and works out the new state from it in update. The base
 * update comes last, since it reports to the delegate, which may stop the action and so take its
 * target away.
 */
#include "engine/actions/Changes.h"

#include "engine/scene/Node.h"

#include <cmath>

namespace engine {

namespace {
// Also of what isn't a number, as after an endless duration.
uint8_t byte(float value) { return value > 0 ? static_cast<uint8_t>(std::min(value + 0.5f, 255.0f)) : 0; }
} // namespace

// A property with fewer than three numbers leaves the rest at 0 when read and ignores them when
// set, so the actions can always reckon with all three.
const Property Property::position{
    [](const Node& n) { return Numbers{n.getPosition().x, n.getPosition().y}; },
    [](Node& n, const Numbers& v) { n.setPosition(Vec2(v[0], v[1])); }};
const Property Property::anchor{
    [](const Node& n) { return Numbers{n.getAnchorPoint().x, n.getAnchorPoint().y}; },
    [](Node& n, const Numbers& v) { n.setAnchorPoint({v[0], v[1]}); }};
const Property Property::scale{
    [](const Node& n) { return Numbers{n.getScaleX(), n.getScaleY()}; },
    [](Node& n, const Numbers& v) { n.setScaleX(v[0]); n.setScaleY(v[1]); }};
const Property Property::rotation{
    [](const Node& n) { return Numbers{n.getRotationX(), n.getRotationY()}; },
    [](Node& n, const Numbers& v) { n.setRotationAngles(v[0], v[1]); }};
const Property Property::skew{
    [](const Node& n) { return Numbers{n.getSkewX(), n.getSkewY()}; },
    [](Node& n, const Numbers& v) { n.setSkewX(v[0]); n.setSkewY(v[1]); }};
const Property Property::contentSize{
    [](const Node& n) { return Numbers{n.getContentSize().width, n.getContentSize().height}; },
    [](Node& n, const Numbers& v) { n.setContentSize({v[0], v[1]}); }};
// Written as the nearest whole number within 0 to 255: 127.5 becomes 128, -3 becomes 0 and 300
// becomes 255.
const Property Property::opacity{
    [](const Node& n) { return Numbers{static_cast<float>(n.getOpacity())}; },
    [](Node& n, const Numbers& v) { n.setOpacity(byte(v[0])); }};
const Property Property::color{
    [](const Node& n) {
        const Color3& c = n.getColor();
        return Numbers{static_cast<float>(c.r), static_cast<float>(c.g), static_cast<float>(c.b)};
    },
    [](Node& n, const Numbers& v) { n.setColor({byte(v[0]), byte(v[1]), byte(v[2])}); }};
const Property Property::tilt{
    [](const Node& n) { return Numbers{n.getTilt()}; },
    [](Node& n, const Numbers& v) { n.setTilt(v[0]); }};

// --- To

RefPtr<ChangeTo> ChangeTo::create(const Property& property, double seconds, const Property::Numbers& end) {
    auto action = RefPtr<ChangeTo>::adopt(new ChangeTo);
    action->setDuration(seconds);
    // Only the address is kept, so the property must outlive the action. Rotation is also
    // recognised by its address; a copy of that property would not turn the short way.
    action->property_ = &property;
    action->end_ = end;
    return action;
}

// The start is read here and not in create, so an action in a sequence sets out from what the
// earlier ones have left.
void ChangeTo::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    start_ = property_->get(*target);
    for (size_t i = 0; i < start_.size(); ++i) {
        delta_[i] = end_[i] - start_[i];
        // Brings the turn into -180 to 180 degrees. From 350 to 10 the difference of -340 becomes
        // 20, so the node turns on through 360 to 370, and the last update then sets 10.
        if (property_ == &Property::rotation) delta_[i] = std::remainder(delta_[i], 360.0f);
    }
}

void ChangeTo::update(double progress) {
    const auto p = static_cast<float>(progress);
    // The end is set as given, free of rounding and of turns left out.
    if (progress == 1) property_->set(*getTarget(), end_);
    else property_->set(*getTarget(), {start_[0] + delta_[0] * p, start_[1] + delta_[1] * p, start_[2] + delta_[2] * p});
    IntervalAction::update(progress);
}

// --- By

RefPtr<ChangeBy> ChangeBy::create(const Property& property, double seconds, const Property::Numbers& delta) {
    auto action = RefPtr<ChangeBy>::adopt(new ChangeBy);
    action->setDuration(seconds);
    action->property_ = &property;
    // Unlike a ChangeTo, this needs no knowledge of the start, which is why it can be reversed by
    // negating the numbers.
    action->delta_ = delta;
    return action;
}

void ChangeBy::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    // Both begin as the current value, so the first update finds no change by others.
    start_ = previous_ = property_->get(*target);
}

void ChangeBy::update(double progress) {
    const auto p = static_cast<float>(progress);
    Node& node = *getTarget(); // whoever hears of the change may stop this action
    Property::Numbers next{};
    const Property::Numbers current = property_->get(node);
    for (size_t i = 0; i < next.size(); ++i) {
        // Say one action adds 10 and another 20, both from 0. Halfway the first sets 5; the second
        // finds 5 instead of 0, moves its start to 5 and sets 15. At the end the first finds 15
        // instead of 5, moves its start to 10 and sets 20; the second likewise arrives at 30.
        start_[i] += current[i] - previous_[i]; // what others have done since
        next[i] = start_[i] + delta_[i] * p;
    }
    property_->set(node, next);
    // Read back rather than copied from next, as the setter may round. An opacity of 102.5 is
    // stored as 103; remembering 102.5 would count the half as a change by others and let the
    // start drift.
    previous_ = property_->get(node);
    IntervalAction::update(progress);
}

namespace {

// Multiplies the scale found at the start. Unlike ChangeBy it doesn't look for changes by others
// in between, but overwrites them.
class ScaleBy : public IntervalAction {
public:
    ScaleBy(double seconds, float x, float y) : x_(x), y_(y) { setDuration(seconds); }
    RefPtr<Action> clone() const override { return scaleBy(getDuration(), x_, y_); }
    RefPtr<Action> reverse() const override {
        // A factor of 0 has no reciprocal, so there is no way back from it.
        return x_ != 0 && y_ != 0 ? RefPtr<Action>(scaleBy(getDuration(), 1 / x_, 1 / y_)) : nullptr;
    }
    void startWithTarget(Node* target) override {
        IntervalAction::startWithTarget(target);
        start_ = {target->getScaleX(), target->getScaleY()};
    }
    void update(double progress) override {
        const auto p = static_cast<float>(progress);
        // The factor itself runs evenly from 1 to its end: a scale of 2 times 3 is 4 halfway and 6
        // at the end.
        getTarget()->setScaleX(start_.x * (1 + (x_ - 1) * p));
        getTarget()->setScaleY(start_.y * (1 + (y_ - 1) * p));
        IntervalAction::update(progress);
    }

private:
    float x_, y_;
    Vec2 start_;
};

// Moves along a curve that is given as offsets from the start.
class Path : public IntervalAction {
public:
    void startWithTarget(Node* target) override {
        // The position must be known before settle, which subtracts it from points on the stage.
        // After that, absolute and relative paths run alike.
        IntervalAction::startWithTarget(target);
        start_ = previous_ = target->getPosition();
        if (absolute_) settle(start_);
    }
    void update(double progress) override {
        // Moves by others since the last update shift the whole curve, including its end, so such
        // moves add up with this one.
        start_ += getTarget()->getPosition() - previous_;
        previous_ = start_ + offsetAt(static_cast<float>(progress));
        getTarget()->setPosition(previous_);
        IntervalAction::update(progress);
    }

protected:
    Path(double seconds, bool absolute) : absolute_(absolute) { setDuration(seconds); }
    virtual Vec2 offsetAt(float progress) const = 0;
    // Turns points on the stage into offsets from the start.
    virtual void settle(const Vec2& start) = 0;
    bool absolute_;

private:
    Vec2 start_, previous_;
};

class Jump : public Path {
public:
    // The end is kept twice: as given, for copies, and as the offset in use, which settle replaces
    // for an absolute jump. A negative count of jumps becomes 0, a straight line.
    Jump(double seconds, const Vec2& end, float height, int jumps, bool absolute)
        : Path(seconds, absolute), given_(end), offset_(end), height_(height), jumps_(std::max(jumps, 0)) {}
    RefPtr<Action> clone() const override { return copy(given_); }
    // The way back from a point on the stage depends on where the node started, so only a relative
    // jump can be reversed.
    RefPtr<Action> reverse() const override { return absolute_ ? nullptr : copy(-given_); }

private:
    RefPtr<Action> copy(const Vec2& end) const {
        // Made from the given end and not from the offset, which after a start belongs to that
        // run's position.
        return RefPtr<Action>::adopt(new Jump(getDuration(), end, height_, jumps_, absolute_));
    }
    void settle(const Vec2& start) override { offset_ = given_ - start; }
    Vec2 offsetAt(float progress) const override {
        // The fraction of the current jump. With 2 jumps, a progress of 0.25 gives 0.5, where 4 *
        // 0.5 * 0.5 is 1 and the node is at full height. From 1 on the height is 0, even when an
        // ease shoots over.
        const float hop = progress >= 1 ? 0 : std::fmod(progress * static_cast<float>(jumps_), 1.0f);
        return offset_ * progress + Vec2(0, height_ * 4 * hop * (1 - hop));
    }

    Vec2 given_, offset_;
    float height_;
    int jumps_;
};

class Bezier : public Path {
public:
    Bezier(double seconds, const std::array<Vec2, 3>& points, bool absolute) : Path(seconds, absolute), given_(points), points_(points) {}
    RefPtr<Action> clone() const override { return RefPtr<Action>::adopt(new Bezier(getDuration(), given_, absolute_)); }
    RefPtr<Action> reverse() const override {
        if (absolute_) return nullptr;
        const Vec2 end = given_[2];
        // The same curve seen from its end: the control points change places and all are measured
        // from there. On one axis, 1, 4, 10 become -6, -9, -10.
        return RefPtr<Action>::adopt(new Bezier(getDuration(), {given_[1] - end, given_[0] - end, -end}, false));
    }

private:
    void settle(const Vec2& start) override {
        // Reckoned from the given points each time, so that a restart from elsewhere doesn't
        // subtract a second start.
        for (size_t i = 0; i < points_.size(); ++i) points_[i] = given_[i] - start;
    }
    Vec2 offsetAt(float t) const override {
        const float u = 1 - t;
        // The cubic Bernstein form. The first point is the start itself, an offset of 0, so its
        // term drops out; at 1 only the last point remains.
        return points_[0] * (3 * u * u * t) + points_[1] * (3 * u * t * t) + points_[2] * (t * t * t);
    }

    std::array<Vec2, 3> given_, points_;
};

class Blink : public IntervalAction {
public:
    Blink(double seconds, int times) : times_(times) { setDuration(seconds); }
    RefPtr<Action> clone() const override { return blink(getDuration(), times_); }
    // Blinking has no direction, so the reverse is a plain copy.
    RefPtr<Action> reverse() const override { return clone(); }
    void startWithTarget(Node* target) override {
        IntervalAction::startWithTarget(target);
        wasVisible_ = target->isVisible();
    }
    // Interrupted in the dark, the node must not stay there. Once it is over, others may have hidden it.
    void stop() override {
        // Must come before the base stop, which clears the target. A second stop finds no target
        // and changes nothing.
        if (getTarget() && !isDone()) getTarget()->setVisible(wasVisible_);
        IntervalAction::stop();
    }
    void update(double progress) override {
        // Each blink is dark in its first half and visible in its second. With 2 blinks, a
        // progress of 0.1 gives 0.2, hidden; 0.3 gives 0.6, shown. The end restores what was found
        // at the start, so a hidden node ends hidden.
        const bool second = std::fmod(progress * times_, 1.0) >= 0.5;
        getTarget()->setVisible(progress >= 1 || times_ <= 0 ? wasVisible_ : second);
        IntervalAction::update(progress);
    }

private:
    int times_;
    bool wasVisible_ = true;
};

// Needs no update of its own: the inherited one leaves the node alone and only marks the end and
// reports.
class Delay : public IntervalAction {
public:
    explicit Delay(double seconds) { setDuration(seconds); }
    RefPtr<Action> clone() const override { return delay(getDuration()); }
    RefPtr<Action> reverse() const override { return clone(); }
};

template <class T, class... Arguments> RefPtr<IntervalAction> adopt(Arguments&&... arguments) {
    return RefPtr<IntervalAction>::adopt(new T(std::forward<Arguments>(arguments)...));
}

} // namespace

RefPtr<IntervalAction> moveTo(double seconds, const Vec2& p) { return ChangeTo::create(Property::position, seconds, {p.x, p.y}); }
RefPtr<IntervalAction> moveBy(double seconds, const Vec2& p) { return ChangeBy::create(Property::position, seconds, {p.x, p.y}); }
RefPtr<IntervalAction> scaleTo(double seconds, float scale) { return scaleTo(seconds, scale, scale); }
RefPtr<IntervalAction> scaleTo(double seconds, float x, float y) { return ChangeTo::create(Property::scale, seconds, {x, y}); }
RefPtr<IntervalAction> scaleBy(double seconds, float x, float y) { return adopt<ScaleBy>(seconds, x, y); }
RefPtr<IntervalAction> rotateTo(double seconds, float angle) { return rotateTo(seconds, angle, angle); }
RefPtr<IntervalAction> rotateTo(double seconds, float x, float y) { return ChangeTo::create(Property::rotation, seconds, {x, y}); }
RefPtr<IntervalAction> rotateBy(double seconds, float angle) { return rotateBy(seconds, angle, angle); }
RefPtr<IntervalAction> rotateBy(double seconds, float x, float y) { return ChangeBy::create(Property::rotation, seconds, {x, y}); }
RefPtr<IntervalAction> tiltTo(double seconds, float angle) { return ChangeTo::create(Property::tilt, seconds, {angle}); }
RefPtr<IntervalAction> skewTo(double seconds, float x, float y) { return ChangeTo::create(Property::skew, seconds, {x, y}); }
RefPtr<IntervalAction> anchorTo(double seconds, const Vec2& a) { return ChangeTo::create(Property::anchor, seconds, {a.x, a.y}); }
RefPtr<IntervalAction> anchorBy(double seconds, const Vec2& a) { return ChangeBy::create(Property::anchor, seconds, {a.x, a.y}); }
RefPtr<IntervalAction> resizeTo(double seconds, const Size& s) { return ChangeTo::create(Property::contentSize, seconds, {s.width, s.height}); }
RefPtr<IntervalAction> resizeBy(double seconds, const Size& s) { return ChangeBy::create(Property::contentSize, seconds, {s.width, s.height}); }
RefPtr<IntervalAction> fadeTo(double seconds, uint8_t opacity) { return ChangeTo::create(Property::opacity, seconds, {static_cast<float>(opacity)}); }
// Sets out from the opacity it finds, without setting it to 0 first; a node already at 255 shows
// no change.
RefPtr<IntervalAction> fadeIn(double seconds) { return fadeTo(seconds, 255); }
RefPtr<IntervalAction> fadeOut(double seconds) { return fadeTo(seconds, 0); }
RefPtr<IntervalAction> tintTo(double seconds, const Color3& c) {
    return ChangeTo::create(Property::color, seconds, {static_cast<float>(c.r), static_cast<float>(c.g), static_cast<float>(c.b)});
}
// Signed, so that channels can also go down. Each is held within 0 to 255: 200 plus 100 ends at
// 255, and a reverse run from there leads to 155, not 200.
RefPtr<IntervalAction> tintBy(double seconds, int16_t r, int16_t g, int16_t b) {
    return ChangeBy::create(Property::color, seconds, {static_cast<float>(r), static_cast<float>(g), static_cast<float>(b)});
}
RefPtr<IntervalAction> jumpTo(double seconds, const Vec2& p, float height, int jumps) { return adopt<Jump>(seconds, p, height, jumps, true); }
RefPtr<IntervalAction> jumpBy(double seconds, const Vec2& p, float height, int jumps) { return adopt<Jump>(seconds, p, height, jumps, false); }
// The control points are places on the stage, like the end, and not offsets from the start.
RefPtr<IntervalAction> bezierTo(double seconds, const Vec2& c1, const Vec2& c2, const Vec2& end) {
    return adopt<Bezier>(seconds, std::array<Vec2, 3>{c1, c2, end}, true);
}
RefPtr<IntervalAction> blink(double seconds, int times) { return adopt<Blink>(seconds, times); }
RefPtr<IntervalAction> delay(double seconds) { return adopt<Delay>(seconds); }

} // namespace engine
