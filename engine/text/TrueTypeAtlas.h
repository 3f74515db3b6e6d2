#pragma once

#include "engine/text/FontAtlas.h"

#include <string>
#include <string_view>

struct FT_FaceRec_;

namespace engine {

// A TrueType or OpenType file, open.
class Typeface : public RefCounted {
public:
    // Null, with a log line, where the file is no font that can be drawn at any size.
    static RefPtr<Typeface> open(std::string_view file);

    const std::string& getFile() const { return file_; }
    bool isKerned() const;
    // Measures are parts of the font's size.
    float getAscent() const;
    float getDescent() const;
    uint32_t find(char32_t code) const; // 0 for none
    float getAdvance(uint32_t glyph) const;
    float getKerning(uint32_t left, uint32_t right) const;
    Coverage draw(uint32_t glyph, float pixels);

private:
    ~Typeface() override;

    std::string file_, bytes_; // the bytes are read from as long as the face is open
    FT_FaceRec_* face_ = nullptr;
    bool damageLogged_ = false;
};

class TrueTypeAtlas : public FontAtlas {
public:
    TrueTypeAtlas(RefPtr<Typeface> typeface, float size);

private:
    bool measure(char32_t code, uint32_t& index, float& advance) override;
    float measurePair(uint32_t left, uint32_t right) const override;
    Coverage draw(uint32_t index, float pixelsPerPoint) override;
    float pixelsPerPoint() const override;
    RefPtr<FontAtlas> fallback() const override;

    RefPtr<Typeface> typeface_;
};

} // namespace engine
