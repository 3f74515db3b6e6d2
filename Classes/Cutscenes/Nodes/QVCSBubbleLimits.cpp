/*
 * Draws a half-transparent band along the inside edge of its own box. The size and the band's
 * width limit each other, so that three widths fit each way, and a change of size, colour or width
 * redraws the band.
 */
#include "Classes/Cutscenes/Nodes/QVCSBubbleLimits.h"

#include <algorithm>

void QVCSBubbleLimits::setContentSize(const engine::Size& size) {
    // With a band of 40, a size of 300 by 90 becomes 300 by 120.
    DrawNode::setContentSize({std::max(size.width, 3 * edgeDistance_), std::max(size.height, 3 * edgeDistance_)});
    redraw();
}

void QVCSBubbleLimits::setColor(const engine::Color3& color) {
    DrawNode::setColor(color);
    redraw();
}

void QVCSBubbleLimits::setEdgeDistance(float distance) {
    if (distance <= 1) return;
    edgeDistance_ = std::min({distance, getContentSize().width / 3, getContentSize().height / 3});
    redraw();
}

void QVCSBubbleLimits::redraw() {
    // The rectangle lies half a band inwards, since its line is as wide as the band: at 40, a line
    // centred 20 in covers 0 to 40.
    const engine::Vec2 inset(edgeDistance_ / 2, edgeDistance_ / 2);
    clear();
    setLineWidth(edgeDistance_);
    drawRect(inset, getContentSize().toVec() - inset, {1, 1, 1, 0.5f});
}
