#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"
#include "engine/render/Texture.h"

namespace engine {

// A picture inside a larger one. Transparent borders are cut off and remembered as an offset.
class SpriteFrame : public RefCounted {
public:
    static RefPtr<SpriteFrame> create(RefPtr<Texture> texture, const Rect& rect, bool rotated = false, const Vec2& offset = {}, const Size& originalSize = {});

    Texture* getTexture() const { return texture_.get(); }
    // In the texture's pixels, from its top left; a rotated frame lies there turned clockwise, so its sides are exchanged there.
    const Rect& getRect() const { return rect_; }
    bool isRotated() const { return rotated_; }
    // From the middle of the untrimmed picture to the middle of what is left, y up.
    const Vec2& getOffset() const { return offset_; }
    const Size& getOriginalSize() const { return originalSize_; }

private:
    RefPtr<Texture> texture_;
    Rect rect_;
    Vec2 offset_;
    Size originalSize_;
    bool rotated_ = false;
};

} // namespace engine
