#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A decoded picture: rows from the top, four bytes a pixel. Made and used on any thread.
// Files hold colours as they are; blending wants them multiplied by their alpha.
class Image {
public:
    Image() = default;
    Image(int width, int height) : Image(width, height, std::vector<uint8_t>(static_cast<size_t>(width) * height * 4)) {}
    Image(int width, int height, std::vector<uint8_t> rgba) : width_(width), height_(height), pixels_(std::move(rgba)) {}

    // Reads PNG, JPG and WebP, told apart by their first bytes; null where the bytes are none of them or damaged.
    static std::unique_ptr<Image> decode(std::string_view bytes);
    // Its size, without pixels: takes a fraction of the time.
    static std::unique_ptr<Image> measure(std::string_view bytes);

    int width() const { return width_; }
    int height() const { return height_; }
    uint8_t* pixels() { return pixels_.data(); }
    const uint8_t* pixels() const { return pixels_.data(); }
    const uint8_t* pixel(int x, int y) const { return &pixels_[(static_cast<size_t>(y) * width_ + x) * 4]; }

    void premultiply();
    void unpremultiply();
    bool isPremultiplied() const { return premultiplied_; }
    void flipRows();

    // The ending chooses the kind, .png or .jpg.
    bool save(const std::string& path, bool withAlpha = true) const;
    std::string encodePng(bool withAlpha = true) const;
    std::string encodeJpg(int quality = 90) const;

private:
    int width_ = 0, height_ = 0;
    std::vector<uint8_t> pixels_;
    bool premultiplied_ = false;
};

} // namespace engine
