#pragma once

#include "engine/scene/Node.h"

#include <optional>

// Makes a piece of a wide room stay at one edge of the screen once the scrolling has brought it there, so that its cut
// side never shows. The room's parallaxer moves it.
class QVParallaxUnit {
public:
    enum eLimitSide : int { NO_LIMIT, LEFT, RIGHT };

    explicit QVParallaxUnit(engine::Node& node) : node_(node) {}
    virtual ~QVParallaxUnit() = default;

    static eLimitSide getLimitSideFromString(std::string_view name);
    static std::string getStringFromLimitSide(eLimitSide side);
    static std::vector<std::string> getStringListFromLimitSideEnum() { return {"LEFT", "RIGHT", "NO_LIMIT"}; }

    void setLimitSide(eLimitSide side) { side_ = side; }
    eLimitSide getLimitSide() const { return side_; }
    // It eases up to the edge, and arrives as the room reaches its end.
    void setIsSmoothSlideEnable(bool enabled) { smooth_ = enabled; }
    bool isSmoothSlideEnable() const { return smooth_; }
    // How long before the edge that begins, in the node's widths, from 0 to 1.
    void setSmoothStartRelativeZone(float zone);
    float getSmoothStartRelativeZone() const { return smoothZone_; }
    // How far beyond the edge it is held, in its widths.
    void setMagneticPosJuggleShift(float shift) { juggleShift_ = shift; }
    float getMagneticPosJuggleShift() const { return juggleShift_; }

    // Once: how much further than the room it moves, and how far the room can move to either side.
    void initUnit(float factor, float limitDistance);
    // Where a plain layer would go; one with a limit works its place out itself.
    void setParallaxNodePosX(float x);

    float calcPosXByParentOffset() const;
    float calcMagenticPosXByScenePos() const;
    float calcSmoothOffsetByParentPos() const;
    float calcPosXWithMagnitEffect() const;
    float calcPosXWithSmoothEffect() const;

private:
    // The way that the room moves to bring the limiting edge in: 1 or -1, and 0 without one.
    float direction() const { return side_ == LEFT ? 1.0f : side_ == RIGHT ? -1.0f : 0.0f; }
    bool hasPassed(float parentX) const;
    // In the parent's space; none without a parent or a scene.
    std::optional<float> screenEdge() const;
    float distanceToOwnEdge() const;

    engine::Node& node_;
    eLimitSide side_ = NO_LIMIT;
    bool smooth_ = false, initialised_ = false;
    float smoothZone_ = 0.3f, juggleShift_ = 0;
    float factor_ = 0, nodeStartX_ = 0, smoothAmplitude_ = 0;
    float parentStartX_ = 0, parentLimitX_ = 0, magnetStartX_ = 0, smoothStartX_ = 0; // all places of the parent
};
