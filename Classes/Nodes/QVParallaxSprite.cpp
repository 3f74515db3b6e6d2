#include "Classes/Nodes/QVParallaxSprite.h"

#include "Classes/Nodes/ParallaxParams.h"
#include "corvel/view/adapters/CreationResource.h"

using engine::RefPtr;

RefPtr<QVParallaxSprite> QVParallaxSprite::create(const std::string& path) {
    const auto sprite = create();
    return showCreationPicture(*sprite, path) ? sprite : nullptr;
}

RefPtr<QVParallaxSprite> QVParallaxSprite::createWithSpriteFrame(RefPtr<engine::SpriteFrame> frame) {
    if (!frame) return nullptr;
    const auto sprite = create();
    sprite->setSpriteFrame(std::move(frame));
    return sprite;
}

namespace {

const NTypeInfo parallaxSpriteInfo{
    .type = NT_PARALLAX_SPRITE, .name = "QVParallaxSprite", .schema = {NT_PARALLAX_SPRITE, NT_SPRITE, NT_BLENDING, NT_NODE},
    .edit = {0, 1, 2}, .save = {0, 1, 2}, .crossTarget = {0, 1, 2}, .creation = {picturesOf("Texture", true)},
};
const auto parallaxSpriteParams = parallaxParams();

class NAQVParallaxSprite : public NAGameNode<QVParallaxUnit> {
public:
    NAQVParallaxSprite() : NAGameNode(parallaxSpriteInfo, parallaxSpriteParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto sprite = QVParallaxSprite::create();
        return showCreationPicture(*sprite, creation) ? sprite : nullptr;
    }
};
const GameNodeAdapter<NAQVParallaxSprite> parallaxSpriteAdapter;

} // namespace
