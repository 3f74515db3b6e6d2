#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <string>

namespace walker {

class Player;

// Remembers over a restart of the game how a room looked, and notes what looks different then.
class Looks {
public:
    Looks(Player& player, const std::filesystem::path& home);

    // Since the last restart. What the room looks like now is kept for the next.
    bool haveChanged(const std::string& deed);
    void compareWithKept();
    // Of all restarts; empty if nothing ever looked different.
    static std::string notesIn(const std::filesystem::path& home);

    // Where a thing is and what it shows, or "~" if it stirs by itself.
    using Look = std::pair<std::array<float, 6>, std::string>;
    // By the names that lead to them.
    using Things = std::map<std::string, Look>;

private:
    Things lookAtRest();

    Player& player_;
    std::filesystem::path kept_, notes_;
    Things last_;
};

} // namespace walker
