#include "engine/render/Polygon.h"

namespace engine {

namespace {

float turn(Vec2 a, Vec2 b, Vec2 c) { return (b - a).cross(c - a); }

// A ring of the corners that are still to be cut off.
struct Ring {
    std::span<const Vec2> points;
    std::vector<uint16_t> next, previous;
    std::vector<bool> reflex;
    float direction; // 1 for anticlockwise, -1 for clockwise

    // A spike of no width counts as pointing inwards, or triangles would be cut across it.
    bool pointsInwards(uint16_t i) const {
        const Vec2 in = points[i] - points[previous[i]], out = points[next[i]] - points[i];
        return direction * in.cross(out) <= 1e-5f * in.length() * out.length();
    }

    // Whether the triangle at this corner lies inside and holds no other corner.
    bool isEar(uint16_t i) const {
        if (reflex[i]) return false;
        const Vec2 a = points[previous[i]], b = points[i], c = points[next[i]];
        for (uint16_t other = next[next[i]]; other != previous[i]; other = next[other]) {
            const Vec2 p = points[other];
            // Only corners that point inwards can be the first to lie in a triangle.
            if (!reflex[other] || p == a || p == b || p == c) continue;
            if (direction * turn(a, b, p) >= 0 && direction * turn(b, c, p) >= 0 && direction * turn(c, a, p) > 0) return false;
        }
        return true;
    }

    void remove(uint16_t i) {
        next[previous[i]] = next[i];
        previous[next[i]] = previous[i];
        for (const uint16_t neighbour : {previous[i], next[i]})
            if (reflex[neighbour]) reflex[neighbour] = pointsInwards(neighbour);
    }
};

} // namespace

std::vector<uint16_t> triangulate(std::span<const Vec2> outline) {
    const size_t count = outline.size();
    if (count < 3 || count > UINT16_MAX) return {};
    float area = 0;
    for (size_t i = 0, last = count - 1; i < count; last = i++) area += outline[last].cross(outline[i]);

    Ring ring{outline, std::vector<uint16_t>(count), std::vector<uint16_t>(count), std::vector<bool>(count), area < 0 ? -1.0f : 1.0f};
    for (size_t i = 0; i < count; ++i) {
        ring.next[i] = static_cast<uint16_t>((i + 1) % count);
        ring.previous[i] = static_cast<uint16_t>((i + count - 1) % count);
    }
    for (size_t i = 0; i < count; ++i) ring.reflex[i] = ring.pointsInwards(static_cast<uint16_t>(i));

    std::vector<uint16_t> triangles;
    triangles.reserve((count - 2) * 3);
    uint16_t corner = 0;
    size_t left = count, refused = 0;
    while (left > 3) {
        // An outline that crosses itself may have no ear left: any corner will do then.
        if (!ring.isEar(corner) && ++refused <= left) {
            corner = ring.next[corner];
            continue;
        }
        refused = 0;
        triangles.insert(triangles.end(), {ring.previous[corner], corner, ring.next[corner]});
        ring.remove(corner);
        --left;
        // Skipping one keeps the triangles from all meeting in one corner.
        corner = ring.next[ring.next[corner]];
    }
    triangles.insert(triangles.end(), {ring.previous[corner], corner, ring.next[corner]});
    return triangles;
}

} // namespace engine
