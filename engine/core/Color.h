/*
 * Holds colours as bytes, with or without opacity, and as floats. Bytes turn into floats
 * implicitly, while the way back rounds and clamps and so has to be asked for.
 */
#pragma once

#include <algorithm>
#include <cstdint>

namespace engine {

// A colour without opacity, as nodes hold it.
struct Color3 {
    uint8_t r = 255, g = 255, b = 255;
    constexpr bool operator==(const Color3&) const = default;
};

// Named early because Color4 declares a conversion from it, while Color4F in turn needs the whole
// of Color4.
struct Color4F;

struct Color4 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color4() = default;
    constexpr Color4(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255) : r(red), g(green), b(blue), a(alpha) {}
    constexpr Color4(Color3 color, uint8_t alpha = 255) : r(color.r), g(color.g), b(color.b), a(alpha) {}
    constexpr explicit Color4(const Color4F& color);

    constexpr bool operator==(const Color4&) const = default;
    constexpr Color3 rgb() const { return {r, g, b}; }
    constexpr Color4 premultiplied() const { return {scale(r, a), scale(g, a), scale(b, a), a}; }

    // Adding 127 rounds to the nearest instead of down: 200 by 128 is 25600, plus 127 is 25727,
    // and over 255 gives 100. A factor of 255 leaves the value as it was.
    static constexpr uint8_t scale(uint8_t value, uint8_t by) { return static_cast<uint8_t>((value * by + 127) / 255); }
};

// Parts from 0 to 1.
struct Color4F {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color4F() = default;
    constexpr Color4F(float red, float green, float blue, float alpha = 1) : r(red), g(green), b(blue), a(alpha) {}
    constexpr Color4F(Color4 c) : r(c.r / 255.0f), g(c.g / 255.0f), b(c.b / 255.0f), a(c.a / 255.0f) {}

    constexpr bool operator==(const Color4F&) const = default;
};

constexpr Color4::Color4(const Color4F& color) {
    // Clamping comes first, since a float outside a byte's range has no defined conversion. The
    // added half rounds: 0.5 becomes 127.5, then 128.
    constexpr auto byte = [](float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    r = byte(color.r);
    g = byte(color.g);
    b = byte(color.b);
    a = byte(color.a);
}

} // namespace engine
