/*
 * Keeps one texture up to date with the change records that the kit hands out. LoadTexture takes a
 * picture from the bytes in the record or from a file, scales it to the record's rectangle and
 * passes it to update, while CleanRectangle passes blank pixels the same way. Update is the one
 * place that writes into an existing texture.
 */
#include "corvel/particles/BMagicAtlas.h"

#include "corvel/particles/BMagicManager.h"
#include "engine/core/Log.h"
#include "engine/render/Image.h"

#include <cstring>

using engine::Image;

namespace {

// A transparent pixel for what can't be read.
Image LoadTextureFromMemory(std::string_view bytes, const std::string& name) {
    const auto image = Image::decode(bytes);
    if (!image) engine::logError("[BMagicAtlas] picture \"%s\" can't be read", name.c_str());
    // One pixel is enough, as scaled() repeats it over the whole rectangle.
    return image ? *image : Image(1, 1);
}

Image LoadTextureFromFile(BMagicManager& manager, const std::string& name) {
    MP_FILE_DATA bytes;
    manager.loadFile(manager.getPathToTexture() + name, bytes);
    return LoadTextureFromMemory(bytes, name);
}

Image scaled(const Image& image, int width, int height) {
    if (image.width() == width && image.height() == height) return image;
    Image result(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Takes the nearest pixel without blending: from 4 wide to 8 wide, x = 5 reads column
            // 5 * 4 / 8 = 2. As x stays below width, the column stays inside the image. The
            // product is worked out in 64 bits so that large sizes don't overflow.
            const int64_t column = static_cast<int64_t>(x) * image.width() / width, row = static_cast<int64_t>(y) * image.height() / height;
            std::memcpy(result.pixels() + (static_cast<size_t>(y) * width + x) * 4, image.pixel(static_cast<int>(column), static_cast<int>(row)), 4);
        }
    return result;
}

} // namespace

BMagicAtlas::BMagicAtlas(BMagicManager& manager, const engine::MagicAtlasChange& create) : manager_(manager) {
    const auto [width, height] = std::pair(create.width, create.height);
    const Image image = create.file.empty() ? Image(width, height) : scaled(LoadTextureFromFile(manager, create.file), width, height);
    texture_ = engine::Texture::create(image.pixels(), engine::PixelFormat::RGBA8888, width, height);
}

void BMagicAtlas::LoadTexture(const engine::MagicAtlasChange& change) {
    const std::string_view stored(reinterpret_cast<const char*>(change.picture.data()), change.picture.size());
    // The file is opened only if the change brings no bytes of its own.
    const Image picture = stored.empty() ? LoadTextureFromFile(manager_, change.file) : LoadTextureFromMemory(stored, change.file);
    update(change, scaled(picture, change.width, change.height));
}

void BMagicAtlas::CleanRectangle(const engine::MagicAtlasChange& change) { update(change, Image(change.width, change.height)); }

void BMagicAtlas::update(const engine::MagicAtlasChange& change, const Image& picture) {
    if (texture_) texture_->update(picture.pixels(), change.x, change.y, change.width, change.height);
    // Forgets the wrap modes, so that the device's applyAddress sends them to GL again instead of
    // skipping them as known.
    addresses = {-1, -1};
}
