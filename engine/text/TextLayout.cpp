#include "engine/text/TextLayout.h"

#include "engine/text/FontAtlas.h"

#include <algorithm>

namespace engine {

namespace {

constexpr bool isSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x200B || c == 0x3000; }

// Letters of scripts written without spaces. Korean has them, and reads badly when broken elsewhere.
constexpr bool standsAlone(char32_t c) {
    return (c >= 0x2E80 && c < 0x3130) || (c >= 0x3190 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) ||
           (c >= 0xFF01 && c < 0xFFA0) || (c >= 0x20000 && c < 0x40000);
}

// What never begins a line: closing marks, small kana, the sign of a long vowel.
constexpr std::u32string_view clinging =
    U"!%),.:;?]}»’”…、。々〉》」』】〕〗〜゛゜ゝゞ・ーヽヾぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ！％），．：；？］｝～";
// What never ends one.
constexpr std::u32string_view opening = U"([{«‘“〈《「『【〔〖（［｛";

// French has spaces within its quotes and before these marks, and no line ends there either.
bool holdsTogether(std::u32string_view text, size_t space) {
    static constexpr std::u32string_view marks = U"!:;?»";
    return (space > 0 && text[space - 1] == U'«') || (space + 1 < text.size() && marks.find(text[space + 1]) != marks.npos);
}

constexpr bool isLetter(char32_t c) { return (c | 0x20) >= 'a' && ((c | 0x20) <= 'z' || c >= 0xC0); }

// Whether a line may end between two letters, neither of them a space.
bool mayPart(char32_t left, char32_t right) {
    if (left == '-') return isLetter(right);
    if (!standsAlone(left) && !standsAlone(right)) return false;
    return clinging.find(right) == clinging.npos && opening.find(left) == opening.npos;
}

// The last place where a line may end, and how wide it is up to there and up to the next line's beginning.
struct Break {
    uint32_t end = 0, next = 0;
    float width = 0, widthAtNext = 0;
};

int advanceOf(const FontAtlas& font, const FontAtlas::Glyph* before, const FontAtlas::Glyph& glyph) {
    return glyph.advance + (before ? font.kerning(*before, glyph) : 0);
}

// In whole numbers as far as possible: most texts need no more than this.
float widthOf(std::u32string_view text, FontAtlas& font, float letterSpacing) {
    int width = 0, letters = 0;
    const FontAtlas::Glyph* before = nullptr;
    for (const char32_t code : text) {
        const auto* glyph = font.find(code);
        if (glyph) {
            width += advanceOf(font, before, *glyph);
            ++letters;
        }
        before = glyph;
    }
    return static_cast<float>(width) + static_cast<float>(letters) * letterSpacing;
}

// Breaks one paragraph, which begins and ends where the given line does.
void wrap(std::u32string_view text, const TextLine& paragraph, FontAtlas& font, float letterSpacing, float limit, std::vector<TextLine>& lines) {
    TextLine line{paragraph.first, paragraph.end, 0};
    Break last;
    const FontAtlas::Glyph* before = nullptr;
    for (uint32_t i = paragraph.first; i < paragraph.end; ++i) {
        const char32_t code = text[i];
        const auto* glyph = font.find(code);
        const float advance = glyph ? static_cast<float>(advanceOf(font, before, *glyph)) + letterSpacing : 0;
        before = glyph;

        const bool space = isSpace(code) && !holdsTogether(text, i), begins = i == line.first;
        if (space && !begins) {
            const bool follows = last.end > line.first && last.next == i && isSpace(text[i - 1]);
            if (!follows) last = {i, i, line.width, line.width};
            last.next = i + 1;
            last.widthAtNext = line.width + advance;
        } else if (!space && !begins && !isSpace(text[i - 1]) && mayPart(text[i - 1], code)) {
            last = {i, i, line.width, line.width};
        }
        // Spaces may hang over the edge.
        while (!space && line.width + advance > limit && i > line.first) {
            if (last.end <= line.first) last = {i, i, line.width, line.width};
            lines.push_back({line.first, last.end, last.width});
            line.first = last.next;
            line.width -= last.widthAtNext;
        }
        line.width += advance;
    }
    lines.push_back(line);
}

} // namespace

void breakLines(std::u32string_view text, FontAtlas& font, float letterSpacing, float limit, std::vector<TextLine>& lines) {
    lines.clear();
    // What rounding leaves of a width that was read from a label.
    static constexpr float tolerance = 0.01f;
    for (size_t first = 0; first <= text.size();) {
        const size_t end = std::min(text.find(U'\n', first), text.size());
        const TextLine whole{static_cast<uint32_t>(first), static_cast<uint32_t>(end), widthOf(text.substr(first, end - first), font, letterSpacing)};
        if (limit > 0 && whole.width > limit + tolerance) wrap(text, whole, font, letterSpacing, limit + tolerance, lines);
        else lines.push_back(whole);
        first = end + 1;
    }
}

} // namespace engine
