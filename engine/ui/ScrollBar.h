#pragma once

#include "engine/scene/Node.h"

namespace engine {

// Shows beside a scroll view which part of its container is seen.
class ScrollBar : public Node {
public:
    static RefPtr<ScrollBar> create() { return make<ScrollBar>(); }

    // All along the view's edge: its whole length, and the seen part's beginning and length as shares of that.
    void show(const Size& view, bool vertical, float begin, float length);
    void draw(Renderer& renderer, const Mat4& transform) override;

private:
    Rect thumb_;
};

} // namespace engine
