#include "engine/render/Sprite.h"

#include "engine/core/Log.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

namespace engine {

RefPtr<Sprite> Sprite::create(std::string_view path) {
    return createWithTexture(RefPtr<Texture>(Stage::get().textures().addImage(path)));
}

RefPtr<Sprite> Sprite::create(std::string_view path, const Rect& rect) {
    return createWithTexture(RefPtr<Texture>(Stage::get().textures().addImage(path)), rect);
}

RefPtr<Sprite> Sprite::createWithTexture(RefPtr<Texture> texture) {
    if (!texture) return nullptr;
    const Rect whole({}, texture->getContentSize());
    return createWithTexture(std::move(texture), whole);
}

RefPtr<Sprite> Sprite::createWithTexture(RefPtr<Texture> texture, const Rect& rect, bool rotated) {
    auto sprite = create();
    return texture && sprite->initWithTexture(std::move(texture), rect, rotated) ? sprite : nullptr;
}

RefPtr<Sprite> Sprite::createWithFrame(RefPtr<SpriteFrame> frame) {
    if (!frame) return nullptr;
    auto sprite = create();
    sprite->setSpriteFrame(std::move(frame));
    return sprite;
}

RefPtr<Sprite> Sprite::createWithFrameName(std::string_view name) {
    return createWithFrame(RefPtr<SpriteFrame>(Stage::get().frames().find(name)));
}

bool Sprite::init() {
    if (!Node::init()) return false;
    setAnchorPoint({0.5f, 0.5f});
    setOpacityModifiesColor(true);
    return true;
}

bool Sprite::initWithTexture(RefPtr<Texture> texture, const Rect& rect, bool rotated) {
    setTexture(std::move(texture));
    setTextureRect(rect, rotated, rect.size);
    return true;
}

void Sprite::setTexture(RefPtr<Texture> texture) { texture_ = std::move(texture); }

void Sprite::setTexture(std::string_view path) {
    setTexture(RefPtr<Texture>(Stage::get().textures().addImage(path)));
    if (texture_) setTextureRect(Rect({}, texture_->getContentSize()));
}

void Sprite::setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize) {
    rect_ = rect;
    rotated_ = rotated;
    untrimmedSize_ = untrimmedSize;
    offset_ = {};
    setContentSize(untrimmedSize);
}

void Sprite::setSpriteFrame(RefPtr<SpriteFrame> frame) {
    if (!frame) return;
    setTexture(RefPtr<Texture>(frame->getTexture()));
    setTextureRect(frame->getRect(), frame->isRotated(), frame->getOriginalSize());
    offset_ = frame->getOffset();
    frame_ = std::move(frame);
}

void Sprite::setSpriteFrame(const std::string& name) {
    if (SpriteFrame* frame = Stage::get().frames().find(name)) return setSpriteFrame(RefPtr<SpriteFrame>(frame));
    logError("[Sprite::setSpriteFrame] no frame \"%s\"", name.c_str());
}

Color4 Sprite::drawnColor() const {
    const Color4 color(getDisplayedColor(), getDisplayedOpacity());
    return isOpacityModifiesColor() ? color.premultiplied() : color;
}

void Sprite::draw(Renderer& renderer, const Mat4& transform) {
    if (!texture_) return;
    const Size& size = getContentSize();
    const float x = (size.width - rect_.size.width) / 2 + offset_.x, y = (size.height - rect_.size.height) / 2 + offset_.y;
    const Size whole = texture_->getContentSizeInPixels();

    // Rows of a picture run down, the world's up.
    float left = rect_.minX() / whole.width, right = rect_.maxX() / whole.width;
    float top = rect_.minY() / whole.height, bottom = rect_.maxY() / whole.height;
    if (flippedX_) std::swap(left, right);
    if (flippedY_) std::swap(top, bottom);

    const auto corners = renderer.quads(getGlobalZ(), {texture_.get(), getProgramState(), blend_});
    const Color4 color = drawnColor();
    corners[0] = {transform.apply(Vec3{x, y, 0}), color, {left, bottom}};
    corners[1] = {transform.apply(Vec3{x + rect_.size.width, y, 0}), color, {right, bottom}};
    corners[2] = {transform.apply(Vec3{x, y + rect_.size.height, 0}), color, {left, top}};
    corners[3] = {transform.apply(Vec3{x + rect_.size.width, y + rect_.size.height, 0}), color, {right, top}};
}

} // namespace engine
