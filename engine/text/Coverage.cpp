#include "engine/text/Coverage.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

Coverage withMargin(const Coverage& shape, int margin) {
    Coverage result(shape.left - margin, shape.top + margin, shape.width + 2 * margin, shape.height + 2 * margin);
    for (int y = 0; y < shape.height; ++y) std::copy_n(shape.row(y), shape.width, result.row(y + margin) + margin);
    return result;
}

// Every pixel becomes the mean of its neighbourhood in one direction.
void spread(uint8_t* line, int length, int stride, int reach, std::vector<uint8_t>& before) {
    before.resize(static_cast<size_t>(length));
    for (int i = 0; i < length; ++i) before[i] = line[i * stride];
    const int width = 2 * reach + 1;
    int sum = 0;
    for (int i = -reach; i < length; ++i) {
        if (i + reach < length) sum += before[i + reach];
        if (i - reach - 1 >= 0) sum -= before[i - reach - 1];
        if (i >= 0) line[i * stride] = static_cast<uint8_t>((sum + width / 2) / width);
    }
}

} // namespace

Coverage thickened(const Coverage& shape, float pixels) {
    if (pixels <= 0 || shape.pixels.empty()) return shape;
    const int margin = static_cast<int>(std::ceil(pixels));
    Coverage result(shape.left - margin, shape.top + margin, shape.width + 2 * margin, shape.height + 2 * margin);

    // How full a pixel at the edge is tells where in it the edge runs; the new edge runs as far into its own pixel.
    for (int dy = -margin; dy <= margin; ++dy) {
        for (int dx = -margin; dx <= margin; ++dx) {
            const int reach = static_cast<int>(std::lround((pixels - std::hypot(dx, dy)) * 255));
            if (reach <= -255) continue;
            for (int y = 0; y < shape.height; ++y) {
                const uint8_t* from = shape.row(y);
                uint8_t* to = result.row(y + margin + dy) + margin + dx;
                for (int x = 0; x < shape.width; ++x) {
                    const int full = from[x] ? std::clamp(from[x] + reach, 0, 255) : 0;
                    to[x] = std::max(to[x], static_cast<uint8_t>(full));
                }
            }
        }
    }
    return result;
}

Coverage softened(const Coverage& shape, float pixels) {
    if (pixels <= 0 || shape.pixels.empty()) return shape;
    // Three plain means in a row come close to the bell curve that eyes take for blur.
    const int reach = std::max(1, static_cast<int>(std::lround(pixels / 3)));
    Coverage result = withMargin(shape, 3 * reach);
    std::vector<uint8_t> before;
    for (int pass = 0; pass < 3; ++pass) {
        for (int y = 0; y < result.height; ++y) spread(result.row(y), result.width, 1, reach, before);
        for (int x = 0; x < result.width; ++x) spread(result.row(0) + x, result.height, result.width, reach, before);
    }
    return result;
}

} // namespace engine
