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

} // namespace

void breakLines(std::u32string_view text, FontAtlas& font, float letterSpacing, float limit, std::vector<TextLine>& lines) {
    lines.clear();
    TextLine line;
    Break last;
    const FontAtlas::Glyph* before = nullptr;
    const auto size = static_cast<uint32_t>(text.size());

    for (uint32_t i = 0; i < size; ++i) {
        const char32_t code = text[i];
        if (code == '\n') {
            line.end = i;
            lines.push_back(line);
            line = {i + 1, 0, 0};
            before = nullptr;
            continue;
        }
        const auto* glyph = font.find(code);
        float advance = 0;
        if (glyph) advance = static_cast<float>(glyph->advance + (before ? font.kerning(*before, *glyph) : 0)) + letterSpacing;
        before = glyph;

        if (limit > 0) {
            const bool space = isSpace(code);
            if (space && i > line.first) {
                const bool follows = last.end > line.first && last.next == i && isSpace(text[i - 1]);
                if (!follows) last = {i, i, line.width, line.width};
                last.next = i + 1;
                last.widthAtNext = line.width + advance;
            } else if (!space && i > line.first && !isSpace(text[i - 1]) && mayPart(text[i - 1], code)) {
                last = {i, i, line.width, line.width};
            }
            // Spaces may hang over the edge. A little more than the limit is what rounding left.
            while (!space && line.width + advance > limit + 0.01f && i > line.first) {
                if (last.end <= line.first) last = {i, i, line.width, line.width};
                lines.push_back({line.first, last.end, last.width});
                line = {last.next, 0, line.width - last.widthAtNext};
            }
        }
        line.width += advance;
    }
    line.end = size;
    lines.push_back(line);
}

} // namespace engine
