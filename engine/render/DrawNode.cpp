/*
 * Collects shapes as coloured triangles and draws them again each frame until they are cleared.
 * Outlines end up in drawPolygon() and filled shapes in drawSolidPolygon(); both store their
 * corners with addCorners() and then their indices with addTriangles(). Corners stay in the node's
 * space, and draw() applies transform, colour and opacity, so moving or fading the node needs no
 * new shapes. The line width is built into the corners when a shape is added, and a later change
 * doesn't touch it.
 */
#include "engine/render/DrawNode.h"

#include "engine/render/Polygon.h"

#include <algorithm>
#include <array>

namespace engine {

namespace {

// As many corners as a 16-bit index can tell apart, 0 to 65535.
constexpr size_t mostCorners = 65536;
constexpr int dotSegments = 24;

// The angle, in degrees, says where the first point lies. Scaling comes after it, along the axes,
// so it doesn't turn an ellipse. Fewer than 3 segments become 3.
std::vector<Vec2> circle(const Vec2& center, float radius, float angle, int segments, float scaleX, float scaleY) {
    std::vector<Vec2> points(static_cast<size_t>(std::clamp(segments, 3, 4096)));
    for (size_t i = 0; i < points.size(); ++i) {
        const float at = radians(angle) + 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(points.size());
        points[i] = center + Vec2(std::cos(at) * radius * scaleX, std::sin(at) * radius * scaleY);
    }
    return points;
}

// The way from a corner of a line to its left edge, half a width away from both lines that meet there.
Vec2 toLeftEdge(const Vec2& before, const Vec2& after, float halfWidth) {
    // Sharp corners would reach far out.
    constexpr float longest = 4;
    // Both directions must have length 1. Left is the first one turned a quarter anticlockwise,
    // and middle halves the angle between the left sides of both lines.
    const Vec2 left(-before.y, before.x), middle = (left + Vec2(-after.y, after.x)).normalized();
    const float cosine = middle.dot(left);
    if (cosine < 1e-3f) return left * halfWidth; // the line turns back on itself
    // Dividing by the cosine keeps the line's width around the bend. From (1, 0) to (0, 1) the
    // cosine is about 0.707, so the corner lies 1.414 half widths out, at (-1, 1) times the half
    // width.
    return middle * (halfWidth * std::min(1 / cosine, longest));
}

} // namespace

RefPtr<DrawNode> DrawNode::create(float lineWidth) {
    auto node = make<DrawNode>();
    node->setLineWidth(lineWidth);
    return node;
}

void DrawNode::clear() {
    // Most are drawn again at once.
    batches_.resize(std::min<size_t>(batches_.size(), 1));
    for (Batch& batch : batches_) {
        batch.corners.clear();
        batch.indices.clear();
    }
}

// --- Shapes

uint16_t DrawNode::addCorners(std::span<const Vec2> points, const Color4F& color) {
    // A shape's corners stay together in one batch, because its indices can't reach into another.
    if (batches_.empty() || batches_.back().corners.size() + points.size() > mostCorners) batches_.emplace_back();
    auto& corners = batches_.back().corners;
    const size_t first = corners.size();
    for (const Vec2& point : points) corners.push_back({point, Color4(color)});
    return static_cast<uint16_t>(first);
}

// Indices count from the shape's first corner. They go to the last batch, so this has to follow
// the addCorners() call that gave "first".
void DrawNode::addTriangles(uint16_t first, std::span<const uint16_t> indices) {
    for (const uint16_t index : indices) batches_.back().indices.push_back(static_cast<uint16_t>(first + index));
}

void DrawNode::drawDot(const Vec2& center, float radius, const Color4F& color) { drawSolidCircle(center, radius, dotSegments, color); }

void DrawNode::drawLine(const Vec2& from, const Vec2& to, const Color4F& color) { drawPolygon(std::array{from, to}, false, color); }

void DrawNode::drawRect(const Vec2& corner, const Vec2& opposite, const Color4F& color) {
    drawPolygon(std::array{corner, Vec2(opposite.x, corner.y), opposite, Vec2(corner.x, opposite.y)}, true, color);
}

void DrawNode::drawSolidRect(const Vec2& corner, const Vec2& opposite, const Color4F& color) {
    drawSolidPolygon(std::array{corner, Vec2(opposite.x, corner.y), opposite, Vec2(corner.x, opposite.y)}, color);
}

void DrawNode::drawCircle(const Vec2& center, float radius, float angle, int segments, bool lineToCenter, float scaleX, float scaleY, const Color4F& color) {
    const auto points = circle(center, radius, angle, segments, scaleX, scaleY);
    drawPolygon(points, true, color);
    if (lineToCenter) drawLine(center, points[0], color);
}

void DrawNode::drawSolidCircle(const Vec2& center, float radius, float angle, int segments, float scaleX, float scaleY, const Color4F& color) {
    drawSolidPolygon(circle(center, radius, angle, segments, scaleX, scaleY), color);
}

void DrawNode::drawPolygon(std::span<const Vec2> points, bool closed, const Color4F& color) {
    // Corners on top of each other have no direction.
    std::vector<Vec2> line;
    for (const Vec2& point : points)
        if (line.empty() || line.back() != point) line.push_back(point);
    // A closed line that repeats its first point at the end would otherwise have a side of no
    // length.
    if (closed && line.size() > 1 && line.front() == line.back()) line.pop_back();
    const size_t count = line.size();
    if (count < 2 || count * 2 > mostCorners) return;
    // Two points closed would be the same line there and back, so they are drawn once as an open
    // one.
    closed = closed && count > 2;

    std::vector<Vec2> edges;
    for (size_t i = 0; i < count; ++i) {
        const bool first = i == 0 && !closed, last = i + 1 == count && !closed;
        Vec2 before = (line[i] - line[(i + count - 1) % count]).normalized(), after = (line[(i + 1) % count] - line[i]).normalized();
        // An open line has no neighbour beyond its ends. The direction of its only side is used
        // twice there, which cuts the end off square and replaces what the wrapped index gave.
        if (first) before = after;
        if (last) after = before;
        const Vec2 left = toLeftEdge(before, after, lineWidth_ / 2);
        // Left edges get even places and right edges odd ones; the indices below count on it.
        edges.push_back(line[i] + left);
        edges.push_back(line[i] - left);
    }
    const uint16_t start = addCorners(edges, color);
    const size_t pieces = closed ? count : count - 1;
    for (size_t i = 0; i < pieces; ++i) {
        // The remainder joins the last piece of a closed line to the start: with 4 corners, piece
        // 3 links 6 and 7 to 0 and 1.
        const auto a = static_cast<uint16_t>(i * 2), b = static_cast<uint16_t>((i + 1) % count * 2);
        const auto a2 = static_cast<uint16_t>(a + 1), b2 = static_cast<uint16_t>(b + 1);
        addTriangles(start, std::array{a, a2, b, b2, b, a2});
    }
}

void DrawNode::drawSolidPolygon(std::span<const Vec2> points, const Color4F& color) {
    // Where no triangles come back, no corners are stored either.
    const auto triangles = triangulate(points);
    if (!triangles.empty()) addTriangles(addCorners(points, color), triangles);
}

// --- Drawing

void DrawNode::draw(Renderer& renderer, const Mat4& transform) {
    const Color4 shown(getDisplayedColor(), getDisplayedOpacity());
    const Material material{nullptr, getProgramState(), blend_};
    for (const Batch& batch : batches_) {
        const auto mesh = renderer.triangles(getGlobalZ(), material, batch.corners.size(), batch.indices.size());
        // Runs over what the renderer handed out, not over the batch, and so does the copying of
        // the indices.
        for (size_t i = 0; i < mesh.vertices.size(); ++i) {
            const Corner& corner = batch.corners[i];
            const Color4 c(Color4::scale(corner.color.r, shown.r), Color4::scale(corner.color.g, shown.g), Color4::scale(corner.color.b, shown.b),
                           Color4::scale(corner.color.a, shown.a));
            // Alpha is multiplied in last, once the node's opacity is part of it.
            mesh.vertices[i] = {transform.apply(Vec3{corner.position.x, corner.position.y, 0}), c.premultiplied(), {}};
        }
        std::copy(batch.indices.begin(), batch.indices.begin() + mesh.indices.size(), mesh.indices.begin());
    }
}

} // namespace engine
