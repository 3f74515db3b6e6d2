#pragma once

#include <cstdint>
#include <string_view>

// CRC-16/MCRF4XX. Both answer the same, the fast one by a table.
uint16_t crcSlow(std::string_view bytes);
uint16_t crcFast(std::string_view bytes);
