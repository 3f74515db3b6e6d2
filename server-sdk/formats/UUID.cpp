#include "server-sdk/formats/UUID.h"

#include <chrono>
#include <cstdint>
#include <mutex>

namespace VXN::Utils {

namespace {

std::string Digits(std::uint64_t number, int count) {
    std::string text;
    for (; count > 0; --count, number >>= 4) text += "0123456789abcdef"[number & 15];
    return text;
}

std::uint32_t NextRandom() {
    static std::uint64_t state = 48271;
    state = state * 48271 % 2147483647;
    return static_cast<std::uint32_t>(state);
}

} // namespace

// The clock and the counter make it unique, the rest is for looks.
std::string UUID::Generate() {
    static std::mutex lock;
    static std::uint32_t counter = 48271;
    const std::lock_guard generating(lock);

    const auto time = static_cast<std::uint64_t>(std::chrono::steady_clock::now().time_since_epoch().count());
    const std::uint32_t first = NextRandom(), second = NextRandom();
    ++counter;
    return Digits(time, 8) + '-' + Digits(time >> 32, 4) + '-' + Digits(second, 4) + '-' + Digits(counter, 4) + '-' +
           Digits(second >> 16, 4) + Digits(first, 8);
}

} // namespace VXN::Utils
