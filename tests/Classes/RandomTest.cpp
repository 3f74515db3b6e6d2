#include "Classes/Nodes/QVRandomHelper.h"

#include <gtest/gtest.h>

#include <array>
#include <vector>

TEST(QVRandomHelper, heavierPlacesComeMoreOften) {
    engine::seedRandom(7);
    const std::vector<float> weights{1, 0, 3, 0};
    std::array<int, 4> drawn{};
    for (int i = 0; i < 4000; ++i) ++drawn[QVRandomHelper::getRandomDiscrete(weights.begin(), weights.end())];
    EXPECT_NEAR(drawn[0], 1000, 120);
    EXPECT_EQ(drawn[1] + drawn[3], 0);
    EXPECT_EQ(QVRandomHelper::getRandomDiscrete(weights.end(), weights.end()), 0u);
    EXPECT_EQ(QVRandomHelper::getRandomDiscrete(weights.end() - 1, weights.end()), 0u);
    const std::vector<float> nothing(3);
    EXPECT_EQ(QVRandomHelper::getRandomDiscrete(nothing.begin(), nothing.end()), 0u);
    EXPECT_EQ(QVRandomHelper::getRandomDiscrete(weights.begin(), weights.begin() + 1), 0u);
}
