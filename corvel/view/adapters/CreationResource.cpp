#include "corvel/view/adapters/CreationResource.h"

#include "corvel/files/BTCacheWrapper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/files/Files.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

const sResourceInfo* getCreationResource(const BValue& creation, const char* entry) {
    const std::string id = creation.at(entry).at("res_id").getString();
    return id.empty() ? nullptr : BGameManager::getInstance()->getResourceManager()->getResInfo(id);
}

bool hasCreationFrame(const BValue& creation, const char* entry) {
    return !creation.at(entry).at("frame_id").checkType(BValue::NONE);
}

engine::SpriteFrame* loadCreationFrame(const BValue& creation, const char* entry, const sResourceInfo& pack) {
    BTCacheWrapper::getInstance()->loadTexturePackFile(pack.path);
    return engine::Stage::get().frames().find(creation.at(entry).at("frame_id").getString());
}

// --- Pictures

namespace {

bool showFile(engine::Sprite& sprite, const std::string& path) {
    const engine::RefPtr<engine::Texture> texture(engine::Stage::get().textures().addImage(path));
    return texture && sprite.initWithTexture(texture, engine::Rect({}, texture->getContentSize()));
}

} // namespace

bool showCreationPicture(engine::Sprite& sprite, const BValue& creation, const char* entry) {
    if (creation.checkType(BValue::STRING)) return showFile(sprite, creation.getString());
    if (!creation.isStringMap()) return true;
    const sResourceInfo* resource = getCreationResource(creation, entry);
    if (!resource) return false;
    if (!hasCreationFrame(creation, entry)) return showFile(sprite, resource->path);
    engine::SpriteFrame* frame = loadCreationFrame(creation, entry, *resource);
    if (frame) sprite.setSpriteFrame(engine::RefPtr(frame));
    return frame != nullptr;
}

// --- Skeletons

namespace {

// Skeletons are drawn for the game's design size, and loaded for the screen's.
float skeletonScale() {
    const BConfiguration& configuration = *BGameManager::getInstance()->getConfiguration();
    const engine::Size &screen = configuration.getGLViewDesignSize(), &game = configuration.getGameDesignSize();
    if (configuration.checkResolutionEarsPolicy(REP_SIDES)) return screen.height / game.height;
    if (configuration.checkResolutionEarsPolicy(REP_TOP_BOTTOM)) return screen.width / game.width;
    return 1;
}

} // namespace

bool loadCreationSkeleton(BSpineAnimation& skeleton, const BValue& creation) {
    const sResourceInfo *atlas = getCreationResource(creation, "Atlas"), *bones = getCreationResource(creation, "Skeleton");
    if (!atlas || !bones) return false;
    const auto& files = engine::Files::get();
    const std::string atlasPath = files.fullPath(atlas->path), bonesPath = files.fullPath(bones->path);
    if (atlasPath.empty() || bonesPath.empty() || !skeleton.loadBinary(bonesPath, atlasPath, skeletonScale())) return false;
    skeleton.setAnimIFFistListTrack();
    skeleton.setContentSize(skeleton.getSkeletonSize());
    return true;
}
