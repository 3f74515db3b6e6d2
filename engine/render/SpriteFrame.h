#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"
#include "engine/render/Texture.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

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

// Frames by name, from packs: an XML property list with "frames" and "metadata".
class SpriteFrameCache {
public:
    // The pack's picture is named in its metadata, relative to the pack's file, unless a texture is given.
    bool addFromFile(std::string_view packPath, RefPtr<Texture> texture = nullptr);
    void add(std::string_view name, RefPtr<SpriteFrame> frame);
    SpriteFrame* find(std::string_view name) const;
    void removeByName(std::string_view name);
    void removeFile(std::string_view packPath);
    void clear();

private:
    std::map<std::string, RefPtr<SpriteFrame>, std::less<>> frames_;
    std::map<std::string, std::vector<std::string>, std::less<>> files_;
};

} // namespace engine
