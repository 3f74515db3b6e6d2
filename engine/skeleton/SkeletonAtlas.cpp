/*
 * Reads the text that lists pages and the pictures on them, and turns points of a picture into
 * texture coordinates. load() parses first and fetches the textures afterwards, so parse() works
 * without them. parse() hands the lines to readLine(), which fills in the page or picture named
 * last, and then lets finish() check what can be judged only once the lines are all there. The
 * first fault drops the whole atlas and leaves its reason in the error.
 */
#include "engine/skeleton/SkeletonAtlas.h"

#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <array>
#include <optional>

namespace engine {
namespace {

// The numbers of a line, if they are as many as expected and of a sane size.
template <size_t count> std::optional<std::array<float, count>> numbers(std::string_view text) {
    std::array<float, count> result;
    for (float& number : result) {
        text = trimmed(text);
        const size_t end = std::min(text.find(' '), text.size());
        const auto value = leadingNumber(text.substr(0, end));
        if (!value || *value < 0 || *value > 65536) return std::nullopt;
        number = static_cast<float>(*value);
        text.remove_prefix(end);
    }
    // Anything left after the last number spoils the line: "2 2 120 40 7" is refused where four
    // are expected.
    return trimmed(text).empty() ? std::optional(result) : std::nullopt;
}

// Pages lie beside the atlas; no name leads elsewhere.
bool isPlainFileName(std::string_view name) { return name.find_first_of("/\\") == std::string_view::npos && name != ".."; }

} // namespace

RefPtr<SkeletonAtlas> SkeletonAtlas::load(std::string_view path, std::string& error) {
    auto atlas = parse(Files::get().readText(path), error);
    if (!atlas) return nullptr;
    for (Page& page : atlas->pages_) {
        page.texture = Stage::get().textures().addImage(Files::get().besideFile(page.name, path));
        // One page without a texture fails the load, so the pages of an atlas returned from here
        // have theirs.
        if (page.texture) continue;
        error = "page \"" + page.name + "\" is missing or damaged";
        return nullptr;
    }
    return atlas;
}

RefPtr<SkeletonAtlas> SkeletonAtlas::parse(std::string_view text, std::string& error) {
    auto atlas = RefPtr<SkeletonAtlas>::adopt(new SkeletonAtlas);
    // A text that doesn't begin with an empty line fails at its first line, as readLine() then has
    // no page to add to.
    bool afterEmptyLine = false;
    for (int row = 1; !text.empty(); ++row) {
        const size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        // The last line may lack its line break; the limit keeps the cut within the text.
        text.remove_prefix(std::min(end + 1, text.size()));
        const bool empty = trimmed(line).empty();
        if (!empty && !atlas->readLine(line, afterEmptyLine)) {
            error = "line " + toText(row) + " makes no sense: " + std::string(trimmed(line).substr(0, 80));
            return nullptr;
        }
        afterEmptyLine = empty;
    }
    error = atlas->finish();
    return error.empty() ? atlas : nullptr;
}

bool SkeletonAtlas::readLine(std::string_view line, bool afterEmptyLine) {
    const std::string_view content = trimmed(line);
    if (afterEmptyLine) {
        // A bad name is added as well, which does no harm because parse() then gives up the atlas.
        pages_.push_back({std::string(content), {}, {}});
        return isPlainFileName(content);
    }
    if (pages_.empty()) return false;
    if (line.front() != ' ' && line.front() != '\t') {
        regions_.push_back({std::string(content), pages_.size() - 1});
        return true;
    }

    const std::string_view key = content.substr(0, content.find(' ')), rest = content.substr(key.size());
    // No picture has been named on the newest page yet, so the line is about the page, and "size"
    // is the one key it may have.
    if (regions_.empty() || regions_.back().page != pages_.size() - 1) {
        const auto size = numbers<2>(rest);
        if (size) pages_.back().size = {(*size)[0], (*size)[1]};
        return size && key == "size";
    }
    Region& region = regions_.back();
    if (key == "turned") return region.turned = true;
    const auto four = numbers<4>(rest);
    if (!four) return false;
    const auto [a, b, c, d] = *four;
    if (key == "at") {
        region.place = {a, b, c, d};
        return true;
    }
    // Written before the key is known to be "whole"; with another key the false below ends the
    // parsing.
    region.whole = {a, b};
    region.offset = {c, d};
    return key == "whole";
}

// Checks what the lines say together.
std::string SkeletonAtlas::finish() {
    if (pages_.empty()) return "there is no page";
    for (size_t i = 0; i < regions_.size(); ++i) {
        Region& region = regions_[i];
        const Size size = region.size(), page = pages_[region.page].size;
        // Without a "whole" line there is no border. This has to wait until here, since "at" and
        // "turned" may come in either order and both decide the upright size.
        if (region.whole == Size()) region.whole = size;
        if (size.width <= 0 || size.height <= 0 || region.place.maxX() > page.width || region.place.maxY() > page.height)
            return "picture \"" + region.name + "\" lies outside its page";
        // With "at 2 2 120 40", "turned" and "whole 48 124 5 2" the upright size is 40 by 120; 5 +
        // 40 fits into 48 and 2 + 120 into 124.
        if (region.offset.x + size.width > region.whole.width || region.offset.y + size.height > region.whole.height)
            return "picture \"" + region.name + "\" is larger than itself with its border";
        // Of two pictures with the same name, the first is the one that find() returns.
        byName_.emplace(region.name, i);
    }
    return {};
}

const SkeletonAtlas::Region* SkeletonAtlas::find(std::string_view name) const {
    const auto found = byName_.find(name);
    return found == byName_.end() ? nullptr : &regions_[found->second];
}

// Divides by the page size stated in the atlas, not by that of the texture. For the picture in the
// header's example, the middle (0.5, 0.5) is (24, 62) in the whole and (19, 60) without the
// border; turned, it lies at (122 - 60, 2 + 19) = (62, 21) on the page.
Vec2 SkeletonAtlas::texCoord(const Region& region, Vec2 point) const {
    const Vec2 inside = Vec2(point.x * region.whole.width, point.y * region.whole.height) - region.offset;
    const Size& page = pages_[region.page].size;
    // Turned clockwise, the picture's top lies at the right.
    const Vec2 place = region.turned ? Vec2(region.place.maxX() - inside.y, region.place.minY() + inside.x) : region.place.origin + inside;
    return {place.x / page.width, place.y / page.height};
}

Size SkeletonAtlas::texExtent(const Region& region) const {
    const Size& page = pages_[region.page].size;
    // A turned picture takes up its height across the page: 48 by 124 becomes 124 by 48.
    const Size whole = region.turned ? Size(region.whole.height, region.whole.width) : region.whole;
    return {whole.width / page.width, whole.height / page.height};
}

} // namespace engine
