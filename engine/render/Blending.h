#pragma once

#include "engine/scene/Protocols.h"

namespace engine {

// How to draw a picture whose colours are multiplied by its alpha already, as those of all files are here. Content that
// asks for straight blending means one whose aren't: multiplied twice, it would be dark at its edges and while it fades.
constexpr BlendFunc forMultiplied(const BlendFunc& blend) { return blend == BlendFunc::straight() ? BlendFunc::premultiplied() : blend; }

} // namespace engine
