#pragma once

#include "engine/core/ListenerList.h"

#include <map>
#include <string>
#include <vector>

namespace engine {
class Texture;
}

class BTCacheWrapperListener {
public:
    virtual ~BTCacheWrapperListener() = default;
    virtual void onTexturePackAsyncLoaded(const std::string& packPath) = 0;
};

// Knows which texture packs are loaded and with which frames, so that packs nobody looks at any more can go again.
class BTCacheWrapper {
public:
    virtual ~BTCacheWrapper();

    static BTCacheWrapper* getInstance();
    // Puts another one in the place of the present one, which goes.
    static void forceSharedInstance(BTCacheWrapper* instance);

    void loadTexturePackFile(const std::string& packPath);
    // NAME-0.plist, NAME-1.plist and so on, as far as they are there; answers which were.
    std::vector<std::string> loadMultiPack(const std::string& baseName);
    // Decodes the picture on another thread; listeners hear when the frames are there. Loads are called off by
    // the tag they were given, or by the pack.
    void loadTexturePackFileAsync(const std::string& packPath, const std::string& tag);
    void cancelTexturePackAsyncLoadByTag(const std::string& tag);
    void cancelTexturePackAsyncLoadByName(const std::string& packPath);

    void freeTexturePackFile(const std::string& packPath);
    // Frees the packs whose picture serves nothing but their own frames.
    void removeUnusedPacks();

    // A pack that isn't loaded counts as one without frames from then on.
    const std::vector<std::string>& getFramesNamesForFile(const std::string& packPath) { return packs_[packPath]; }
    int getPackFramesCount(const std::string& packPath) const;
    std::string getTexturePathForPack(const std::string& packPath) const;
    engine::Texture* getTextureForPack(const std::string& packPath) const;
    // -1 without a texture.
    int getTextureRefCount(const std::string& packPath) const;
    std::vector<std::string> getLoadedPacksVec() const;
    std::string getCacheInfo() const;

    void addListener(BTCacheWrapperListener* listener) { listeners_.add(listener); }
    void removeListener(BTCacheWrapperListener* listener) { listeners_.remove(listener); }

private:
    struct sAsyncLoadInfo {
        std::vector<std::string> frames;
        std::string tag;
    };

    void onAsyncLoadFinish(const std::string& packPath, engine::Texture* texture);

    static BTCacheWrapper* mSharedInstance;

    // Both by the pack's path, as the caller named it.
    std::map<std::string, std::vector<std::string>> packs_;
    std::map<std::string, sAsyncLoadInfo> loads_;
    engine::ListenerList<BTCacheWrapperListener> listeners_;
};
