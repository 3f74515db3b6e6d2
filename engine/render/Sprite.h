#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Node.h"
#include "engine/scene/Protocols.h"

#include <string_view>

namespace engine {

// Shows a picture or a part of one.
class Sprite : public Node, public BlendProtocol {
public:
    static RefPtr<Sprite> create() { return make<Sprite>(); }
    static RefPtr<Sprite> create(std::string_view path);
    static RefPtr<Sprite> create(std::string_view path, const Rect& rect);
    static RefPtr<Sprite> createWithTexture(RefPtr<Texture> texture);
    static RefPtr<Sprite> createWithTexture(RefPtr<Texture> texture, const Rect& rect, bool rotated = false);
    static RefPtr<Sprite> createWithFrame(RefPtr<SpriteFrame> frame);
    static RefPtr<Sprite> createWithFrameName(std::string_view name);

    bool init() override;
    virtual bool initWithTexture(RefPtr<Texture> texture, const Rect& rect, bool rotated = false);

    void setTexture(RefPtr<Texture> texture);
    void setTexture(std::string_view path);
    Texture* getTexture() const { return texture_.get(); }
    virtual void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize);
    void setTextureRect(const Rect& rect) { setTextureRect(rect, false, rect.size); }
    const Rect& getTextureRect() const { return rect_; }
    bool isTextureRectRotated() const { return rotated_; }

    virtual void setSpriteFrame(RefPtr<SpriteFrame> frame);
    virtual void setSpriteFrame(const std::string& name);
    SpriteFrame* getSpriteFrame() const { return frame_.get(); }

    void setFlippedX(bool flipped) { flippedX_ = flipped; }
    void setFlippedY(bool flipped) { flippedY_ = flipped; }
    bool isFlippedX() const { return flippedX_; }
    bool isFlippedY() const { return flippedY_; }

    void setBlendFunc(const BlendFunc& blend) override { blend_ = blend; }
    const BlendFunc& getBlendFunc() const override { return blend_; }

    void draw(Renderer& renderer, const Mat4& transform) override;

protected:
    // The corners' colour, ready for blending.
    Color4 drawnColor() const;

private:
    RefPtr<Texture> texture_;
    RefPtr<SpriteFrame> frame_;
    Rect rect_;
    Vec2 offset_;
    Size untrimmedSize_;
    BlendFunc blend_;
    bool rotated_ = false, flippedX_ = false, flippedY_ = false;
};

} // namespace engine
