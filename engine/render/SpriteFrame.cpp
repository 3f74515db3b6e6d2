#include "engine/render/SpriteFrame.h"

namespace engine {

RefPtr<SpriteFrame> SpriteFrame::create(RefPtr<Texture> texture, const Rect& rect, bool rotated, const Vec2& offset, const Size& originalSize) {
    if (!texture) return nullptr;
    auto frame = RefPtr<SpriteFrame>::adopt(new SpriteFrame);
    frame->texture_ = std::move(texture);
    frame->rect_ = rect;
    frame->rotated_ = rotated;
    frame->offset_ = offset;
    frame->originalSize_ = originalSize == Size() ? rect.size : originalSize;
    return frame;
}

} // namespace engine
