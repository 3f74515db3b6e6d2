/*
 * Reads a text description of a bitmap font and serves its letters as a font atlas.
 * LetterSheet::read splits the text into lines, Line splits each into keys and values, and the
 * sheet keeps letters, kerning and page textures in its own pixels. BitmapAtlas scales these to
 * the requested size: measure turns a code into an index, which the other methods then take.
 * ownPicture shows a letter straight from its page texture, while draw copies its alpha out of the
 * decoded page image.
 */
#include "engine/text/BitmapAtlas.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"
#include "engine/text/FontCache.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// A line such as: page id=0 file="numbers.png"
class Line {
public:
    // Keeps views into the given text, which must outlive the Line. The example above yields the
    // kind "page" and the pairs id, 0 and file, numbers.png.
    explicit Line(std::string_view text) {
        text = trimmed(text);
        kind = text.substr(0, text.find_first_of(" \t"));
        text.remove_prefix(kind.size());
        while (!(text = trimmed(text)).empty()) {
            const size_t equals = text.find('=');
            // A rest without an equals sign ends the line; pairs found before it stay.
            if (equals == std::string_view::npos) return;
            const std::string_view key = trimmed(text.substr(0, equals));
            text.remove_prefix(equals + 1);
            const bool quoted = text.starts_with('"');
            if (quoted) text.remove_prefix(1);
            // A quoted value may contain blanks. Without a closing quote it runs to the end of the
            // line.
            const size_t end = std::min(text.find_first_of(quoted ? "\"" : " \t"), text.size());
            values_.emplace_back(key, text.substr(0, end));
            // Skips the closing quote or blank too. The limit matters for the last value, where
            // end + 1 would lie beyond the text.
            text.remove_prefix(std::min(end + 1, text.size()));
        }
    }

    std::string_view text(std::string_view key) const {
        // The first of several equal keys wins, and a missing key gives an empty view.
        for (const auto& [name, value] : values_)
            if (name == key) return value;
        return {};
    }
    int whole(std::string_view key) const { return toInt(text(key)); }
    // Sizes beyond any picture's are damage.
    float number(std::string_view key) const { return static_cast<float>(std::clamp(toDouble(text(key)), -16384.0, 16384.0)); }

    std::string_view kind;

private:
    std::vector<std::pair<std::string_view, std::string_view>> values_;
};

// The left code fills the upper 32 bits and the right one the lower, so the pairs 65, 86 and 86,
// 65 get different keys.
uint64_t pairKey(uint32_t left, uint32_t right) { return uint64_t{left} << 32 | right; }

} // namespace

// --- Sheet

RefPtr<LetterSheet> LetterSheet::open(std::string_view file) {
    auto sheet = RefPtr<LetterSheet>::adopt(new LetterSheet);
    // Must be set before read(), which looks for the page pictures beside this file.
    sheet->file_ = file;
    if (sheet->read(Files::get().readText(file))) return sheet;
    logError("[LetterSheet::open] \"%s\" is damaged", sheet->file_.c_str());
    return nullptr;
}

bool LetterSheet::read(std::string_view text) {
    for (size_t end = 0; !text.empty(); text.remove_prefix(end)) {
        // The end lies just after the line break, or at the end of the text if there is none. For
        // "a\nb" it is 2, then 1 for the remaining "b". It is at least 1, so the loop always moves
        // on.
        end = std::min(text.find('\n'), text.size() - 1) + 1;
        const Line line(text.substr(0, end));
        if (line.kind == "info") {
            size_ = std::abs(line.number("size")); // negative where it was measured without the line gap
        } else if (line.kind == "common") {
            lineHeight_ = line.number("lineHeight");
            base_ = line.number("base");
        } else if (line.kind == "page") {
            pages_[line.whole("id")].file = Files::get().besideFile(line.text("file"), file_);
        } else if (line.kind == "char") {
            // Negative sizes become 0, which ownPicture treats as a letter without a picture.
            const Rect rect(line.number("x"), line.number("y"), std::max(0.0f, line.number("width")), std::max(0.0f, line.number("height")));
            // A later line with the same id replaces the earlier one.
            entries_[static_cast<char32_t>(line.whole("id"))] = {rect, {line.number("xoffset"), line.number("yoffset")}, line.number("xadvance"), line.whole("page")};
        } else if (line.kind == "kerning") {
            kerning_[pairKey(static_cast<uint32_t>(line.whole("first")), static_cast<uint32_t>(line.whole("second")))] = line.number("amount");
        }
    }
    // Together with the next test this makes the size positive in every sheet that opens, and
    // BitmapAtlas divides by it.
    if (size_ <= 0) size_ = lineHeight_;
    if (lineHeight_ <= 0 || entries_.empty() || pages_.empty()) return false;
    for (auto& [id, page] : pages_) {
        // One page that can't be loaded fails the whole sheet.
        page.texture = RefPtr<Texture>(Stage::get().textures().addImage(page.file));
        if (!page.texture) return false;
    }
    return true;
}

const LetterSheet::Entry* LetterSheet::find(char32_t code) const {
    const auto found = entries_.find(code);
    return found == entries_.end() ? nullptr : &found->second;
}

float LetterSheet::getKerning(uint32_t left, uint32_t right) const {
    const auto found = kerning_.find(pairKey(left, right));
    return found == kerning_.end() ? 0 : found->second;
}

// Null for an id that no page line named; a letter may still refer to such a page.
Texture* LetterSheet::getPage(int id) const {
    const auto found = pages_.find(id);
    return found == pages_.end() ? nullptr : found->second.texture.get();
}

const Image& LetterSheet::getImage(int id) {
    static const Image none;
    const auto found = pages_.find(id);
    if (found == pages_.end()) return none;
    auto& [file, texture, image] = found->second;
    // Decoded on first use and then kept, since only draw needs the pixels in memory.
    if (!image) image = Image::decode(Files::get().readBytes(file));
    // An empty image takes the place of one that can't be decoded, so that later calls don't try
    // again.
    if (!image) image = std::make_shared<Image>();
    return *image;
}

// --- Atlas

BitmapAtlas::BitmapAtlas(RefPtr<LetterSheet> sheet, float size, const Vec2& imageOffset)
    : FontAtlas(size, std::round(sheet->getLineHeight() * size / sheet->getSize()), std::round(sheet->getBase() * size / sheet->getSize()), sheet->isKerned()),
      sheet_(std::move(sheet)), imageOffset_(imageOffset) {}

bool BitmapAtlas::measure(char32_t code, uint32_t& index, float& advance) {
    const auto* entry = sheet_->find(code);
    if (!entry) return false;
    // The index is the code itself, so measurePair can look up kerning and ownPicture and draw can
    // find the entry with it.
    index = code;
    advance = entry->advance / pixelsPerPoint();
    return true;
}

float BitmapAtlas::measurePair(uint32_t left, uint32_t right) const { return sheet_->getKerning(left, right) / pixelsPerPoint(); }

bool BitmapAtlas::ownPicture(uint32_t index, Picture& picture) {
    // The index must come from a successful measure, as the entry is used without a test for null.
    const auto& entry = *sheet_->find(index);
    Texture* page = sheet_->getPage(entry.page);
    // A blank letter such as a space counts as handled: the picture stays as it was passed in, and
    // the advance still comes from measure.
    if (!page || entry.rect.size.width <= 0 || entry.rect.size.height <= 0) return true;
    const Size whole = page->getContentSizeInPixels();
    const Vec2 corner = entry.rect.origin + imageOffset_;
    const float scale = pixelsPerPoint();
    picture.texture = RefPtr<Texture>(page);
    // Texture coordinates are fractions of the page: a corner at 64 on a page 256 wide gives 0.25.
    picture.source = {corner.x / whole.width, corner.y / whole.height, entry.rect.size.width / whole.width, entry.rect.size.height / whole.height};
    // The sheet measures downwards from the top of the line, the box upwards from the baseline to
    // the letter's lower edge. With base 30, offset 6 and height 20 that edge is at 30 - 6 - 20 =
    // 4; with height 28 it is at -4, below the baseline. Only then is it scaled.
    picture.box = {Vec2(entry.offset.x, sheet_->getBase() - entry.offset.y - entry.rect.size.height) / scale, entry.rect.size / scale};
    picture.multiplied = true;
    return true;
}

Coverage BitmapAtlas::draw(uint32_t index, float) {
    const auto& entry = *sheet_->find(index);
    const Image& image = sheet_->getImage(entry.page);
    const Rect all(0, 0, static_cast<float>(image.width()), static_cast<float>(image.height()));
    // Cut to the image, so that the loop below doesn't read pixels outside it.
    const Rect visible = Rect(entry.rect.origin + imageOffset_, entry.rect.size).intersection(all);
    const int x0 = static_cast<int>(visible.minX()), y0 = static_cast<int>(visible.minY());
    // Here the upper edge is wanted, so the height isn't subtracted: base 30 and offset 6 give 24.
    // All stays in the sheet's pixels, without scaling.
    Coverage shape(static_cast<int>(entry.offset.x), static_cast<int>(sheet_->getBase() - entry.offset.y),
                   static_cast<int>(visible.size.width), static_cast<int>(visible.size.height));
    // Only the fourth channel, alpha, is copied; the colours of the page don't matter here.
    for (int y = 0; y < shape.height; ++y)
        for (int x = 0; x < shape.width; ++x) shape.row(y)[x] = image.pixel(x0 + x, y0 + y)[3];
    return shape;
}

RefPtr<FontAtlas> BitmapAtlas::fallback() const { return Stage::get().fonts().fallback(sheet_->getFile(), getSize()); }

} // namespace engine
