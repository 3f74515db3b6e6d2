#include "engine/render/TextureCache.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"

namespace engine {

class TextureCache::Loader {};

TextureCache::TextureCache() = default;
TextureCache::~TextureCache() = default;

Texture* TextureCache::addImage(std::string_view path) {
    const std::string key = Files::get().fullPath(path);
    if (const auto known = textures_.find(key); known != textures_.end()) return known->second.get();
    const auto image = Image::decode(Files::get().readBytes(path));
    if (image) return addImage(*image, key);
    logError("[TextureCache::addImage] \"%s\" is missing or no picture", std::string(path).c_str());
    return nullptr;
}

Texture* TextureCache::addImage(const Image& image, std::string_view key) {
    auto texture = Texture::create(image);
    if (!texture) return nullptr;
    texture->setPath(std::string(key));
    return (textures_[std::string(key)] = std::move(texture)).get();
}

void TextureCache::clear() { textures_.clear(); }

} // namespace engine
