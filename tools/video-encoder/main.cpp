// encode-video TARGET FRAMES-PER-SECOND PICTURE.png...
#include "tools/video-encoder/VideoWriter.h"

#include <png.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>

int main(int count, char** arguments) {
    std::optional<VideoWriter> video;
    for (int i = 3; i < count; ++i) {
        png_image picture{};
        picture.version = PNG_IMAGE_VERSION;
        png_image_begin_read_from_file(&picture, arguments[i]);
        picture.format = PNG_FORMAT_RGBA;
        std::vector<uint8_t> pixels(PNG_IMAGE_SIZE(picture));
        if (!png_image_finish_read(&picture, nullptr, pixels.data(), 0, nullptr)) {
            std::fprintf(stderr, "%s: %s\n", arguments[i], picture.message);
            return 1;
        }
        if (!video) video.emplace(static_cast<int>(picture.width), static_cast<int>(picture.height), std::atoi(arguments[2]));
        video->add(pixels.data(), i + 1 == count);
    }
    if (!video) return 1;
    std::ofstream target(arguments[1], std::ios::binary);
    target << video->file();
    return target.flush() ? 0 : 1;
}
