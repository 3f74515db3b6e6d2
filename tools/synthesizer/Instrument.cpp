#include "tools/synthesizer/Instrument.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <random>

namespace {

const Instrument instruments[] = {
    {"box", {{1, 1, 0.9f}, {2, 0.22f, 0.5f}, {3.01f, 0.16f, 0.25f}, {5.43f, 0.2f, 0.06f}}, 0.002f},
    {"bell", {{1, 1, 1.1f}, {2.76f, 0.45f, 0.5f}, {5.4f, 0.2f, 0.22f}, {8.93f, 0.08f, 0.1f}}, 0.002f},
    {"harp", {{1, 1, 0.7f}, {2, 0.5f, 0.4f}, {3, 0.2f, 0.25f}, {4, 0.1f, 0.15f}}, 0.006f},
    {"piano", {{1, 1, 1}, {2, 0.5f, 0.7f}, {3, 0.3f, 0.45f}, {4.01f, 0.2f, 0.3f}, {5.02f, 0.12f, 0.2f}, {7.05f, 0.07f, 0.1f}}, 0.004f},
    {"strings", {{0.997f, 0.35f, 0}, {1, 0.5f, 0}, {1.004f, 0.25f, 0}, {2.003f, 0.3f, 0}, {3, 0.15f, 0}, {4.01f, 0.09f, 0}, {6, 0.04f, 0}}, 0.9f},
    {"cello", {{0.998f, 0.3f, 0}, {1.001f, 0.7f, 0}, {2, 0.5f, 0}, {3.003f, 0.3f, 0}, {4, 0.2f, 0}, {5.01f, 0.12f, 0}, {7, 0.05f, 0}}, 0.12f},
    {"flute", {{1, 0.9f, 0}, {1.003f, 0.15f, 0}, {2, 0.3f, 0}, {3.002f, 0.12f, 0}, {4, 0.05f, 0}}, 0.07f},
    {"owl", {{1, 1, 0}, {2, 0.06f, 0}}, 0.09f},
    {"cricket", {{1, 1, 0.012f}, {1.02f, 0.6f, 0.012f}}, 0.006f},
    {"wood", {{1, 1, 0.03f}, {2.4f, 0.6f, 0.015f}, {4.1f, 0.3f, 0.006f}}, 0.001f},
    {"drum", {{1, 1, 0.14f}, {1.59f, 0.6f, 0.09f}, {2.3f, 0.4f, 0.05f}, {3.6f, 0.2f, 0.02f}}, 0.002f},
    {"wind", {}, 1.5f},
};

// Seconds after which nothing of a struck note is left to hear.
float length(const Instrument& instrument) {
    float longest = 0;
    for (const auto& partial : instrument.partials) longest = std::max(longest, partial.fading * 7);
    return longest;
}

} // namespace

const Instrument* Instrument::find(std::string_view name) {
    const auto found = std::ranges::find(instruments, name, &Instrument::name);
    return found == std::end(instruments) ? nullptr : found;
}

std::vector<float> Instrument::play(float frequency, float seconds) const {
    using Complex = std::complex<double>;
    const double turn = 2 * std::numbers::pi * frequency / sampleRate;
    // A point that runs round the centre and nears it draws a tone that fades.
    std::vector<std::pair<Complex, Complex>> points;
    for (const auto& [ratio, level, fading] : partials) {
        const double shrinking = fading > 0 ? std::exp(-1 / (static_cast<double>(fading) * sampleRate)) : 1;
        points.emplace_back(level, std::polar(shrinking, turn * ratio));
    }
    // The wind is noise in which one pitch is favoured, twice over. It is as wide as it is high, or it would whistle.
    const double breath = std::exp(-std::numbers::pi * frequency / sampleRate);
    const double strength = 6 * std::pow(1 - breath, 1.5); // equally strong at every pitch
    const Complex whistle = std::polar(breath, turn);
    Complex air = 0, wind = 0;
    std::minstd_rand noise(static_cast<unsigned>(frequency));

    const bool held = partials.empty() || partials[0].fading == 0;
    const float rising = held ? std::min(swelling, seconds / 2) : swelling;
    const float end = held ? seconds + rising : length(*this);
    std::vector<float> samples(static_cast<size_t>(end * sampleRate));
    for (size_t i = 0; i < samples.size(); ++i) {
        double value = 0;
        for (auto& [point, step] : points) {
            point *= step;
            value += point.imag();
        }
        if (points.empty()) {
            air = air * whistle + (static_cast<double>(noise()) / std::minstd_rand::max() - 0.5);
            wind = wind * whistle + air;
            value = wind.imag() * strength;
        }
        const float time = static_cast<float>(i) / sampleRate;
        const float loudness = std::min(1.f, std::min(time, held ? end - time : end) / rising);
        samples[i] = static_cast<float>(value) * loudness * loudness * (3 - 2 * loudness);
    }
    return samples;
}
