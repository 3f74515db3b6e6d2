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

void SpriteFrameCache::add(std::string_view name, RefPtr<SpriteFrame> frame) { frames_[std::string(name)] = std::move(frame); }

SpriteFrame* SpriteFrameCache::find(std::string_view name) const {
    const auto found = frames_.find(name);
    return found == frames_.end() ? nullptr : found->second.get();
}

void SpriteFrameCache::removeByName(std::string_view name) {
    if (const auto found = frames_.find(name); found != frames_.end()) frames_.erase(found);
}

void SpriteFrameCache::clear() {
    frames_.clear();
    files_.clear();
}

} // namespace engine
