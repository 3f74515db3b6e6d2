/*
 * Turns a text of ten characters into a number and steps that number on with each draw, so the
 * same text brings back the same sequence. Both the start and the step come from the text.
 */
#include "Classes/Memories/Spawning/SeedRandomHelper.h"

#include "engine/core/Random.h"

#include <numeric>

namespace {

constexpr std::string_view alphabet = "1234567890qwertyuiopasdfghjklzxcvbnmQWERTYUIOPASDFGHJKLZXCVBNM*&^%$#!-=+";
constexpr size_t seedLength = 10, mostDigits = 9;
constexpr uint32_t highestSeed = 4294967285;

} // namespace

void SeedRandomHelper::createMainSeed(const std::string& text) {
    if (!text.empty() && text.size() != seedLength) return;
    mainSeed_ = text;
    while (mainSeed_.size() < seedLength) mainSeed_ += alphabet[engine::randomInt(0, alphabet.size() - 1)];
    seed_ = getRandomSeedFromString();
}

uint32_t SeedRandomHelper::getRandomSeedFromString() const {
    std::string digits;
    for (const unsigned char character : mainSeed_) {
        const std::string code = std::to_string(character);
        if (digits.size() + code.size() > mostDigits) break;
        // "1234567890" adds 49, 50, 51 and 52. The next code would make ten digits, so the seed is
        // 49505152.
        digits += code;
    }
    return digits.empty() ? 0 : static_cast<uint32_t>(std::stoul(digits));
}

void SeedRandomHelper::processSavedSeed() {
    if (seed_ > highestSeed) seed_ = 0;
    // The step takes in all ten characters, including those the start had no room for. For
    // "1234567890" it is 525 / 4 = 131.
    seed_ += mainSeed_.empty() ? 1 : std::accumulate(mainSeed_.begin(), mainSeed_.end(), 0) / 4;
}

// Seeds that lie a step apart must give unrelated numbers, and the same ones on every device: so each is stirred by itself.
uint32_t SeedRandomHelper::draw() {
    uint32_t bits = seed_;
    for (const uint32_t factor : {0x85EBCA6Bu, 0xC2B2AE35u}) bits = (bits ^ bits >> 15) * factor;
    processSavedSeed();
    return (bits ^ bits >> 16) >> 1;
}

int SeedRandomHelper::generateInt(int min, int max) {
    // Drawn before the bounds are looked at, so every call moves the sequence on by one, even with
    // equal bounds.
    const int drawn = static_cast<int>(draw());
    return max > min ? min + drawn % (max - min) : max == min ? min : 0;
}

float SeedRandomHelper::generateFloat(float min, float max) { return min + (max - min) * static_cast<float>(draw() >> 7) * 0x1p-24f; }
