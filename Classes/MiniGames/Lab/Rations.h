#pragma once

#include <bitset>
#include <optional>
#include <span>
#include <vector>

// Sharing out food: everybody gets as many different foods as the row has places, and none that is bad for them.
namespace rations {

constexpr size_t foodCount = 8;
using Foods = std::bitset<foodCount>;
using Row = std::vector<size_t>; // a food in each place

// A row for each eater, of the earliest foods on the tray that leave enough for the others. Nothing where it can't be done.
std::optional<std::vector<Row>> deal(const Row& tray, std::span<const Foods> badFoods, size_t places);

} // namespace rations
