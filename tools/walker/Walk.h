#pragma once

#include "tools/walker/GameRun.h"
#include "tools/walker/Walkthrough.h"

namespace walker {

struct WalkOptions {
    std::string name;               // for the report and its picture
    GameRun::Options game;
    bool restless = false;          // leaves rooms and restarts the game at random moments
    bool kills = false;             // a restart then gives game and server no time to save
    bool hasty = false, poor = false;
    bool comparesLooks = false;     // restarts the game after each deed that has changed the room, and tells what looks different then
    bool guided = false;            // fails where a player of the story wouldn't be told what to do
    std::filesystem::path pictures; // a folder for a picture of each step, and of each text
};

// Each plays in processes of its own, in a fresh home, prints what went wrong, and answers whether all went through.
bool walk(const Walkthrough& walkthrough, const WalkOptions& options);
// Opens the scenes whose id, "@" and mode hold the text, each in turn, and touches them at random. Of several monkeys each takes a share.
bool monkey(const std::string& only, int share, int shares, const WalkOptions& options);

// Prints the complaint, the errors of the log and what is on the screen, and leaves a picture.
void report(GameRun& game, const WalkOptions& options, const std::string& complaint);

// A folder that is gone with this.
class Home {
public:
    Home();
    ~Home();
    const std::filesystem::path path;
};

} // namespace walker
