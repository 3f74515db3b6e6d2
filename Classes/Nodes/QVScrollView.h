#pragma once

#include "engine/ui/ScrollView.h"

// The game's lists: flicks in quick succession carry further and further, and shadows at both ends tell that there is more.
class QVScrollView : public engine::ScrollView {
public:
    static engine::RefPtr<QVScrollView> create() { return engine::make<QVScrollView>(); }

    // Both or none. They are fully there a view's height, divided by the coefficient, away from their end.
    void setUpperShadow(engine::Node* shadow) { upperShadow_ = shadow; }
    void setBottomShadow(engine::Node* shadow) { bottomShadow_ = shadow; }
    void setShadingDistanceCoef(float coefficient) { shadingCoefficient_ = coefficient; }
    void updateShadowsOpacity();

    void onNodeSetup() override;
    void update(float seconds) override;

protected:
    void handleMoveLogic(engine::Touch& touch) override;
    void startAttenuatingAutoScroll(const engine::Vec2& delta, const engine::Vec2& initialVelocity) override;
    float calculateAutoScrollTimeByInitialSpeed(float speed) const override;

private:
    engine::WeakPtr<engine::Node> upperShadow_, bottomShadow_;
    float shadingCoefficient_ = 1;

    float accelerationRate_ = 0, maxAcceleration_ = 0, decelerationTime_ = 0;
    float boost_ = 0; // how much further than usual the next flick carries
    float startBoost_ = 0, boostTimeLeft_ = 0;
    bool flung_ = false;
};
