/*
 * Reads font files through FreeType and supplies an atlas with measures and letter pictures.
 * Typeface owns the open face and gives measures as fractions of the font's size; TrueTypeAtlas
 * multiplies them by its own size. Typeface::draw sets the pixel size anew on each call, so it
 * depends on no earlier one.
 */
#include "engine/text/TrueTypeAtlas.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Stage.h"
#include "engine/text/FontCache.h"

#include <algorithm>
#include <cmath>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H

namespace engine {

namespace {
FT_Library library() {
    // Made once, at first use, and shared by every face. If FreeType can't start, this stays null
    // and opening a face fails with an error.
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}
} // namespace

// --- Typeface

RefPtr<Typeface> Typeface::open(std::string_view file) {
    auto typeface = RefPtr<Typeface>::adopt(new Typeface);
    typeface->file_ = file;
    typeface->bytes_ = Files::get().readBytes(file);
    const std::string& bytes = typeface->bytes_;
    const int error = FT_New_Memory_Face(library(), reinterpret_cast<const FT_Byte*>(bytes.data()), static_cast<FT_Long>(bytes.size()), 0, &typeface->face_);
    // Every measure is divided by units_per_EM, so zero is refused here. On failure the RefPtr
    // lets go of the typeface, whose destructor closes the face if one was opened.
    if (!error && FT_IS_SCALABLE(typeface->face_) && typeface->face_->units_per_EM > 0) return typeface;
    logError("[Typeface::open] \"%s\" is no font", typeface->file_.c_str());
    return nullptr;
}

Typeface::~Typeface() {
    // Runs before the members are destroyed, so the bytes are still there while FreeType closes
    // the face.
    if (face_) FT_Done_Face(face_);
}

bool Typeface::isKerned() const { return FT_HAS_KERNING(face_); }

float Typeface::getAscent() const { return static_cast<float>(face_->ascender) / face_->units_per_EM; }

// FreeType counts the descender negative below the baseline: -200 of 1000 units becomes 0.2.
float Typeface::getDescent() const { return static_cast<float>(-face_->descender) / face_->units_per_EM; }

uint32_t Typeface::find(char32_t code) const { return FT_Get_Char_Index(face_, code); }

float Typeface::getAdvance(uint32_t glyph) const {
    FT_Fixed advance = 0;
    // Unscaled, the advance is in font units: 500 of 1000 gives 0.5, which is 12 points at size
    // 24. An error counts as no width.
    if (FT_Get_Advance(face_, glyph, FT_LOAD_NO_SCALE, &advance)) return 0;
    return static_cast<float>(advance) / face_->units_per_EM;
}

float Typeface::getKerning(uint32_t left, uint32_t right) const {
    FT_Vector distance{};
    // In font units too; a negative result draws the pair together.
    if (FT_Get_Kerning(face_, left, right, FT_KERNING_UNSCALED, &distance)) return 0;
    return static_cast<float>(distance.x) / face_->units_per_EM;
}

Coverage Typeface::draw(uint32_t glyph, float pixels) {
    // Light hinting: letters stand on whole pixels and keep their widths.
    const int error = FT_Set_Char_Size(face_, 0, std::lround(pixels * 64), 72, 72) ||
                      FT_Load_Glyph(face_, glyph, FT_LOAD_RENDER | FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT);
    if (error) {
        // Logged once for each typeface, or every failing letter would add a line.
        if (!damageLogged_) logError("[Typeface::draw] \"%s\" is damaged", file_.c_str());
        damageLogged_ = true;
        return {};
    }
    const FT_GlyphSlot slot = face_->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    // The copy below counts one byte a pixel, which only the grey mode has.
    if (bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return {};
    Coverage shape(slot->bitmap_left, slot->bitmap_top, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows));
    // Copied row by row because pitch may exceed the width, and copied at all because the next
    // load reuses the slot.
    for (int y = 0; y < shape.height; ++y) std::copy_n(bitmap.buffer + static_cast<ptrdiff_t>(y) * bitmap.pitch, shape.width, shape.row(y));
    return shape;
}

// --- Atlas

TrueTypeAtlas::TrueTypeAtlas(RefPtr<Typeface> typeface, float size)
    : FontAtlas(size, std::ceil(typeface->getAscent() * size) + std::ceil(typeface->getDescent() * size),
                std::ceil(typeface->getAscent() * size), typeface->isKerned()),
      typeface_(std::move(typeface)) {}

bool TrueTypeAtlas::measure(char32_t code, uint32_t& index, float& advance) {
    index = typeface_->find(code);
    advance = typeface_->getAdvance(index) * getSize();
    // Index 0 is the font's sign for a missing letter; its advance has been filled in all the
    // same.
    return index != 0;
}

float TrueTypeAtlas::measurePair(uint32_t left, uint32_t right) const { return typeface_->getKerning(left, right) * getSize(); }

Coverage TrueTypeAtlas::draw(uint32_t index, float pixelsPerPoint) { return typeface_->draw(index, getSize() * pixelsPerPoint); }

float TrueTypeAtlas::pixelsPerPoint() const {
    // Beyond this height nobody sees the difference, and pages would overflow.
    static constexpr float tallest = 300;
    // At size 100 the cap is 3 pixels a point, at size 25 it is 12.
    return std::min(Stage::get().fonts().pixelsPerPoint(), tallest / getSize());
}

RefPtr<FontAtlas> TrueTypeAtlas::fallback() const { return Stage::get().fonts().fallback(typeface_->getFile(), getSize()); }

} // namespace engine
