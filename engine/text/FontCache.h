#pragma once

#include "engine/core/Geometry.h"
#include "engine/text/FontAtlas.h"

#include <map>
#include <string>
#include <string_view>
#include <tuple>

namespace engine {

class LetterSheet;
class Typeface;

// Fonts by file and size. Whoever holds an atlas keeps its letters and their pictures.
class FontCache {
public:
    FontCache();
    ~FontCache();

    // Null where the file is missing or damaged; damage is logged once.
    FontAtlas* getTrueType(std::string_view file, float size);
    // Size 0 is the font's own. The offset tells where its picture begins in that of the page.
    FontAtlas* getBitmap(std::string_view file, float size = 0, const Vec2& imageOffset = {});
    // The font that stands in for a family of the device.
    static std::string_view fileOfFamily(std::string_view family);

    // Where letters come from that a font lacks; null at the end of the line.
    RefPtr<FontAtlas> fallback(std::string_view lackingFile, float size);
    // How finely letters must be drawn for the window, in steps, so that resizing it redraws few of them.
    float pixelsPerPoint() const;

    void removeUnused();

private:
    struct Key {
        std::string file;
        float size;
        Vec2 offset;
        bool operator<(const Key& o) const {
            return std::tie(file, size, offset.x, offset.y) < std::tie(o.file, o.size, o.offset.x, o.offset.y);
        }
    };
    FontAtlas* find(const Key& key) const;
    FontAtlas* add(Key key, FontAtlas* atlas);

    std::map<Key, RefPtr<FontAtlas>> atlases_;
    // Null for the damaged ones.
    std::map<std::string, RefPtr<Typeface>, std::less<>> typefaces_;
    std::map<std::string, RefPtr<LetterSheet>, std::less<>> sheets_;
    size_t sweepAt_ = 0;
};

} // namespace engine
