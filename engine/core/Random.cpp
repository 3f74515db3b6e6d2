#include "engine/core/Random.h"

#include <algorithm>
#include <cmath>

namespace engine {

std::mt19937& randomEngine() {
    static std::mt19937 engine{std::random_device{}()};
    return engine;
}

void seedRandom(unsigned seed) { randomEngine().seed(seed); }

int randomInt(int low, int high) {
    if (high < low) std::swap(low, high);
    return std::uniform_int_distribution<int>(low, high)(randomEngine());
}

float randomFloat(float low, float high) {
    // One draw for one number. The largest draws would round up to 1.
    const float fraction = std::min(static_cast<float>(randomEngine()()) * 0x1p-32f, 0x1.fffffep-1f);
    const float value = low + fraction * (high - low);
    return low < high ? std::min(value, std::nextafter(high, low)) : value;
}

} // namespace engine
