#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"
#include "engine/render/Texture.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Says where on its pages each part picture of a skeleton lies. The text names a page after each empty line,
// the first one included, and then the pictures on it; indented lines tell about what was named last:
//
//     cat.png
//         size 512 256
//     tail
//         at 2 2 120 40           left, top, width and height on the page
//         turned                  lies there turned clockwise by a quarter
//         whole 48 124 5 2        width and height with the empty border that was cut away, and its left and top part
class SkeletonAtlas : public RefCounted {
public:
    struct Page {
        std::string name; // of a picture beside the atlas
        Size size;        // in pixels
        RefPtr<Texture> texture;
    };

    struct Region {
        std::string name;
        size_t page = 0;
        Rect place;          // on the page, in pixels from the top left
        bool turned = false;
        Size whole;          // upright, with the border
        Vec2 offset;         // of the upright picture in the whole, from the top left

        Size size() const { return turned ? Size(place.size.height, place.size.width) : place.size; }
    };

    // Null, with the reason, where the file is missing or damaged, or a page is.
    static RefPtr<SkeletonAtlas> load(std::string_view path, std::string& error);
    // The same for a text at hand. The pages have no textures yet.
    static RefPtr<SkeletonAtlas> parse(std::string_view text, std::string& error);

    const std::vector<Page>& pages() const { return pages_; }
    const std::vector<Region>& regions() const { return regions_; }
    const Region* find(std::string_view name) const;

    // From a point of the whole picture, (0, 0) at its top left and (1, 1) at its bottom right, to one of the page's texture.
    Vec2 texCoord(const Region& region, Vec2 point) const;
    // What the whole picture takes up of the texture.
    Size texExtent(const Region& region) const;

private:
    bool readLine(std::string_view line, bool afterEmptyLine);
    std::string finish();

    std::vector<Page> pages_;
    std::vector<Region> regions_;
    std::map<std::string, size_t, std::less<>> byName_;
};

} // namespace engine
