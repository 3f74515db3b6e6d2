#pragma once

#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace walker {

class Player;

// A word that a line of a walkthrough may begin with. A line beside the function registers it.
struct Verb {
    using Words = std::vector<std::string>;
    using Perform = bool (*)(Player& player, const Words& words);

    // The form shows what follows the word: "ITEM on THING". What stands in brackets may be left out.
    Verb(const char* name, const char* form, Perform perform);
    static const Verb* named(const std::string& name);

    const char* form;
    Perform perform;
};

// How a player gets through a chapter; app/data/story/README.md tells how it is written.
struct Walkthrough {
    struct Line {
        std::string place, text, verb;
        Verb::Words words;
        std::vector<std::string> onlyAfter; // story points, with "!" for those that must not be reached

        // False in an `if` that doesn't hold.
        bool applies() const;
        bool perform(Player& player) const;
    };

    // One branch of it: at every fork the way of that number, counted round. Nothing, and a line on the error output, for a mistake.
    static std::optional<Walkthrough> read(const std::filesystem::path& file, int branch);
    static std::optional<Walkthrough> read(std::istream& stream, const std::string& name, int branch = 0);

    // Whatever is chosen or replied in it.
    std::set<std::string> answers() const;

    std::string start; // the story jump
    std::vector<Line> lines;
};

} // namespace walker
