#pragma once

#include "engine/core/RefCounted.h"
#include "engine/render/Texture.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Image;

// Textures by the full path of their file, each held once.
class TextureCache {
public:
    TextureCache();
    ~TextureCache();

    // Null, with a log line, where the file is missing or no picture.
    Texture* addImage(std::string_view path);
    Texture* addImage(const Image& image, std::string_view key);
    // By path as asked for, or by the file's name alone.
    Texture* find(std::string_view path) const;
    // Empty for a texture that isn't held here.
    std::string getPath(const Texture& texture) const;
    void remove(std::string_view path);
    void remove(const Texture& texture);
    // Drops what nobody but the cache holds.
    void removeUnusedTextures();
    void clear();
    // A line for each texture, beginning with its quoted path, and one with their sum.
    std::string getDescription() const;

    // Decodes on other threads and answers on the main thread, in a later frame even where the texture is there
    // already; null on failure. Several may wait for one file; each can be called off by its key and is then
    // never called.
    using Callback = std::function<void(Texture*)>;
    void addImageAsync(std::string_view path, Callback callback, std::string_view key);
    void unbindImageAsync(std::string_view key);
    bool isLoading() const { return !requests_.empty(); }
    void setLoadingThreads(int count);

    // For runs that nobody watches: pictures are only measured from now on. Taking it back paints those that are held.
    void setOnlyMeasures(bool measures);

private:
    class Loader;
    struct Waiting {
        std::string key;
        Callback callback;
    };
    struct Request;
    void deliver(const std::shared_ptr<Request>& request);

    std::map<std::string, RefPtr<Texture>, std::less<>> textures_;
    std::vector<std::shared_ptr<Request>> requests_;
    int threads_ = 5;
    bool measures_ = false;
    std::unique_ptr<Loader> loader_; // goes first: its threads use what stands above
};

} // namespace engine
