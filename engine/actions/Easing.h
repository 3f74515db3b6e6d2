#pragma once

#include "engine/actions/Composites.h"

#include <array>

namespace engine {

// The shapes that progress can take on its way from 0 to 1. The order is stored in files.
enum class Ease {
    ExponentialIn, ExponentialOut, ExponentialInOut,
    SineIn, SineOut, SineInOut,
    BounceIn, BounceOut, BounceInOut,
    BackIn, BackOut, BackInOut,
    QuadraticIn, QuadraticOut, QuadraticInOut,
    QuarticIn, QuarticOut, QuarticInOut,
    QuinticIn, QuinticOut, QuinticInOut,
    CircleIn, CircleOut, CircleInOut,
    CubicIn, CubicOut, CubicInOut,
    // With parameters:
    PowerIn, PowerOut, PowerInOut,       // the exponent
    ElasticIn, ElasticOut, ElasticInOut, // the period of the swing
    Bezier,                              // four control values
};

// A shape with its parameters; also a plain function.
struct Curve {
    Ease ease = Ease::SineInOut;
    std::array<double, 4> parameters{};

    Curve(Ease e) : Curve(e, e >= Ease::ElasticIn && e <= Ease::ElasticInOut ? 0.3 : 2) {}
    Curve(Ease e, double parameter) : ease(e), parameters{parameter} {}
    Curve(double p0, double p1, double p2, double p3) : ease(Ease::Bezier), parameters{p0, p1, p2, p3} {}

    double operator()(double progress) const;
};

// Runs its inner action along a curve.
class EaseAction : public WrapperAction {
public:
    static RefPtr<EaseAction> create(const Curve& curve, RefPtr<IntervalAction> inner = nullptr);
    RefPtr<Action> clone() const override { return wrap(create(curve_), false); }
    RefPtr<Action> reverse() const override;
    void update(double progress) override;

private:
    Curve curve_ = Ease::SineInOut;
};

inline RefPtr<EaseAction> eased(const Curve& curve, RefPtr<IntervalAction> inner) { return EaseAction::create(curve, std::move(inner)); }

} // namespace engine
