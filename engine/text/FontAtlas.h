#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"
#include "engine/render/Texture.h"
#include "engine/text/Coverage.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

// The letters of one font at one size: measured when first asked for, drawn when first shown.
// Letters that the font lacks come from those it falls back to.
class FontAtlas : public RefCounted {
public:
    struct Glyph {
        FontAtlas* home = nullptr; // whose letter it is
        uint32_t index = 0;        // there
        int16_t advance = 0;       // to the next letter, in whole points
        enum class State : uint8_t { Unasked, Missing, Known } state = State::Unasked;
    };
    // Null where no font has the letter.
    const Glyph* find(char32_t code) {
        const Glyph* glyph = code < 0x10000 && blocks_[code >> 8] ? &(*blocks_[code >> 8])[code & 0xFF] : nullptr;
        if (!glyph || glyph->state == Glyph::State::Unasked) glyph = &ask(code);
        return glyph->state == Glyph::State::Known ? glyph : nullptr;
    }
    // What two neighbours move together or apart.
    int kerning(const Glyph& left, const Glyph& right) const {
        return left.home == right.home && left.home->kerned_ ? left.home->pairDistance(left.index, right.index) : 0;
    }

    float getSize() const { return size_; }
    // Whole points, so that lines keep to the pixels.
    float getLineHeight() const { return lineHeight_; }
    // From a line's top to the line that letters stand on.
    float getAscent() const { return ascent_; }

    // How a letter's shape is changed for outlines, shadows and the like, in points.
    struct Look {
        float thicker = 0, softer = 0;
        auto operator<=>(const Look&) const = default;
    };
    struct Picture {
        RefPtr<Texture> texture;  // null: nothing to see
        Rect source;              // in texture coordinates, from the top left
        Rect box;                 // in points, from the pen, y up
        bool multiplied = false;  // colours already multiplied by their alpha
    };
    static const Picture& picture(const Glyph& glyph, const Look& look);
    // Wholly covered, for lines under and through a text.
    const Picture& block();

protected:
    FontAtlas(float size, float lineHeight, float ascent, bool kerned)
        : size_(size), lineHeight_(lineHeight), ascent_(ascent), kerned_(kerned), pairs_(kerned ? rememberedPairs : 0) {}

    // False where the font lacks the letter.
    virtual bool measure(char32_t code, uint32_t& index, float& advance) = 0;
    virtual float measurePair(uint32_t left, uint32_t right) const = 0;
    // The letter's plain shape at so many pixels a point.
    virtual Coverage draw(uint32_t index, float pixelsPerPoint) = 0;
    virtual float pixelsPerPoint() const = 0;
    // For fonts that come with pictures of their letters.
    virtual bool ownPicture(uint32_t index, Picture& picture) { return false; }
    // The font asked for letters that this one lacks.
    virtual RefPtr<FontAtlas> fallback() const = 0;

private:
    using Block = std::array<Glyph, 256>;
    struct PictureKey {
        uint32_t index;
        Look look;
        auto operator<=>(const PictureKey&) const = default;
    };
    struct Pair {
        uint32_t left = 0, right = 0;
        int distance = 0;
    };
    // Filled row by row.
    struct Page {
        RefPtr<Texture> texture;
        int x = 0, y = 0, rowHeight = 0;
    };
    static constexpr uint32_t blockIndex = ~0u;
    // Texts repeat their pairs; a small table that forgets remembers nearly all of them.
    static constexpr size_t rememberedPairs = 1024;

    const Glyph& ask(char32_t code);
    int pairDistance(uint32_t left, uint32_t right) const {
        Pair& pair = pairs_[(left * 31 + right) % rememberedPairs];
        if (pair.left != left || pair.right != right) ask(pair, left, right);
        return pair.distance;
    }
    void ask(Pair& pair, uint32_t left, uint32_t right) const;
    const Picture& ownOrDrawn(const PictureKey& key);
    Picture place(const Coverage& shape);
    RefPtr<Texture> emptyPage(int leastSide) const;

    float size_, lineHeight_, ascent_;
    bool kerned_;
    std::array<std::unique_ptr<Block>, 256> blocks_;
    std::unordered_map<char32_t, Glyph> rareGlyphs_; // beyond the first 65536
    mutable std::vector<Pair> pairs_;
    RefPtr<FontAtlas> fallback_;
    bool fallbackAsked_ = false;

    std::map<PictureKey, Picture> pictures_;
    Page page_;
    float drawnAt_ = 0; // pixels a point
};

} // namespace engine
