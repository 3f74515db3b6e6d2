#include "engine/ui/Picture.h"

#include "engine/core/Log.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

namespace engine {

bool Picture::showOn(Sprite& sprite) const {
    SpriteFrame* frame = isFrame ? Stage::get().frames().find(name) : nullptr;
    if (frame) {
        sprite.setSpriteFrame(RefPtr<SpriteFrame>(frame));
        return true;
    }
    if (isFrame && !name.empty()) logError("[Picture] no frame \"%s\"", name.c_str());
    Texture* texture = isFrame || name.empty() ? nullptr : Stage::get().textures().addImage(name);
    sprite.setTexture(RefPtr<Texture>(texture));
    sprite.setTextureRect(texture ? Rect({}, texture->getContentSize()) : Rect());
    return texture;
}

} // namespace engine
