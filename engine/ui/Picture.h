#pragma once

#include <string>
#include <utility>

namespace engine {

class Sprite;

// Where a widget's picture comes from: a file, or a frame of a pack that is loaded.
struct Picture {
    std::string name;
    bool isFrame = false;

    static Picture file(std::string path) { return {std::move(path), false}; }
    static Picture frame(std::string name) { return {std::move(name), true}; }

    // Gives the picture to a sprite, or takes the sprite's away where there is none. True when there is one.
    bool showOn(Sprite& sprite) const;
};

} // namespace engine
