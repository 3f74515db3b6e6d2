#pragma once

#include "engine/core/RefCounted.h"
#include "engine/render/SpriteFrame.h"

#include <map>
#include <string>
#include <string_view>

namespace engine {

// Frames by name, from packs. A pack is an XML property list of two dictionaries, as tools/packs.py writes it:
//     frames      by name, each a dictionary of
//         rect      x, y, width and height of what is left of the picture, in the texture's pixels from its top left
//         rotated   whether it lies there turned clockwise; width and height are still the upright picture's
//         offset    x and y from the middle of the untrimmed picture to the middle of what is left, y up
//         size      the untrimmed picture's width and height
//     metadata    textureFileName, relative to the pack's file
// Only the rectangle must be there.
class SpriteFrameCache {
public:
    // False, with a line in the log, where the pack or its picture can't be read. A texture may be given instead.
    bool addFromFile(std::string_view packPath, RefPtr<Texture> texture = nullptr);
    void add(std::string_view name, RefPtr<SpriteFrame> frame);
    SpriteFrame* find(std::string_view name) const;
    // All frames that came from this file.
    void removeFile(std::string_view packPath);
    void clear() { frames_.clear(); }

private:
    struct Entry {
        RefPtr<SpriteFrame> frame;
        std::string pack;
    };
    std::map<std::string, Entry, std::less<>> frames_;
};

} // namespace engine
