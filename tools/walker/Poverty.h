#pragma once

#include <random>

namespace walker {

class Player;

// A habit for Player::habits: has next to no energy, and gets a little back whenever something was refused for lack of it.
// Where an offer comes in place of the refusal, he takes it every other time.
class Poverty {
public:
    Poverty(Player& player, unsigned seed) : player_(player), chance_(seed) {}

    bool operator()();
    // How often something was refused.
    int refusals() const { return refusals_; }
    // Whether the next deed may be refused.
    static bool isNear();

private:
    bool takesOffer();

    Player& player_;
    std::mt19937 chance_;
    int refusals_ = 0;
    bool isRefused_ = false;
    double free_ = 0; // when nothing was locked for the last time
};

} // namespace walker
