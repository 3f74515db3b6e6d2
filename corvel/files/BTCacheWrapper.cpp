#include "corvel/files/BTCacheWrapper.h"

#include "engine/files/Files.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

using engine::Files;
using engine::Stage;

BTCacheWrapper* BTCacheWrapper::mSharedInstance = nullptr;

namespace {

std::vector<std::string> frameNames(const engine::Value& pack) {
    std::vector<std::string> names;
    for (const auto& [name, frame] : pack["frames"].asMap()) names.push_back(name);
    return names;
}

} // namespace

BTCacheWrapper::~BTCacheWrapper() {
    if (!Stage::exists()) return;
    for (const auto& [packPath, load] : loads_) Stage::get().textures().unbindImageAsync(packPath);
}

BTCacheWrapper* BTCacheWrapper::getInstance() {
    if (!mSharedInstance) mSharedInstance = new BTCacheWrapper;
    return mSharedInstance;
}

void BTCacheWrapper::forceSharedInstance(BTCacheWrapper* instance) {
    if (!instance || instance == mSharedInstance) return;
    delete mSharedInstance;
    mSharedInstance = instance;
}

// --- Loading

void BTCacheWrapper::loadTexturePackFile(const std::string& packPath) {
    auto& frames = packs_[packPath];
    if (!frames.empty()) return;
    const engine::Value pack = Files::get().readPropertyList(packPath);
    if (pack.asMap().empty()) return;
    frames = frameNames(pack);
    Stage::get().frames().addFromFile(packPath);
}

std::vector<std::string> BTCacheWrapper::loadMultiPack(const std::string& baseName) {
    std::vector<std::string> loaded;
    while (true) {
        const std::string packPath = baseName + "-" + std::to_string(loaded.size()) + ".plist";
        if (!Files::get().exists(packPath)) return loaded;
        loadTexturePackFile(packPath);
        loaded.push_back(packPath);
    }
}

void BTCacheWrapper::loadTexturePackFileAsync(const std::string& packPath, const std::string& tag) {
    const std::string file = Files::get().fullPath(packPath);
    const engine::Value pack = file.empty() ? engine::Value() : Files::get().readPropertyList(file);
    const std::string texture = pack["metadata"]["textureFileName"].asText();
    const std::string picture = texture.empty() ? std::string() : Files::get().besideFile(texture, file);
    if (picture.empty()) return;
    cancelTexturePackAsyncLoadByName(packPath);
    loads_[packPath] = {frameNames(pack), tag};
    Stage::get().textures().addImageAsync(picture, [this, packPath](engine::Texture* loaded) { onAsyncLoadFinish(packPath, loaded); }, packPath);
}

void BTCacheWrapper::onAsyncLoadFinish(const std::string& packPath, engine::Texture* texture) {
    const auto load = loads_.extract(packPath);
    if (!load || !texture) return;
    Stage::get().frames().addFromFile(packPath, texture);
    packs_[packPath] = load.mapped().frames;
    listeners_.each([&](BTCacheWrapperListener& listener) { listener.onTexturePackAsyncLoaded(packPath); });
}

void BTCacheWrapper::cancelTexturePackAsyncLoadByTag(const std::string& tag) {
    std::vector<std::string> cancelled;
    for (const auto& [packPath, load] : loads_)
        if (load.tag == tag) cancelled.push_back(packPath);
    for (const std::string& packPath : cancelled) cancelTexturePackAsyncLoadByName(packPath);
}

void BTCacheWrapper::cancelTexturePackAsyncLoadByName(const std::string& packPath) {
    if (loads_.erase(packPath) > 0) Stage::get().textures().unbindImageAsync(packPath);
}

// --- Letting go

void BTCacheWrapper::freeTexturePackFile(const std::string& packPath) {
    if (packs_.erase(packPath) > 0) Stage::get().frames().removeFile(packPath);
}

void BTCacheWrapper::removeUnusedPacks() {
    for (const std::string& packPath : getLoadedPacksVec()) {
        // Each frame holds the texture once, and so does the texture cache.
        const bool isShown = getPackFramesCount(packPath) < getTextureRefCount(packPath) - 1;
        if (!isShown) freeTexturePackFile(packPath);
    }
}

// --- What is loaded

int BTCacheWrapper::getPackFramesCount(const std::string& packPath) const {
    const auto pack = packs_.find(packPath);
    return pack == packs_.end() ? 0 : static_cast<int>(pack->second.size());
}

std::string BTCacheWrapper::getTexturePathForPack(const std::string& packPath) const {
    if (getPackFramesCount(packPath) == 0) return {};
    const engine::SpriteFrame* frame = Stage::get().frames().find(packs_.at(packPath).front());
    return frame && frame->getTexture() ? Stage::get().textures().getPath(*frame->getTexture()) : std::string();
}

engine::Texture* BTCacheWrapper::getTextureForPack(const std::string& packPath) const {
    const std::string path = getTexturePathForPack(packPath);
    return path.empty() ? nullptr : Stage::get().textures().find(path);
}

int BTCacheWrapper::getTextureRefCount(const std::string& packPath) const {
    const engine::Texture* texture = getTextureForPack(packPath);
    return texture ? texture->referenceCount() : -1;
}

std::vector<std::string> BTCacheWrapper::getLoadedPacksVec() const {
    std::vector<std::string> paths;
    for (const auto& [packPath, frames] : packs_) paths.push_back(packPath);
    return paths;
}

std::string BTCacheWrapper::getCacheInfo() const {
    std::string lines;
    for (const auto& [packPath, frames] : packs_)
        lines += "[Refs: " + std::to_string(getTextureRefCount(packPath)) + "] [Frames: " + std::to_string(frames.size()) + "] \"" + packPath + "\"\n";
    return lines;
}
