#pragma once

#include <filesystem>
#include <string>

namespace walker {

class Player;

// A habit for Player::habits: leaves a picture of each text in the moment in which it can be read, named by place and text, and lists
// their words in texts.tsv. What is listed has been kept already, perhaps by another walker, since several play a chapter at a time.
class Album {
public:
    Album(Player& player, const std::filesystem::path& folder);

    bool operator()();

private:
    bool list(const std::string& name, const std::string& words) const;

    Player& player_;
    std::filesystem::path folder_;
    std::string last_;
};

} // namespace walker
