#include "corvel/view/adapters/CreationResource.h"

#include "corvel/files/BTCacheWrapper.h"
#include "corvel/game/BGameManager.h"
#include "engine/render/SpriteFrameCache.h"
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
