#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Node.h"
#include "engine/scene/Protocols.h"

#include <memory>
#include <string_view>
#include <vector>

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

    // The part shown stays the same for a texture object, and becomes the whole picture for a file.
    void setTexture(RefPtr<Texture> texture);
    void setTexture(std::string_view path);
    Texture* getTexture() const { return texture_.get(); }

    // Which part of the texture is shown, in its pixels from the top left; it may reach beyond the edges, whose
    // pixels then go on. The untrimmed size is that of the picture with the borders that were cut off it,
    // and becomes the content size.
    virtual void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize);
    void setTextureRect(const Rect& rect) { setTextureRect(rect, false, rect.size); }
    // Shows another part, as large as it is, and leaves the content size alone.
    void setVertexRect(const Rect& rect);
    const Rect& getTextureRect() const { return rect_; }
    void setUntrimmedSize(const Size& size);
    const Size& getUntrimmedSize() const { return untrimmedSize_; }
    // Where the shown part lies in the untrimmed picture, from its bottom left.
    Rect getTrimmedRect() const { return {trimmedOrigin(), rect_.size}; }

    virtual void setSpriteFrame(RefPtr<SpriteFrame> frame);
    virtual void setSpriteFrame(const std::string& name);
    // What is shown, whatever it was set by; null where there is no texture.
    RefPtr<SpriteFrame> getSpriteFrame() const { return SpriteFrame::create(texture_, rect_, rotated_, offset_, untrimmedSize_); }
    // Shows what another sprite does, and as it does; place, size and colour stay.
    void copyPicture(const Sprite& other);

    // Whether the picture follows the content size; else it keeps its own, in the middle.
    void setStretched(bool stretched);
    bool isStretched() const { return stretched_; }
    void setFlippedX(bool flipped);
    void setFlippedY(bool flipped);
    bool isFlippedX() const { return flippedX_; }
    bool isFlippedY() const { return flippedY_; }

    // What stretches while the borders around it keep their width, in points of the untrimmed picture from its
    // top left, or in fractions of it. At first, the whole picture.
    void setCenterRect(const Rect& rect);
    Rect getCenterRect() const;

    // Draws only what lies inside an outline, in points of the untrimmed picture from its bottom left; fewer than
    // three points give the plain quad back. The numbers are known to view files' tools.
    enum class RenderMode { Quad = 0, Polygon = 1 };
    void setOutline(std::vector<Vec2> outline);
    RenderMode getRenderMode() const { return outline_ ? RenderMode::Polygon : RenderMode::Quad; }

    void setBlendFunc(const BlendFunc& blend) override { blend_ = blend; }
    const BlendFunc& getBlendFunc() const override { return blend_; }

    void draw(Renderer& renderer, const Mat4& transform) override;

protected:
    // The corners' colour, ready for blending.
    Color4 drawnColor() const;
    // Draws without colour, unless the node has a shader of its own.
    void setGrey(bool grey) { grey_ = grey; }
    bool isGrey() const { return grey_; }

    // The borders around the centre, in fractions of the untrimmed picture: exact enough to give back the points
    // that they were made from.
    struct Insets {
        double left = 0, right = 0, top = 0, bottom = 0;
        bool operator==(const Insets&) const = default;
    };
    void setInsets(const Insets& insets);
    const Insets& getInsets() const { return insets_; }
    void setSlicing(bool slicing);
    bool isSlicing() const { return slicing_; }

private:
    // How the shown part is spread over a stretch of the node, and where it lies in the texture.
    struct Placed {
        Vec2 origin, size;                   // negative sizes mirror
        Vec2 texOrigin, texRight, texUp;     // its bottom left corner and its two edges there

        Vec2 at(Vec2 part) const { return {origin.x + size.x * part.x, origin.y + size.y * part.y}; }
        Vec2 texAt(Vec2 part) const { return texOrigin + texRight * part.x + texUp * part.y; }
    };
    struct Outline {
        std::vector<Vec2> points;
        std::vector<uint16_t> triangles;
    };

    Vec2 trimmedOrigin() const;
    void place();
    void drawSlices(Renderer& renderer, const Mat4& transform, const Material& material);
    void drawOutline(Renderer& renderer, const Mat4& transform, const Material& material);

    Placed placed_;
    Size placedFor_{-1, -1}; // the content size that this holds for
    RefPtr<Texture> texture_;
    BlendFunc blend_;
    bool rotated_ = false, flippedX_ = false, flippedY_ = false, stretched_ = true, grey_ = false;
    bool slicing_ = true, sliced_ = false; // sliced: there are borders to keep
    Rect rect_;
    Vec2 offset_;
    Size untrimmedSize_;
    Insets insets_;
    std::unique_ptr<Outline> outline_;
};

} // namespace engine
