#include "engine/ui/Layout.h"

#include "engine/render/Renderer.h"
#include "engine/ui/Look.h"

namespace engine {

bool Layout::init() {
    if (!Widget::init()) return false;
    setAnchorPoint({0, 0});
    return true;
}

// --- Background

Scale9Sprite& Layout::getBackgroundSprite() {
    if (sprite_) return *sprite_;
    sprite_ = makeLook();
    addProtectedChild(sprite_, lookZ);
    fitContent();
    return *sprite_;
}

bool Layout::setBackgroundPicture(const Picture& picture) {
    const bool shown = picture.showOn(getBackgroundSprite());
    fitContent();
    return shown;
}

void Layout::fitContent() {
    if (sprite_) fill(*sprite_, getContentSize());
}

void Layout::fillWith(Renderer& renderer, const Mat4& transform, const Color4& color) const {
    const Size& size = getContentSize();
    const auto corners = renderer.quads(getGlobalZ(), {});
    for (size_t i = 0; i < 4; ++i)
        corners[i] = {transform.apply(Vec3{i % 2 ? size.width : 0, i / 2 ? size.height : 0, 0}), color, {}};
}

void Layout::drawColor(Renderer& renderer, const Mat4& transform) const {
    if (background_ == Background::None) return;
    const Color3& tint = getDisplayedColor();
    const Color3& own = backgroundColor_;
    const uint8_t opacity = Color4::scale(backgroundOpacity_, getDisplayedOpacity());
    const Color4 color(Color4::scale(own.r, tint.r), Color4::scale(own.g, tint.g), Color4::scale(own.b, tint.b), opacity);
    if (opacity > 0) fillWith(renderer, transform, color.premultiplied());
}

// --- Clipping

bool Layout::showsChildrenAt(const Vec2& world) const {
    if (!clipping_) return true;
    const auto place = toOwnSpace(world);
    return place && Rect({}, getContentSize()).contains(*place);
}

void Layout::visit(Renderer& renderer, const Mat4& parentTransform) {
    if (!isVisible()) return;
    const Mat4 transform = parentTransform.placing(getNodeToParentTransform());
    const auto show = [&] {
        drawColor(renderer, transform); // under the picture, which is a child
        Widget::visit(renderer, parentTransform);
    };
    if (!clipping_) return show();

    const bool upright = transform.m[1] == 0 && transform.m[4] == 0;
    if (upright || clippingType_ == ClippingType::Scissor) {
        renderer.beginClip(getGlobalZ(), transform.apply(Rect({}, getContentSize())));
        show();
        return renderer.endClip();
    }
    renderer.beginClipShape(getGlobalZ());
    fillWith(renderer, transform, {});
    renderer.beginClipped();
    show();
    renderer.endClipShape();
}

void Layout::copyFrom(const Widget& other) {
    const auto& layout = static_cast<const Layout&>(other);
    if (layout.sprite_) copyLook(getBackgroundSprite(), *layout.sprite_);
    background_ = layout.background_;
    backgroundColor_ = layout.backgroundColor_;
    backgroundOpacity_ = layout.backgroundOpacity_;
    clipping_ = layout.clipping_;
    clippingType_ = layout.clippingType_;
    Widget::copyFrom(other);
}

} // namespace engine
