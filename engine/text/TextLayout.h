#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

class FontAtlas;

// As numbers in files name them.
enum class HorizontalAlign { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

struct TextLine {
    uint32_t first = 0, end = 0; // letters, without the space or line feed that the line broke at
    float width = 0;
};

// Breaks a text at its line feeds and, unless the limit is 0, into lines no wider than that: at spaces, between
// Chinese and Japanese letters, and where nothing else helps within a word.
void breakLines(std::u32string_view text, FontAtlas& font, float letterSpacing, float limit, std::vector<TextLine>& lines);

} // namespace engine
