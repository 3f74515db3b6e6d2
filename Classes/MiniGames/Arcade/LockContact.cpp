/*
 * Works out where a pin comes to rest on a pick. Both outlines are made of straight pieces, so the
 * pin's height can peak only where one of them bends or ends, and comparing such points is enough.
 * The winner is the point that puts the pin's base highest, not the highest point of the pick.
 */
#include "Classes/MiniGames/Arcade/LockContact.h"

#include <algorithm>
#include <cfloat>

using engine::Vec2;

namespace lock_contact {

namespace {

Vec2 pointByXCoord(const Vec2& from, const Vec2& to, float x) {
    if (from.x - x >= FLT_EPSILON || x - to.x >= FLT_EPSILON) return {x, nowhere};
    // Between (0, 0) and (4, 8), x = 1 gives y = 2. An upright piece has no width to divide by and
    // gives its end point.
    return {x, to.x > from.x ? std::lerp(from.y, to.y, (x - from.x) / (to.x - from.x)) : to.y};
}

Vec2 contactPointWithMaxPinY(Outline pin, const Vec2& first, const Vec2& second) { return baseOn(pin, first) > baseOn(pin, second) ? first : second; }

} // namespace

float depthByXCoord(Outline outline, float x) {
    if (outline.size() < 2) return 0;
    float height = outline[0].y;
    for (size_t i = 1; i < outline.size(); ++i)
        if (const Vec2 point = pointByXCoord(outline[i - 1], outline[i], x); point.y != nowhere) height = point.y;
    return height - std::ranges::min(outline, {}, &Vec2::y).y;
}

Vec2 getContactPoint(Outline pick, Outline pin) {
    size_t i = 1;
    while (!pin.empty() && i < pick.size() && pick[i].x - pin.front().x <= -FLT_EPSILON) ++i;
    if (pin.empty() || i >= pick.size()) return {nowhere, nowhere};

    Vec2 contact = pointByXCoord(pick[i - 1], pick[i], pin.front().x);
    for (; i < pick.size(); ++i) {
        const Vec2 &from = pick[i - 1], &to = pick[i];
        float end = pin.back().x;
        // Inner bends of the pin only; its left end was the starting candidate.
        for (size_t k = 1; k + 1 < pin.size(); ++k) {
            if (pin[k].x <= from.x || pin[k].x >= to.x) continue;
            end = pin[k].x;
            contact = contactPointWithMaxPinY(pin, contact, pointByXCoord(from, to, end));
        }
        if (to.x - pin.back().x > FLT_EPSILON) return contactPointWithMaxPinY(pin, contact, pointByXCoord(from, to, end));
        contact = contactPointWithMaxPinY(pin, contact, to);
    }
    return contact;
}

} // namespace lock_contact
