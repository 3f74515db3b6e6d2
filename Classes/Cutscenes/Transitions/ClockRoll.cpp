#include "Classes/Cutscenes/Transitions/ClockRoll.h"

#include "engine/core/Text.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int minutesADay = 24 * 60, quarterDay = minutesADay / 4;

int minutesOf(const std::string& text) {
    const std::vector<std::string> parts = engine::split(text, ':');
    const auto number = [&](size_t i) { return i < parts.size() ? std::clamp(engine::toInt(parts[i]), 0, 9999) : 0; };
    return 60 * number(0) + number(1);
}

} // namespace

ClockRoll::ClockRoll(const std::string& time, const std::string& increase) : start_(minutesOf(time) % minutesADay), end_(start_ + minutesOf(increase)) {}

int ClockRoll::digitAt(int minutes, eTimeType wheel) {
    const int shown = wheel <= MINUTE_TENS ? minutes % 60 : minutes % minutesADay / 60;
    return wheel == MINUTE_UNITS || wheel == HOUR_UNITS ? shown % 10 : shown / 10;
}

std::vector<int> ClockRoll::digits(eTimeType wheel, float seconds) const {
    std::vector<int> passed;
    for (int minute = start_ + 1; minute <= end_; ++minute)
        if (digitAt(minute, wheel) != digitAt(minute - 1, wheel)) passed.push_back(digitAt(minute, wheel));

    constexpr size_t digitsOfWheel[] = {10, 6, 10, 3};
    const size_t turn = digitsOfWheel[wheel], most = turn * static_cast<size_t>(std::clamp(std::ceil(seconds), 1.0f, 1e3f));
    if (passed.size() <= most) return passed;
    passed.resize(most + passed.size() % turn);
    // Days have no whole number of turns.
    passed.back() = digitAt(end_, wheel);
    return passed;
}

std::vector<ClockRoll::Crossing> ClockRoll::crossings() const {
    std::vector<Crossing> crossed;
    for (int border = (start_ / quarterDay + 1) * quarterDay; border <= end_; border += quarterDay)
        crossed.push_back({static_cast<float>(border - start_) / static_cast<float>(end_ - start_), border % minutesADay == 0});
    return crossed;
}
