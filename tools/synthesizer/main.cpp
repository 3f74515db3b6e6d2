// Plays a score into an Ogg Vorbis file: play-score SCORE FILE. app/data/sounds/README.md says how scores are written.

#include "tools/synthesizer/Instrument.h"
#include "tools/synthesizer/OggVorbis.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <sstream>

namespace {

struct Score {
    float step = 0.25f; // in seconds
    int steps = 0;
    bool loops = false;
    struct Part {
        const Instrument* instrument;
        float volume, side;
        std::vector<std::string> notes;
    };
    std::vector<Part> parts;
};

[[noreturn]] void fail(const std::string& what) {
    std::cerr << "play-score: " << what << "\n";
    std::exit(1);
}

// "A4", "C#5", "Bb3"
float frequency(const std::string& note) {
    constexpr std::array places{9, 11, 0, 2, 4, 5, 7}; // from A on, in half tones above C
    if (note.size() < 2 || note[0] < 'A' || note[0] > 'G' || !std::isdigit(note.back())) fail("what note is " + note + "?");
    const int sharp = note[1] == '#' ? 1 : note[1] == 'b' ? -1 : 0;
    const int place = places[static_cast<size_t>(note[0] - 'A')] + sharp + 12 * (note.back() - '0');
    return 440 * std::exp2(static_cast<float>(place - 57) / 12);
}

// "A4" sounds for one step, "A4*6" for six.
void addNotes(std::vector<std::string>& notes, const std::string& word) {
    if (word == "|") return;
    const size_t star = word.find('*');
    notes.push_back(word.substr(0, star));
    if (star != std::string::npos) notes.insert(notes.end(), static_cast<size_t>(std::max(1, std::atoi(&word[star + 1])) - 1), "-");
}

Score read(const char* path) {
    std::ifstream file(path);
    if (!file) fail(std::string("there is no ") + path);
    Score score;
    for (std::string text; std::getline(file, text);) {
        std::istringstream line(text.substr(0, text.find("--")));
        std::string word;
        if (text.starts_with(' ') && !score.parts.empty()) {
            while (line >> word) addNotes(score.parts.back().notes, word);
            continue;
        }
        if (!(line >> word)) continue;
        if (word == "step") line >> score.step;
        else if (word == "steps") line >> score.steps;
        else if (word == "loop") score.loops = true;
        else if (const Instrument* instrument = Instrument::find(word)) {
            Score::Part part{instrument, 1, 0, {}};
            line >> part.volume >> part.side;
            score.parts.push_back(part);
        } else fail("what is " + word + "?");
    }
    return score;
}

std::array<std::vector<float>, 2> play(const Score& score) {
    std::array<std::vector<float>, 2> sides;
    const auto samplesBefore = [&](int step) { return static_cast<size_t>(static_cast<float>(step) * score.step * sampleRate); };
    const size_t length = samplesBefore(score.steps);
    for (auto& side : sides) side.resize(length);
    for (const auto& part : score.parts) {
        const int count = static_cast<int>(part.notes.size());
        const float left = part.volume * std::sqrt((1 - part.side) / 2), right = part.volume * std::sqrt((1 + part.side) / 2);
        for (int step = 0; step < score.steps && count > 0; ++step) {
            const auto noteAt = [&](int at) -> const std::string& { return part.notes[static_cast<size_t>(at % count)]; };
            int held = 1;
            while (step + held < score.steps && noteAt(step + held) == "-") ++held;
            std::istringstream chord(noteAt(step));
            for (std::string note; std::getline(chord, note, '+');) {
                if (note == "." || note == "-") continue;
                size_t at = samplesBefore(step);
                part.instrument->play(frequency(note), static_cast<float>(held) * score.step, [&](float sample) {
                    // What still sounds at the end of a loop goes on at its beginning.
                    const size_t place = score.loops ? at++ % length : std::min(at++, length);
                    if (place == length) return;
                    sides[0][place] += sample * left;
                    sides[1][place] += sample * right;
                });
            }
        }
    }
    return sides;
}

} // namespace

int main(int count, char** arguments) {
    if (count != 3) fail("play-score SCORE FILE");
    auto sides = play(read(arguments[1]));
    float peak = 0.9f;
    for (const auto& side : sides)
        for (const float sample : side) peak = std::max(peak, std::abs(sample));
    for (auto& side : sides)
        for (float& sample : side) sample *= 0.9f / peak;
    std::ofstream(arguments[2], std::ios::binary) << oggVorbis(sides, sampleRate, 0.4f);
}
