#pragma once

#include <random>

namespace walker {

class Player;

// An impatient player's habit, for Player::habits: doesn't wait for texts to end or things to settle, lets a finger lie or taps twice,
// and looks into the phone, the menu, the history or a close-up in between. All of it at chance moments.
class Haste {
public:
    Haste(Player& player, unsigned seed) : player_(player), chance_(seed) {}

    bool operator()();
    // Nobody stays hasty when nothing comes of it.
    void setCalm(bool calm);

private:
    void setPatient(bool patient);
    void changeMood();
    bool lookElsewhere();

    Player& player_;
    std::mt19937 chance_;
    double nextMood_ = 0;
    bool isCalm_ = false;
};

} // namespace walker
