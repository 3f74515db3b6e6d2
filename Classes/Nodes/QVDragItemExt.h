#pragma once

#include "engine/scene/Node.h"

// A child that says how far from the finger its parent is held while it is dragged, so that the finger doesn't hide it.
class QVDragItemExt : public engine::Node {
public:
    static engine::RefPtr<QVDragItemExt> create() { return engine::make<QVDragItemExt>(); }

    void setOffsetX(float offset) { offsets_.x = offset; }
    void setOffsetY(float offset) { offsets_.y = offset; }
    float getOffsetX() const { return offsets_.x; }
    float getOffsetY() const { return offsets_.y; }
    const engine::Vec2& getOffsets() const { return offsets_; }

private:
    engine::Vec2 offsets_;
};
