/*
 * Carries out the particle kit's changes to an atlas texture: a picture is decoded, brought to the
 * size of its rectangle, multiplied by its alpha and copied in.
 */
#include "corvel/effects/BMagicAtlas.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"

#include <cstring>

using engine::Image;

namespace {

Image load(const engine::MagicAtlasChange& change) {
    const std::string_view stored(reinterpret_cast<const char*>(change.picture.data()), change.picture.size());
    // Bytes that come with the change win; the file is read only when there are none.
    const auto image = Image::decode(stored.empty() ? engine::Files::get().readBytes(change.file) : std::string(stored));
    if (!image) engine::logError("[BMagicAtlas] picture \"%s\" can't be read", change.file.c_str());
    // scaled() stretches this single pixel over the whole rectangle, so callers need no case for
    // failure.
    return image ? *image : Image(1, 1);
}

Image scaled(const Image& image, int width, int height) {
    if (image.width() == width && image.height() == height) return image;
    Image result(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Takes the nearest earlier pixel: from width 4 to 2, x = 0 and 1 read columns 0 and
            // 2. 64 bits keep the product from overflowing.
            const int64_t column = static_cast<int64_t>(x) * image.width() / width, row = static_cast<int64_t>(y) * image.height() / height;
            std::memcpy(result.pixels() + (static_cast<size_t>(y) * width + x) * 4, image.pixel(static_cast<int>(column), static_cast<int>(row)), 4);
        }
    return result;
}

} // namespace

BMagicAtlas::BMagicAtlas(const engine::MagicAtlasChange& create)
    : texture_(engine::Texture::create(create.file.empty() ? Image(create.width, create.height) : scaled(load(create), create.width, create.height))) {}

void BMagicAtlas::LoadTexture(const engine::MagicAtlasChange& change) {
    Image picture = scaled(load(change), change.width, change.height);
    picture.premultiply();
    texture_->update(picture.pixels(), change.x, change.y, change.width, change.height);
}

void BMagicAtlas::CleanRectangle(const engine::MagicAtlasChange& change) {
    texture_->update(Image(change.width, change.height).pixels(), change.x, change.y, change.width, change.height);
}
