#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/RefCounted.h"

#include <string>

namespace engine {

class Image;

enum class PixelFormat { RGBA8888, RGB888, LA88, A8 };
enum class Filter { Smooth, Nearest };
enum class Wrap { Clamp, Repeat };

// Pixels that the graphics chip holds.
class Texture : public RefCounted {
public:
    // Colours are multiplied by their alpha on the way, as blending expects.
    static RefPtr<Texture> create(const Image& image);
    // Rows from the top; null pixels leave the content undefined. The size in points is that in pixels unless given.
    static RefPtr<Texture> create(const void* pixels, PixelFormat format, int width, int height, const Size& contentSize = {});

    void update(const void* pixels, int x, int y, int width, int height);
    void setFilter(Filter filter);
    void setWrap(Wrap wrap);

    unsigned getName() const { return name_; }
    int getPixelsWide() const { return width_; }
    int getPixelsHigh() const { return height_; }
    const Size& getContentSize() const { return contentSize_; }
    Size getContentSizeInPixels() const { return {static_cast<float>(width_), static_cast<float>(height_)}; }
    // The file it came from; empty for textures made from pixels.
    const std::string& getPath() const { return path_; }
    void setPath(std::string path) { path_ = std::move(path); }

private:
    ~Texture() override;

    unsigned name_ = 0;
    int width_ = 0, height_ = 0;
    PixelFormat format_ = PixelFormat::RGBA8888;
    Size contentSize_;
    std::string path_;
};

} // namespace engine
