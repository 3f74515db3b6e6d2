#include "engine/scene/Screen.h"

namespace engine {

void Screen::setFrameSize(const Size& pixels) {
    frame_ = pixels;
    layOut();
}

void Screen::setDesignSize(const Size& size, ResolutionPolicy policy) {
    design_ = size;
    policy_ = policy;
    const bool known = frame_.width > 0 && frame_.height > 0;
    if (policy == ResolutionPolicy::FixedHeight && known) design_.width = std::ceil(frame_.width / (frame_.height / size.height));
    layOut();
}

void Screen::layOut() {
    if (design_.width <= 0 || design_.height <= 0 || frame_.width <= 0 || frame_.height <= 0) return;
    // The width of the screen in whole points may reach over its edge by less than one.
    const float overhang = policy_ == ResolutionPolicy::FixedHeight ? 1 : 0;
    float scale = frame_.height / design_.height;
    if ((design_.width - overhang) * scale > frame_.width) scale = frame_.width / design_.width;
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

} // namespace engine
