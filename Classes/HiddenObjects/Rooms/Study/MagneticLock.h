#pragma once

#include <algorithm>
#include <array>

// Five balls, each in a slot with three positions, and three buttons that move several of them at once. It opens with all at the bottom.
class MagneticLock {
public:
    static constexpr int ballCount = 5, buttonCount = 3, top = 1, bottom = 3, startCode = 2121;

    // A digit for each ball but the first, which never moves.
    explicit MagneticLock(int code) {
        for (int ball = ballCount - 1; ball > 0; --ball, code /= 10) positions_[ball] = std::clamp(code % 10, top, bottom);
    }
    int code() const { return positions_[1] * 1000 + positions_[2] * 100 + positions_[3] * 10 + positions_[4]; }

    // Balls and buttons count from 1.
    int position(int ball) const { return positions_[ball - 1]; }
    bool isSolved() const { return std::ranges::count(positions_, bottom) == ballCount; }
    bool isLit(int button) const {
        return std::ranges::all_of(pressed(button).positions_, [](int position) { return position >= top && position <= bottom; });
    }
    MagneticLock pressed(int button) const {
        static constexpr int moves[buttonCount][ballCount]{{0, -1, 0, 1, 0}, {0, 1, 1, 0, 0}, {0, 0, -1, -1, 1}};
        MagneticLock after = *this;
        for (int ball = 0; ball < ballCount; ++ball) after.positions_[ball] += moves[button - 1][ball];
        return after;
    }

private:
    std::array<int, ballCount> positions_{bottom};
};
