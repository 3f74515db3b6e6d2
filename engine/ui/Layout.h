#pragma once

#include "engine/render/Scale9Sprite.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Widget.h"

namespace engine {

// Holds other nodes, before a colour or a picture, and can cut them off at its edges.
class Layout : public Widget {
public:
    static RefPtr<Layout> create() { return make<Layout>(); }
    bool init() override;

    enum class Background { None, Solid };
    void setBackground(Background background) { background_ = background; }
    void setBackgroundColor(const Color3& color) { backgroundColor_ = color; }
    const Color3& getBackgroundColor() const { return backgroundColor_; }
    void setBackgroundOpacity(uint8_t opacity) { backgroundOpacity_ = opacity; }
    uint8_t getBackgroundOpacity() const { return backgroundOpacity_; }

    bool setBackgroundPicture(const Picture& picture);
    bool hasBackgroundPicture() const { return sprite_ && sprite_->getTexture(); }
    // Its colour, opacity and insets are set there. Made when first asked for.
    Scale9Sprite& getBackgroundSprite();
    void setBackgroundScale9Enabled(bool enabled) { getBackgroundSprite().setScale9Enabled(enabled); }
    bool isBackgroundScale9Enabled() const { return sprite_ && sprite_->isScale9Enabled(); }

    void setClippingEnabled(bool enabled) { clipping_ = enabled; }
    bool isClippingEnabled() const { return clipping_; }
    // A stencil follows the layout when it is turned; scissors always cut upright, but cost less.
    // The numbers are known to view files.
    enum class ClippingType { Stencil, Scissor };
    void setClippingType(ClippingType type) { clippingType_ = type; }
    ClippingType getClippingType() const { return clippingType_; }

    bool showsChildrenAt(const Vec2& world) const override;
    void visit(Renderer& renderer, const Mat4& parentTransform) override;

protected:
    void fitContent() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    void drawColor(Renderer& renderer, const Mat4& transform) const;
    void fillWith(Renderer& renderer, const Mat4& transform, const Color4& color) const;

    RefPtr<Scale9Sprite> sprite_;
    Color3 backgroundColor_{0, 0, 0};
    uint8_t backgroundOpacity_ = 255;
    Background background_ = Background::None;
    ClippingType clippingType_ = ClippingType::Stencil;
    bool clipping_ = false;
};

} // namespace engine
