#include "engine/scene/Screen.h"

namespace engine {

void Screen::setFrameSize(const Size& pixels) {
    frame_ = pixels;
    layOut();
}

void Screen::setDesignSize(const Size& size, ResolutionPolicy policy) {
    asked_ = size;
    policy_ = policy;
    layOut();
}

void Screen::layOut() {
    if (asked_.width <= 0 || asked_.height <= 0 || frame_.width <= 0 || frame_.height <= 0) return;
    design_ = asked_;
    float scale = frame_.height / asked_.height;
    if (policy_ == ResolutionPolicy::FixedHeight) design_.width = std::ceil(frame_.width / scale);
    else scale = std::min(scale, frame_.width / asked_.width);
    const Size shown = design_ * scale;
    viewport_ = {(frame_.width - shown.width) / 2, (frame_.height - shown.height) / 2, shown.width, shown.height};
}

Rect Screen::getVisibleRect() const {
    const float scale = viewport_.size.height / design_.height;
    const Rect shown = viewport_.intersection({{}, frame_});
    return {(shown.origin - viewport_.origin) / scale, shown.size / scale};
}

Vec2 Screen::toDesign(const Vec2& window) const {
    const float scale = viewport_.size.height / design_.height;
    return {(window.x - viewport_.minX()) / scale, (frame_.height - window.y - viewport_.minY()) / scale};
}

Vec2 Screen::toWindow(const Vec2& design) const {
    const float scale = viewport_.size.height / design_.height;
    return {design.x * scale + viewport_.minX(), frame_.height - design.y * scale - viewport_.minY()};
}

} // namespace engine
