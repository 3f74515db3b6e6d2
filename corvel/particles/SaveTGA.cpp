/*
 * Puts an 18-byte TGA header before uncompressed pixels and writes both as one file, returning
 * what the writing reports.
 */
#include "corvel/particles/SaveTGA.h"

#include "engine/files/Files.h"

bool SaveTGA(int width, int height, const uint8_t* pixels, const std::string& path) {
    constexpr char trueColor = 2, bitsPerPixel = 32, alphaBits = 8;
    // The header holds sizes as two bytes, low first: 300 becomes 44 and 1. The limit is 65535.
    const auto low = [](int number) { return static_cast<char>(number); };
    const auto high = [](int number) { return static_cast<char>(number >> 8); };
    const char header[18]{0, 0, trueColor, 0, 0, 0, 0, 0, 0, 0, 0, 0, low(width), high(width), low(height), high(height), bitsPerPixel, alphaBits};
    std::string file(header, sizeof header);
    file.append(reinterpret_cast<const char*>(pixels), static_cast<size_t>(width) * height * 4);
    return engine::Files::get().write(file, path);
}
