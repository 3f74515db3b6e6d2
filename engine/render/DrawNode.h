#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "engine/scene/Protocols.h"

#include <span>
#include <vector>

namespace engine {

// Shows lines and plain shapes, kept until cleared. The node's colour and opacity multiply theirs.
class DrawNode : public Node, public BlendProtocol {
public:
    static RefPtr<DrawNode> create(float lineWidth = 1);

    // For what is drawn from now on.
    void setLineWidth(float width) { lineWidth_ = width; }
    void clear();

    void drawDot(const Vec2& center, float radius, const Color4F& color);
    void drawLine(const Vec2& from, const Vec2& to, const Color4F& color);
    // Between any two opposite corners.
    void drawRect(const Vec2& corner, const Vec2& opposite, const Color4F& color);
    void drawSolidRect(const Vec2& corner, const Vec2& opposite, const Color4F& color);
    // Begins at an angle in degrees, anticlockwise from the right.
    void drawCircle(const Vec2& center, float radius, float angle, int segments, bool lineToCenter, float scaleX, float scaleY, const Color4F& color);
    void drawCircle(const Vec2& center, float radius, int segments, const Color4F& color) { drawCircle(center, radius, 0, segments, false, 1, 1, color); }
    void drawSolidCircle(const Vec2& center, float radius, float angle, int segments, float scaleX, float scaleY, const Color4F& color);
    void drawSolidCircle(const Vec2& center, float radius, int segments, const Color4F& color) { drawSolidCircle(center, radius, 0, segments, 1, 1, color); }
    void drawPolygon(std::span<const Vec2> points, bool closed, const Color4F& color);
    // Concave ones too.
    void drawSolidPolygon(std::span<const Vec2> points, const Color4F& color);

    void setBlendFunc(const BlendFunc& blend) override { blend_ = blend; }
    const BlendFunc& getBlendFunc() const override { return blend_; }

    void draw(Renderer& renderer, const Mat4& transform) override;

private:
    struct Corner {
        Vec2 position;
        Color4 color;
    };
    // As much as one draw call can hold.
    struct Batch {
        std::vector<Corner> corners;
        std::vector<uint16_t> indices;
    };
    // Adds corners to the current batch and answers the index of the first.
    uint16_t addCorners(std::span<const Vec2> points, const Color4F& color);
    void addTriangles(uint16_t first, std::span<const uint16_t> indices);

    std::vector<Batch> batches_;
    float lineWidth_ = 1;
    BlendFunc blend_;
};

} // namespace engine
