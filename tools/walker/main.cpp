#include "tools/walker/Walk.h"

#include <cstdio>
#include <cstdlib>

using namespace walker;

namespace {

constexpr char usage[] = R"(Plays the game by touches; tools/walk builds and starts it.

  FILE...           walkthroughs, played in a row from where the first begins
  --branch NUMBER   which way to take at the forks, from 0
  --seed NUMBER     of chance
  --restless        leaves rooms and restarts the game at random moments
  --kill            with it: ends game and server on the spot, so that the last moments are lost
  --hasty           acts while texts still show, lets a finger lie or roll, taps twice, and looks about in between
  --poor            has next to no energy, and gets a little whenever something was refused
  --guided          fails where a player of the story wouldn't be told what to do
  --looks           restarts the game after each deed that has changed the room, and tells what looks different then
  --monkey SEED     in place of walkthroughs: touches every scene at random
  --only TEXT       the monkey keeps to scenes whose ID@MODE holds this
  --share K/N       and to the K-th of N shares of them, from 0
  --name TEXT       for the report
  --size WxH        of the window
  --data DIR        other content, by its whole path
  --pictures DIR    leaves a picture of each step, and of each text with its words in texts.tsv
  --threads         lets the phone answer on threads of its own
  --show            plays in a window, at a person's pace
)";

} // namespace

int main(int count, char** arguments) {
    // Enough energy for the whole story: waiting for it is no part of a walk.
    WalkOptions options{.name = "walk", .game = {.energy = 50'000}};
    std::vector<std::string> files;
    std::string only;
    int branch = 0, share = 0, shares = 1;
    bool isMonkey = false;
    for (int i = 1; i < count; ++i) {
        const std::string_view name = arguments[i];
        if (name == "--show") options.game.show = true;
        else if (name == "--restless") options.restless = true;
        else if (name == "--kill") options.kills = true;
        else if (name == "--hasty") options.hasty = options.game.stutters = true;
        else if (name == "--poor") options.poor = true, options.game.energy = 1;
        else if (name == "--guided") options.guided = true;
        else if (name == "--looks") options.comparesLooks = true;
        else if (name == "--threads") options.game.threads = true;
        else if (!name.starts_with("--")) files.emplace_back(name);
        else if (++i == count) return std::fputs(usage, stderr), 2;
        else if (name == "--branch") branch = std::atoi(arguments[i]);
        else if (name == "--seed") options.game.seed = static_cast<unsigned>(std::atoi(arguments[i]));
        else if (name == "--monkey") isMonkey = true, options.game.seed = static_cast<unsigned>(std::atoi(arguments[i]));
        else if (name == "--only") only = arguments[i];
        else if (name == "--share") std::sscanf(arguments[i], "%d/%d", &share, &shares);
        else if (name == "--name") options.name = arguments[i];
        else if (name == "--size") std::sscanf(arguments[i], "%fx%f", &options.game.window.width, &options.game.window.height);
        else if (name == "--data") options.game.data = arguments[i];
        else if (name == "--pictures") options.pictures = arguments[i];
        else return std::fputs(usage, stderr), 2;
    }
    options.game.paint = !options.pictures.empty();
    if (isMonkey) return monkey(only, share, shares, options) ? 0 : 1;
    if (files.empty()) return std::fputs(usage, stderr), 2;

    Walkthrough whole;
    for (const std::string& file : files) {
        const auto part = Walkthrough::read(file, branch);
        if (!part) return 2;
        if (&file == &files.front()) whole.start = part->start;
        whole.lines.insert(whole.lines.end(), part->lines.begin(), part->lines.end());
    }
    return walk(whole, options) ? 0 : 1;
}
