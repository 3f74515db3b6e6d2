/*
 * Measures letters when first asked for and draws their pictures when first shown, packed into
 * shared texture pages. ask() fills a Glyph from the font itself or copies the fallback's, and
 * picture() then sends that glyph to its home atlas. There ownOrDrawn() draws, thickens and
 * softens the shape and has place() put it on a page, remembered by index and look. Pictures, page
 * and drawnAt_ belong together: ownOrDrawn() must settle the scale before place() and emptyPage()
 * calculate with it.
 */
#include "engine/text/FontAtlas.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace engine {

namespace {
constexpr int smallestPage = 128, largestPage = 1024;
// Drawn along with a letter, so that its edges stay smooth between pixels.
constexpr int margin = 1;
// In pixels. Nobody wants more, and the time it takes grows with its square.
constexpr float widestEdge = 32;

// White everywhere, so that every program and every colour draws letters like pictures.
std::vector<uint8_t> white(const std::vector<uint8_t>& coverage) {
    std::vector<uint8_t> pixels(coverage.size() * 2, 255);
    // Two bytes make a pixel, brightness and then alpha, so coverage goes to the odd places only.
    for (size_t i = 0; i < coverage.size(); ++i) pixels[i * 2 + 1] = coverage[i];
    return pixels;
}

// Take room without being seen; fonts have boxes or nothing for them.
bool isInvisible(char32_t code) {
    return code < 0x20 || (code >= 0x7F && code < 0xA0) || code == 0xAD || (code >= 0x200B && code <= 0x200F) ||
           (code >= 0x2028 && code <= 0x202E) || code == 0x2060 || (code >= 0xFE00 && code <= 0xFE0F) || code == 0xFEFF;
}
} // namespace

// --- Measures

const FontAtlas::Glyph& FontAtlas::ask(char32_t code) {
    Glyph* glyph = nullptr;
    if (code < 0x10000) {
        // The high byte picks a block of 256 and the low byte a place in it: 0x4E2D is place 0x2D
        // of block 0x4E.
        auto& block = blocks_[code >> 8];
        if (!block) block = std::make_unique<Block>();
        glyph = &(*block)[code & 0xFF];
    } else {
        glyph = &rareGlyphs_[code];
    }
    if (glyph->state != Glyph::State::Unasked) return *glyph;

    // Set before the early returns, so that a letter nobody has is looked for just once.
    glyph->state = Glyph::State::Missing;
    if (code == '\t') code = ' ';
    if (isInvisible(code)) return *glyph;
    float advance = 0;
    if (measure(code, glyph->index, advance)) {
        glyph->home = this;
        glyph->advance = static_cast<int16_t>(std::lround(std::clamp(advance, 0.0f, 32767.0f)));
        glyph->state = Glyph::State::Known;
        return *glyph;
    }
    if (!fallbackAsked_) fallback_ = fallback();
    fallbackAsked_ = true;
    // The copy keeps the other atlas as its home, so picture() and kerning() go there with an
    // index that means something.
    if (const Glyph* other = fallback_ ? fallback_->find(code) : nullptr) *glyph = *other;
    return *glyph;
}

void FontAtlas::ask(Pair& pair, uint32_t left, uint32_t right) const {
    pair = {left, right, static_cast<int>(std::lround(measurePair(left, right)))};
}

// --- Pictures

const FontAtlas::Picture& FontAtlas::picture(const Glyph& glyph, const Look& look) {
    return glyph.home->ownOrDrawn({glyph.index, look});
}

const FontAtlas::Picture& FontAtlas::block() { return ownOrDrawn({blockIndex, {}}); }

const FontAtlas::Picture& FontAtlas::ownOrDrawn(const PictureKey& key) {
    const float scale = pixelsPerPoint();
    if (scale != drawnAt_) {
        // The window has another size now. Labels still hold the old pages for as long as they need them.
        pictures_.clear();
        page_ = {};
        drawnAt_ = scale;
    }
    const auto [found, isNew] = pictures_.try_emplace(key);
    Picture& picture = found->second;
    if (!isNew) return picture;

    if (key.index == blockIndex) {
        Coverage block(0, 4, 4, 4);
        std::fill(block.pixels.begin(), block.pixels.end(), uint8_t{255});
        picture = place(block);
        // Shrunk to a point in the middle, so that a bar of any length reads full coverage and
        // never the empty margin.
        picture.source = {picture.source.center(), {}};
        return picture;
    }
    // A font's own picture can't be thickened or softened, so any other look is drawn from the
    // shape.
    if (key.look == Look() && ownPicture(key.index, picture)) return picture;
    const float thicker = std::min(key.look.thicker * scale, widestEdge), softer = std::min(key.look.softer * scale, widestEdge);
    picture = place(softened(thickened(draw(key.index, scale), thicker), softer));
    return picture;
}

FontAtlas::Picture FontAtlas::place(const Coverage& shape) {
    if (shape.pixels.empty()) return {};
    const int width = shape.width + 2 * margin, height = shape.height + 2 * margin;
    if (page_.texture && page_.x + width > page_.texture->getPixelsWide()) {
        page_.x = 0;
        page_.y += page_.rowHeight;
        page_.rowHeight = 0;
    }
    // A full page is let go here, but the pictures on it hold its texture and stay valid.
    if (!page_.texture || page_.x + width > page_.texture->getPixelsWide() || page_.y + height > page_.texture->getPixelsHigh())
        page_ = {emptyPage(std::max(width, height)), 0, 0, 0};

    const std::vector<uint8_t> pixels = white(shape.pixels);
    page_.texture->update(pixels.data(), page_.x + margin, page_.y + margin, shape.width, shape.height);

    const auto side = static_cast<float>(page_.texture->getPixelsWide());
    const Rect onPage(static_cast<float>(page_.x), static_cast<float>(page_.y), static_cast<float>(width), static_cast<float>(height));
    // The box starts at its lower left corner. For the 4 by 4 block with top 4, the height with
    // margins is 6 and the corner lies at -1, 4 + 1 - 6 = -1.
    const Vec2 corner(static_cast<float>(shape.left - margin), static_cast<float>(shape.top + margin - height));
    page_.x += width;
    page_.rowHeight = std::max(page_.rowHeight, height);
    return {page_.texture, {onPage.origin / side, onPage.size / side}, {corner / drawnAt_, onPage.size / drawnAt_}, false};
}

RefPtr<Texture> FontAtlas::emptyPage(int leastSide) const {
    // Large enough for a short text at first, then twice as large each time.
    const int wished = page_.texture ? page_.texture->getPixelsWide() * 2 : static_cast<int>(size_ * drawnAt_ * 6);
    // A size of 20 at 2 pixels a point wishes for 240 and gets 256. The letter's own need comes
    // after the clamp, so a huge one may pass the largest page.
    const int needed = std::max(std::clamp(wished, smallestPage, largestPage), leastSide);
    const int side = static_cast<int>(std::bit_ceil(static_cast<unsigned>(needed)));
    const std::vector<uint8_t> pixels = white(std::vector<uint8_t>(static_cast<size_t>(side) * side));
    return Texture::create(pixels.data(), PixelFormat::LA88, side, side);
}

} // namespace engine
