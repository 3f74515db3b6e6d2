#pragma once

#include "engine/text/FontAtlas.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class Image;

// A font drawn as pictures: a text file that tells where on its pages each letter lies.
//     info size=32
//     common lineHeight=40 base=31
//     page id=0 file="numbers.png"
//     char id=48 x=2 y=2 width=18 height=25 xoffset=1 yoffset=6 xadvance=20 page=0
//     kerning first=49 second=55 amount=-2
class LetterSheet : public RefCounted {
public:
    struct Entry {
        Rect rect; // on its page, from the top left
        Vec2 offset; // from the pen at the line's top, downwards
        float advance = 0;
        int page = 0;
    };

    // Null, with a log line, where the file or one of its pages can't be used.
    static RefPtr<LetterSheet> open(std::string_view file);

    const std::string& getFile() const { return file_; }
    float getSize() const { return size_; }
    float getLineHeight() const { return lineHeight_; }
    float getBase() const { return base_; }
    const Entry* find(char32_t code) const;
    bool isKerned() const { return !kerning_.empty(); }
    float getKerning(uint32_t left, uint32_t right) const;
    Texture* getPage(int id) const;
    // What the pages hold, for whoever changes shapes; read again when first asked for.
    const Image& getImage(int id);

private:
    bool read(std::string_view text);

    struct Page {
        std::string file;
        RefPtr<Texture> texture;
        std::shared_ptr<Image> image;
    };
    std::string file_;
    float size_ = 0, lineHeight_ = 0, base_ = 0;
    std::unordered_map<char32_t, Entry> entries_;
    std::unordered_map<uint64_t, float> kerning_;
    std::map<int, Page> pages_;
};

class BitmapAtlas : public FontAtlas {
public:
    BitmapAtlas(RefPtr<LetterSheet> sheet, float size, const Vec2& imageOffset);

private:
    bool measure(char32_t code, uint32_t& index, float& advance) override;
    float measurePair(uint32_t left, uint32_t right) const override;
    Coverage draw(uint32_t index, float pixelsPerPoint) override;
    float pixelsPerPoint() const override { return sheet_->getSize() / getSize(); }
    bool ownPicture(uint32_t index, Picture& picture) override;
    RefPtr<FontAtlas> fallback() const override;

    RefPtr<LetterSheet> sheet_;
    Vec2 imageOffset_;
};

} // namespace engine
