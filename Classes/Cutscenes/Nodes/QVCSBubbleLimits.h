#pragma once

#include "engine/render/DrawNode.h"

// An aid for laying comics out: a band along the inside of a frame's edge, which bubbles should keep clear of. Views can't name it.
class QVCSBubbleLimits : public engine::DrawNode {
public:
    // At least three bands each way.
    void setContentSize(const engine::Size& size) override;
    void setColor(const engine::Color3& color) override;
    void setEdgeDistance(float distance);
    float getEdgeDistance() const { return edgeDistance_; }

private:
    void redraw();

    float edgeDistance_ = 40;
};
