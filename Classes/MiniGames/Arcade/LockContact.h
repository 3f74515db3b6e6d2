#pragma once

#include "engine/core/Geometry.h"

#include <limits>
#include <span>

// Where the upper edge of a lock pick meets the lower edge of a pin. Both are lines that run from left to right.
namespace lock_contact {

using Outline = std::span<const engine::Vec2>;

inline constexpr float nowhere = std::numeric_limits<float>::lowest();

// How far the outline lies above its lowest point there.
float depthByXCoord(Outline outline, float x);
// The point of the pick that holds the pin highest; nowhere, in both coordinates, where the pick doesn't reach it.
engine::Vec2 getContactPoint(Outline pick, Outline pin);
// The height of a pin that rests on that point.
inline float baseOn(Outline pin, const engine::Vec2& contact) { return contact.y - depthByXCoord(pin, contact.x); }

} // namespace lock_contact
