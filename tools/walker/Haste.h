#pragma once

#include <random>

namespace walker {

class Player;

// An impatient player's habit, for Player::habits: doesn't wait for texts to end or things to settle, lets a finger lie or roll, taps
// twice, drags slowly or too far, and looks into this and that in between, which is closed in any way there is. All of it at chance moments.
class Haste {
public:
    Haste(Player& player, unsigned seed) : player_(player), chance_(seed) {}

    bool operator()();
    // Nobody stays hasty when nothing comes of it.
    void setCalm(bool calm);
    // For a moment there is no patience at all.
    void hurry();

private:
    void setPatient(bool patient);
    void changeMood();
    bool lookElsewhere();
    bool lookAround();

    Player& player_;
    std::mt19937 chance_;
    double nextMood_ = 0;
    bool isCalm_ = false;
    int looksLeft_ = 0; // at what was opened in passing, before it is closed as ever
};

} // namespace walker
