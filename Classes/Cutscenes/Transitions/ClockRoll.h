#pragma once

#include <array>
#include <string>
#include <vector>

// How the four wheels of a clock get from one time to a later one.
class ClockRoll {
public:
    enum eTimeType { MINUTE_UNITS, MINUTE_TENS, HOUR_UNITS, HOUR_TENS };
    static constexpr std::array wheels{MINUTE_UNITS, MINUTE_TENS, HOUR_UNITS, HOUR_TENS};

    // A border between two times of day.
    struct Crossing {
        float progress; // of the roll, from 0 to 1
        bool isMidnight;
    };

    // Both as "08:45"; what can't be read counts as 0.
    ClockRoll(const std::string& time, const std::string& increase);

    int startHour() const { return start_ / 60; }
    int startDigit(eTimeType wheel) const { return digitAt(start_, wheel); }
    // Those that a wheel shows after its first. It makes no more than a turn a second, and a last part of one.
    std::vector<int> digits(eTimeType wheel, float seconds) const;
    // Six o'clock, noon, six o'clock and midnight, as far as they are reached.
    std::vector<Crossing> crossings() const;

private:
    static int digitAt(int minutes, eTimeType wheel);

    int start_, end_; // minutes from the midnight before the start
};
