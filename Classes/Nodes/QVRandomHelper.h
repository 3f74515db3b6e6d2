#pragma once

#include "engine/core/Random.h"

#include <algorithm>

// Chance, where some outcomes are likelier than others.
class QVRandomHelper {
public:
    static std::mt19937& getEngine() { return engine::randomEngine(); }

    // A place in a list of weights, the likelier the heavier; 0 where nothing weighs anything.
    template <class Index = unsigned, class Iterator> static Index getRandomDiscrete(Iterator first, Iterator last) {
        if (std::none_of(first, last, [](auto weight) { return weight > 0; })) return Index();
        return static_cast<Index>(std::discrete_distribution<int>(first, last)(getEngine()));
    }
};
