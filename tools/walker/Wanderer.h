#pragma once

#include "tools/walker/Haste.h"
#include "tools/walker/Looks.h"
#include "tools/walker/Player.h"
#include "tools/walker/Poverty.h"
#include "tools/walker/Walk.h"

namespace walker {

// What outlasts a restart of the game.
struct Progress {
    size_t line = 0, lastInPlainView = 0;
    size_t lastDisturbed = SIZE_MAX;
    unsigned lives = 0;
};

// What comes of a line, or of a life of the game.
enum Ending { Through, Failed, Restarts = 10 };

// Does the lines of a walkthrough in the manners that people have, with all the detours that this takes. One for each life of the game.
class Wanderer {
public:
    Wanderer(Player& player, const Walkthrough& walkthrough, const WalkOptions& options, Progress& progress);

    // Once a scene is open.
    void takeUp();
    Ending perform(size_t line);

private:
    // How well the player knows where he is in the walkthrough. Whoever is lost does again what may lead on, and passes over what
    // can't be done any more, but never what is expected. Once a line can be done he is unsure, until something expected has come.
    enum class Bearings { Sure, Unsure, Lost };

    // --- Along the walkthrough
    Ending follow(size_t line);
    Ending performRestlessly(size_t line);
    bool attempt(size_t line);
    bool isExpectation(size_t line) const { return lines_[line].verb == "expect"; }
    bool expectsPoint(size_t line) const { return isExpectation(line) && lines_[line].words.size() == 1; }
    bool expectsText(size_t line) const { return isExpectation(line) && lines_[line].words[0].starts_with("BB_"); }
    bool isLeftUnread(size_t line);
    bool hasMemoryRunOut(size_t line) const;
    bool mayGetLost(size_t line) const;
    bool mayPassOver(size_t line);
    bool isNextPointReached(size_t line) const;

    // --- Away from it
    bool leavesForGood(size_t line);
    void leaveAndReturn();
    void leave();
    bool isBackFromMemory() const;

    // --- And back
    bool findBack(size_t line);
    bool isPast(size_t line);
    bool hadToComeBack(size_t line);
    bool retrace(size_t line);
    bool followHints(size_t line);
    bool hasLedOn(size_t line) const { return !isExpectation(line) && isNextPointReached(line); }
    void repeat(size_t from, size_t line, const std::set<std::string>& butFor, bool looksAround = false);
    bool performInACloseup(size_t line);
    bool inEachCloseup(const std::function<bool()>& deed);

    void putBookmark() const;

    const std::vector<Walkthrough::Line>& lines_;
    const WalkOptions& options_;
    Progress& progress_;
    Player& player_;
    std::mt19937 chance_;
    Haste haste_{player_, static_cast<unsigned>(chance_())};
    Poverty poverty_{player_, static_cast<unsigned>(chance_())};
    Looks looks_{player_, options_.game.home};
    Bearings bearings_;
    bool hasPassedOver_ = false; // an expectation, and none has been met since
    std::string leftRoom_;       // for good, under a text
    bool wasLeftAlone_ = false;  // with nothing that led back there
};

} // namespace walker
