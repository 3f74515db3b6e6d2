/*
 * Finds, opens and shares font atlases by file, size and picture offset. A request is rounded into
 * a key and looked up among the atlases; failing that, the opened font file is taken from its own
 * map or read, and add() stores a new atlas around it. The maps hold references but hand out plain
 * pointers, so a caller must take its own reference before another atlas is added, which may sweep
 * out those that nobody else holds.
 */
#include "engine/text/FontCache.h"

#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/scene/Stage.h"
#include "engine/text/BitmapAtlas.h"
#include "engine/text/TrueTypeAtlas.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr std::string_view ordinary = "fonts/NotoSans-Regular.ttf", wide = "fonts/Marker Felt.ttf";

constexpr struct { std::string_view family, file; } families[] = {
    {"helvetica", ordinary}, {"arial", ordinary}, {"verdana", wide},
};

// Each is asked for what those before it lack. Not all content brings fonts of these names; the last are the device's own.
constexpr std::string_view fallbacks[] = {ordinary, wide, "fonts/NotoSansCJK-Regular.otf",
                                          "/usr/share/fonts/truetype/noto/NotoSans-Regular.ttf",
                                          "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc"};

constexpr size_t fewAtlases = 32;

// Sizes come out of calculations and must not make a new atlas each for less than anyone sees.
float sensible(float size) { return std::isfinite(size) ? std::round(std::clamp(size, 1.0f, 1000.0f) * 16) / 16 : 1; }

// A file that fails to open is stored as null and not read again while that entry stays. One that
// doesn't exist leaves no entry, so it is found once it appears.
template <class Font> RefPtr<Font> open(std::map<std::string, RefPtr<Font>, std::less<>>& fonts, std::string_view file) {
    if (const auto found = fonts.find(file); found != fonts.end()) return found->second;
    if (!Files::get().exists(file)) return nullptr;
    return fonts[std::string(file)] = Font::open(file);
}

} // namespace

FontCache::FontCache() = default;
FontCache::~FontCache() = default;

FontAtlas* FontCache::getTrueType(std::string_view file, float size) {
    // Sizes meet in steps of a sixteenth: 12.03 becomes 192 / 16 = 12 and shares the atlas of 12.
    Key key{std::string(file), sensible(size), {}};
    if (FontAtlas* known = find(key)) return known;
    const auto typeface = open(typefaces_, file);
    return typeface ? add(key, new TrueTypeAtlas(typeface, key.size)) : nullptr;
}

FontAtlas* FontCache::getBitmap(std::string_view file, float size, const Vec2& imageOffset) {
    // Zero stays in the key as the font's own size, since that isn't known until the sheet is
    // open.
    Key key{std::string(file), size > 0 ? sensible(size) : 0, imageOffset};
    if (FontAtlas* known = find(key)) return known;
    const auto sheet = open(sheets_, file);
    return sheet ? add(key, new BitmapAtlas(sheet, key.size > 0 ? key.size : sheet->getSize(), imageOffset)) : nullptr;
}

std::string_view FontCache::fileOfFamily(std::string_view family) {
    const std::string name = lowerCase(family);
    const auto found = std::find_if(std::begin(families), std::end(families), [&](const auto& f) { return f.family == name; });
    const std::string_view file = found == std::end(families) ? ordinary : found->file;
    const auto exists = [](std::string_view font) { return Files::get().exists(font); };
    if (exists(file)) return file;
    const auto other = std::find_if(std::begin(fallbacks), std::end(fallbacks), exists);
    return other == std::end(fallbacks) ? wide : *other;
}

RefPtr<FontAtlas> FontCache::fallback(std::string_view lackingFile, float size) {
    const auto itself = std::find(std::begin(fallbacks), std::end(fallbacks), lackingFile);
    // Starting behind the lacking font keeps the chain from running in a circle. A file that isn't
    // in the list starts at its head.
    for (auto next = itself == std::end(fallbacks) ? std::begin(fallbacks) : itself + 1; next != std::end(fallbacks); ++next)
        if (FontAtlas* atlas = getTrueType(*next, size)) return RefPtr<FontAtlas>(atlas);
    return nullptr;
}

float FontCache::pixelsPerPoint() const {
    static constexpr float steps = 8;
    const Screen& screen = Stage::get().screen();
    const float exact = screen.getViewport().size.height / std::max(1.0f, screen.getDesignSize().height);
    // A viewport 1080 high over a design of 720 gives 1.5 exactly, and 1.51 rises to 1.625. The
    // small subtraction keeps rounding errors from lifting an exact step to the next.
    return std::clamp(std::ceil(exact * steps - 0.01f) / steps, 2 / steps, 4.0f);
}

FontAtlas* FontCache::find(const Key& key) const {
    const auto found = atlases_.find(key);
    return found == atlases_.end() ? nullptr : found->second.get();
}

FontAtlas* FontCache::add(Key key, FontAtlas* atlas) {
    // Those just given up are often wanted again, so they go only once there are many.
    if (atlases_.size() >= std::max(sweepAt_, fewAtlases)) {
        // Swept before the new atlas goes in, as its single reference would make it look unused.
        // If 20 remain, the next sweep comes at 40.
        removeUnused();
        sweepAt_ = atlases_.size() * 2;
    }
    return (atlases_[std::move(key)] = RefPtr<FontAtlas>::adopt(atlas)).get();
}

void FontCache::removeUnused() {
    // One atlas may hold the next as its fallback.
    const auto unused = [](const auto& entry) { return !entry.second || entry.second->referenceCount() == 1; };
    // Giving up an atlas may leave its fallback with the map's reference alone, so this runs until
    // nothing more goes. Typefaces and sheets follow, because a living atlas can still hold its
    // font.
    while (std::erase_if(atlases_, unused)) {}
    std::erase_if(typefaces_, unused);
    std::erase_if(sheets_, unused);
}

} // namespace engine
