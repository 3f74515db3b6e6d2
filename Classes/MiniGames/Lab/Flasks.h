#pragma once

#include <algorithm>
#include <array>
#include <climits>

// Three flasks, and how much water each holds.
struct Flasks {
    enum eFlaskType { Left, Center, Right };

    std::array<int, 3> capacities{}, levels{};

    bool canPour(eFlaskType source, eFlaskType target) const { return levels[source] > 0 && levels[target] < capacities[target]; }

    // Until the source is empty or the target is full, and no more than so much. Answers whether any water ran.
    bool pour(eFlaskType source, eFlaskType target, int most = INT_MAX) {
        const int amount = std::max(0, std::min({most, levels[source], capacities[target] - levels[target]}));
        levels[source] -= amount;
        levels[target] += amount;
        return amount > 0;
    }
};
