#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

// A shape as the part of each pixel that it covers, rows from the top.
struct Coverage {
    int left = 0, top = 0; // where its top left corner lies, seen from the pen: to the right and up
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Coverage() = default;
    Coverage(int left_, int top_, int width_, int height_)
        : left(left_), top(top_), width(width_), height(height_), pixels(static_cast<size_t>(width_) * height_) {}

    uint8_t* row(int y) { return pixels.data() + static_cast<size_t>(y) * width; }
    const uint8_t* row(int y) const { return pixels.data() + static_cast<size_t>(y) * width; }
};

// The shape with an edge moved outwards, round at corners.
Coverage thickened(const Coverage& shape, float pixels);
// The shape with an edge that fades over some pixels to either side.
Coverage softened(const Coverage& shape, float pixels);

} // namespace engine
