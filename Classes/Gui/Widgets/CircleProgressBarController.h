#pragma once

#include "corvel/nodes/BDrawNode.h"

#include <deque>
#include <functional>

// Draws a progress from 0 to 1 as a slice of a disc that grows clockwise, with a spark that rides on its end while it fills.
// It belongs to no node and keeps none.
class CircleProgressBarController {
public:
    // In degrees, anticlockwise from the right.
    CircleProgressBarController(BDrawNode* drawNode, float startAngle);
    CircleProgressBarController(const CircleProgressBarController&) = default;
    CircleProgressBarController& operator=(const CircleProgressBarController&) = default;
    virtual ~CircleProgressBarController();

    // Takes the draw node's size anew, and clears it.
    void init();

    // Ignored while it fills.
    void setProgress(float progress, bool animated);
    // Where it is going.
    float getProgress() const { return target_; }
    void resetProgress();
    // One runs at the end of each fill, in their order. Ignored while it fills.
    void setFinishCallback(std::function<void()> callback);

    void setFillingSpeed(float progressPerSecond) { fillingSpeed_ = progressPerSecond; }
    void setAnimNode(engine::Node* node) { particle_ = node; }
    void setParticleAnimOffsetAngle(float degrees) { particleOffsetAngle_ = degrees; }
    void calculateParticleOffset();

private:
    void fill(float seconds);
    void drawProgress();
    BValue updateDrawInfo() const;
    void showParticle(bool shown);
    void updateAnimNodePosition();
    engine::Vec2 pointAt(float degrees, float distance) const;

    engine::WeakPtr<BDrawNode> drawNode_;
    engine::WeakPtr<engine::Node> particle_;
    float startAngle_, current_ = 0, target_ = 0, fillingSpeed_ = 1;
    engine::Vec2 center_;
    float radius_ = 0, particleOffsetAngle_ = 0, particleOffset_ = 0;
    bool filling_ = false;
    std::deque<std::function<void()>> finishCallbacks_;
};
