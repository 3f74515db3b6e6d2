#pragma once

#include <cstdint>
#include <string>

// Writes a picture of four bytes a pixel, in the order BGRA with the lowest row first, as it stands.
bool SaveTGA(int width, int height, const uint8_t* pixels, const std::string& path);
