#include "Classes/Nodes/TeleportSignpost.h"

#include <cmath>

using engine::Rect;
using engine::Vec2;

namespace {

constexpr float wayBackParallax = 0.2f;

// The edge of the screen that is nearer to the arrow.
struct NearestEdge {
    float x, side;   // side: 1 on the right, -1 on the left
    float nameInset; // from the name's outer end to its position
};

Vec2 restingPlace(const Vec2& home, const Rect& visible, bool wayBack) {
    return wayBack ? Vec2(visible.midX() + (home.x - visible.midX()) * wayBackParallax, home.y) : home;
}

// While the arrow has room, the edge pushes the name towards it.
std::optional<Vec2> pushedName(const TeleportSignpost& post, const NearestEdge& edge, const Rect& visible, bool wayBack) {
    const float outerEnd = post.name.x - edge.nameInset;
    const float overhang = edge.side * (outerEnd - post.arrow.x) - 2 * post.arrowWidth;
    const float room = edge.side * (edge.x - outerEnd);
    if (overhang <= 0.01f || room >= 0) return restingPlace(post.name, visible, wayBack);
    if (room < -overhang) return std::nullopt;
    return Vec2(edge.x + edge.nameInset, post.name.y);
}

// While the arrow turns, from room 1 down to 0, the name first slides to it and then swings round it.
Vec2 swungName(const TeleportSignpost& post, const NearestEdge& edge, float room, const Vec2& arrow) {
    if (room <= 0) return {arrow.x - edge.side * post.arrowWidth + edge.nameInset, arrow.y};
    const Vec2 toName(post.name.x - edge.nameInset - post.arrow.x, post.name.y - post.arrow.y);
    const float reach = 2 * post.arrowWidth + post.tipDistance;
    const float ahead = edge.side * toName.x / reach;
    const float swingFrom = 1 - std::clamp(ahead, 0.0f, 1.0f) / 2;
    if (room >= swingFrom) return {post.arrow.x + edge.side * reach * 2 * (room - swingFrom) + edge.nameInset, post.name.y};

    const float wholeArc = ahead < 0 ? std::atan2(std::fabs(toName.y), std::fabs(toName.x)) : engine::radians(90);
    const float radius = ahead < 0 ? toName.length() : std::fabs(toName.y);
    const float arc = room * wholeArc / swingFrom;
    return {post.arrow.x - edge.side * post.arrowWidth * std::cos(arc) + edge.nameInset, post.arrow.y + std::copysign(radius, toName.y) * std::sin(arc)};
}

} // namespace

TeleportSignpost::Placement TeleportSignpost::place(const Rect& visible, bool wayBack) const {
    const bool right = std::fabs(visible.maxX() - arrow.x) <= std::fabs(visible.minX() - arrow.x);
    const NearestEdge edge = right ? NearestEdge{visible.maxX(), 1, -nameRight} : NearestEdge{visible.minX(), -1, nameLeft};
    const Vec2 tip(arrow.x + edge.side * tipDistance, arrow.y);
    // Between the tip and the edge, in double arrow widths.
    const float room = edge.side * (edge.x - tip.x) / std::max(2 * arrowWidth, 1.0f);
    const float outwards = !right ? 180.0f : std::fabs(angle) > 180 ? 360.0f : 0.0f;

    Placement placement{{edge.x - edge.side * tipDistance, arrow.y}, outwards, {}};
    if (visible.contains(tip)) {
        placement.arrow = restingPlace(arrow, visible, wayBack);
        placement.angle = room > 1 ? angle : std::lerp(outwards, angle, room);
        placement.isArrowAtEdge = false;
    }
    placement.name = room >= 1 ? pushedName(*this, edge, visible, wayBack) : swungName(*this, edge, room, placement.arrow);
    return placement;
}
