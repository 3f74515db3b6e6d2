#pragma once

#include <random>

namespace engine {

// The one generator that the whole game draws from, seeded by the system's random device.
std::mt19937& randomEngine();
// Makes what follows repeatable.
void seedRandom(unsigned seed);

// Between two whole numbers, both included.
int randomInt(int low, int high);
// From low up to, but never reaching, high.
float randomFloat(float low = 0, float high = 1);

} // namespace engine
