#pragma once

#include "engine/core/Value.h"

#include <optional>
#include <string_view>

namespace engine {

// Reads a tree of values packed into bytes, as tools/skeletons.py writes it: a letter for the kind, then
//     N  a number: four bytes, floating point, low byte first, as everywhere here
//     F  many numbers: their count, then each
//     T  a text: its length, then its bytes
//     L  a list: its count, then each value
//     M  a map: its count, then each key, as a text without its letter, and value
// Counts take seven bits a byte, low bits first; the top bit says that more follow.
std::optional<Value> valueFromPacked(std::string_view bytes);

} // namespace engine
