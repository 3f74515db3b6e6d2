#include "engine/render/Scale9Sprite.h"

#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

namespace engine {

RefPtr<Scale9Sprite> Scale9Sprite::create(std::string_view path) {
    return createWithTexture(RefPtr<Texture>(Stage::get().textures().addImage(path)));
}

RefPtr<Scale9Sprite> Scale9Sprite::createWithTexture(RefPtr<Texture> texture) {
    if (!texture) return nullptr;
    auto sprite = create();
    const Rect whole({}, texture->getContentSize());
    return sprite->initWithTexture(std::move(texture), whole) ? sprite : nullptr;
}

RefPtr<Scale9Sprite> Scale9Sprite::createWithFrame(RefPtr<SpriteFrame> frame) {
    if (!frame) return nullptr;
    auto sprite = create();
    sprite->setSpriteFrame(std::move(frame));
    return sprite;
}

RefPtr<Scale9Sprite> Scale9Sprite::createWithFrameName(std::string_view name) {
    return createWithFrame(RefPtr<SpriteFrame>(Stage::get().frames().find(name)));
}

namespace {
double fraction(float width, float whole) { return whole > 0 ? static_cast<double>(width) / whole : 0; }
} // namespace

void Scale9Sprite::setInsetLeft(float width) {
    Insets insets = getInsets();
    insets.left = fraction(width, getUntrimmedSize().width);
    setInsets(insets);
}

void Scale9Sprite::setInsetRight(float width) {
    Insets insets = getInsets();
    insets.right = fraction(width, getUntrimmedSize().width);
    setInsets(insets);
}

void Scale9Sprite::setInsetTop(float width) {
    Insets insets = getInsets();
    insets.top = fraction(width, getUntrimmedSize().height);
    setInsets(insets);
}

void Scale9Sprite::setInsetBottom(float width) {
    Insets insets = getInsets();
    insets.bottom = fraction(width, getUntrimmedSize().height);
    setInsets(insets);
}

float Scale9Sprite::getInsetLeft() const { return static_cast<float>(getInsets().left * getUntrimmedSize().width); }
float Scale9Sprite::getInsetRight() const { return static_cast<float>(getInsets().right * getUntrimmedSize().width); }
float Scale9Sprite::getInsetTop() const { return static_cast<float>(getInsets().top * getUntrimmedSize().height); }
float Scale9Sprite::getInsetBottom() const { return static_cast<float>(getInsets().bottom * getUntrimmedSize().height); }

} // namespace engine
