#pragma once

#include <array>
#include <vector>

// A left and a right side, equally long.
using Sides = std::array<std::vector<float>, 2>;

// Lets a room answer, which is as loud as `share`. What still sounds at the end of a loop goes on at its beginning.
void addHall(Sides& sides, float share, bool loops);
