#include "Classes/Nodes/Animations/PackFrames.h"

#include "corvel/files/BTCacheWrapper.h"
#include "corvel/game/BGameManager.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Stage.h"

std::vector<sPackFrame> loadPackFrames(const std::string& resourceID) {
    std::vector<sPackFrame> frames;
    const std::string& path = BGameManager::getInstance()->getResourceManager()->getResPath(resourceID);
    if (path.empty()) return frames;
    BTCacheWrapper::getInstance()->loadTexturePackFile(path);
    for (const std::string& name : BTCacheWrapper::getInstance()->getFramesNamesForFile(path))
        if (engine::SpriteFrame* frame = engine::Stage::get().frames().find(name)) frames.push_back({name, frame});
    return frames;
}
