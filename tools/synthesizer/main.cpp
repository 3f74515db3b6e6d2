// Plays a score into an Ogg Vorbis file: play-score SCORE FILE. app/data/sounds/README.md says how scores are written.

#include "tools/synthesizer/Hall.h"
#include "tools/synthesizer/Instrument.h"
#include "tools/synthesizer/OggVorbis.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>

namespace {

struct Score {
    float step = 0.25f; // in seconds
    int steps = 0;
    bool loops = false;
    float hall = 0;
    struct Note {
        std::string names;
        float strength;
    };
    struct Part {
        const Instrument* instrument;
        float volume, side;
        std::vector<Note> notes;
        float strength = 1; // of the notes to come
        std::map<std::string, std::vector<std::string>> passages;
        std::string passage; // that is being read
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

// "A4" sounds for one step, "A4*6" for six, and after "70%" all is softer. "a:" begins a passage, and "a" plays it again.
void addNotes(Score::Part& part, const std::string& word) {
    if (word == "|") return;
    if (word.ends_with(':')) {
        part.passage = word.substr(0, word.size() - 1);
        return;
    }
    if (std::islower(word[0])) {
        part.passage.clear();
        const std::vector<std::string> words = part.passages[word];
        if (words.empty()) fail("what passage is " + word + "?");
        for (const std::string& again : words) addNotes(part, again);
        return;
    }
    part.passages[part.passage].push_back(word);
    if (word.ends_with('%')) {
        part.strength = static_cast<float>(std::atof(word.c_str())) / 100;
        return;
    }
    const size_t star = word.find('*');
    part.notes.push_back({word.substr(0, star), part.strength});
    if (star != std::string::npos) part.notes.insert(part.notes.end(), static_cast<size_t>(std::max(1, std::atoi(&word[star + 1])) - 1), {"-", 0});
}

Score read(const char* path) {
    std::ifstream file(path);
    if (!file) fail(std::string("there is no ") + path);
    Score score;
    for (std::string text; std::getline(file, text);) {
        std::istringstream line(text.substr(0, text.find("--")));
        std::string word;
        if (text.starts_with(' ') && !score.parts.empty()) {
            while (line >> word) addNotes(score.parts.back(), word);
            continue;
        }
        if (!(line >> word)) continue;
        if (word == "step") line >> score.step;
        else if (word == "steps") line >> score.steps;
        else if (word == "loop") score.loops = true;
        else if (word == "hall") line >> score.hall;
        else if (const Instrument* instrument = Instrument::find(word)) {
            Score::Part part{instrument, 1, 0, {}};
            line >> part.volume >> part.side;
            score.parts.push_back(part);
        } else fail("what is " + word + "?");
    }
    return score;
}

Sides play(const Score& score) {
    Sides sides;
    const auto samplesBefore = [&](int step) { return static_cast<size_t>(static_cast<float>(step) * score.step * sampleRate); };
    const size_t length = samplesBefore(score.steps);
    for (auto& side : sides) side.resize(length);
    for (const auto& part : score.parts) {
        const int count = static_cast<int>(part.notes.size());
        const float leftShare = part.volume * std::sqrt((1 - part.side) / 2), rightShare = part.volume * std::sqrt((1 + part.side) / 2);
        std::map<std::pair<std::string, int>, std::vector<float>> played; // notes recur
        for (int step = 0; step < score.steps && count > 0; ++step) {
            const auto noteAt = [&](int at) -> const Score::Note& { return part.notes[static_cast<size_t>(at % count)]; };
            int held = 1;
            while (step + held < score.steps && noteAt(step + held).names == "-") ++held;
            const float left = leftShare * noteAt(step).strength, right = rightShare * noteAt(step).strength;
            std::istringstream chord(noteAt(step).names);
            for (std::string note; std::getline(chord, note, '+');) {
                if (note == "." || note == "-") continue;
                std::vector<float>& samples = played[{note, held}];
                if (samples.empty()) samples = part.instrument->play(frequency(note), static_cast<float>(held) * score.step);
                size_t place = samplesBefore(step);
                for (const float sample : samples) {
                    // What still sounds at the end of a loop goes on at its beginning.
                    if (place == length && !score.loops) break;
                    place %= length;
                    sides[0][place] += sample * left;
                    sides[1][place] += sample * right;
                    ++place;
                }
            }
        }
    }
    return sides;
}

// What is cut off while it sounds would click.
void endSoftly(Sides& sides) {
    const size_t fading = std::min(sides[0].size(), static_cast<size_t>(sampleRate) / 20);
    for (auto& side : sides)
        for (size_t i = 0; i < fading; ++i) side[side.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fading);
}

// All pieces are equally loud where they are loudest, as far as their peaks allow: only the game's volumes tell them apart.
float gainFor(const Sides& sides) {
    constexpr size_t stretch = sampleRate * 2 / 5;
    double power = 0, most = 1e-9;
    float peak = 1e-6f;
    const auto at = [&](size_t i) { return static_cast<double>(sides[0][i] * sides[0][i] + sides[1][i] * sides[1][i]); };
    for (size_t i = 0; i < sides[0].size(); ++i) {
        power += at(i) - (i < stretch ? 0 : at(i - stretch));
        most = std::max(most, power / stretch);
        peak = std::max({peak, std::abs(sides[0][i]), std::abs(sides[1][i])});
    }
    return std::min(0.9f / peak, 0.14f / static_cast<float>(std::sqrt(most)));
}

} // namespace

int main(int count, char** arguments) {
    if (count != 3) fail("play-score SCORE FILE");
    const Score score = read(arguments[1]);
    Sides sides = play(score);
    if (score.hall > 0) addHall(sides, score.hall, score.loops);
    if (!score.loops) endSoftly(sides);
    const float gain = gainFor(sides);
    for (auto& side : sides)
        for (float& sample : side) sample *= gain;
    std::ofstream target(arguments[2], std::ios::binary);
    target << oggVorbis(sides, sampleRate, 0.4f);
    return target.flush() ? 0 : 1;
}
