#include "engine/actions/Easing.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

using std::numbers::pi;

constexpr double overshoot = 1.70158; // a tenth of the way

enum class Family { Exponential, Sine, Bounce, Back, Quadratic, Quartic, Quintic, Circle, Cubic, Power, Elastic };

double bounceOut(double t) {
    constexpr double strength = 7.5625, part = 2.75;
    if (t < 1 / part) return strength * t * t;
    if (t < 2 / part) return strength * (t - 1.5 / part) * (t - 1.5 / part) + 0.75;
    if (t < 2.5 / part) return strength * (t - 2.25 / part) * (t - 2.25 / part) + 0.9375;
    return strength * (t - 2.625 / part) * (t - 2.625 / part) + 0.984375;
}

// The half that starts slowly; the others follow from it.
double easeIn(Family family, double t, double parameter) {
    switch (family) {
    case Family::Exponential: return t <= 0 ? 0 : std::pow(2, 10 * (t - 1));
    case Family::Sine: return 1 - std::cos(t * pi / 2);
    case Family::Bounce: return 1 - bounceOut(1 - t);
    case Family::Back: return t * t * ((parameter + 1) * t - parameter);
    case Family::Quadratic: return t * t;
    case Family::Cubic: return t * t * t;
    case Family::Quartic: return t * t * t * t;
    case Family::Quintic: return t * t * t * t * t;
    case Family::Circle: return 1 - std::sqrt(std::max(0.0, 1 - t * t));
    case Family::Power: return std::pow(t, parameter);
    case Family::Elastic:
        if (t <= 0 || t >= 1 || parameter <= 0) return t;
        return -std::pow(2, 10 * (t - 1)) * std::sin((t - 1 - parameter / 4) * 2 * pi / parameter);
    }
    return t;
}

} // namespace

double Curve::operator()(double t) const {
    if (ease == Ease::Bezier) {
        const double u = 1 - t;
        return parameters[0] * u * u * u + 3 * parameters[1] * t * u * u + 3 * parameters[2] * t * t * u + parameters[3] * t * t * t;
    }
    // Slow start, slow end, both: three of each family, in this order.
    const auto family = static_cast<Family>(static_cast<int>(ease) / 3);
    const int half = static_cast<int>(ease) % 3;
    // In half the way, Back has to go further for the same overshoot.
    const double p = family == Family::Back ? overshoot * (half == 2 ? 1.525 : 1) : parameters[0];
    switch (half) {
    case 0: return easeIn(family, t, p);
    case 1: return family == Family::Power ? std::pow(t, 1 / p) : 1 - easeIn(family, 1 - t, p);
    default: return t < 0.5 ? easeIn(family, 2 * t, p) / 2 : 1 - easeIn(family, 2 - 2 * t, p) / 2;
    }
}

RefPtr<EaseAction> EaseAction::create(const Curve& curve, RefPtr<IntervalAction> inner) {
    auto action = RefPtr<EaseAction>::adopt(new EaseAction);
    action->curve_ = curve;
    action->setInner(std::move(inner));
    return action;
}

RefPtr<Action> EaseAction::reverse() const {
    // What started slowly must end slowly.
    Curve turned = curve_;
    const int ease = static_cast<int>(curve_.ease);
    if (curve_.ease == Ease::Bezier) turned.parameters = {1 - curve_.parameters[3], 1 - curve_.parameters[2], 1 - curve_.parameters[1], 1 - curve_.parameters[0]};
    else if (ease % 3 < 2) turned.ease = static_cast<Ease>(ease % 3 == 0 ? ease + 1 : ease - 1);
    return wrap(create(turned), true);
}

void EaseAction::update(double progress) {
    // The last step shows the end whatever the curve's own last value, unless that was chosen.
    const double eased = progress >= 1 && curve_.ease != Ease::Bezier ? 1 : curve_(progress);
    if (getInner() && progress >= 1 && eased > 1) getInner()->update(1); // what waits for the end must hear of it
    if (getInner() && getTarget()) getInner()->update(eased);
    if (getTarget()) IntervalAction::update(progress);
}

} // namespace engine
