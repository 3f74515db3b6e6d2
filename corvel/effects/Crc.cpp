/*
 * Computes a 16-bit checksum, lowest bit first. crcSlow shifts every byte through bit by bit;
 * crcFast looks up the same eight shifts in a table that shiftByte filled at compile time. Empty
 * input gives 0xFFFF.
 */
#include "corvel/effects/Crc.h"

#include <array>

namespace {

constexpr uint16_t start = 0xFFFF;

constexpr uint16_t shiftByte(uint16_t crc) {
    constexpr uint16_t polynomial = 0x8408; // 0x1021 read backwards, as the lowest bit comes first
    for (int bit = 0; bit < 8; ++bit) crc = static_cast<uint16_t>(crc >> 1 ^ (crc & 1 ? polynomial : 0));
    return crc;
}

constexpr std::array<uint16_t, 256> crcInit() {
    std::array<uint16_t, 256> table{};
    for (size_t i = 0; i < table.size(); ++i) table[i] = shiftByte(static_cast<uint16_t>(i));
    return table;
}
constexpr auto table = crcInit();

} // namespace

uint16_t crcSlow(std::string_view bytes) {
    uint16_t crc = start;
    for (const char byte : bytes) crc = shiftByte(crc ^ static_cast<uint8_t>(byte));
    return crc;
}

uint16_t crcFast(std::string_view bytes) {
    uint16_t crc = start;
    // Only the low byte decides what is folded in; the high byte just moves down.
    for (const char byte : bytes) crc = static_cast<uint16_t>(crc >> 8 ^ table[(crc ^ static_cast<uint8_t>(byte)) & 0xFF]);
    return crc;
}
