#pragma once

#include <cstdint>
#include <string>

// Random numbers that a text of ten characters brings back, so that a round can be played again.
class SeedRandomHelper {
public:
    // A fresh text for the empty one; any other length than ten changes nothing.
    void createMainSeed(const std::string& text);
    const std::string& getMainSeed() const { return mainSeed_; }
    // The characters' codes in a row, as far as nine digits hold them.
    uint32_t getRandomSeedFromString() const;

    // From min up to, but never reaching, max: min where they are equal, and 0 where max is less.
    int generateInt(int min, int max);
    float generateFloat(float min, float max);
    // Moves on as a draw does.
    void processSavedSeed();

private:
    // Below 2^31.
    uint32_t draw();

    std::string mainSeed_;
    uint32_t seed_ = 0;
};
