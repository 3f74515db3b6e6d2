#pragma once

#include <cstdint>

namespace engine {

// As numbers in files name them.
enum class HorizontalAlign { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

struct TextLine {
    uint32_t first = 0, end = 0; // letters, without the space or line feed that the line broke at
    float width = 0;
};

} // namespace engine
