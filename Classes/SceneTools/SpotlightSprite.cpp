/*
 * Makes sprites that brighten or darken what lies beneath them, from a file, a texture or a view's
 * creation value. The routes meet in createWithTexture, which sets the blending and then the
 * shader. Opacity goes to that shader as a uniform and is kept in openness_; it isn't passed on to
 * the base class.
 */
#include "Classes/SceneTools/SpotlightSprite.h"

#include "Classes/Resources/SessionCreators.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "corvel/view/BGDInfo.h"
#include "corvel/view/adapters/CreationResource.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

using engine::RefPtr;

namespace {

constexpr unsigned sourceColor = 0x300, destinationColor = 0x306; // as GL numbers them

const SessionNodeCreator spotlightNode{"SPOTLIGHT", [](const sBGDNodeInfo& info) -> RefPtr<engine::Node> { return SpotlightSprite::create(info.creation); }};

} // namespace

RefPtr<SpotlightSprite> SpotlightSprite::createWithFile(std::string_view path) { return createWithTexture(engine::Stage::get().textures().addImage(path)); }

RefPtr<SpotlightSprite> SpotlightSprite::createWithTexture(RefPtr<engine::Texture> texture) {
    const auto spotlight = create();
    // The texture is tested first because its size is read for the sprite's rectangle. A missing
    // picture therefore ends as null.
    if (!texture || !spotlight->initWithTexture(texture, {{}, texture->getContentSize()})) return nullptr;
    spotlight->setupBlendign();
    spotlight->applyShaderToSprite();
    return spotlight;
}

RefPtr<SpotlightSprite> SpotlightSprite::create(const BValue& creation) {
    const sResourceInfo* picture = getCreationResource(creation, "Texture");
    const auto spotlight = picture ? createWithFile(picture->path) : nullptr;
    if (spotlight) spotlight->setScale9Enabled(true);
    return spotlight;
}

// Twice the product of the two: a half leaves the darkness as it is, nothing clears it.
void SpotlightSprite::setupBlendign() { setBlendFunc({destinationColor, sourceColor}); }

void SpotlightSprite::applyShaderToSprite() {
    if (const auto state = SceneHelper::createShaderState("SHADER_SPOTLIGHT_FADE", "opacity", openness_ / 255.0f)) setProgramState(state);
}

void SpotlightSprite::setOpacity(uint8_t opacity) {
    // The value is kept only where a program state can take it; otherwise getOpacity goes on
    // returning the former one. An opacity of 51 reaches the shader as 0.2.
    if (!getProgramState()) return;
    openness_ = opacity;
    getProgramState()->setUniform("opacity", opacity / 255.0f);
}
