#include "engine/ui/ScrollBar.h"

#include "engine/render/Renderer.h"

namespace engine {

namespace {
constexpr float thickness = 8, margin = 4;
constexpr Color4 thumbColor(150, 150, 160, 170);
} // namespace

void ScrollBar::show(const Size& view, bool vertical, float begin, float length) {
    const float edge = (vertical ? view.height : view.width) - 2 * margin;
    const float from = margin + edge * std::clamp(begin, 0.0f, 1.0f), to = margin + edge * std::clamp(begin + length, 0.0f, 1.0f);
    thumb_ = vertical ? Rect(view.width - margin - thickness, from, thickness, to - from) : Rect(from, margin, to - from, thickness);
}

void ScrollBar::draw(Renderer& renderer, const Mat4& transform) {
    if (getDisplayedOpacity() == 0 || thumb_.size.width <= 0 || thumb_.size.height <= 0) return;
    const Color4 color = Color4(thumbColor.rgb(), Color4::scale(thumbColor.a, getDisplayedOpacity())).premultiplied();
    const auto corners = renderer.quads(getGlobalZ(), {});
    for (size_t i = 0; i < 4; ++i)
        corners[i] = {transform.apply(Vec3{i % 2 ? thumb_.maxX() : thumb_.minX(), i / 2 ? thumb_.maxY() : thumb_.minY(), 0}), color, {}};
}

} // namespace engine
